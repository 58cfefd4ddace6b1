using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What one component draws in a frame: how to draw it again, where it is seen, and whether it has changed.</summary>
internal struct DisplayItem
{
    public Component Component;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public float Alpha;

    /// <summary>The place of its clip in <see cref="DisplayList.Clips"/>.</summary>
    public int ClipIndex;

    /// <summary>In pixels of the window, as all that follows.</summary>
    public SKRectI Bounds;

    /// <summary>Some of what it draws lies wholly beyond its clip, which must hide that.</summary>
    public bool HasFullyClippedShape;

    /// <summary>The <see cref="Fingerprint"/> of what it draws: another one is another picture.</summary>
    public ulong Fingerprint;

    /// <summary>For so many frames it has not moved.</summary>
    public int StationaryFrames;

    /// <summary>For so many frames it has looked the same.</summary>
    public int UnchangedFrames;

    /// <summary>Drawing it takes about so many nanoseconds.</summary>
    public float DrawNanoseconds;

    /// <summary>Curves come out a little different when they are cut: this is drawn whole or not at all.</summary>
    public SKRectI IndivisibleArea;

    /// <summary>Nothing that lies behind it is seen here.</summary>
    public SKRectI OpaqueArea;

    /// <summary>All of it lies behind something.</summary>
    public bool IsHidden;

    /// <summary>Its place in the frame before; -1 for none.</summary>
    public int PreviousIndex;
}

/// <summary>A clip inside another one.</summary>
internal struct DisplayClip
{
    public int OuterClipIndex;
    public ClipMask? Clip;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public SKRect Bounds;
    public ulong Fingerprint;

    /// <summary>All but its corners, if they are round.</summary>
    public SKRect InnerArea;

    /// <summary>The outermost one with round corners, if there is any.</summary>
    public SKRectI RoundClipBounds;

    /// <summary>A thing does not reach its edge, and looks the same without it.</summary>
    public readonly bool FullyContains(SKRectI area) => InnerArea.Contains(SKRectI.Inflate(area, 1, 1));
}

/// <summary>All that is seen in a frame, from back to front.</summary>
internal sealed class DisplayList
{
    /// <summary>What has stood still for so many frames stands on whole pixels.</summary>
    public const int FramesUntilStationary = 8;

    // Looking for what lies behind less would take longer than drawing it.
    private const long MinOpaquePixels = 1 << 15;

    // From front to back.
    private readonly List<(int Index, SKRectI OpaqueArea)> opaqueAreas = [];

    public List<DisplayItem> Items { get; } = [];
    public List<DisplayClip> Clips { get; } = [];

    /// <summary>Round corners of clips, which come out a little different when they are cut.</summary>
    public List<SKRectI> RoundCorners { get; } = [];

    /// <summary>Where the scene is in the window.</summary>
    public SKRect SceneBounds => Clips[0].Bounds;

    public void Reset(SKRect sceneBounds)
    {
        Items.Clear();
        Clips.Clear();
        Clips.Add(new() { OuterClipIndex = -1, Bounds = sceneBounds, InnerArea = sceneBounds });
        RoundCorners.Clear();
        opaqueAreas.Clear();
    }

    public int AddClip(int outerClipIndex, ClipMask clip, SKRect box, in Matrix3x2 matrix)
    {
        Fingerprint fingerprint = default;
        fingerprint.Add(Clips[outerClipIndex].Fingerprint);
        fingerprint.Add(box);
        fingerprint.Add(matrix);
        fingerprint.Add(clip.CornerRadius);
        SKRect bounds = Rects.Overlap(Clips[outerClipIndex].Bounds, Rects.TransformBounds(box, matrix));
        bool upright = matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };
        SKRect open = SKRect.Empty;
        if (upright)
        {
            open = Rects.Overlap(Clips[outerClipIndex].InnerArea, Rects.TransformBounds(SKRect.Inflate(box, -clip.CornerRadius, -clip.CornerRadius), matrix));
        }

        SKRectI round = Clips[outerClipIndex].RoundClipBounds;
        if (clip.CornerRadius > 0 && !bounds.IsEmpty)
        {
            round = round.IsEmpty ? Rects.RoundOutwards(bounds) : round;
            AddCorners(box, upright ? clip.CornerRadius : MathF.Max(box.Width, box.Height), matrix);
        }

        Clips.Add(new() { OuterClipIndex = outerClipIndex, Clip = clip, Box = box, Matrix = matrix, Bounds = bounds, InnerArea = open, RoundClipBounds = round, Fingerprint = fingerprint.Value });
        return Clips.Count - 1;
    }

    private void AddCorners(SKRect box, float radius, in Matrix3x2 matrix)
    {
        float wide = Math.Min(radius, box.Width / 2), high = Math.Min(radius, box.Height / 2);
        foreach ((float x, float y) in (ReadOnlySpan<(float, float)>)[(box.Left, box.Top), (box.Right - wide, box.Top), (box.Left, box.Bottom - high), (box.Right - wide, box.Bottom - high)])
        {
            SKRect corner = Rects.Overlap(SceneBounds, Rects.TransformBounds(SKRect.Create(x, y, wide, high), matrix));
            if (!corner.IsEmpty)
            {
                RoundCorners.Add(Rects.RoundOutwards(corner));
            }
        }
    }

    /// <summary>For how many frames a component has stood at a place; what is new has always stood there.</summary>
    public int CountStationaryFrames(Component component, in Matrix3x2 matrix) =>
        !Contains(component) ? FramesUntilStationary : Items[component.DisplayIndex].Matrix == matrix ? Items[component.DisplayIndex].StationaryFrames : -1;

    public bool Contains(Component component) =>
        component.DisplayIndex < Items.Count && ReferenceEquals(Items[component.DisplayIndex].Component, component);

    /// <summary>Finds what lies behind something, when all is noted.</summary>
    public void MarkHiddenItems()
    {
        Span<DisplayItem> all = CollectionsMarshal.AsSpan(Items);
        for (int i = all.Length - 1; i >= 0; i--)
        {
            ref DisplayItem item = ref all[i];
            item.IsHidden = IsHidden(i, item.Bounds);
            if (!item.IsHidden && Rects.CountPixels(item.OpaqueArea) >= MinOpaquePixels)
            {
                opaqueAreas.Add((i, item.OpaqueArea));
            }
        }
    }

    /// <summary>Whether a part of the picture is hidden from something by what lies before it.</summary>
    public bool IsHidden(int itemIndex, SKRectI area)
    {
        foreach ((int place, SKRectI hides) in opaqueAreas)
        {
            if (place <= itemIndex)
            {
                break;
            }

            if (hides.Contains(area))
            {
                return true;
            }
        }

        return false;
    }

    public void ApplyClip(SKCanvas canvas, int clipIndex)
    {
        DisplayClip inner = Clips[clipIndex];
        if (inner.OuterClipIndex >= 0)
        {
            ApplyClip(canvas, inner.OuterClipIndex);
            canvas.SetMatrix(Canvas.ToSkia(inner.Matrix));
            inner.Clip!.Apply(canvas, inner.Box);
        }
        else
        {
            canvas.ClipRect(inner.Bounds);
        }
    }
}
