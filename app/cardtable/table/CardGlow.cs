/*
 * Draws a glow picture for each lit card and fades it in and out. Show replaces the set of lit
 * cards and enters new ones with strength 0, OnUpdate moves the strengths and drops finished
 * entries, and Draw paints what is left. The list can therefore hold cards that are no longer lit
 * but still fading.
 */
using SkiaSharp;

namespace Korval.CardTable;

/// <summary>A glow around a group of cards, but not between them. Place it behind the node that contains the cards.</summary>
public sealed class CardGlow : Component
{
    /// <summary>The pictures of the glow: gold for a winning hand, jade for a meld in a player's hand.</summary>
    public const string GoldPicture = "cards/under-glow", JadePicture = "table/under-meld";

    private const float GlowMargin = 14;
    private const double FadeSeconds = 0.2;
    private readonly List<(Node Card, float Strength)> glows = [];
    private HashSet<Node> litCards = [];
    private Raster? raster;

    public required string Picture { get; init; }

    public static Node MakeNode(string name, string picture) => new(name, Box.FillParent, new CardGlow { Picture = picture });

    /// <summary>Lights these cards, and no others.</summary>
    public void Show(IEnumerable<Node> cards)
    {
        litCards = [.. cards];
        foreach (Node card in litCards)
        {
            // A card that is still fading out keeps its entry, so it brightens again from its
            // present strength.
            if (!glows.Exists(glow => glow.Card == card))
            {
                glows.Add((card, 0));
            }
        }
    }

    protected override void OnUpdate(double seconds)
    {
        // A frame of 0.05 seconds gives a step of 0.25, so a full fade takes four such frames.
        float step = (float)(seconds / FadeSeconds);
        // Runs backwards because RemoveAt shifts only the entries behind i, which have been
        // handled already.
        for (int i = glows.Count - 1; i >= 0; i--)
        {
            (Node card, float strength) = glows[i];
            strength = Math.Min(1, strength + (litCards.Contains(card) ? step : -step));
            glows[i] = (card, strength);
            if (strength <= 0 || card.Destroyed)
            {
                glows.RemoveAt(i);
            }
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        CardDeck deck = CardDeck.Standard;
        float width = deck.CardWidth + 2 * GlowMargin;
        float height = deck.CardHeight + 2 * GlowMargin;
        foreach ((Node card, float strength) in glows)
        {
            if (card is { Destroyed: false, ActiveInTree: true })
            {
                Drawing glow = CardDrawing.CreateShadowOrGlow(Picture, deck.CardWidth, deck.CardHeight);
                raster = painter.Pictures.Get(raster, glow, width, height, painter.Scale * card.Scale.X);
                Canvas canvas = painter.Canvas;
                int saveCount = canvas.Save();
                // Card positions count upwards from the lower edge but the canvas counts
                // downwards, so Y is mirrored and the rotation changes its sign.
                canvas.Translate(card.X, Host.CanvasHeight - card.Y);
                canvas.RotateDegrees(-card.Rotation);
                canvas.Scale(card.Scale.X, card.Scale.Y);
                // Comes after rotation and scaling, so that the offset follows the card's tilt and
                // size.
                canvas.Translate(0, -card.Get<CardView>().OffsetY);
                painter.Draw(raster, SKRect.Create(-width / 2, -height / 2, width, height), alpha * strength * card.Alpha);
                canvas.RestoreToCount(saveCount);
            }
        }
    }
}
