using System.Collections.Concurrent;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Condensed is a narrow bold font. Its value is higher than all weights, so that bold tags do not change it.</summary>
public enum FontWeight { Regular = 400, SemiBold = 600, Bold = 700, ExtraBold = 800, Condensed = 1700 }

/// <summary>The game's own font in several weights, and the computer's fonts for characters that the game's font lacks.</summary>
public sealed class Fonts
{
    private static readonly ConcurrentDictionary<string, Fonts> fontsByFolder = new();
    private readonly ConcurrentDictionary<FontWeight, SKTypeface> typefacesByWeight = new();
    private readonly SystemFonts systemFonts = new();
    private readonly string folder;

    private Fonts(string folder)
    {
        this.folder = folder;
        _ = Task.Run(() => FindSystemFont('♥')); // lists the installed fonts in advance, because this takes longer than a frame
    }

    /// <summary>Returns the fonts of a folder. Their files are read only once in a process.</summary>
    public static Fonts FromFolder(string assetFolder) => fontsByFolder.GetOrAdd(assetFolder, folder => new(folder));

    public SKTypeface this[FontWeight weight] => typefacesByWeight.GetOrAdd(weight, wanted =>
    {
        string file = wanted == FontWeight.Condensed ? "OpenSans_Condensed-Bold" : $"OpenSans-{wanted}";
        string path = Path.Combine(folder, "fonts", file + ".ttf");
        return SKTypeface.FromFile(path) ?? throw new FileNotFoundException($"The font {file} is missing.", path);
    });

    /// <summary>Returns an installed font that has a character, or null if there is none.</summary>
    internal SKTypeface? FindSystemFont(int codePoint) => systemFonts.FindTypeface(codePoint);

    internal static SKFont CreateFont(SKTypeface face, float size, bool italic) => new(face, size)
    {
        Edging = SKFontEdging.Antialias,
        Subpixel = true,
        Hinting = SKFontHinting.None,
        SkewX = italic ? -0.2f : 0,
    };
}
