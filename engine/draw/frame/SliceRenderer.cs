using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The slices of a picture in memory, which several threads draw at the same time. Curves come out a little different where
/// they are cut: so they are always cut at the same places, whoever draws them and however much of the picture.
/// </summary>
internal static class SliceRenderer
{
    private const int SliceCount = 8, MaxThreads = 4;

    // A smaller area is drawn sooner than it is shared out.
    private const long MinParallelPixels = 1 << 17;

    private static readonly ParallelOptions parallelOptions = new() { MaxDegreeOfParallelism = Math.Min(MaxThreads, Environment.ProcessorCount), TaskScheduler = new InliningTaskScheduler() };

    /// <summary>Has every slice drawn, by whichever thread is free.</summary>
    public static Action<SKRectI[], Action<SKRectI>> DrawInParallel { get; set; } = static (slices, draw) => Parallel.ForEach(slices, parallelOptions, draw);

    /// <summary>Draws an area of a surface; what is drawn is recorded first if it is worth sharing.</summary>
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
            using SKSurface part = SKSurface.Create(pixels);
            part.Canvas.ClipRect(slice);
            part.Canvas.DrawPicture(picture);
        });
    }

    /// <summary>The same on the calling thread.</summary>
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

    /// <summary>A part of a surface as it is now. A snapshot of the whole would share the pixels, and not see that threads write on them.</summary>
    public static SKImage CopyArea(SKSurface surface, SKRectI area)
    {
        using SKPixmap? pixels = surface.PeekPixels();
        return pixels?.Size == area.Size ? SKImage.FromPixelCopy(pixels) : surface.Snapshot(area);
    }

    private static IEnumerable<SKRectI> Split(SKRectI area, int surfaceHeight)
    {
        for (int i = 0; i < SliceCount; i++)
        {
            SKRectI slice = new(area.Left, Math.Max(area.Top, i * surfaceHeight / SliceCount), area.Right, Math.Min(area.Bottom, (i + 1) * surfaceHeight / SliceCount));
            if (slice.Height > 0)
            {
                yield return slice;
            }
        }
    }

    /// <summary>The picture does not wait for a helper that has not begun, as while the pool reads pictures and tunes: who waits does its work.</summary>
    private sealed class InliningTaskScheduler : TaskScheduler
    {
        protected override void QueueTask(Task task) => ThreadPool.UnsafeQueueUserWorkItem(_ => TryExecuteTask(task), null);
        protected override bool TryExecuteTaskInline(Task task, bool wasQueued) => TryExecuteTask(task);
        protected override IEnumerable<Task> GetScheduledTasks() => [];
    }
}
