using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// How a frame comes into the window, whose surface still holds the last one:
/// 1. Note: every component that is seen draws on a canvas that only writes down what and where (<see cref="DisplayList"/>).
/// 2. Compare: where this differs from the last frame, the picture has changed (<see cref="FrameComparer"/>).
/// 3. Keep: what is costly to draw, and rests while something near it changes, is kept as pixels (<see cref="CachedDisplayItem"/>).
/// 4. Draw: in the changed areas the components draw again, from back to front, now on the surface itself; several threads
/// share it in slices (<see cref="SliceRenderer"/>).
/// A graphics card needs neither the third step nor slices.
/// </summary>
internal sealed partial class Renderer(Host host)
{
    // Nanoseconds: in a frame, and for the memory of a pixel.
    private const float MaxCachingNanoseconds = 1e6f, NanosecondsPerNewPixel = 8;
    private readonly Painter painter = new(host.Pictures);
    private readonly DisplayList fullRedrawList = new();
    private readonly FrameComparer frameComparer = new();
    private DisplayList last = new(), currentFrame = new();
    private SKSurface? lastSurface, scratchSurface;

    /// <summary>Pixels of the window for a unit of the canvas.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Draws what has changed since the last call with the same surface, and returns where.</summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float pixelsPerUnit, SKPoint topLeft)
    {
        painter.IsSoftwareRendering = surface.Context == null;
        (last, currentFrame) = (currentFrame, last);
        RecordScene(currentFrame, pixelsPerUnit, topLeft);
        ChangedAreas changed = FindChanges(surface);
        if (painter.IsSoftwareRendering && changed.All.Count > 0)
        {
            CacheDrawings(changed, surface.Canvas.DeviceClipBounds.Size);
        }

        foreach (SKRectI area in changed.All)
        {
            if (painter.IsSoftwareRendering)
            {
                SliceRenderer.Draw(surface, area, (on, part) => DrawItems(on, currentFrame, part, clear: true, useCachedDrawings: true));
            }
            else
            {
                DrawItems(surface.Canvas, currentFrame, area, clear: true, useCachedDrawings: false);
            }
        }

        return changed.All;
    }

    /// <summary>Draws all of the scene, whatever was drawn before.</summary>
    public void DrawAll(SKCanvas canvas, float pixelsPerUnit, bool useCachedDrawings = false)
    {
        painter.IsSoftwareRendering = canvas.Context == null;
        RecordScene(fullRedrawList, pixelsPerUnit, default);
        if (painter.IsSoftwareRendering)
        {
            SKRectI whole = canvas.DeviceClipBounds;
            SliceRenderer.Draw(canvas, whole, whole.Height, (on, slice) => DrawItems(on, fullRedrawList, slice, clear: false, useCachedDrawings));
        }
        else
        {
            DrawItems(canvas, fullRedrawList, null, clear: false, useCachedDrawings: false);
        }

        fullRedrawList.Reset(default); // holds nothing that has ended
    }

    /// <summary>The last frame as it stands in the window: drawing it once more would hold up a change of screens.</summary>
    public SKImage CopyWindow()
    {
        SKRectI scene = SKRectI.Intersect(SKRectI.Ceiling(currentFrame.SceneBounds, outwards: true), lastSurface!.Canvas.DeviceClipBounds);
        return SliceRenderer.CopyArea(lastSurface, scene);
    }

    private ChangedAreas FindChanges(SKSurface surface)
    {
        ChangedAreas changed = frameComparer.FindChanges(last, currentFrame);
        SKRectI whole = surface.Canvas.DeviceClipBounds;
        if (surface != lastSurface || changed.PixelCount * 3 > Rects.CountPixels(whole) * 2)
        {
            lastSurface = surface;
            changed.Clear();
            changed.Add(whole);
        }

        return changed;
    }

    // Only what is drawn whole in this frame: a part of it could differ a little from the rest.
    private void CacheDrawings(ChangedAreas changed, SKSizeI size)
    {
        float left = MaxCachingNanoseconds;
        foreach (DisplayItem item in currentFrame.Items)
        {
            if (left > 0 && !item.IsHidden && item.UnchangedFrames >= DisplayList.FramesUntilStationary && item.Component.CachedDrawing == null && changed.Contains(item.Bounds) && CachedDisplayItem.IsWorthCaching(item))
            {
                left -= item.DrawNanoseconds + NanosecondsPerNewPixel * Rects.CountPixels(item.Bounds);
                if (scratchSurface == null || scratchSurface.Canvas.DeviceClipBounds.Size != size)
                {
                    scratchSurface?.Dispose();
                    scratchSurface = SKSurface.Create(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
                }

                item.Component.CachedDrawing = CachedDisplayItem.Create(item, scratchSurface, canvas => DrawItem(canvas, item));
            }
        }
    }

    private void DrawItems(SKCanvas canvas, DisplayList from, SKRectI? area, bool clear, bool useCachedDrawings)
    {
        int saved = canvas.Save(), clip = -1;
        canvas.ResetMatrix();
        if (clear && area is { } cleared)
        {
            canvas.Save();
            canvas.ClipRect(cleared);
            canvas.Clear(host.Options.BackgroundColour); // seen beside the picture
        }

        Span<DisplayItem> all = CollectionsMarshal.AsSpan(from.Items);
        for (int i = 0; i < all.Length; i++)
        {
            ref readonly DisplayItem item = ref all[i];
            SKRectI seen = area is { } here ? SKRectI.Intersect(here, item.Bounds) : item.Bounds;
            if (seen.IsEmpty || item.IsHidden || from.IsHidden(i, seen))
            {
                continue;
            }

            if (item.ClipIndex != clip)
            {
                clip = item.ClipIndex;
                canvas.RestoreToCount(saved);
                canvas.Save();
                canvas.ResetMatrix();
                from.ApplyClip(canvas, clip);
                if (area is { } only)
                {
                    canvas.ResetMatrix();
                    canvas.ClipRect(only); // last, so that it changes no round corner
                }
            }

            if (useCachedDrawings && item.Component.CachedDrawing is { } drawing && drawing.Matches(item))
            {
                drawing.Draw(canvas);
            }
            else
            {
                DrawItem(canvas, item);
            }
        }

        canvas.RestoreToCount(saved);
    }

    private void DrawItem(SKCanvas canvas, in DisplayItem item)
    {
        painter.Scale = GetScale(item.Matrix);
        painter.Canvas.BeginDrawing(canvas, item.Matrix, item.StationaryFrames >= DisplayList.FramesUntilStationary);
        TryDraw(item.Component, item.Box, item.Alpha);
        painter.Canvas.EndDrawing();
    }

    // In either round. What cannot be drawn is left out, and told once instead of in every frame.
    private bool TryDraw(Component component, SKRect box, float alpha)
    {
        try
        {
            component.Draw(painter, box, alpha);
            return true;
        }
        catch (Exception fault)
        {
            if (!component.FailsToDraw)
            {
                component.FailsToDraw = true;
                host.Report(component.Node, fault);
            }

            return false;
        }
    }
}
