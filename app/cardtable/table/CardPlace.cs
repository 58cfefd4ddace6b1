using System.Numerics;

namespace Korval.CardTable;

/// <summary>Where a card lies: its middle on the canvas (from the lower left corner upwards), its scale and its tilt.</summary>
public readonly record struct CardPlace(Vector2 Middle, float Scale, float Tilt = 0)
{
    /// <summary>From the look's tables: left edge, top edge and width, from the upper left corner downwards.</summary>
    public static CardPlace At(float left, float top, float width, CardDeck? deck = null)
    {
        deck ??= CardDeck.Playing;
        float scale = width / deck.Width;
        return new(new(left + width / 2, Host.CanvasHeight - top - deck.Height * scale / 2), scale);
    }

    /// <summary>Cards side by side round a middle (from the upper left corner downwards), the later ones in front.</summary>
    public static CardPlace InRow(int index, int count, float middleX, float middleY, float width, float step) =>
        new(new(middleX + (index - (count - 1) / 2f) * step, Host.CanvasHeight - middleY), width / CardDeck.Playing.Width);
}

/// <summary>Where the cards of a row lie, whatever its shape: each by its number among so many.</summary>
public delegate CardPlace CardPlaces(int index, int count);

/// <summary>The rows of the look's tables. Others are a function of their own.</summary>
public static class Rows
{
    /// <summary>From the first card on, each next one a step to the right (below 0: to the left).</summary>
    public static CardPlaces From(float left, float top, float width, float step, CardDeck? deck = null) =>
        (index, _) => CardPlace.At(left + index * step, top, width, deck);

    /// <summary>Round a middle, so that the row grows to both sides.</summary>
    public static CardPlaces Round(float middle, float top, float width, float step) =>
        (index, count) => CardPlace.At(middle - ((count - 1) * step + width) / 2 + index * step, top, width);
}

public static class CardMoves
{
    public static void Put(this Node card, CardPlace place) =>
        (card.Position, card.Scale, card.Rotation) = (place.Middle, new(place.Scale), place.Tilt);

    /// <summary>Where a card is seen now.</summary>
    public static CardPlace Place(this Node card) => new(card.Position, card.Scale.X, card.Rotation);

    /// <summary>Lets a card travel; where it is going by then no longer counts.</summary>
    public static Tween FlyTo(this Node card, CardPlace place, double seconds, double delay = 0)
    {
        card.ScaleTo(place.Scale, seconds).With(Ease.CubicOut, delay);
        card.RotateTo(place.Tilt, seconds).With(Ease.CubicOut, delay);
        return card.MoveTo(place.Middle, seconds).With(Ease.CubicOut, delay);
    }

    /// <summary>The table is cleared, and all that lay on it goes together.</summary>
    public static Tween FadeFromTable(this Node node) => node.FadeAway(Motion.TableCleared).With(Ease.QuadIn);

    /// <summary>The same for a card: it is gone for the game, and fades only for the eye.</summary>
    public static void Dissolve(this Node card)
    {
        (card.TakesHits, card.Locked) = (false, true);
        card.FadeFromTable().Then(card.Destroy);
    }

    /// <summary>A closed card shows its face on the way.</summary>
    public static void TurnOver(this Node card, double delay = 0)
    {
        card.Turn = 180;
        card.TurnTo(0, Motion.TurnCard).With(Ease.QuadInOut, delay);
    }
}
