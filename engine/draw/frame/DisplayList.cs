using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What one component draws in a frame: where it is visible, how to draw it again and whether it has changed.</summary>
internal struct DisplayItem
{
    public Component Component;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public float Alpha;

    /// <summary>The index of the item's clip in <see cref="DisplayList.Clips"/>.</summary>
    public int ClipIndex;

    /// <summary>The visible area, in pixels of the window. All areas below have the same unit.</summary>
    public SKRectI Bounds;

    /// <summary>Whether the component also draws a shape completely outside its clip. The clip must then be applied to hide it.</summary>
    public bool HasShapeOutsideClip;

    /// <summary>The <see cref="Fingerprint"/> of everything the component draws. It changes when the picture changes.</summary>
    public ulong Fingerprint;

    /// <summary>The number of frames since the component last moved.</summary>
    public int StationaryFrames;

    /// <summary>The number of frames since the picture last changed.</summary>
    public int UnchangedFrames;

    /// <summary>An estimate of how long drawing the item takes.</summary>
    public float DrawNanoseconds;

    /// <summary>If a part of this area changes, all of it is redrawn: a partly redrawn curve would get slightly different pixels.</summary>
    public SKRectI AreaRedrawnAsWhole;

    /// <summary>The area in which the item hides everything behind it.</summary>
    public SKRectI OpaqueArea;

    /// <summary>Whether other items hide this item completely.</summary>
    public bool IsHidden;

    /// <summary>The index of the component's item in the previous frame; null if the component was not visible.</summary>
    public int? IndexInPreviousFrame;
}

/// <summary>The clip of a node with a <see cref="ClipMask"/>, combined with the clips of its ancestors.</summary>
internal struct DisplayClip
{
    public int OuterClipIndex;

    /// <summary>Null for clip 0, which is the whole scene.</summary>
    public ClipMask? Mask;
    public SKRect Box;
    public Matrix3x2 Matrix;
    public SKRect Bounds;
    public ulong Fingerprint;

    /// <summary>A rectangle in which the clip hides nothing. It touches no rounded corner.</summary>
    public SKRect UnclippedArea;

    /// <summary>The bounds of the outermost clip with rounded corners; empty if this clip and its ancestors have none.</summary>
    public SKRectI RoundClipBounds;

    /// <summary>Whether an area lies completely inside the clip, so that it can be drawn without clipping.</summary>
    public readonly bool FullyContains(SKRectI area) => UnclippedArea.Contains(SKRectI.Inflate(area, 1, 1));
}

/// <summary>Everything that is visible in a frame, from back to front.</summary>
internal sealed class DisplayList
{
    /// <summary>After this number of frames without a movement, a component is aligned to whole pixels.</summary>
    public const int FramesUntilStationary = 8;

    // Smaller opaque areas are ignored: finding the items that they hide would take longer than drawing those items.
    private const long MinOpaquePixels = 1 << 15;

    // Opaque areas and the indexes of their items, from front to back.
    private readonly List<(int Index, SKRectI OpaqueArea)> opaqueAreas = [];

    public List<DisplayItem> Items { get; } = [];
    public List<DisplayClip> Clips { get; } = [];

    /// <summary>The rounded corners of all clips. A corner is a curve, and is therefore always redrawn as a whole.</summary>
    public List<SKRectI> RoundCorners { get; } = [];

    /// <summary>The scene's position in the window, in pixels.</summary>
    public SKRect SceneBounds { get; private set; }

    /// <summary>Converts units of the canvas to pixels of the window.</summary>
    public Matrix3x2 CanvasToWindow { get; private set; }

    /// <summary>Whether the processor draws the list, and not the graphics card.</summary>
    public bool IsSoftwareRendering { get; private set; }

    /// <summary>Removes everything, and sets where and how the next frame will be drawn.</summary>
    public void Reset(float windowScale, SKPoint topLeft, bool isSoftwareRendering)
    {
        Clear();
        SceneBounds = SKRect.Create(topLeft.X, topLeft.Y, Host.CanvasWidth * windowScale, Host.CanvasHeight * windowScale);
        CanvasToWindow = Matrix3x2.CreateScale(windowScale) * Matrix3x2.CreateTranslation(topLeft.X, topLeft.Y);
        IsSoftwareRendering = isSoftwareRendering;
        Clips.Add(new() { Bounds = SceneBounds, UnclippedArea = SceneBounds });
    }

    public void Clear()
    {
        Items.Clear();
        Clips.Clear();
        RoundCorners.Clear();
        opaqueAreas.Clear();
    }

    public int AddClip(int outerClipIndex, ClipMask mask, SKRect box, in Matrix3x2 matrix)
    {
        Fingerprint fingerprint = default;
        fingerprint.Add(Clips[outerClipIndex].Fingerprint);
        fingerprint.Add(box);
        fingerprint.Add(matrix);
        fingerprint.Add(mask.CornerRadius);
        SKRect bounds = Rects.Overlap(Clips[outerClipIndex].Bounds, Rects.TransformBounds(box, matrix));
        bool isUpright = matrix is { M12: 0, M21: 0, M11: > 0, M22: > 0 };
        SKRect unclippedArea = SKRect.Empty;
        if (isUpright)
        {
            SKRect boxWithoutCorners = SKRect.Inflate(box, -mask.CornerRadius, -mask.CornerRadius);
            unclippedArea = Rects.Overlap(Clips[outerClipIndex].UnclippedArea, Rects.TransformBounds(boxWithoutCorners, matrix));
        }

        SKRectI roundClipBounds = Clips[outerClipIndex].RoundClipBounds;
        if (mask.CornerRadius > 0 && !bounds.IsEmpty)
        {
            roundClipBounds = roundClipBounds.IsEmpty ? Rects.RoundOutwards(bounds) : roundClipBounds;
            AddCorners(box, isUpright ? mask.CornerRadius : MathF.Max(box.Width, box.Height), matrix);
        }

        Clips.Add(new()
        {
            OuterClipIndex = outerClipIndex,
            Mask = mask,
            Box = box,
            Matrix = matrix,
            Bounds = bounds,
            UnclippedArea = unclippedArea,
            RoundClipBounds = roundClipBounds,
            Fingerprint = fingerprint.Value,
        });
        return Clips.Count - 1;
    }

    private void AddCorners(SKRect box, float radius, in Matrix3x2 matrix)
    {
        float cornerWidth = Math.Min(radius, box.Width / 2);
        float cornerHeight = Math.Min(radius, box.Height / 2);
        ReadOnlySpan<(float, float)> cornerPositions =
        [
            (box.Left, box.Top),
            (box.Right - cornerWidth, box.Top),
            (box.Left, box.Bottom - cornerHeight),
            (box.Right - cornerWidth, box.Bottom - cornerHeight),
        ];
        foreach ((float x, float y) in cornerPositions)
        {
            SKRect corner = Rects.Overlap(SceneBounds, Rects.TransformBounds(SKRect.Create(x, y, cornerWidth, cornerHeight), matrix));
            if (!corner.IsEmpty)
            {
                RoundCorners.Add(Rects.RoundOutwards(corner));
            }
        }
    }

    /// <summary>
    /// Returns for how many frames a component had not moved when this list was recorded; null if it has moved since then. A new component
    /// counts as stationary.
    /// </summary>
    public int? GetStationaryFrames(Component component, in Matrix3x2 matrix)
    {
        if (!Contains(component))
        {
            return FramesUntilStationary;
        }

        DisplayItem item = Items[component.DisplayItemIndex];
        return item.Matrix == matrix ? item.StationaryFrames : null;
    }

    public bool Contains(Component component) =>
        component.DisplayItemIndex < Items.Count && ReferenceEquals(Items[component.DisplayItemIndex].Component, component);

    /// <summary>Sets <see cref="DisplayItem.IsHidden"/> of all items. Call this when the list is complete.</summary>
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

    /// <summary>Whether the items in front of an item hide the given area.</summary>
    public bool IsHidden(int itemIndex, SKRectI area)
    {
        foreach ((int opaqueIndex, SKRectI opaqueArea) in opaqueAreas)
        {
            if (opaqueIndex <= itemIndex)
            {
                break;
            }

            if (opaqueArea.Contains(area))
            {
                return true;
            }
        }

        return false;
    }

    public void ApplyClip(SKCanvas canvas, int clipIndex)
    {
        DisplayClip clip = Clips[clipIndex];
        if (clip.Mask is { } mask)
        {
            ApplyClip(canvas, clip.OuterClipIndex);
            canvas.SetMatrix(SurfaceCanvas.ToSkia(clip.Matrix));
            mask.Apply(canvas, clip.Box);
        }
        else
        {
            canvas.ClipRect(clip.Bounds);
        }
    }
}
