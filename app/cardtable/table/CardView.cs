using System.Numerics;
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>
/// A card. It has its deck's size and is scaled as a whole; it belongs into a node that covers the canvas, so that it keeps
/// its place when it moves from one such node to another.
/// </summary>
public sealed class CardView : Component
{
    private Raster? face, litFace, back, litBack, marked, shaded;

    public CardDeck Deck { get; private init; } = CardDeck.Playing;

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

    public static Node Make(int code, CardPlace place, CardDeck? deck = null, params ReadOnlySpan<Part> parts)
    {
        deck ??= CardDeck.Playing;
        Node node = new("card") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(deck.Width, deck.Height) };
        node.Add(new CardView { Code = code, Deck = deck });
        node.Add(parts);
        node.Put(place);
        return node;
    }

    /// <summary>Others count now, or none does any more.</summary>
    public void ShadeTo(float strength, double seconds = 0.2) => Node.Animate("shade", () => Shade, strength, seconds, to => Shade = to);

    public void GlowTo(float strength, double seconds = Motion.ChooseCard) => Node.Animate("glow", () => Glow, strength, seconds, to => Glow = to);

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        int saved = Lift == 0 ? -1 : canvas.Save();
        canvas.Translate(0, -Lift);
        bool showsBack = Node.ShowsBack;
        int seen = showsBack ? Cards.Hidden : Code;
        if (Glow < 1)
        {
            Paint(ref showsBack ? ref back : ref face, Deck.Of(seen, lit: false), alpha);
        }

        Paint(ref showsBack ? ref litBack : ref litFace, Deck.Of(seen, lit: true), alpha * Glow);
        Paint(ref marked, Deck.Mark, alpha * Mark);
        Paint(ref shaded, Deck.Shade, alpha * Shade);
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
