using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What one component draws in a frame: how to draw it again, where it is seen, and whether it is still the same.</summary>
internal struct Note
{
    public Component Component;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public float Alpha;
    public int Clip;
    public SKRectI Bounds;
    public ulong Print;

    /// <summary>For so many frames it has not moved.</summary>
    public int Still;

    /// <summary>For so many frames it has looked the same.</summary>
    public int Same;

    /// <summary>Drawing it takes about so many nanoseconds.</summary>
    public float Cost;

    /// <summary>Curves come out a little different when they are cut: this is drawn whole or not at all.</summary>
    public SKRectI Uncut;
}

/// <summary>A clip inside another one.</summary>
internal struct NotedClip
{
    public int Outer;
    public Clip? Clip;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public SKRect Bounds;
    public ulong Print;

    /// <summary>The outermost one with round corners, if there is any.</summary>
    public SKRectI Round;
}

/// <summary>All that is seen in a frame, from back to front.</summary>
internal sealed class Notes
{
    /// <summary>What has stood still for so many frames stands on whole pixels.</summary>
    public const int Rests = 8;

    public List<Note> Drawn { get; } = [];
    public List<NotedClip> Clips { get; } = [];

    public void Begin(SKRect whole)
    {
        Drawn.Clear();
        Clips.Clear();
        Clips.Add(new() { Outer = -1, Bounds = whole });
    }

    public int Add(int outer, Clip clip, SKRect box, in Matrix3x2 matrix)
    {
        Fingerprint print = default;
        print.Add((uint)Clips[outer].Print);
        print.Add((uint)(Clips[outer].Print >> 32));
        print.Add(box);
        print.Add(matrix.M11, matrix.M12);
        print.Add(matrix.M21, matrix.M22);
        print.Add(matrix.M31, matrix.M32);
        print.Add(clip.Radius);
        SKRect bounds = Canvas.Overlap(Clips[outer].Bounds, Canvas.Place(box, matrix));
        SKRectI round = Clips[outer].Round.IsEmpty && clip.Radius > 0 && !bounds.IsEmpty ? SKRectI.Ceiling(bounds, outwards: true) : Clips[outer].Round;
        Clips.Add(new() { Outer = outer, Clip = clip, Box = box, Matrix = matrix, Bounds = bounds, Print = print.Value, Round = round });
        return Clips.Count - 1;
    }

    /// <summary>For how many frames a component has stood at a place; what is new has always stood there.</summary>
    public int StillAt(Component component, in Matrix3x2 matrix) =>
        !Holds(component) ? Rests : Drawn[component.Noted].Matrix == matrix ? Drawn[component.Noted].Still : -1;

    public bool Holds(Component component) =>
        component.Noted < Drawn.Count && ReferenceEquals(Drawn[component.Noted].Component, component);

    public void Apply(SKCanvas canvas, int clip)
    {
        NotedClip inner = Clips[clip];
        if (inner.Outer >= 0)
        {
            Apply(canvas, inner.Outer);
            canvas.SetMatrix(Painter.ToSkia(inner.Matrix));
            inner.Clip!.Apply(canvas, inner.Box);
        }
        else
        {
            canvas.ClipRect(inner.Bounds);
        }
    }
}
