using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>How a shape is drawn: white and filled unless something else is said. A plain value: a copy is another paint.</summary>
public struct Paint()
{
    public SKColor Color { get; set; } = SKColors.White;
    public SKPaintStyle Style { get; set; }
    public float StrokeWidth { get; set; }
    public SKStrokeCap StrokeCap { get; set; }
    public SKStrokeJoin StrokeJoin { get; set; }

    /// <summary>Keep it as long as it looks the same: a new one in each frame is drawn anew in each frame.</summary>
    public SKShader? Shader { get; set; }
    public SKColorFilter? ColorFilter { get; set; }

    internal readonly float Reach => Style == SKPaintStyle.Fill ? 0 : StrokeWidth * (StrokeJoin == SKStrokeJoin.Miter ? 2 : 0.75f);

    internal readonly void AddTo(ref Fingerprint print)
    {
        print.Add((uint)Color);
        print.Add(((int)Style << 8) | ((int)StrokeCap << 4) | (int)StrokeJoin);
        print.Add(StrokeWidth);
        print.Add(Shader);
        print.Add(ColorFilter);
    }

    internal readonly void Fill(SKPaint paint)
    {
        paint.Reset();
        paint.IsAntialias = true;
        paint.Color = Color;
        if (Style != SKPaintStyle.Fill)
        {
            (paint.Style, paint.StrokeWidth, paint.StrokeCap, paint.StrokeJoin) = (Style, StrokeWidth, StrokeCap, StrokeJoin);
        }

        if (Shader != null)
        {
            paint.Shader = Shader;
        }

        if (ColorFilter != null)
        {
            paint.ColorFilter = ColorFilter;
        }
    }
}

/// <summary>One number for all that was drawn: two equal ones are the same picture.</summary>
internal struct Fingerprint
{
    public ulong Value { get; private set; }

    public void Add(uint part) => Value = Mix(Value ^ part);

    public void Add(int part) => Add((uint)part);

    public void Add(float part) => Add(BitConverter.SingleToUInt32Bits(part));

    public void Add(float a, float b)
    {
        Value = Mix(Value ^ (((ulong)BitConverter.SingleToUInt32Bits(a) << 32) | BitConverter.SingleToUInt32Bits(b)));
    }

    public void Add(SKRect box)
    {
        Add(box.Left, box.Top);
        Add(box.Right, box.Bottom);
    }

    // Not its address, which the next one can have as well.
    public void Add(object? thing) => Add(thing == null ? 0 : RuntimeHelpers.GetHashCode(thing));

    private static ulong Mix(ulong value)
    {
        value *= 0x9E3779B97F4A7C15;
        return value ^ (value >> 32);
    }
}
