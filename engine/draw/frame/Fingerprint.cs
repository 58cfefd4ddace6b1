using System.Numerics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>A hash of everything that a component draws. Two equal fingerprints mean the same picture.</summary>
internal struct Fingerprint
{
    public ulong Value { get; private set; }

    public void Add(uint value) => Value = Mix(Value ^ value);

    public void Add(int value) => Add((uint)value);

    public void Add(ulong value)
    {
        Add((uint)value);
        Add((uint)(value >> 32));
    }

    public void Add(float value) => Add(BitConverter.SingleToUInt32Bits(value));

    public void Add(float a, float b)
    {
        Value = Mix(Value ^ (((ulong)BitConverter.SingleToUInt32Bits(a) << 32) | BitConverter.SingleToUInt32Bits(b)));
    }

    public void Add(SKRect box)
    {
        Add(box.Left, box.Top);
        Add(box.Right, box.Bottom);
    }

    public void Add(in Matrix3x2 matrix)
    {
        Add(matrix.M11, matrix.M12);
        Add(matrix.M21, matrix.M22);
        Add(matrix.M31, matrix.M32);
    }

    // Uses the identity of the .NET object. The address of its native object could later be the address of another object.
    public void Add(object? value) => Add(value == null ? 0 : RuntimeHelpers.GetHashCode(value));

    private static ulong Mix(ulong value)
    {
        value *= 0x9E3779B97F4A7C15;
        return value ^ (value >> 32);
    }
}
