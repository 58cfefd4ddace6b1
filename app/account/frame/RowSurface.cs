using SkiaSharp;

namespace Korval.AccountUi.Frame;

/// <summary>Rows of a list are light and dark in turn.</summary>
internal static class RowSurface
{
    public static Surface Of(int place, float radius = 12) => new(SKColors.White.WithAlpha((byte)(place % 2 == 0 ? 20 : 9)), radius);
}
