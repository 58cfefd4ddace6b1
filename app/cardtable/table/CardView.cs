using System.Numerics;
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>The 52 cards by their codes: suit × 13 + rank, from the ace of spades to the king of hearts.</summary>
public static class Cards
{
    public const int Count = 52;

    /// <summary>For a card that nobody may see.</summary>
    public const int Hidden = 52;

    private static readonly string[] suits = ["spade", "club", "diamond", "heart"];
    private static readonly string[] ranks = ["a", "2", "3", "4", "5", "6", "7", "8", "9", "10", "j", "q", "k"];

    private static readonly CardDrawing[] plain = [.. Enumerable.Range(0, Count + 1).Select(code => new CardDrawing(Picture(code), Lit: false))];
    private static readonly CardDrawing[] lit = [.. plain.Select(card => card with { Lit = true })];

    /// <summary>The name of a card's picture; its back for a code that is none.</summary>
    public static string Picture(int code) => code is >= 0 and < Count ? $"cards/{suits[code / 13]}-{ranks[code % 13]}" : "cards/back";

    internal static CardDrawing Of(int code, bool lit) => (lit ? Cards.lit : plain)[code is >= 0 and < Count ? code : Hidden];

    /// <summary>Has the pictures made before the first deal, at the size of a hand card and at that of a played one.</summary>
    public static void Prepare(Host host)
    {
        foreach (CardDrawing card in plain)
        {
            host.Pictures.Prepare(card, CardView.Width, CardView.Height, 1.46f);
            host.Pictures.Prepare(card, CardView.Width, CardView.Height, card == plain[Hidden] ? 0.62f : 1.25f);
        }
    }
}

/// <summary>
/// A card with what lies under it in one picture, for a table shows dozens: its shadow, or the light and the gold edge of one
/// that is chosen.
/// </summary>
internal sealed record CardDrawing(string Name, bool Lit) : Drawing
{
    private const float Around = 14, WholePixels = 20 / 1.46f; // so that a card in the hand stays sharp
    private static readonly ArtDrawing shadow = new("cards/under-shadow"), glow = new("cards/under-glow");

    public override float Margin => WholePixels;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        int saved = canvas.Save();
        canvas.Translate(-Around, -Around);
        (Lit ? glow : shadow).Paint(canvas, width + 2 * Around, height + 2 * Around, tools);
        canvas.RestoreToCount(saved);
        canvas.Save();
        new ArtDrawing(Name).Paint(canvas, width, height, tools);
        canvas.RestoreToCount(saved);
        if (Lit)
        {
            canvas.RoundLine(new SKRect(-0.2f, -0.2f, width + 0.2f, height + 0.2f), 9.2f, "#F5A525 #E8901A", 3.6f);
        }
    }
}

/// <summary>Where a card lies: its middle on the canvas (from the lower left corner upwards), its size and its tilt.</summary>
public readonly record struct CardPlace(Vector2 Middle, float Scale, float Tilt = 0)
{
    /// <summary>From the look's tables: left edge, top edge and width, from the upper left corner downwards.</summary>
    public static CardPlace At(float left, float top, float width) =>
        new(new(left + width / 2, Host.CanvasHeight - top - 0.7f * width), width / CardView.Width);

    /// <summary>Cards side by side round a middle (from the upper left corner downwards), the later ones in front.</summary>
    public static CardPlace InRow(int index, int count, float middleX, float middleY, float width, float step) =>
        new(new(middleX + (index - (count - 1) / 2f) * step, Host.CanvasHeight - middleY), width / CardView.Width);
}

/// <summary>
/// A card. It is 100 x 140 units large and is scaled as a whole; it belongs into a node that covers the canvas, so that it
/// keeps its place when it moves from one such node to another.
/// </summary>
public sealed class CardView : Component
{
    public const float Width = 100, Height = 140;
    private static readonly ArtDrawing mark = new("cards/glow"), shade = new("cards/shade");
    private static readonly SKRect whole = new(0, 0, Width, Height);
    private Raster? face, litFace, back, litBack, marked, shaded;

    /// <summary>Which card it is; <see cref="Cards.Hidden"/> shows its back on both sides.</summary>
    public int Code
    {
        get;
        set
        {
            field = value;
            (face, litFace) = (null, null);
        }
    } = Cards.Hidden;

    /// <summary>Chosen or winning: a gold edge, lit from below. From 0 to 1, as the others.</summary>
    public float Glow { get; set; }

    /// <summary>The card on which another one would land.</summary>
    public float Mark { get; set; }

    /// <summary>Passed and no longer in play.</summary>
    public float Shade { get; set; }

    /// <summary>It is seen so far above its place, while it can still be pressed there.</summary>
    public float Lift { get; set; }

    public static Node Make(int code, CardPlace place, params ReadOnlySpan<Part> parts)
    {
        Node node = new("card") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(Width, Height) };
        node.Add(new CardView { Code = code });
        node.Add(parts);
        node.Put(place);
        return node;
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        SKCanvas canvas = painter.Canvas;
        int saved = Lift == 0 ? -1 : canvas.Save();
        canvas.Translate(0, -Lift);
        bool showsBack = Node.ShowsBack;
        int seen = showsBack ? Cards.Hidden : Code;
        if (Glow < 1)
        {
            Paint(ref showsBack ? ref back : ref face, Cards.Of(seen, lit: false), alpha);
        }

        Paint(ref showsBack ? ref litBack : ref litFace, Cards.Of(seen, lit: true), alpha * Glow);
        Paint(ref marked, mark, alpha * Mark);
        Paint(ref shaded, shade, alpha * Shade);
        if (saved >= 0)
        {
            canvas.RestoreToCount(saved);
        }

        void Paint(ref Raster? raster, Drawing drawing, float strength)
        {
            if (strength > 0)
            {
                raster = painter.Pictures.Get(raster, drawing, Width, Height, painter.Scale);
                painter.Draw(raster, whole, strength);
            }
        }
    }
}

public static class CardMoves
{
    public static void Put(this Node card, CardPlace place) =>
        (card.Position, card.Scale, card.Rotation) = (place.Middle, new(place.Scale), place.Tilt);

    /// <summary>Lets a card travel; where it is going by then no longer counts.</summary>
    public static Tween FlyTo(this Node card, CardPlace place, double seconds, double delay = 0)
    {
        card.ScaleTo(place.Scale, seconds).With(Ease.CubicOut, delay);
        card.RotateTo(place.Tilt, seconds).With(Ease.CubicOut, delay);
        return card.MoveTo(place.Middle, seconds).With(Ease.CubicOut, delay);
    }
}
