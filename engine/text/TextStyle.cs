using SkiaSharp;

namespace Korval.Engine;

/// <summary>The colours of a text: either one colour, or a gradient from top to bottom.</summary>
public sealed class TextFill : IEquatable<TextFill>
{
    private readonly SKColor[] colours;
    private readonly float[]? gradientStops;

    private TextFill(SKColor[] colours, float[]? stops) => (this.colours, this.gradientStops) = (colours, stops);

    public SKColor FirstColour => colours[0];
    public bool IsSingleColour => colours.Length == 1;

    public static implicit operator TextFill(SKColor colour) => new([colour], null);

    /// <summary>
    /// Parses colours from top to bottom, such as "#FFF0B8 #FFC63D@42 #E8901A". The second colour lies at 42 % of the height.
    /// </summary>
    public static implicit operator TextFill(string gradient) => Parse(gradient);

    private static TextFill Parse(string gradient)
    {
        string[] parts = gradient.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        SKColor[] colours = new SKColor[parts.Length];
        float[] stops = new float[parts.Length];
        for (int i = 0; i < parts.Length; i++)
        {
            int separator = parts[i].IndexOf('@');
            colours[i] = SKColor.Parse(separator < 0 ? parts[i] : parts[i][..separator]);
            if (separator >= 0)
            {
                stops[i] = int.Parse(parts[i][(separator + 1)..]) / 100f;
            }
            else if (parts.Length > 1)
            {
                stops[i] = (float)i / (parts.Length - 1);
            }
        }

        return new(colours, stops);
    }

    /// <summary>Returns null if there is only one colour.</summary>
    public SKShader? CreateShader(float top, float bottom) =>
        IsSingleColour ? null : SKShader.CreateLinearGradient(new(0, top), new(0, bottom), colours, gradientStops, SKShaderTileMode.Clamp);

    /// <summary>Sets the colours of a paint. A gradient runs from top to bottom. Dispose the returned object after drawing.</summary>
    public IDisposable? Apply(SKPaint paint, float top, float bottom)
    {
        SKShader? shader = CreateShader(top, bottom);
        paint.Shader = shader;
        paint.Color = shader == null ? FirstColour : SKColors.Black;
        return shader;
    }

    public bool Equals(TextFill? other) =>
        other != null
        && colours.AsSpan().SequenceEqual(other.colours)
        && (gradientStops ?? []).AsSpan().SequenceEqual(other.gradientStops ?? []);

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

/// <summary>How a text looks: font size and weight, colours, outline and shadow.</summary>
public sealed record TextStyle(float Size, FontWeight Weight, TextFill Fill)
{
    /// <summary>The width of the stroke that is drawn behind the text. Half of it is visible outside the characters.</summary>
    public float OutlineWidth { get; init; }
    public SKColor OutlineColour { get; init; } = new(0xFF04061A);

    /// <summary>The weight of text in bold tags. Null uses bold, or extra bold in a bold text.</summary>
    public FontWeight? BoldWeight { get; init; }

    /// <summary>How far the shadow lies below the text, in units. 0 is no shadow.</summary>
    public float ShadowOffset { get; init; }

    public TextStyle WithSize(float size) => this with { Size = size };
    public TextStyle WithFill(TextFill fill) => this with { Fill = fill };
    public TextStyle WithOutline(float width, SKColor colour) => this with { OutlineWidth = width, OutlineColour = colour };
    public TextStyle WithOutline(float width, string colour) => WithOutline(width, SKColor.Parse(colour));
}
