using System.Numerics;

namespace Korval.CardTable;

/// <summary>Where a card lies: its middle on the canvas (from the lower left corner upwards), its scale and its tilt.</summary>
public readonly record struct CardPosition(Vector2 Centre, float Scale, float Tilt = 0)
{
    /// <summary>From the look's tables: left edge, top edge and width, from the upper left corner downwards.</summary>
    public static CardPosition At(float left, float top, float width, CardDeck? deck = null)
    {
        deck ??= CardDeck.Standard;
        float scale = width / deck.CardWidth;
        return new(new(left + width / 2, Host.CanvasHeight - top - deck.CardHeight * scale / 2), scale);
    }

    /// <summary>Cards side by side round a middle (from the upper left corner downwards), the later ones in front.</summary>
    public static CardPosition InRow(int index, int count, float centreX, float centreY, float cardWidth, float step) =>
        new(new(centreX + (index - (count - 1) / 2f) * step, Host.CanvasHeight - centreY), cardWidth / CardDeck.Standard.CardWidth);
}

/// <summary>Where the cards of a row lie, whatever its shape: each by its number among so many.</summary>
public delegate CardPosition CardLayout(int index, int count);

/// <summary>The rows of the look's tables. Others are a function of their own.</summary>
public static class CardLayouts
{
    /// <summary>From the first card on, each next one a step to the right (below 0: to the left).</summary>
    public static CardLayout StartingAt(float left, float top, float width, float step, CardDeck? deck = null) =>
        (index, _) => CardPosition.At(left + index * step, top, width, deck);

    /// <summary>Round a middle, so that the row grows to both sides.</summary>
    public static CardLayout CentredAt(float centreX, float top, float width, float step) =>
        (index, count) => CardPosition.At(centreX - ((count - 1) * step + width) / 2 + index * step, top, width);
}

public static class CardAnimations
{
    public static void SetCardPosition(this Node card, CardPosition position) =>
        (card.Position, card.Scale, card.Rotation) = (position.Centre, new(position.Scale), position.Tilt);

    /// <summary>Where a card is seen now.</summary>
    public static CardPosition GetCardPosition(this Node card) => new(card.Position, card.Scale.X, card.Rotation);

    /// <summary>Lets a card travel; where it is going by then no longer counts.</summary>
    public static Tween FlyTo(this Node card, CardPosition position, double seconds, double delay = 0)
    {
        card.ScaleTo(position.Scale, seconds).With(Ease.CubicOut, delay);
        card.RotateTo(position.Tilt, seconds).With(Ease.CubicOut, delay);
        return card.MoveTo(position.Centre, seconds).With(Ease.CubicOut, delay);
    }

    /// <summary>The table is cleared, and all that lay on it goes together.</summary>
    public static Tween FadeFromTable(this Node node) => node.FadeOut(AnimationSeconds.TableCleared).With(Ease.QuadIn);

    /// <summary>The same for a card: it is gone for the game, and fades only for the eye.</summary>
    public static void FadeAndDestroy(this Node card)
    {
        (card.AcceptsPointer, card.InputLocked) = (false, true);
        card.FadeFromTable().Then(card.Destroy);
    }

    /// <summary>A closed card shows its face on the way.</summary>
    public static void TurnFaceUp(this Node card, double delay = 0)
    {
        card.FlipAngle = 180;
        card.FlipTo(0, AnimationSeconds.FlipCard).With(Ease.QuadInOut, delay);
    }
}
