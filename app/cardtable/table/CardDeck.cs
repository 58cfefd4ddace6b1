using SkiaSharp;

namespace Korval.CardTable;

/// <summary>The cards of a game: their size, their pictures by code, and their back for every other code.</summary>
public sealed class CardDeck
{
    /// <summary>The 52 cards that most games are played with.</summary>
    public static readonly CardDeck Playing = new(100, 140, 9, "cards/back", [.. Enumerable.Range(0, Cards.Count).Select(Cards.Picture)]);

    private readonly CardDrawing[] plain, lit;

    /// <param name="width">Of a card at scale 1.</param>
    /// <param name="height">Of the same card.</param>
    /// <param name="corner">The radius of its corners.</param>
    /// <param name="back">The picture of its back.</param>
    /// <param name="faces">The pictures by code, from 0 on.</param>
    public CardDeck(float width, float height, float corner, string back, IReadOnlyList<string> faces)
    {
        (Width, Height) = (width, height);
        plain = [.. faces.Append(back).Select(face => new CardDrawing(face, corner / width, Lit: false))];
        lit = [.. plain.Select(card => card with { Lit = true })];
    }

    public float Width { get; }
    public float Height { get; }

    /// <summary>The name of a card's picture.</summary>
    public string Picture(int code) => Of(code, lit: false).Name;

    /// <summary>A card as a drawing of the deck's shape, for reels and the like.</summary>
    public Drawing Face(int code, bool lit = false) => Of(code, lit);

    internal Drawing Mark => field ??= CardDrawing.Fitted("cards/glow", Width, Height);
    internal Drawing Shade => field ??= CardDrawing.Fitted("cards/shade", Width, Height);

    internal CardDrawing Of(int code, bool lit)
    {
        CardDrawing[] cards = lit ? this.lit : plain;
        return code >= 0 && code < cards.Length ? cards[code] : cards[^1];
    }

    /// <summary>
    /// Has the pictures made before the first deal, at the widths in which they will be seen; without any, at those of a hand
    /// and of a play.
    /// </summary>
    public void Prepare(Host host, params ReadOnlySpan<float> widths)
    {
        const float PileWidth = 62;
        foreach (float width in widths.Length > 0 ? widths : [146, 125])
        {
            foreach (CardDrawing card in plain)
            {
                host.Pictures.Prepare(card, Width, Height, width / Width);
            }
        }

        host.Pictures.Prepare(plain[^1], Width, Height, PileWidth / Width);
    }

    /// <summary>A pile that cards are dealt from: three backs, the upper ones a little higher.</summary>
    public Node Pile(string name, float left, float top, float width) => new(name, Box.All,
        CardView.Make(Cards.Hidden, CardPlace.At(left, top, width, this), this),
        CardView.Make(Cards.Hidden, CardPlace.At(left - 2, top - 3, width, this), this),
        CardView.Make(Cards.Hidden, CardPlace.At(left - 4, top - 6, width, this), this));
}

/// <summary>
/// A card with what lies under it in one picture, for a table shows dozens: its shadow, or the light and the gold edge of one
/// that is chosen.
/// </summary>
/// <param name="Corner">The radius of its corners, as a share of its width.</param>
/// <param name="Lit">Chosen or winning.</param>
internal sealed record CardDrawing(string Name, float Corner, bool Lit) : Drawing
{
    private const float Around = 14, WholePixels = 20 / 1.46f; // so that a card in the hand stays sharp

    public override float Margin => WholePixels;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        int saved = canvas.Save();
        canvas.Translate(-Around, -Around);
        Fitted(Lit ? "cards/under-glow" : "cards/under-shadow", width, height).Paint(canvas, width + 2 * Around, height + 2 * Around, tools);
        canvas.RestoreToCount(saved);
        canvas.Save();
        new ArtDrawing(Name).Paint(canvas, width, height, tools);
        canvas.RestoreToCount(saved);
        if (Lit)
        {
            canvas.RoundLine(new SKRect(-0.2f, -0.2f, width + 0.2f, height + 0.2f), Corner * width + 0.2f, "#F5A525 #E8901A", 3.6f);
        }
    }

    /// <summary>What lies under or over a card was drawn for the playing cards; longer ones stretch it.</summary>
    public static Drawing Fitted(string name, float width, float height) =>
        Math.Abs(height / width - 1.4f) < 0.01f ? new ArtDrawing(name) : new StretchedArt(name, 50);
}
