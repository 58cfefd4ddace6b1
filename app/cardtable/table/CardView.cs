using System.Numerics;
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>
/// A card. It has its deck's size and is scaled as a whole; it belongs into a node that covers the canvas, so that it keeps
/// its place when it moves from one such node to another.
/// </summary>
public sealed class CardView : Component
{
    private Raster? face, litFace, back, litBack, markRaster, shadeRaster;

    public CardDeck Deck { get; private init; } = CardDeck.Standard;

    /// <summary>Which card it is; <see cref="Cards.FaceDownCard"/> shows its back on both sides.</summary>
    public int Code
    {
        get;
        set
        {
            field = value;
            (face, litFace) = (null, null);
        }
    } = Cards.FaceDownCard;

    /// <summary>Chosen or winning: a gold edge, lit from below. From 0 to 1, as the others.</summary>
    public float GlowStrength { get; set; }

    /// <summary>The card on which another one would land.</summary>
    public float MarkStrength { get; set; }

    /// <summary>Passed and no longer in play.</summary>
    public float ShadeStrength { get; set; }

    /// <summary>It is seen so far above its place, while it can still be pressed there.</summary>
    public float OffsetY { get; set; }

    public static Node Make(int code, CardPosition position, CardDeck? deck = null, params ReadOnlySpan<Part> parts)
    {
        deck ??= CardDeck.Standard;
        Node node = new("card") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(deck.CardWidth, deck.CardHeight) };
        node.Add(new CardView { Code = code, Deck = deck });
        node.Add(parts);
        node.SetCardPosition(position);
        return node;
    }

    /// <summary>Others count now, or none does any more.</summary>
    public void ShadeTo(float strength, double seconds = 0.2) => Node.Animate("shade", () => ShadeStrength, strength, seconds, to => ShadeStrength = to);

    public void GlowTo(float strength, double seconds = AnimationSeconds.SelectCard) => Node.Animate("glow", () => GlowStrength, strength, seconds, to => GlowStrength = to);

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        int saved = OffsetY == 0 ? -1 : canvas.Save();
        canvas.Translate(0, -OffsetY);
        bool showsBack = Node.ShowsBack;
        int seen = showsBack ? Cards.FaceDownCard : Code;
        if (GlowStrength < 1)
        {
            Paint(ref showsBack ? ref back : ref face, Deck.GetDrawing(seen, lit: false), alpha);
        }

        Paint(ref showsBack ? ref litBack : ref litFace, Deck.GetDrawing(seen, lit: true), alpha * GlowStrength);
        Paint(ref markRaster, Deck.MarkDrawing, alpha * MarkStrength);
        Paint(ref shadeRaster, Deck.ShadeDrawing, alpha * ShadeStrength);
        if (saved >= 0)
        {
            canvas.RestoreToCount(saved);
        }

        void Paint(ref Raster? raster, Drawing drawing, float strength)
        {
            if (strength > 0)
            {
                raster = painter.Pictures.Get(raster, drawing, box.Width, box.Height, painter.Scale);
                painter.Draw(raster, box, strength);
            }
        }
    }
}
