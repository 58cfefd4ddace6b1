using SkiaSharp;

namespace Korval.Engine;

/// <summary>Colours of a run from top to bottom, with the place of each stop; one stop is a plain colour.</summary>
public sealed class Fill : IEquatable<Fill>
{
    private readonly SKColor[] colours;
    private readonly float[]? stops;

    private Fill(SKColor[] colours, float[]? stops) => (this.colours, this.stops) = (colours, stops);

    public SKColor First => colours[0];
    public bool IsPlain => colours.Length == 1;

    public static implicit operator Fill(SKColor colour) => new([colour], null);

    /// <summary>"#FFF0B8 #FFC63D@42 #E8901A": colours from top to bottom, with a place in per cent where it is not even.</summary>
    public static implicit operator Fill(string run) => Parse(run);

    private static Fill Parse(string run)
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
    public SKShader? Shader(float top, float bottom) =>
        IsPlain ? null : SKShader.CreateLinearGradient(new(0, top), new(0, bottom), colours, stops, SKShaderTileMode.Clamp);

    /// <summary>Sets a paint to this run between two heights. Dispose what it returns after drawing.</summary>
    public IDisposable? Apply(SKPaint paint, float top, float bottom)
    {
        SKShader? shader = Shader(top, bottom);
        paint.Shader = shader;
        paint.Color = shader == null ? First : SKColors.Black;
        return shader;
    }

    public bool Equals(Fill? other) =>
        other != null && colours.AsSpan().SequenceEqual(other.colours) && (stops ?? []).AsSpan().SequenceEqual(other.stops ?? []);

    public override bool Equals(object? obj) => Equals(obj as Fill);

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
public sealed record TextStyle(float Size, Weight Weight, Fill Fill)
{
    /// <summary>The full stroke, drawn first, under the letters.</summary>
    public float Outline { get; init; }
    public SKColor OutlineColour { get; init; } = new(0xFF04061A);

    /// <summary>The weight of what is marked bold; without it the next one.</summary>
    public Weight? Strong { get; init; }

    /// <summary>How far below the text it lies, blurred.</summary>
    public float Shadow { get; init; }
    public SKColor ShadowColour { get; init; } = new(0x6604061A);

    public TextStyle Sized(float size) => this with { Size = size };
    public TextStyle In(Fill fill) => this with { Fill = fill };
    public TextStyle Outlined(float width, SKColor colour) => this with { Outline = width, OutlineColour = colour };
    public TextStyle Outlined(float width, string colour) => Outlined(width, SKColor.Parse(colour));
}
