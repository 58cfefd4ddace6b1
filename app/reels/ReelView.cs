/*
 * Paints one reel each frame from the position its motion reports. Draw walks the strip indices in
 * view, and DrawSymbol picks a blurred or sharp raster for each. ReelSet drives the motion and
 * writes the winning rows, win-line rows and fade, which Draw only reads. Rasters are cached per
 * symbol kind, and the tint filter is kept until its strength changes.
 */
using SkiaSharp;

namespace Korval.Reels;

/// <summary>Draws the symbols of a reel, blurred while it spins fast. Winning symbols are left out: separate nodes show them.</summary>
internal sealed class ReelView(ReelSettings settings, Reel reel, ReelMotion motion) : Component
{
    private const float BlurSigma = 13;
    private readonly Drawing[] sharpDrawings = [.. Enumerable.Range(0, settings.SymbolKindCount).Select(settings.GetSymbolDrawing)];
    private readonly Drawing[] blurredDrawings =
    [
        .. Enumerable.Range(0, settings.SymbolKindCount).Select(symbol => new BlurredSymbol(settings.GetSymbolDrawing(symbol), BlurSigma)),
    ];

    private static readonly SKColor fadeColour = SKColor.Parse("#FFF8E6");
    /// <summary>
    /// Indexed by symbol kind; an entry stays null until that symbol is first drawn in that style.
    /// </summary>
    private readonly Raster?[] sharpRasters = new Raster?[settings.SymbolKindCount], blurredRasters = new Raster?[settings.SymbolKindCount];

    private SKColorFilter? fadeFilter;
    private float fadeFilterStrength;

    public ReelMotion Motion => motion;
    public Reel Reel => reel;

    public HashSet<int> WinningRows { get; } = [];

    /// <summary>The rows through which a winning line runs. Their symbols do not fade.</summary>
    public HashSet<int> RowsOnWinLine { get; } = [];

    /// <summary>How far the symbols that have not won have faded, from 0 to 1.</summary>
    public float NonWinningSymbolFade { get; set; }

    protected override void OnCreated()
    {
        foreach (Drawing drawing in sharpDrawings.Concat(blurredDrawings))
        {
            Host.Pictures.Preload(drawing, reel.SymbolWidth, reel.SymbolWidth * settings.SymbolHeightRatio);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        double position = motion.Position;
        // Fading waits until the reel has landed. With an alpha of 0.82, a complete fade gives
        // 0.18.
        float fade = motion.HasLanded ? NonWinningSymbolFade * (1 - settings.NonWinningSymbolAlpha) : 0;
        float width = reel.SymbolWidth;
        float height = reel.SymbolWidth * settings.SymbolHeightRatio;
        // The strip index falls as the row grows. With three rows, position 10 draws indices 10, 9
        // and 8 in rows 0, 1 and 2; position 10.25 also draws index 11 at row -0.75, partly above
        // the top row.
        for (long stripIndex = (long)Math.Ceiling(position); stripIndex > position - reel.RowCount; stripIndex--)
        {
            float row = (float)(position - stripIndex);
            // Winners are skipped only at a standstill, because the cast to int truncates the
            // fractional rows of a moving reel.
            if (!motion.IsStopped || !WinningRows.Contains((int)row))
            {
                // Uses the same formula as Reel.GetCellCentre, so the enlarged winner appears
                // exactly where its symbol was left out.
                float centreY = box.MidY + (row - (reel.RowCount - 1) / 2f) * reel.RowSpacing;
                SKRect symbolBox = new(box.MidX - width / 2, centreY - height / 2, box.MidX + width / 2, centreY + height / 2);
                DrawSymbol(painter, motion[stripIndex], symbolBox, alpha, RowsOnWinLine.Contains((int)row) ? 0 : fade);
            }
        }
    }

    private void DrawSymbol(Painter painter, int symbol, SKRect box, float alpha, float fade)
    {
        if (motion.IsBlurred)
        {
            Raster blurredRaster = GetRaster(blurredDrawings, blurredRasters);
            // Until the blurred raster is ready, the sharp one is drawn, so the cell does not stay
            // empty.
            if (blurredRaster.IsReady)
            {
                painter.Draw(blurredRaster, box, alpha);
                return;
            }
        }

        Raster sharpRaster = GetRaster(sharpDrawings, sharpRasters);
        if (settings.AreLinesBehindSymbols)
        {
            painter.Draw(sharpRaster, box, alpha, fade > 0 ? GetFadeFilter(fade) : null);
        }
        else
        {
            painter.Draw(sharpRaster, box, alpha * (1 - fade));
        }

        Raster GetRaster(Drawing[] drawings, Raster?[] rasters) =>
            rasters[symbol] = painter.Pictures.Get(rasters[symbol], drawings[symbol], box.Width, box.Height, painter.Scale);
    }

    // Tints the symbols instead of making them transparent, because a line behind them must not shine through.
    private SKColorFilter GetFadeFilter(float strength)
    {
        // All faded symbols of a reel share one strength, so the filter is rebuilt only while the
        // fade is changing.
        if (fadeFilter == null || fadeFilterStrength != strength)
        {
            fadeFilter?.Dispose();
            fadeFilterStrength = strength;
            // SrcATop keeps the symbol's own alpha, so transparent pixels around it are not
            // tinted.
            fadeFilter = SKColorFilter.CreateBlendMode(fadeColour.Fade(strength), SKBlendMode.SrcATop);
        }

        return fadeFilter;
    }

    protected override void OnDestroyed() => fadeFilter?.Dispose();

    /// <summary>A symbol with vertical motion blur.</summary>
    private sealed record BlurredSymbol(Drawing Symbol, float BlurSigma) : Drawing
    {
        public override bool IsSlow => true;
        /// <summary>
        /// A Gaussian blur fades to almost nothing at three sigmas, here 39 units; a smaller margin
        /// could cut off the smear.
        /// </summary>
        public override float Margin => Symbol.Margin + 3 * BlurSigma;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKImageFilter verticalBlur = SKImageFilter.CreateBlur(0, BlurSigma);
            using SKPaint paint = new() { ImageFilter = verticalBlur };
            int saved = canvas.SaveLayer(paint);
            Symbol.Paint(canvas, width, height, pictures);
            // Closing the layer is what applies the blur to everything the symbol painted.
            canvas.RestoreToCount(saved);
        }
    }
}
