using SkiaSharp;

namespace Korval.CardTable;

/// <summary>The cards of a game: their size, their pictures by code, and their back for every other code.</summary>
public sealed class CardDeck
{
    /// <summary>The 52 cards that most games are played with.</summary>
    public static readonly CardDeck Standard = new(100, 140, 9, "cards/back", [.. Enumerable.Range(0, Cards.Count).Select(Cards.GetPictureName)]);

    private readonly CardDrawing[] plain, lit;

    /// <param name="width">Of a card at scale 1.</param>
    /// <param name="height">Of the same card.</param>
    /// <param name="cornerRadius">The radius of its corners.</param>
    /// <param name="back">The picture of its back.</param>
    /// <param name="faces">The pictures by code, from 0 on.</param>
    public CardDeck(float width, float height, float cornerRadius, string back, IReadOnlyList<string> faces)
    {
        (CardWidth, CardHeight) = (width, height);
        plain = [.. faces.Append(back).Select(face => new CardDrawing(face, cornerRadius / width, IsLit: false))];
        lit = [.. plain.Select(card => card with { IsLit = true })];
    }

    public float CardWidth { get; }
    public float CardHeight { get; }

    /// <summary>The name of a card's picture.</summary>
    public string GetPictureName(int code) => GetDrawing(code, lit: false).PictureName;

    /// <summary>A card as a drawing of the deck's shape, for reels and the like.</summary>
    public Drawing GetFaceDrawing(int code, bool lit = false) => GetDrawing(code, lit);

    internal Drawing MarkDrawing => field ??= CardDrawing.CreateFitted("cards/glow", CardWidth, CardHeight);
    internal Drawing ShadeDrawing => field ??= CardDrawing.CreateFitted("cards/shade", CardWidth, CardHeight);

    internal CardDrawing GetDrawing(int code, bool lit)
    {
        CardDrawing[] cards = lit ? this.lit : plain;
        return code >= 0 && code < cards.Length ? cards[code] : cards[^1];
    }

    /// <summary>
    /// Has the pictures made before the first deal, at the widths in which they will be seen; without any, at those of a hand
    /// and of a play.
    /// </summary>
    public void PreparePictures(Host host, params ReadOnlySpan<float> cardWidths)
    {
        const float PileWidth = 62;
        foreach (float width in cardWidths.Length > 0 ? cardWidths : [146, 125])
        {
            foreach (CardDrawing card in plain)
            {
                host.Pictures.Preload(card, CardWidth, CardHeight, width / CardWidth);
            }
        }

        host.Pictures.Preload(plain[^1], CardWidth, CardHeight, PileWidth / CardWidth);
    }

    /// <summary>A pile that cards are dealt from: three backs, the upper ones a little higher.</summary>
    public Node MakePile(string name, float left, float top, float width) => new(name, Box.FillParent,
        CardView.Make(Cards.FaceDownCard, CardPosition.At(left, top, width, this), this),
        CardView.Make(Cards.FaceDownCard, CardPosition.At(left - 2, top - 3, width, this), this),
        CardView.Make(Cards.FaceDownCard, CardPosition.At(left - 4, top - 6, width, this), this));
}

/// <summary>
/// A card with what lies under it in one picture, for a table shows dozens: its shadow, or the light and the gold edge of one
/// that is chosen.
/// </summary>
/// <param name="CornerFraction">The radius of its corners, as a share of its width.</param>
/// <param name="IsLit">Chosen or winning.</param>
internal sealed record CardDrawing(string PictureName, float CornerFraction, bool IsLit) : Drawing
{
    private const float ShadowMargin = 14, PixelAlignedMargin = 20 / 1.46f; // so that a card in the hand stays sharp

    public override float Margin => PixelAlignedMargin;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
    {
        int saved = canvas.Save();
        canvas.Translate(-ShadowMargin, -ShadowMargin);
        CreateFitted(IsLit ? "cards/under-glow" : "cards/under-shadow", width, height).Paint(canvas, width + 2 * ShadowMargin, height + 2 * ShadowMargin, tools);
        canvas.RestoreToCount(saved);
        canvas.Save();
        new ArtDrawing(PictureName).Paint(canvas, width, height, tools);
        canvas.RestoreToCount(saved);
        if (IsLit)
        {
            canvas.StrokeRoundRect(new SKRect(-0.2f, -0.2f, width + 0.2f, height + 0.2f), CornerFraction * width + 0.2f, "#F5A525 #E8901A", 3.6f);
        }
    }

    /// <summary>What lies under or over a card was drawn for the playing cards; longer ones stretch it.</summary>
    public static Drawing CreateFitted(string name, float width, float height) =>
        Math.Abs(height / width - 1.4f) < 0.01f ? new ArtDrawing(name) : new StretchedArtDrawing(name, 50);
}
