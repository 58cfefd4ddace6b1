using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Draws the scene. The window's surface still contains the previous frame, so only changes are drawn:
/// 1. Record: every visible component draws on a canvas that only records the shapes and their positions (<see cref="SceneRecorder"/>).
/// 2. Compare: the lists of this frame and the previous one show which areas have changed (<see cref="FrameComparer"/>).
/// 3. Cache: an item that is slow to draw, and that stays the same while its surroundings change, is stored as pixels
/// (<see cref="CachedDisplayItem"/>).
/// 4. Draw: the components in the changed areas draw again, from back to front, this time on the window's surface. Several
/// threads share the work (<see cref="SliceRenderer"/>).
/// With OpenGL, step 3 is left out, and a single thread draws.
/// </summary>
internal sealed class Renderer
{
    // The time that one frame can spend on caching drawings, and the estimated time for storing one pixel.
    private const float MaxCachingNanosecondsPerFrame = 1e6f, CachingNanosecondsPerPixel = 8;
    private readonly Host host;
    private readonly SceneRecorder recorder;
    private readonly SurfaceCanvas surfaceCanvas = new();
    private readonly Painter painter;
    private readonly DisplayList fullRedrawList = new();
    private readonly FrameComparer frameComparer = new();
    private DisplayList previousFrame = new(), currentFrame = new();
    private SKSurface? lastSurface, scratchSurface;

    public Renderer(Host host)
    {
        this.host = host;
        recorder = new(host);
        painter = new(host.Pictures, surfaceCanvas);
    }

    /// <summary>Draws what has changed since the last call with the same surface, and returns the changed areas.</summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float windowScale, SKPoint topLeft)
    {
        host.Pictures.BeginFrame(windowScale);
        (previousFrame, currentFrame) = (currentFrame, previousFrame);
        currentFrame.Reset(windowScale, topLeft, isSoftwareRendering: surface.Context == null);
        recorder.RecordNextFrame(currentFrame, previousFrame);
        ChangedAreas changedAreas = FindChanges(surface);
        if (currentFrame.IsSoftwareRendering && changedAreas.All.Count > 0)
        {
            CacheDrawings(changedAreas, surface.Canvas.DeviceClipBounds.Size);
        }

        foreach (SKRectI area in changedAreas.All)
        {
            if (currentFrame.IsSoftwareRendering)
            {
                SliceRenderer.Draw(surface, area, (sliceCanvas, slice) =>
                    DrawItems(sliceCanvas, currentFrame, slice, clearArea: true, useCachedDrawings: true));
            }
            else
            {
                DrawItems(surface.Canvas, currentFrame, area, clearArea: true, useCachedDrawings: false);
            }
        }

        return changedAreas.All;
    }

    /// <summary>Draws the whole scene.</summary>
    public void DrawAll(SKCanvas canvas, float windowScale, bool useCachedDrawings = false)
    {
        host.Pictures.BeginFrame(windowScale);
        fullRedrawList.Reset(windowScale, topLeft: default, isSoftwareRendering: canvas.Context == null);
        recorder.RecordPicture(fullRedrawList, currentFrame);
        if (fullRedrawList.IsSoftwareRendering)
        {
            SKRectI surfaceBounds = canvas.DeviceClipBounds;
            SliceRenderer.Draw(canvas, surfaceBounds, surfaceBounds.Height, (sliceCanvas, slice) =>
                DrawItems(sliceCanvas, fullRedrawList, slice, clearArea: false, useCachedDrawings));
        }
        else
        {
            DrawItems(canvas, fullRedrawList, null, clearArea: false, useCachedDrawings: false);
        }

        fullRedrawList.Clear(); // destroyed components must not stay in memory
    }

    /// <summary>Returns a copy of the window's last frame. This is faster than drawing the scene again.</summary>
    public SKImage CopyWindow()
    {
        SKRectI sceneBounds = SKRectI.Ceiling(currentFrame.SceneBounds, outwards: true);
        SKRectI visibleBounds = SKRectI.Intersect(sceneBounds, lastSurface!.Canvas.DeviceClipBounds);
        return SliceRenderer.CopyArea(lastSurface, visibleBounds);
    }

    private ChangedAreas FindChanges(SKSurface surface)
    {
        ChangedAreas changedAreas = frameComparer.CompareFrames(previousFrame, currentFrame);
        SKRectI surfaceBounds = surface.Canvas.DeviceClipBounds;
        if (surface != lastSurface || changedAreas.PixelCount * 3 > Rects.CountPixels(surfaceBounds) * 2)
        {
            lastSurface = surface;
            changedAreas.Clear();
            changedAreas.Add(surfaceBounds);
        }

        return changedAreas;
    }

    // Only caches items that are redrawn completely in this frame. Otherwise the window could show an item partly drawn and partly
    // copied from the cache, and the two parts would differ slightly.
    private void CacheDrawings(ChangedAreas changedAreas, SKSizeI surfaceSize)
    {
        float remainingNanoseconds = MaxCachingNanosecondsPerFrame;
        foreach (DisplayItem item in currentFrame.Items)
        {
            bool isUnchanged = !item.IsHidden && item.UnchangedFrames >= DisplayList.FramesUntilStationary;
            bool canBeCached = isUnchanged && item.Component.CachedDrawing == null;
            if (remainingNanoseconds > 0 && canBeCached && changedAreas.Contains(item.Bounds) && CachedDisplayItem.IsWorthCaching(item))
            {
                remainingNanoseconds -= item.DrawNanoseconds + CachingNanosecondsPerPixel * Rects.CountPixels(item.Bounds);
                CachedDisplayItem.AddToComponent(item, GetScratchSurface(surfaceSize), canvas =>
                    DrawItem(canvas, item, isSoftwareRendering: true));
            }
        }
    }

    private SKSurface GetScratchSurface(SKSizeI size)
    {
        if (scratchSurface == null || scratchSurface.Canvas.DeviceClipBounds.Size != size)
        {
            scratchSurface?.Dispose();
            scratchSurface = SKSurface.Create(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        }

        return scratchSurface;
    }

    private void DrawItems(SKCanvas canvas, DisplayList list, SKRectI? area, bool clearArea, bool useCachedDrawings)
    {
        int saved = canvas.Save(), currentClipIndex = -1;
        canvas.ResetMatrix();
        if (clearArea && area is { } clearedArea)
        {
            canvas.Save();
            canvas.ClipRect(clearedArea);
            canvas.Clear(host.Options.BackgroundColour); // visible at the edges if the window has another aspect ratio than the canvas
        }

        Span<DisplayItem> all = CollectionsMarshal.AsSpan(list.Items);
        for (int i = 0; i < all.Length; i++)
        {
            ref readonly DisplayItem item = ref all[i];
            SKRectI visibleArea = area is { } drawnArea ? SKRectI.Intersect(drawnArea, item.Bounds) : item.Bounds;
            if (visibleArea.IsEmpty || item.IsHidden || list.IsHidden(i, visibleArea))
            {
                continue;
            }

            if (item.ClipIndex != currentClipIndex)
            {
                currentClipIndex = item.ClipIndex;
                canvas.RestoreToCount(saved);
                canvas.Save();
                canvas.ResetMatrix();
                list.ApplyClip(canvas, currentClipIndex);
                if (area is { } clipArea)
                {
                    // Applied after the item's own clips, because the soft edges of their rounded corners would otherwise change.
                    canvas.ResetMatrix();
                    canvas.ClipRect(clipArea);
                }
            }

            if (useCachedDrawings && item.Component.CachedDrawing is { } cachedDrawing && cachedDrawing.Matches(item))
            {
                cachedDrawing.Draw(canvas);
            }
            else
            {
                DrawItem(canvas, item, list.IsSoftwareRendering);
            }
        }

        canvas.RestoreToCount(saved);
    }

    private void DrawItem(SKCanvas canvas, in DisplayItem item, bool isSoftwareRendering)
    {
        bool isStationary = item.StationaryFrames >= DisplayList.FramesUntilStationary;
        surfaceCanvas.Begin(canvas, item.Matrix, isStationary, isSoftwareRendering);
        item.Component.TryDraw(painter, item.Box, item.Alpha);
        surfaceCanvas.End();
    }
}
