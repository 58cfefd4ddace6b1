using System.Collections.Concurrent;
using SkiaSharp;

namespace Korval.Engine;

public enum FontWeight { Regular = 400, SemiBold = 600, Bold = 700, ExtraBold = 800, Condensed = 1700 }

/// <summary>The game's own font in the few weights that it uses, and the computer's for what it lacks.</summary>
public sealed class Fonts
{
    private static readonly ConcurrentDictionary<string, Fonts> fontsByFolder = new();
    private readonly ConcurrentDictionary<FontWeight, SKTypeface> faces = new();
    private readonly SystemFonts systemFonts = new();
    private readonly string folder;

    private Fonts(string folder)
    {
        this.folder = folder;
        _ = Task.Run(() => FindSystemFont('♥')); // the list of all fonts takes longer than a frame
    }

    /// <summary>Font files are read once for the whole process.</summary>
    public static Fonts FromFolder(string assetFolder) => fontsByFolder.GetOrAdd(assetFolder, folder => new(folder));

    public SKTypeface this[FontWeight weight] => faces.GetOrAdd(weight, wanted =>
    {
        string file = wanted == FontWeight.Condensed ? "OpenSans_Condensed-Bold" : $"OpenSans-{wanted}";
        string path = Path.Combine(folder, "fonts", file + ".ttf");
        return SKTypeface.FromFile(path) ?? throw new FileNotFoundException($"The font {file} is missing.", path);
    });

    /// <summary>A font of the computer that has a letter; none where it is in no font.</summary>
    internal SKTypeface? FindSystemFont(int codePoint) => systemFonts.FindFace(codePoint);

    public SKFont Make(FontWeight weight, float size, bool italic = false) => Make(this[weight], size, italic);

    internal static SKFont Make(SKTypeface face, float size, bool italic) => new(face, size)
    {
        Edging = SKFontEdging.Antialias,
        Subpixel = true,
        Hinting = SKFontHinting.None,
        SkewX = italic ? -0.2f : 0,
    };
}
