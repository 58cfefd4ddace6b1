using SkiaSharp;

namespace Korval.Engine;

/// <summary>Colours of a run from top to bottom, with the place of each stop; one stop is a plain colour.</summary>
public sealed class TextFill : IEquatable<TextFill>
{
    private readonly SKColor[] colours;
    private readonly float[]? stops;

    private TextFill(SKColor[] colours, float[]? stops) => (this.colours, this.stops) = (colours, stops);

    public SKColor FirstColour => colours[0];
    public bool IsSingleColour => colours.Length == 1;

    public static implicit operator TextFill(SKColor colour) => new([colour], null);

    /// <summary>"#FFF0B8 #FFC63D@42 #E8901A": colours from top to bottom, with a place in per cent where it is not even.</summary>
    public static implicit operator TextFill(string run) => Parse(run);

    private static TextFill Parse(string run)
    {
        string[] parts = run.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        SKColor[] colours = new SKColor[parts.Length];
        float[] stops = new float[parts.Length];
        for (int i = 0; i < parts.Length; i++)
        {
            int at = parts[i].IndexOf('@');
            colours[i] = SKColor.Parse(at < 0 ? parts[i] : parts[i][..at]);
            stops[i] = at < 0 ? parts.Length == 1 ? 0 : (float)i / (parts.Length - 1) : int.Parse(parts[i][(at + 1)..]) / 100f;
        }

        return new(colours, stops);
    }

    /// <summary>None for a plain colour.</summary>
    public SKShader? CreateShader(float top, float bottom) =>
        IsSingleColour ? null : SKShader.CreateLinearGradient(new(0, top), new(0, bottom), colours, stops, SKShaderTileMode.Clamp);

    /// <summary>Sets a paint to this run between two heights. Dispose what it returns after drawing.</summary>
    public IDisposable? Apply(SKPaint paint, float top, float bottom)
    {
        SKShader? shader = CreateShader(top, bottom);
        paint.Shader = shader;
        paint.Color = shader == null ? FirstColour : SKColors.Black;
        return shader;
    }

    public bool Equals(TextFill? other) =>
        other != null && colours.AsSpan().SequenceEqual(other.colours) && (stops ?? []).AsSpan().SequenceEqual(other.stops ?? []);

    public override bool Equals(object? obj) => Equals(obj as TextFill);

    public override int GetHashCode()
    {
        HashCode hash = new();
        foreach (SKColor colour in colours)
        {
            hash.Add(colour);
        }

        return hash.ToHashCode();
    }
}

/// <summary>How a text looks. Change one thing with "with".</summary>
public sealed record TextStyle(float Size, FontWeight Weight, TextFill Fill)
{
    /// <summary>The full stroke, drawn first, under the letters.</summary>
    public float OutlineWidth { get; init; }
    public SKColor OutlineColour { get; init; } = new(0xFF04061A);

    /// <summary>The weight of what is marked bold; without it the next one.</summary>
    public FontWeight? BoldWeight { get; init; }

    /// <summary>How far below the text it lies, blurred.</summary>
    public float ShadowOffset { get; init; }
    public SKColor ShadowColour { get; init; } = new(0x6604061A);

    public TextStyle WithSize(float size) => this with { Size = size };
    public TextStyle WithFill(TextFill fill) => this with { Fill = fill };
    public TextStyle WithOutline(float width, SKColor colour) => this with { OutlineWidth = width, OutlineColour = colour };
    public TextStyle WithOutline(float width, string colour) => WithOutline(width, SKColor.Parse(colour));
}
