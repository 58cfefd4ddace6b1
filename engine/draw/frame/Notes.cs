using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What one component draws in a frame: how to draw it again, where it is seen, and whether it has changed.</summary>
internal struct Note
{
    public Component Component;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public float Alpha;

    /// <summary>The place of its clip in <see cref="Notes.Clips"/>.</summary>
    public int Clip;

    /// <summary>In pixels of the window, as all that follows.</summary>
    public SKRectI Bounds;

    /// <summary>Some of what it draws lies wholly beyond its clip, which must hide that.</summary>
    public bool ReachesOut;

    /// <summary>The <see cref="Fingerprint"/> of what it draws: another one is another picture.</summary>
    public ulong Print;

    /// <summary>For so many frames it has not moved.</summary>
    public int Unmoved;

    /// <summary>For so many frames it has looked the same.</summary>
    public int Same;

    /// <summary>Drawing it takes about so many nanoseconds.</summary>
    public float Cost;

    /// <summary>Curves come out a little different when they are cut: this is drawn whole or not at all.</summary>
    public SKRectI Uncut;

    /// <summary>Nothing that lies behind it is seen here.</summary>
    public SKRectI Hides;

    /// <summary>All of it lies behind something.</summary>
    public bool Hidden;

    /// <summary>Its place in the frame before; -1 for none.</summary>
    public int Before;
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

    /// <summary>All but its corners, if they are round.</summary>
    public SKRect Open;

    /// <summary>The outermost one with round corners, if there is any.</summary>
    public SKRectI Round;

    /// <summary>A thing does not reach its edge, and looks the same without it.</summary>
    public readonly bool HoldsAll(SKRectI thing) => Open.Contains(SKRectI.Inflate(thing, 1, 1));
}

/// <summary>All that is seen in a frame, from back to front.</summary>
internal sealed class Notes
{
    /// <summary>What has stood still for so many frames stands on whole pixels.</summary>
    public const int Rests = 8;

    // Looking for what lies behind less would take longer than drawing it.
    private const long LeastHidden = 1 << 15;

    // From front to back.
    private readonly List<(int Place, SKRectI Hides)> solid = [];

    public List<Note> All { get; } = [];
    public List<NotedClip> Clips { get; } = [];

    /// <summary>Round corners of clips, which come out a little different when they are cut.</summary>
    public List<SKRectI> Corners { get; } = [];

    /// <summary>Where the scene is in the window.</summary>
    public SKRect Whole => Clips[0].Bounds;

    public void Begin(SKRect whole)
    {
        All.Clear();
        Clips.Clear();
        Clips.Add(new() { Outer = -1, Bounds = whole, Open = whole });
        Corners.Clear();
        solid.Clear();
    }

    public int Add(int outer, Clip clip, SKRect box, in Matrix3x2 matrix)
    {
        Fingerprint print = default;
        print.Add(Clips[outer].Print);
        print.Add(box);
        print.Add(matrix);
        print.Add(clip.Radius);
        SKRect bounds = Rects.Overlap(Clips[outer].Bounds, Rects.Place(box, matrix));
        bool upright = matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };
        SKRect open = SKRect.Empty;
        if (upright)
        {
            open = Rects.Overlap(Clips[outer].Open, Rects.Place(SKRect.Inflate(box, -clip.Radius, -clip.Radius), matrix));
        }

        SKRectI round = Clips[outer].Round;
        if (clip.Radius > 0 && !bounds.IsEmpty)
        {
            round = round.IsEmpty ? Rects.Touched(bounds) : round;
            AddCorners(box, upright ? clip.Radius : MathF.Max(box.Width, box.Height), matrix);
        }

        Clips.Add(new() { Outer = outer, Clip = clip, Box = box, Matrix = matrix, Bounds = bounds, Open = open, Round = round, Print = print.Value });
        return Clips.Count - 1;
    }

    private void AddCorners(SKRect box, float radius, in Matrix3x2 matrix)
    {
        float wide = Math.Min(radius, box.Width / 2), high = Math.Min(radius, box.Height / 2);
        foreach ((float x, float y) in (ReadOnlySpan<(float, float)>)[(box.Left, box.Top), (box.Right - wide, box.Top), (box.Left, box.Bottom - high), (box.Right - wide, box.Bottom - high)])
        {
            SKRect corner = Rects.Overlap(Whole, Rects.Place(SKRect.Create(x, y, wide, high), matrix));
            if (!corner.IsEmpty)
            {
                Corners.Add(Rects.Touched(corner));
            }
        }
    }

    /// <summary>For how many frames a component has stood at a place; what is new has always stood there.</summary>
    public int UnmovedAt(Component component, in Matrix3x2 matrix) =>
        !Holds(component) ? Rests : All[component.Noted].Matrix == matrix ? All[component.Noted].Unmoved : -1;

    public bool Holds(Component component) =>
        component.Noted < All.Count && ReferenceEquals(All[component.Noted].Component, component);

    /// <summary>Finds what lies behind something, when all is noted.</summary>
    public void FindHidden()
    {
        Span<Note> all = CollectionsMarshal.AsSpan(All);
        for (int i = all.Length - 1; i >= 0; i--)
        {
            ref Note note = ref all[i];
            note.Hidden = IsHidden(i, note.Bounds);
            if (!note.Hidden && Rects.Size(note.Hides) >= LeastHidden)
            {
                solid.Add((i, note.Hides));
            }
        }
    }

    /// <summary>Whether a part of the picture is hidden from something by what lies before it.</summary>
    public bool IsHidden(int note, SKRectI part)
    {
        foreach ((int place, SKRectI hides) in solid)
        {
            if (place <= note)
            {
                break;
            }

            if (hides.Contains(part))
            {
                return true;
            }
        }

        return false;
    }

    public void Apply(SKCanvas canvas, int clip)
    {
        NotedClip inner = Clips[clip];
        if (inner.Outer >= 0)
        {
            Apply(canvas, inner.Outer);
            canvas.SetMatrix(Canvas.ToSkia(inner.Matrix));
            inner.Clip!.Apply(canvas, inner.Box);
        }
        else
        {
            canvas.ClipRect(inner.Bounds);
        }
    }
}
