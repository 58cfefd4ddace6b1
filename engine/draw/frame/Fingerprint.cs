using System.Numerics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>One number for all that was drawn: two equal ones are the same picture.</summary>
internal struct Fingerprint
{
    public ulong Value { get; private set; }

    public void Add(uint part) => Value = Mix(Value ^ part);

    public void Add(int part) => Add((uint)part);

    public void Add(ulong part)
    {
        Add((uint)part);
        Add((uint)(part >> 32));
    }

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

    public void Add(in Matrix3x2 place)
    {
        Add(place.M11, place.M12);
        Add(place.M21, place.M22);
        Add(place.M31, place.M32);
    }

    // Not its address, which the next one can have as well.
    public void Add(object? thing) => Add(thing == null ? 0 : RuntimeHelpers.GetHashCode(thing));

    private static ulong Mix(ulong value)
    {
        value *= 0x9E3779B97F4A7C15;
        return value ^ (value >> 32);
    }
}
