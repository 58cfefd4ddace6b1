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
    private readonly List<PlayedCard> latestCards = [];
    private readonly List<PlayedCard[]> earlierCards = []; // the cards of each earlier turn, oldest first
    private double landingTime;

    /// <summary>A card and the position where it lies or will land.</summary>
    private sealed record PlayedCard(Node Node, CardPosition Position);

    /// <summary>A glow in the centre of the table that flashes when cards land.</summary>
    internal Node landingGlow = null!;

    /// <summary>The layer above all others that holds flying cards until they land.</summary>
    public Node FlyingCardLayer { get; set; } = null!;

    public int CardCount => latestCards.Count + earlierCards.Sum(static cards => cards.Length);

    /// <summary>Seconds until the latest cards have landed; negative afterwards.</summary>
    public double SecondsUntilCardsLand => landingTime - Host.Now;

    /// <summary>Returns the positions of cards that are played together.</summary>
    protected virtual CardPosition[] Arrange(int count) =>
        [.. Enumerable.Range(0, count).Select(index => CardPosition.InRow(index, count, 853, 444, 125, 77.5f))];

    /// <summary>Returns the position to which a card moves when the next cards are played.</summary>
    /// <param name="latestPosition">Its position until then.</param>
    protected virtual CardPosition MoveBack(CardPosition latestPosition, int index, int count) =>
        CardPosition.InRow(index, count, 853, 326, 80, 49.6f);

    /// <summary>The angle in degrees by which earlier cards are tilted, so that newer cards do not hide them completely.</summary>
    protected virtual float EarlierCardTilt => 6;

    /// <summary>Whether cards that land while the glow of earlier cards is still visible get neither a glow nor a landing sound.</summary>
    protected virtual bool SkipsOverlappingGlow => false;

    /// <summary>
    /// Returns the position to which the player's own cards rise before they fly to the centre, or null if they fly there directly.
    /// </summary>
    protected virtual CardPosition? GetLiftedPosition(CardPosition handPosition) => null;

    /// <summary>Shows cards that were already on the table when the player opened it.</summary>
    public void PlaceCards(IReadOnlyList<int> codes)
    {
        foreach ((int code, CardPosition position) in codes.Zip(Arrange(codes.Count)))
        {
            Node card = CardView.MakeNode(code, position);
            Node.Add(card);
            latestCards.Add(new(card, position));
        }
    }

    /// <summary>
    /// Moves the previous cards back and lets the new cards fly to the centre. A card without a start position is not shown.
    /// </summary>
    /// <param name="turnsFaceUp">Whether the cards were face down and turn over in flight.</param>
    public void Play(IReadOnlyList<int> codes, IReadOnlyList<CardPosition?> startPositions, bool turnsFaceUp)
    {
        MoveLatestCardsBack();
        landingTime = Host.Now + AnimationSeconds.PlayCard + (codes.Count - 1) * CardDelaySeconds;
        CardPosition[] positions = Arrange(codes.Count);
        for (int i = 0; i < codes.Count; i++)
        {
            if (startPositions[i] is { } startPosition)
            {
                PlayedCard card = new(CardView.MakeNode(codes[i], startPosition), positions[i]);
                FlyingCardLayer.Add(card.Node);
                latestCards.Add(card);
                LetCardFly(card, startPosition, i * CardDelaySeconds, turnsFaceUp);
            }
        }
    }

    private void LetCardFly(PlayedCard card, CardPosition startPosition, double delay, bool turnsFaceUp)
    {
        const double RiseSeconds = 0.12;
        bool isFirstCard = latestCards.Count == 1;
        if (!turnsFaceUp && GetLiftedPosition(startPosition) is { } liftedPosition)
        {
            card.Node.FlyTo(liftedPosition, RiseSeconds, delay).Then(() =>
                card.Node.FlyTo(card.Position, AnimationSeconds.PlayCard - RiseSeconds).Then(() => OnCardLanded(card.Node, isFirstCard)));
            return;
        }

        card.Node.FlyTo(card.Position, AnimationSeconds.PlayCard, delay).Then(() => OnCardLanded(card.Node, isFirstCard));
        if (turnsFaceUp)
        {
            card.Node.TurnFaceUp(delay);
        }
    }

    private void OnCardLanded(Node card, bool isFirstCard)
    {
        card.MoveInto(Node, keepCanvasPosition: false);
        foreach (PlayedCard other in latestCards.Where(other => other.Node.Parent == Node))
        {
            other.Node.BringToFront(); // cards can land in any order, but the last cards of the list must lie in front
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

    private void MoveLatestCardsBack()
    {
        if (latestCards.Count == 0)
        {
            return;
        }

        if (earlierCards.Count > 0 && EarlierCardTilt != 0)
        {
            Tilt(earlierCards[^1], earlierCards.Count % 2 == 0 ? EarlierCardTilt : -EarlierCardTilt);
        }

        PlayedCard[] cards =
            [.. latestCards.Select((card, i) => card with { Position = MoveBack(card.Position, i, latestCards.Count) })];
        latestCards.Clear();
        foreach ((Node card, CardPosition position) in cards.Reverse())
        {
            card.MoveInto(Node, keepCanvasPosition: false);
            card.SendToBack();
            card.FlipAngle = 0;
            card.FlyTo(position, AnimationSeconds.PlayCard);
            CardView view = card.Get<CardView>();
            card.Animate("shade", view.ShadeStrength, 1, AnimationSeconds.PlayCard, strength => view.ShadeStrength = strength);
        }

        foreach (PlayedCard card in earlierCards.SelectMany(static cards => cards).Reverse())
        {
            card.Node.SendToBack();
        }

        earlierCards.Add(cards);
        while (earlierCards.Count > 1 && CardCount > MaxCards)
        {
            Array.ForEach(earlierCards[0], static card => card.Node.Destroy());
            earlierCards.RemoveAt(0);
        }
    }

    private static void Tilt(PlayedCard[] cards, float tilt)
    {
        Vector2 centre = (cards[0].Position.Centre + cards[^1].Position.Centre) / 2;
        Matrix3x2 rotation = Matrix3x2.CreateRotation(tilt * MathF.PI / 180, centre);
        foreach ((Node card, CardPosition position) in cards)
        {
            card.FlyTo(position with { Centre = Vector2.Transform(position.Centre, rotation), Tilt = tilt }, AnimationSeconds.PlayCard);
        }
    }

    /// <summary>
    /// Removes all cards at the end of a round or match. Cards that are still flying land first and stay visible for a moment.
    /// </summary>
    public void Clear()
    {
        const double VisibleSeconds = 0.2;
        double fadeDelay = Math.Max(0, SecondsUntilCardsLand + VisibleSeconds);
        foreach (PlayedCard card in earlierCards.SelectMany(static cards => cards).Concat(latestCards))
        {
            card.Node.FadeTo(0, AnimationSeconds.ClearTable).With(Ease.QuadIn, delay: fadeDelay).Then(card.Node.Destroy);
        }

        earlierCards.Clear();
        latestCards.Clear();
    }
}
