using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// The slices of a picture in memory, which several threads draw at the same time. Curves come out a little different where
/// they are cut: so they are always cut at the same places, whoever draws them and however much of the picture.
/// </summary>
internal static class Slices
{
    private const int Count = 8, MostThreads = 4;

    // A smaller area is drawn sooner than it is shared out.
    private const long Large = 1 << 17;

    private static readonly ParallelOptions threads = new() { MaxDegreeOfParallelism = Math.Min(MostThreads, Environment.ProcessorCount), TaskScheduler = new Helpers() };

    /// <summary>Has every slice drawn, by whichever thread is free.</summary>
    public static Action<SKRectI[], Action<SKRectI>> Share { get; set; } = static (slices, draw) => Parallel.ForEach(slices, threads, draw);

    /// <summary>Draws an area of a surface; what is drawn is recorded first if it is worth sharing.</summary>
    public static void Draw(SKSurface surface, SKRectI area, Action<SKCanvas, SKRectI> draw)
    {
        int height = surface.Canvas.DeviceClipBounds.Height;
        if ((long)area.Width * area.Height < Large || threads.MaxDegreeOfParallelism == 1)
        {
            Draw(surface.Canvas, area, height, draw);
            return;
        }

        using SKPictureRecorder recorder = new();
        draw(recorder.BeginRecording(area, useRTree: true), area);
        using SKPicture picture = recorder.EndRecording();
        using SKPixmap pixels = surface.PeekPixels();
        Share([.. Of(area, height)], slice =>
        {
            using SKSurface part = SKSurface.Create(pixels);
            part.Canvas.ClipRect(slice);
            part.Canvas.DrawPicture(picture);
        });
    }

    /// <summary>The same on the calling thread.</summary>
    public static void Draw(SKCanvas canvas, SKRectI area, int height, Action<SKCanvas, SKRectI> draw)
    {
        foreach (SKRectI slice in Of(area, height))
        {
            int saved = canvas.Save();
            canvas.ClipRect(slice);
            draw(canvas, slice);
            canvas.RestoreToCount(saved);
        }
    }

    /// <summary>A part of a surface as it is now. A snapshot of the whole would share the pixels, and not see that threads write on them.</summary>
    public static SKImage Copy(SKSurface surface, SKRectI area)
    {
        using SKPixmap? pixels = surface.PeekPixels();
        return pixels?.Size == area.Size ? SKImage.FromPixelCopy(pixels) : surface.Snapshot(area);
    }

    private static IEnumerable<SKRectI> Of(SKRectI area, int height)
    {
        for (int i = 0; i < Count; i++)
        {
            SKRectI slice = new(area.Left, Math.Max(area.Top, i * height / Count), area.Right, Math.Min(area.Bottom, (i + 1) * height / Count));
            if (slice.Height > 0)
            {
                yield return slice;
            }
        }
    }

    /// <summary>The picture does not wait for a helper that has not begun, as while the pool reads pictures and tunes: who waits does its work.</summary>
    private sealed class Helpers : TaskScheduler
    {
        protected override void QueueTask(Task task) => ThreadPool.UnsafeQueueUserWorkItem(_ => TryExecuteTask(task), null);
        protected override bool TryExecuteTaskInline(Task task, bool wasQueued) => TryExecuteTask(task);
        protected override IEnumerable<Task> GetScheduledTasks() => [];
    }
}
