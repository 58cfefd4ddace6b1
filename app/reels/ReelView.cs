using SkiaSharp;

namespace Korval.Reels;

/// <summary>Draws a reel: blurred while it runs; at rest without those of its symbols that have won, which stand in front.</summary>
internal sealed class ReelView(ReelSettings settings, Reel reel, ReelMotion motion) : Component
{
    private const float BlurSigma = 13;
    private readonly Drawing[] sharpDrawings = [.. Enumerable.Range(0, settings.SymbolKindCount).Select(settings.SymbolDrawing)];
    private readonly Drawing[] blurredDrawings = [.. Enumerable.Range(0, settings.SymbolKindCount).Select(symbol => new BlurredSymbol(settings.SymbolDrawing(symbol), BlurSigma))];
    private static readonly SKColor paperColour = SKColor.Parse("#FFF8E6");
    private readonly Raster?[] sharpRasters = new Raster?[settings.SymbolKindCount], blurredRasters = new Raster?[settings.SymbolKindCount];

    private SKColorFilter? fadeFilter;
    private float fadeFilterStrength;

    public ReelMotion Motion => motion;
    public Reel Reel => reel;

    /// <summary>The rows that have won.</summary>
    public HashSet<int> WinningRows { get; } = [];

    /// <summary>The rows that a line runs through: they do not step back.</summary>
    public HashSet<int> RowsOnWinLine { get; } = [];

    /// <summary>From 0 to 1: so far the others have stepped back.</summary>
    public float Back { get; set; }

    protected override void OnCreated()
    {
        foreach (Drawing face in sharpDrawings.Concat(blurredDrawings))
        {
            Host.Pictures.Preload(face, reel.SymbolWidth, reel.SymbolWidth * settings.SymbolHeightRatio);
        }
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        double at = motion.Position;
        float back = motion.HasLanded ? Back * (1 - settings.OtherSymbolsAlpha) : 0;
        for (long number = (long)Math.Ceiling(at); number > at - reel.RowCount; number--)
        {
            float row = (float)(at - number);
            if (!motion.IsStopped || !WinningRows.Contains((int)row))
            {
                float middle = box.MidY + (row - (reel.RowCount - 1) / 2f) * reel.RowSpacing;
                DrawSymbol(painter, motion[number], new(box.MidX - reel.SymbolWidth / 2, middle - reel.SymbolWidth * settings.SymbolHeightRatio / 2, box.MidX + reel.SymbolWidth / 2, middle + reel.SymbolWidth * settings.SymbolHeightRatio / 2), alpha, RowsOnWinLine.Contains((int)row) ? 0 : back);
            }
        }
    }

    private void DrawSymbol(Painter painter, int symbol, SKRect box, float alpha, float back)
    {
        if (motion.IsBlurred)
        {
            Raster blur = Get(blurredDrawings, blurredRasters);
            if (blur.IsReady)
            {
                painter.Draw(blur, box, alpha);
                return;
            }
        }

        painter.Draw(Get(sharpDrawings, sharpRasters), box, settings.AreLinesBehindSymbols ? alpha : alpha * (1 - back), settings.AreLinesBehindSymbols && back > 0 ? GetFadeFilter(back) : null);

        Raster Get(Drawing[] faces, Raster?[] rasters) =>
            rasters[symbol] = painter.Pictures.Get(rasters[symbol], faces[symbol], box.Width, box.Height, painter.Scale);
    }

    // A line behind them must not shine through.
    private SKColorFilter GetFadeFilter(float back)
    {
        if (fadeFilter == null || fadeFilterStrength != back)
        {
            fadeFilter?.Dispose();
            fadeFilter = SKColorFilter.CreateBlendMode(paperColour.Fade(fadeFilterStrength = back), SKBlendMode.SrcATop);
        }

        return fadeFilter;
    }

    protected override void OnDestroyed() => fadeFilter?.Dispose();

    /// <summary>A symbol as the eye sees it while it runs past.</summary>
    private sealed record BlurredSymbol(Drawing Symbol, float BlurSigma) : Drawing
    {
        public override bool IsSlow => true;
        public override float Margin => Symbol.Margin + 3 * BlurSigma;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKImageFilter along = SKImageFilter.CreateBlur(0, BlurSigma);
            using SKPaint paint = new() { ImageFilter = along };
            int saved = canvas.SaveLayer(paint);
            Symbol.Paint(canvas, width, height, tools);
            canvas.RestoreToCount(saved);
        }
    }
}
