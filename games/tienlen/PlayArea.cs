using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>
/// The cards in the centre of the table. The latest cards, which the next player has to beat, lie in front of the cards that were
/// played earlier in the round.
/// </summary>
internal class PlayArea : Component
{
    private const double CardDelaySeconds = 0.02, GlowSeconds = 0.4;
    private const int MaxCards = 60; // more than a deck has, in case the server sends too many
    private readonly List<Node> latestCards = [];
    private readonly List<Node[]> earlierCards = []; // the cards of each earlier turn, oldest first
    private double landingTime;

    /// <summary>A glow in the centre of the table that flashes when cards land.</summary>
    internal Node landingGlow = null!;

    /// <summary>The layer above all others that holds flying cards until they land.</summary>
    public Node FlyingCardLayer { get; set; } = null!;

    public int CardCount => latestCards.Count + earlierCards.Sum(static cards => cards.Length);

    /// <summary>Seconds until the latest cards have landed; negative afterwards.</summary>
    public double SecondsUntilCardsLand => landingTime - Host.Now;

    protected virtual CardPosition GetLatestCardPosition(int index, int count) => CardPosition.InRow(index, count, 853, 444, 125, 77.5f);
    protected virtual CardPosition GetEarlierCardPosition(int index, int count) => CardPosition.InRow(index, count, 853, 326, 80, 49.6f);

    /// <summary>The angle in degrees by which earlier cards are tilted, so that newer cards do not hide them completely.</summary>
    protected virtual float EarlierCardTilt => 6;

    /// <summary>Whether cards that land while the glow of earlier cards is still visible get neither a glow nor a landing sound.</summary>
    protected virtual bool SkipsOverlappingGlow => false;

    /// <summary>
    /// Returns the position to which the player's own cards rise before they fly to the centre, or null if they fly there directly.
    /// </summary>
    protected virtual CardPosition? GetLiftedPosition(CardPosition handPosition) => null;

    /// <summary>Shows cards that were already on the table when the player opened it.</summary>
    public void PlaceCards(IReadOnlyList<int> cards)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = CardView.MakeNode(cards[i], GetLatestCardPosition(i, cards.Count));
            Node.Add(card);
            latestCards.Add(card);
        }
    }

    /// <summary>
    /// Moves the previous cards back and lets the new cards fly to the centre. A card without a start position is not shown.
    /// </summary>
    /// <param name="turnsFaceUp">Whether the cards were face down and turn over in flight.</param>
    public void Play(IReadOnlyList<int> cards, IReadOnlyList<CardPosition?> startPositions, bool turnsFaceUp)
    {
        const double RiseSeconds = 0.12;
        MoveLatestCardsToBackground();
        landingTime = Host.Now + AnimationSeconds.PlayCard + (cards.Count - 1) * CardDelaySeconds;
        for (int i = 0; i < cards.Count; i++)
        {
            if (startPositions[i] is not { } startPosition)
            {
                continue;
            }

            Node card = CardView.MakeNode(cards[i], startPosition);
            FlyingCardLayer.Add(card);
            latestCards.Add(card);
            bool isFirstCard = latestCards.Count == 1;
            CardPosition endPosition = GetLatestCardPosition(i, cards.Count);
            double delay = i * CardDelaySeconds;
            if (!turnsFaceUp && GetLiftedPosition(startPosition) is { } liftedPosition)
            {
                card.FlyTo(liftedPosition, RiseSeconds, delay).Then(() =>
                    card.FlyTo(endPosition, AnimationSeconds.PlayCard - RiseSeconds).Then(() => OnCardLanded(card, isFirstCard)));
                continue;
            }

            card.FlyTo(endPosition, AnimationSeconds.PlayCard, delay).Then(() => OnCardLanded(card, isFirstCard));
            if (turnsFaceUp)
            {
                card.TurnFaceUp(delay);
            }
        }
    }

    private void OnCardLanded(Node card, bool isFirstCard)
    {
        card.MoveInto(Node, keepCanvasPosition: false);
        foreach (Node other in latestCards.Where(other => other.Parent == Node))
        {
            other.BringToFront(); // cards can land in any order, but the last cards of the list must lie in front
        }

        if (isFirstCard && !(SkipsOverlappingGlow && landingGlow.Active))
        {
            PlaySound("card_drop", SoundChannel.Interface);
            landingGlow.Active = true;
            landingGlow.Alpha = 0.55f;
            landingGlow.Scale = new(0.7f);
            landingGlow.ScaleTo(1, GlowSeconds).With(Ease.CubicOut);
            landingGlow.FadeOut(GlowSeconds);
        }
    }

    private void MoveLatestCardsToBackground()
    {
        Node[] previousCards = [.. latestCards];
        latestCards.Clear();
        if (previousCards.Length == 0)
        {
            return;
        }

        if (earlierCards.Count > 0 && EarlierCardTilt != 0)
        {
            TiltCards(earlierCards[^1], earlierCards.Count % 2 == 0 ? EarlierCardTilt : -EarlierCardTilt);
        }

        for (int i = previousCards.Length - 1; i >= 0; i--)
        {
            Node card = previousCards[i];
            card.MoveInto(Node, keepCanvasPosition: false);
            card.SendToBack();
            card.FlipAngle = 0;
            card.FlyTo(GetEarlierCardPosition(i, previousCards.Length), AnimationSeconds.PlayCard);
            CardView view = card.Get<CardView>();
            card.Animate("shade", view.ShadeStrength, 1, AnimationSeconds.PlayCard, strength => view.ShadeStrength = strength);
        }

        foreach (Node card in earlierCards.SelectMany(static cards => cards).Reverse())
        {
            card.SendToBack();
        }

        earlierCards.Add(previousCards);
        while (earlierCards.Count > 1 && CardCount > MaxCards)
        {
            Array.ForEach(earlierCards[0], static card => card.Destroy());
            earlierCards.RemoveAt(0);
        }
    }

    private void TiltCards(Node[] cards, float tilt)
    {
        CardPosition firstPosition = GetEarlierCardPosition(0, cards.Length);
        CardPosition lastPosition = GetEarlierCardPosition(cards.Length - 1, cards.Length);
        Vector2 centre = (firstPosition.Centre + lastPosition.Centre) / 2;
        Matrix3x2 rotation = Matrix3x2.CreateRotation(tilt * MathF.PI / 180, centre);
        for (int i = 0; i < cards.Length; i++)
        {
            CardPosition position = GetEarlierCardPosition(i, cards.Length);
            cards[i].FlyTo(position with { Centre = Vector2.Transform(position.Centre, rotation), Tilt = tilt }, AnimationSeconds.PlayCard);
        }
    }

    /// <summary>
    /// Removes all cards at the end of a round or match. Cards that are still flying land first and stay visible for a moment.
    /// </summary>
    public void Clear()
    {
        const double VisibleSeconds = 0.2;
        double fadeDelay = Math.Max(0, SecondsUntilCardsLand + VisibleSeconds);
        foreach (Node card in earlierCards.SelectMany(static cards => cards).Concat(latestCards))
        {
            card.FadeTo(0, AnimationSeconds.ClearTable).With(Ease.QuadIn, delay: fadeDelay).Then(card.Destroy);
        }

        earlierCards.Clear();
        latestCards.Clear();
    }
}
