using System.Numerics;
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>
/// A card. Its node has the size of the deck's cards and is scaled as a whole. The parent node must cover the canvas, so that
/// the card keeps its position when it moves to another parent.
/// </summary>
public sealed class CardView : Component
{
    private Raster? face, litFace, back, litBack, focusMarkRaster, shadeRaster;

    private CardDeck Deck { get; init; } = CardDeck.Standard;

    /// <summary>The code of the card. <see cref="Cards.FaceDownCard"/> shows the back on both sides.</summary>
    public int Code
    {
        get;
        set
        {
            field = value;
            face = null;
            litFace = null;
        }
    } = Cards.FaceDownCard;

    /// <summary>How strongly the card glows, from 0 to 1.</summary>
    public float GlowStrength { get; set; }

    /// <summary>The strength of the mark on a card that has the focus or would be swapped with a dragged card, from 0 to 1.</summary>
    public float FocusMarkStrength { get; set; }

    /// <summary>How much the card is darkened, from 0 to 1.</summary>
    public float ShadeStrength { get; set; }

    /// <summary>How far above its position the card is drawn. It can still be clicked at its position.</summary>
    public float OffsetY { get; set; }

    public static Node MakeNode(int code, CardPosition position, CardDeck? deck = null, params ReadOnlySpan<NodeOrComponent> parts)
    {
        deck ??= CardDeck.Standard;
        Node node = new("card") { AnchorMin = Vector2.Zero, AnchorMax = Vector2.Zero, Size = new(deck.CardWidth, deck.CardHeight) };
        node.Add(new CardView { Code = code, Deck = deck });
        node.Add(parts);
        node.SetCardPosition(position);
        return node;
    }

    /// <summary>Darkens the card. A strength of 0 makes it bright again.</summary>
    public void ShadeTo(float strength, double seconds = 0.2) =>
        Node.Animate("shade", () => ShadeStrength, strength, seconds, value => ShadeStrength = value);

    public void GlowTo(float strength, double seconds = AnimationSeconds.SelectCard) =>
        Node.Animate("glow", () => GlowStrength, strength, seconds, value => GlowStrength = value);

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Canvas canvas = painter.Canvas;
        int saveCount = OffsetY == 0 ? -1 : canvas.Save();
        canvas.Translate(0, -OffsetY);
        bool showsBack = Node.ShowsBack;
        int shownCode = showsBack ? Cards.FaceDownCard : Code;
        if (GlowStrength < 1)
        {
            Paint(ref showsBack ? ref back : ref face, Deck.GetDrawing(shownCode, isLit: false), alpha);
        }

        Paint(ref showsBack ? ref litBack : ref litFace, Deck.GetDrawing(shownCode, isLit: true), alpha * GlowStrength);
        Paint(ref focusMarkRaster, Deck.FocusMarkDrawing, alpha * FocusMarkStrength);
        Paint(ref shadeRaster, Deck.ShadeDrawing, alpha * ShadeStrength);
        if (saveCount >= 0)
        {
            canvas.RestoreToCount(saveCount);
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
