using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The centre of the table: the latest play, which the next player has to beat, and the earlier plays of the round behind it.</summary>
internal class PlayArea : Component
{
    private const double CardDelaySeconds = 0.02, FlashSeconds = 0.4;
    private const int MaxCards = 60; // more than a deck has, in case the server sends too many
    private readonly List<Node> latestPlay = [];
    private readonly List<Node[]> earlierPlays = []; // oldest first
    private double landTime;

    /// <summary>A glow in the centre of the table that flashes when a play lands.</summary>
    internal Node flash = null!;

    /// <summary>The layer above all others that holds flying cards until they land.</summary>
    public Node TopLayer { get; set; } = null!;

    public int CardCount => latestPlay.Count + earlierPlays.Sum(static play => play.Length);

    /// <summary>Seconds until the latest play has landed; negative afterwards.</summary>
    public double SecondsUntilLanded => landTime - Host.Now;

    protected virtual CardPosition GetLatestPlayPosition(int index, int count) => CardPosition.InRow(index, count, 853, 444, 125, 77.5f);
    protected virtual CardPosition GetEarlierPlayPosition(int index, int count) => CardPosition.InRow(index, count, 853, 326, 80, 49.6f);

    /// <summary>The angle in degrees by which earlier plays are tilted, so that newer plays do not hide them completely.</summary>
    protected virtual float EarlierPlayTilt => 6;

    /// <summary>If true, a play that lands while the glow of another play is still visible has no glow and no landing sound.</summary>
    protected virtual bool SkipsOverlappingFlash => false;

    /// <summary>Returns the position to which the player's own cards rise before they fly to the centre, or null if they fly there directly.</summary>
    protected virtual CardPosition? GetLiftedPosition(CardPosition handPosition) => null;

    /// <summary>Shows cards that were already on the table when the player opened it.</summary>
    public void PlaceCards(IReadOnlyList<int> cards)
    {
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = CardView.MakeNode(cards[i], GetLatestPlayPosition(i, cards.Count));
            Node.Add(card);
            latestPlay.Add(card);
        }
    }

    /// <summary>Moves the previous play back and lets the new one fly to the centre. A card without a start position is not shown.</summary>
    /// <param name="turnOver">Whether the cards were face down and turn over in flight.</param>
    public void Play(IReadOnlyList<int> cards, IReadOnlyList<CardPosition?> startPositions, bool turnOver)
    {
        const double RiseSeconds = 0.12;
        PushLatestPlayBack();
        landTime = Host.Now + AnimationSeconds.PlayCard + (cards.Count - 1) * CardDelaySeconds;
        for (int i = 0; i < cards.Count; i++)
        {
            if (startPositions[i] is not { } startPosition)
            {
                continue;
            }

            Node card = CardView.MakeNode(cards[i], startPosition);
            TopLayer.Add(card);
            latestPlay.Add(card);
            bool isFirstCard = latestPlay.Count == 1;
            CardPosition endPosition = GetLatestPlayPosition(i, cards.Count);
            double delay = i * CardDelaySeconds;
            if (!turnOver && GetLiftedPosition(startPosition) is { } liftedPosition)
            {
                card.FlyTo(liftedPosition, RiseSeconds, delay).Then(() => card.FlyTo(endPosition, AnimationSeconds.PlayCard - RiseSeconds).Then(() => LandCard(card, isFirstCard)));
                continue;
            }

            card.FlyTo(endPosition, AnimationSeconds.PlayCard, delay).Then(() => LandCard(card, isFirstCard));
            if (turnOver)
            {
                card.TurnFaceUp(delay);
            }
        }
    }

    private void LandCard(Node card, bool isFirstCard)
    {
        card.MoveInto(Node, keepCanvasPosition: false);
        foreach (Node other in latestPlay.Where(other => other.Parent == Node))
        {
            other.BringToFront(); // cards can land in any order, but later cards of a play lie in front
        }

        if (isFirstCard && !(SkipsOverlappingFlash && flash.Active))
        {
            PlaySound("card_drop", SoundChannel.Interface);
            flash.Active = true;
            (flash.Alpha, flash.Scale) = (0.55f, new(0.7f));
            flash.ScaleTo(1, FlashSeconds).With(Ease.CubicOut);
            flash.FadeOut(FlashSeconds);
        }
    }

    private void PushLatestPlayBack()
    {
        Node[] previousPlay = [.. latestPlay];
        latestPlay.Clear();
        if (previousPlay.Length == 0)
        {
            return;
        }

        if (earlierPlays.Count > 0 && EarlierPlayTilt != 0)
        {
            TiltPlay(earlierPlays[^1], earlierPlays.Count % 2 == 0 ? EarlierPlayTilt : -EarlierPlayTilt);
        }

        for (int i = previousPlay.Length - 1; i >= 0; i--)
        {
            Node card = previousPlay[i];
            card.MoveInto(Node, keepCanvasPosition: false);
            card.SendToBack();
            card.FlipAngle = 0;
            card.FlyTo(GetEarlierPlayPosition(i, previousPlay.Length), AnimationSeconds.PlayCard);
            CardView view = card.Get<CardView>();
            card.Animate("shade", view.ShadeStrength, 1, AnimationSeconds.PlayCard, strength => view.ShadeStrength = strength);
        }

        foreach (Node card in earlierPlays.SelectMany(static play => play).Reverse())
        {
            card.SendToBack();
        }

        earlierPlays.Add(previousPlay);
        while (earlierPlays.Count > 1 && CardCount > MaxCards)
        {
            Array.ForEach(earlierPlays[0], static card => card.Destroy());
            earlierPlays.RemoveAt(0);
        }
    }

    private void TiltPlay(Node[] play, float tilt)
    {
        Vector2 centre = (GetEarlierPlayPosition(0, play.Length).Centre + GetEarlierPlayPosition(play.Length - 1, play.Length).Centre) / 2;
        Matrix3x2 rotation = Matrix3x2.CreateRotation(tilt * MathF.PI / 180, centre);
        for (int i = 0; i < play.Length; i++)
        {
            CardPosition position = GetEarlierPlayPosition(i, play.Length);
            play[i].FlyTo(position with { Centre = Vector2.Transform(position.Centre, rotation), Tilt = tilt }, AnimationSeconds.PlayCard);
        }
    }

    /// <summary>Removes all cards at the end of a round or match. A play that is still flying lands first and stays visible for a moment.</summary>
    public void Clear()
    {
        const double VisibleSeconds = 0.2;
        double fadeDelay = Math.Max(0, SecondsUntilLanded + VisibleSeconds);
        foreach (Node card in earlierPlays.SelectMany(static play => play).Concat(latestPlay))
        {
            card.FadeTo(0, AnimationSeconds.ClearTable).With(Ease.QuadIn, delay: fadeDelay).Then(card.Destroy);
        }

        earlierPlays.Clear();
        latestPlay.Clear();
    }
}
