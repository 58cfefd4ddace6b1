using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// Divides a surface into horizontal slices that several threads draw at the same time. A curve gets slightly different
/// pixels where it is cut, so the slices always begin at the same heights, whatever part of the surface is drawn.
/// </summary>
internal static class SliceRenderer
{
    private const int SliceCount = 8, MaxThreads = 4;

    // A smaller area is drawn by one thread, since distributing the work would take longer.
    private const long MinParallelPixels = 1 << 17;

    private static readonly ParallelOptions parallelOptions = new()
    {
        MaxDegreeOfParallelism = Math.Min(MaxThreads, Environment.ProcessorCount),
        TaskScheduler = new InliningTaskScheduler(),
    };

    /// <summary>
    /// Calls an action for every slice, on several threads, and returns when all slices are drawn. A benchmark replaces this function.
    /// </summary>
    public static Action<SKRectI[], Action<SKRectI>> DrawInParallel { get; set; } =
        static (slices, draw) => Parallel.ForEach(slices, parallelOptions, draw);

    /// <summary>Draws an area. For a large area, the drawing commands are recorded once and then run on several threads.</summary>
    public static void Draw(SKSurface surface, SKRectI area, Action<SKCanvas, SKRectI> draw)
    {
        int height = surface.Canvas.DeviceClipBounds.Height;
        if ((long)area.Width * area.Height < MinParallelPixels || parallelOptions.MaxDegreeOfParallelism == 1)
        {
            Draw(surface.Canvas, area, height, draw);
            return;
        }

        using SKPictureRecorder recorder = new();
        draw(recorder.BeginRecording(area, useRTree: true), area);
        using SKPicture picture = recorder.EndRecording();
        using SKPixmap pixels = surface.PeekPixels();
        DrawInParallel([.. Split(area, height)], slice =>
        {
            using SKSurface sliceSurface = SKSurface.Create(pixels);
            sliceSurface.Canvas.ClipRect(slice);
            sliceSurface.Canvas.DrawPicture(picture);
        });
    }

    /// <summary>Draws an area slice by slice on the calling thread.</summary>
    public static void Draw(SKCanvas canvas, SKRectI area, int height, Action<SKCanvas, SKRectI> draw)
    {
        foreach (SKRectI slice in Split(area, height))
        {
            int saved = canvas.Save();
            canvas.ClipRect(slice);
            draw(canvas, slice);
            canvas.RestoreToCount(saved);
        }
    }

    /// <summary>
    /// Copies an area of a surface. If the area is the whole surface, its pixels are copied one by one, because a snapshot would share
    /// the memory of the surface and change with later drawing.
    /// </summary>
    public static SKImage CopyArea(SKSurface surface, SKRectI area)
    {
        using SKPixmap? pixels = surface.PeekPixels();
        return pixels?.Size == area.Size ? SKImage.FromPixelCopy(pixels) : surface.Snapshot(area);
    }

    private static IEnumerable<SKRectI> Split(SKRectI area, int surfaceHeight)
    {
        for (int i = 0; i < SliceCount; i++)
        {
            int top = Math.Max(area.Top, i * surfaceHeight / SliceCount);
            int bottom = Math.Min(area.Bottom, (i + 1) * surfaceHeight / SliceCount);
            SKRectI slice = new(area.Left, top, area.Right, bottom);
            if (slice.Height > 0)
            {
                yield return slice;
            }
        }
    }

    /// <summary>
    /// Lets the calling thread draw the slices that no other thread has begun, instead of waiting. The thread pool can be busy,
    /// for example with loading pictures and music.
    /// </summary>
    private sealed class InliningTaskScheduler : TaskScheduler
    {
        protected override void QueueTask(Task task) => ThreadPool.UnsafeQueueUserWorkItem(_ => TryExecuteTask(task), null);
        protected override bool TryExecuteTaskInline(Task task, bool wasQueued) => TryExecuteTask(task);
        protected override IEnumerable<Task> GetScheduledTasks() => [];
    }
}
