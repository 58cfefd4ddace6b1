using System.Numerics;

namespace Korval.CardTable;

/// <summary>Where a card lies: its centre on the canvas, counted from the lower left corner, its scale and its tilt in degrees.</summary>
public readonly record struct CardPosition(Vector2 Centre, float Scale, float Tilt = 0)
{
    /// <summary>Returns the position of a card, given its width and the distances of its edges from the left and the top.</summary>
    public static CardPosition At(float left, float top, float cardWidth, CardDeck? deck = null)
    {
        deck ??= CardDeck.Standard;
        float scale = cardWidth / deck.CardWidth;
        return new(new(left + cardWidth / 2, Host.CanvasHeight - top - deck.CardHeight * scale / 2), scale);
    }

    /// <summary>Returns the position of a card in a row, given the row's centre, measured from the upper left corner.</summary>
    public static CardPosition InRow(int index, int count, float centreX, float centreY, float cardWidth, float spacing) =>
        new(new(centreX + (index - (count - 1) / 2f) * spacing, Host.CanvasHeight - centreY), cardWidth / CardDeck.Standard.CardWidth);
}

/// <summary>Returns the position of the card with this index in a row of this length.</summary>
public delegate CardPosition CardLayout(int index, int count);

/// <summary>The usual shapes of a row of cards.</summary>
public static class CardLayouts
{
    /// <summary>A row that starts with the first card's left edge. With a negative spacing it grows to the left.</summary>
    public static CardLayout StartingAt(float left, float top, float cardWidth, float spacing) =>
        (index, _) => CardPosition.At(left + index * spacing, top, cardWidth);

    /// <summary>A row that grows to both sides of a centre.</summary>
    public static CardLayout CentredAt(float centreX, float top, float cardWidth, float spacing) =>
        (index, count) => CardPosition.At(centreX - ((count - 1) * spacing + cardWidth) / 2 + index * spacing, top, cardWidth);
}

public static class CardAnimations
{
    public static void SetCardPosition(this Node card, CardPosition position)
    {
        card.Position = position.Centre;
        card.Scale = new(position.Scale);
        card.Rotation = position.Tilt;
    }

    /// <summary>Returns where the card is on the screen now, even if it is moving.</summary>
    public static CardPosition GetCardPosition(this Node card) => new(card.Position, card.Scale.X, card.Rotation);

    /// <summary>Moves a card to a position. This replaces a movement that is still running.</summary>
    public static Tween FlyTo(this Node card, CardPosition position, double seconds, double delay = 0)
    {
        card.ScaleTo(position.Scale, seconds).With(Ease.CubicOut, delay);
        card.RotateTo(position.Tilt, seconds).With(Ease.CubicOut, delay);
        return card.MoveTo(position.Centre, seconds).With(Ease.CubicOut, delay);
    }

    /// <summary>Fades out a node. This takes as long as clearing the table.</summary>
    public static Tween FadeFromTable(this Node node) => node.FadeOut(AnimationSeconds.ClearTable).With(Ease.QuadIn);

    /// <summary>Fades out a card and destroys it. The card takes no input from now on.</summary>
    public static void FadeAndDestroy(this Node card)
    {
        card.AcceptsPointer = false;
        card.InputLocked = true;
        card.FadeFromTable().Then(card.Destroy);
    }

    /// <summary>Shows the back of a card and then turns the card face up.</summary>
    public static void TurnFaceUp(this Node card, double delay = 0)
    {
        card.FlipAngle = 180;
        card.FlipTo(0, AnimationSeconds.FlipCard).With(Ease.QuadInOut, delay);
    }
}
