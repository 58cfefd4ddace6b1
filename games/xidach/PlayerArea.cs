using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>What lies on the table for one player: their cards, the value of the hand and the bet.</summary>
internal sealed class PlayerArea(CardRow cards, HandPoints points, Bet bet)
{
    private static readonly CardPosition deckPosition = CardPosition.At(804, 444, 90);

    public CardRow Cards => cards;
    public HandPoints Points => points;
    public Bet Bet => bet;

    /// <summary>The value of the hand; null while it is hidden.</summary>
    public ReportedHand? Hand { get; private set; }

    /// <summary>Whether the player cannot draw any more.</summary>
    public bool HasFinished { get; private set; }

    public void SetHand(ReportedHand? hand)
    {
        Hand = hand;
        points.Show(hand);
    }

    /// <summary>Shows at the player's seat that they cannot draw any more.</summary>
    public void FinishDrawing(TextTag statusTag)
    {
        HasFinished = true;
        statusTag.Show("XONG", TagColour.Jade);
        statusTag.Node.Scale = new(5);
        statusTag.Node.ScaleTo(1, 0.7).With(Ease.BounceOut);
    }

    // ---- cards (dealing and drawing return how long the cards move)

    public double Deal(IReadOnlyList<int> codes, bool immediately)
    {
        const double DealSeconds = 0.4;
        if (immediately)
        {
            cards.PlaceCards(codes);
            return 0;
        }

        cards.Add(codes, static _ => deckPosition, turnsFaceUp: true, DealSeconds);
        return DealSeconds;
    }

    public double Draw(int code)
    {
        cards.Add(code, deckPosition, turnsFaceUp: true);
        cards.PlaySound("card_drop", SoundChannel.Interface);
        return AnimationSeconds.PlayCard;
    }

    /// <summary>
    /// Draws a card that everybody is waiting for. It flies in face down on a curve, slowly lifts an edge, and then turns over. The more
    /// points the player has, the longer this takes.
    /// </summary>
    public double DrawSlowly(int code, Node flyingCardLayer)
    {
        const double FlySeconds = 0.5, LandSeconds = 0.2;
        double hiddenSeconds = FlySeconds + Math.Clamp(0.05 * ((Hand?.Total ?? 0) - 11), 0, 0.4);
        cards.Add(code, deckPosition, turnsFaceUp: true);
        cards.UntilDestroyed.Run(MoveSlowly(cards.Cards[^1], cards.Layout(cards.Count - 1, cards.Count)));
        return hiddenSeconds + LandSeconds;

        IEnumerator<Wait> MoveSlowly(Node card, CardPosition targetPosition)
        {
            CardView view = card.Get<CardView>();
            card.StopTweens();
            card.FlipAngle = 180;
            card.MoveInto(flyingCardLayer, keepCanvasPosition: false);
            card.MoveXTo(targetPosition.Centre.X, FlySeconds).With(Ease.CubicOut);
            card.MoveYTo(float.Lerp(deckPosition.Centre.Y, targetPosition.Centre.Y, 0.37f), FlySeconds).With(Ease.QuadInOut);
            card.ScaleTo(1.14f * targetPosition.Scale, FlySeconds).With(Ease.CubicOut);
            card.RotateTo(-9, FlySeconds).With(Ease.CubicOut);
            card.FlipTo(132, hiddenSeconds).With(Ease.QuadIn);
            view.GlowTo(1, FlySeconds);
            cards.PlaySound("card_start", SoundChannel.Interface);
            yield return hiddenSeconds;

            if (card.Destroyed)
            {
                yield break;
            }

            card.MoveInto(cards.Node, keepCanvasPosition: false);
            card.SiblingIndex = cards.IsFirstCardInFront ? 0 : int.MaxValue;
            card.FlyTo(targetPosition, LandSeconds);
            card.FlipTo(0, LandSeconds).With(Ease.CubicOut);
            view.GlowTo(0, 2 * LandSeconds);
            cards.PlaySound("card_drop", SoundChannel.Interface);
        }
    }

    /// <summary>Turns over the cards that are still face-down.</summary>
    public void Reveal(IReadOnlyList<int> codes)
    {
        if (cards.Codes.Contains(CardTable.Cards.FaceDownCard))
        {
            cards.PlaySound("card_drop", SoundChannel.Interface);
        }

        cards.Reveal(codes);
    }

    // ---- end of a match

    /// <summary>Raises the cards, the points and the bet.</summary>
    public void HighlightWin()
    {
        Vector2 labelOffset = new(0, 14);
        cards.Highlight(cards.Codes);
        points.Node.AnimateDrawOffset(labelOffset, AnimationSeconds.SelectCard);
        bet.Node.AnimateDrawOffset(labelOffset, AnimationSeconds.SelectCard);
    }

    public void ClearHand()
    {
        cards.Clear();
        SetHand(null);
        HasFinished = false;
        points.Node.DrawOffset = default;
    }

    public void ClearBet()
    {
        bet.Clear();
        bet.Node.DrawOffset = default;
    }
}
