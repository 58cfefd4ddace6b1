using SkiaSharp;

namespace Korval.CardTable;

/// <summary>The cards of a game: their size, and an image for each card code. Unknown codes show the back.</summary>
public sealed class CardDeck
{
    /// <summary>The 52 cards used by most games.</summary>
    public static readonly CardDeck Standard =
        new(100, 140, 9, "cards/back", [.. Enumerable.Range(0, Cards.Count).Select(Cards.GetPictureName)]);

    private readonly CardDrawing[] plainDrawings, litDrawings;

    /// <param name="width">The width of a card at scale 1.</param>
    /// <param name="height">The height of a card at scale 1.</param>
    /// <param name="cornerRadius">The radius of a card's corners at scale 1.</param>
    /// <param name="back">The name of the picture of the back.</param>
    /// <param name="faces">The names of the pictures of the faces; the index is the card's code.</param>
    public CardDeck(float width, float height, float cornerRadius, string back, IReadOnlyList<string> faces)
    {
        CardWidth = width;
        CardHeight = height;
        plainDrawings = [.. faces.Append(back).Select(face => new CardDrawing(face, cornerRadius / width, IsLit: false))];
        litDrawings = [.. plainDrawings.Select(card => card with { IsLit = true })];
    }

    public float CardWidth { get; }
    public float CardHeight { get; }

    public string GetPictureName(int code) => GetDrawing(code, isLit: false).PictureName;

    /// <summary>Returns a card as a drawing, for use outside card tables.</summary>
    public Drawing GetFaceDrawing(int code, bool isLit = false) => GetDrawing(code, isLit);

    internal Drawing FocusMarkDrawing => field ??= CardDrawing.CreateShadowOrGlow("cards/glow", CardWidth, CardHeight);
    internal Drawing ShadeDrawing => field ??= CardDrawing.CreateShadowOrGlow("cards/shade", CardWidth, CardHeight);

    internal CardDrawing GetDrawing(int code, bool isLit)
    {
        CardDrawing[] cards = isLit ? this.litDrawings : plainDrawings;
        return code >= 0 && code < cards.Length ? cards[code] : cards[^1];
    }

    /// <summary>Prepares the images of all cards before the first deal.</summary>
    /// <param name="cardWidths">The widths at which cards are drawn; by default those of a hand and of played cards.</param>
    public void PreparePictures(Host host, params ReadOnlySpan<float> cardWidths)
    {
        const float PileWidth = 62;
        foreach (float width in cardWidths.Length > 0 ? cardWidths : [146, 125])
        {
            foreach (CardDrawing card in plainDrawings)
            {
                host.Pictures.Preload(card, CardWidth, CardHeight, width / CardWidth);
            }
        }

        host.Pictures.Preload(plainDrawings[^1], CardWidth, CardHeight, PileWidth / CardWidth);
    }

    /// <summary>Makes the pile from which cards are dealt: three face-down cards, each a little higher than the one below.</summary>
    public Node MakePile(string name, float left, float top, float width) => new(name, Box.FillParent,
        CardView.MakeNode(Cards.FaceDownCard, CardPosition.At(left, top, width, this), this),
        CardView.MakeNode(Cards.FaceDownCard, CardPosition.At(left - 2, top - 3, width, this), this),
        CardView.MakeNode(Cards.FaceDownCard, CardPosition.At(left - 4, top - 6, width, this), this));
}

/// <summary>A card and its shadow in one image, because a table draws dozens of cards. A lit card has a glow instead.</summary>
/// <param name="CornerRadiusFraction">The radius of the corners as a fraction of the card's width.</param>
/// <param name="IsLit">Whether the card stands out, for example because it is selected.</param>
internal sealed record CardDrawing(string PictureName, float CornerRadiusFraction, bool IsLit) : Drawing
{
    private const float ShadowMargin = 14;

    // 20 whole pixels at the scale of the player's hand, which keeps those cards sharp.
    private const float PixelAlignedMargin = 20 / 1.46f;

    public override float Margin => PixelAlignedMargin;
    public override bool IsSlow => true;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        int saveCount = canvas.Save();
        canvas.Translate(-ShadowMargin, -ShadowMargin);
        Drawing shadowOrGlow = CreateShadowOrGlow(IsLit ? "cards/under-glow" : "cards/under-shadow", width, height);
        shadowOrGlow.Paint(canvas, width + 2 * ShadowMargin, height + 2 * ShadowMargin, pictures);
        canvas.RestoreToCount(saveCount);
        canvas.Save();
        new ArtDrawing(PictureName).Paint(canvas, width, height, pictures);
        canvas.RestoreToCount(saveCount);
        if (IsLit)
        {
            SKRect edge = new(-0.2f, -0.2f, width + 0.2f, height + 0.2f);
            canvas.StrokeRoundRect(edge, CornerRadiusFraction * width + 0.2f, "#F5A525 #E8901A", 3.6f);
        }
    }

    /// <summary>Returns a shadow or glow, stretched if the card does not have the shape of a standard playing card.</summary>
    public static Drawing CreateShadowOrGlow(string pictureName, float width, float height) =>
        Math.Abs(height / width - 1.4f) < 0.01f ? new ArtDrawing(pictureName) : new StretchedArtDrawing(pictureName, 50);
}
