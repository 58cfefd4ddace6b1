using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Draws the tree into a Skia canvas. Components get it with the canvas set to their own box.</summary>
public sealed class Painter(Host host)
{
    private static readonly SKSamplingOptions smooth = new(SKFilterMode.Linear, SKMipmapMode.None);
    private static readonly SKSamplingOptions plain = SKSamplingOptions.Default;
    private static readonly SKSamplingOptions shrinking = new(SKFilterMode.Linear, SKMipmapMode.Nearest);

    // Nanoseconds: in a frame, and for the memory of a pixel.
    private const float MostForStills = 1e6f, NewPixel = 8;
    private Notes shown = new(), next = new();
    private readonly Notes once = new();
    private readonly Changes changes = new();
    private SKSurface? kept, scratch;
    private SKRect shownAt;
    private Notes notes = null!;
    private Matrix3x2 view;
    private bool byProcessor;

    public Canvas Canvas { get; } = new();

    /// <summary>Pixels of the window for a unit of the canvas.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Pixels of the window for a unit of the node that is being drawn.</summary>
    public float Scale { get; private set; } = 1;

    public Pictures Pictures => host.Pictures;

    /// <summary>White and filled, to be changed at will.</summary>
    public Paint Paint => new();

    /// <summary>Draws all of the scene.</summary>
    internal void DrawScene(SKCanvas canvas, float pixelsPerUnit, SKPoint corner, bool stills = false)
    {
        byProcessor = canvas.Context == null;
        Note(once, pixelsPerUnit, corner);
        if (byProcessor)
        {
            SKRectI whole = canvas.DeviceClipBounds;
            Slices.Draw(canvas, whole, whole.Height, (on, slice) => DrawNotes(on, once, slice, clear: false, stills));
        }
        else
        {
            DrawNotes(canvas, once, null, clear: false, stills: false);
        }

        once.Begin(default); // holds nothing that has ended
    }

    /// <summary>Draws on a surface, which still holds the last frame, what has changed since then, and returns where.</summary>
    internal IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float pixelsPerUnit, SKPoint corner)
    {
        SKCanvas canvas = surface.Canvas;
        shownAt = SKRect.Create(corner.X, corner.Y, Host.CanvasWidth * pixelsPerUnit, Host.CanvasHeight * pixelsPerUnit);
        (shown, next) = (next, shown);
        byProcessor = surface.Context == null;
        Note(next, pixelsPerUnit, corner);
        Areas changed = changes.Find(shown, next);
        SKRectI whole = canvas.DeviceClipBounds;
        if (surface != kept || changed.Pixels * 3 > (long)whole.Width * whole.Height * 2)
        {
            kept = surface;
            changed.Clear();
            changed.Add(whole);
        }

        if (byProcessor && changed.All.Count > 0)
        {
            KeepStills(changed, whole.Size);
        }

        foreach (SKRectI area in changed.All)
        {
            if (byProcessor)
            {
                Slices.Draw(surface, area, (on, part) => DrawNotes(on, next, part, clear: true, stills: true));
            }
            else
            {
                DrawNotes(canvas, next, area, clear: true, stills: false);
            }
        }

        return changed.All;
    }

    /// <summary>The last frame as it stands there: drawing it once more would hold up a change of screens.</summary>
    internal SKImage CopyKept()
    {
        SKRectI scene = SKRectI.Intersect(SKRectI.Ceiling(shownAt, outwards: true), kept!.Canvas.DeviceClipBounds);
        return Slices.Copy(kept, scene);
    }

    private void Note(Notes into, float pixelsPerUnit, SKPoint corner)
    {
        notes = into;
        notes.Begin(SKRect.Create(corner.X, corner.Y, Host.CanvasWidth * pixelsPerUnit, Host.CanvasHeight * pixelsPerUnit));
        PixelsPerUnit = pixelsPerUnit;
        host.Pictures.BeginFrame(pixelsPerUnit);
        Canvas.Ground = Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit / 2;
        view = Matrix3x2.CreateScale(pixelsPerUnit) * Matrix3x2.CreateTranslation(corner.X, corner.Y);
        Matrix3x2 identity = Matrix3x2.Identity;
        DrawNode(host.Root, in identity, 1, 0);
    }

    private void DrawNotes(SKCanvas canvas, Notes from, SKRectI? area, bool clear, bool stills)
    {
        int saved = canvas.Save(), clip = -1;
        canvas.ResetMatrix();
        if (clear && area is { } cleared)
        {
            canvas.Save();
            canvas.ClipRect(cleared);
            canvas.Clear(host.Options.Ground); // seen beside the picture
        }

        Span<Note> all = CollectionsMarshal.AsSpan(from.Drawn);
        for (int i = 0; i < all.Length; i++)
        {
            ref readonly Note note = ref all[i];
            SKRectI seen = area is { } here ? SKRectI.Intersect(here, note.Bounds) : note.Bounds;
            if (seen.IsEmpty || note.Hidden || from.IsHidden(i, seen))
            {
                continue;
            }

            if (note.Clip != clip)
            {
                clip = note.Clip;
                canvas.RestoreToCount(saved);
                canvas.Save();
                canvas.ResetMatrix();
                from.Apply(canvas, clip);
                if (area is { } only)
                {
                    canvas.ResetMatrix();
                    canvas.ClipRect(only); // last, so that it changes no round corner
                }
            }

            if (stills && note.Component.Still is { } still && still.Shows(note))
            {
                still.Draw(canvas);
            }
            else
            {
                Draw(canvas, note);
            }
        }

        canvas.RestoreToCount(saved);
    }

    private void Draw(SKCanvas canvas, in Note note)
    {
        Scale = ScaleOf(note.Matrix);
        Canvas.BeginDrawing(canvas, note.Matrix, note.Still >= Notes.Rests);
        Draw(note.Component, note.Box, note.Alpha);
        Canvas.EndDrawing();
    }

    // Only what is drawn whole in this frame: a part of it could differ a little from the rest.
    private void KeepStills(Areas changed, SKSizeI window)
    {
        float left = MostForStills;
        foreach (Note note in next.Drawn)
        {
            if (left > 0 && !note.Hidden && note.Same >= Notes.Rests && note.Component.Still == null && changed.Holds(note.Bounds) && Still.IsWorthKeeping(note))
            {
                left -= note.Cost + NewPixel * note.Bounds.Width * note.Bounds.Height;
                if (scratch == null || scratch.Canvas.DeviceClipBounds.Size != window)
                {
                    scratch?.Dispose();
                    scratch = SKSurface.Create(new SKImageInfo(window.Width, window.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
                }

                note.Component.Still = Still.Make(note, scratch, canvas => Draw(canvas, note));
            }
        }
    }

    private void DrawNode(Node node, in Matrix3x2 toCanvas, float alpha, int clip)
    {
        alpha *= node.Alpha * (1 - node.Veil);
        if (alpha < 0.004f)
        {
            return;
        }

        IReadOnlyList<Component> components = node.Components;
        SKRect box = new(0, 0, node.Width, node.Height);
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            if (component.Draws && component.IsOn)
            {
                Note(component, box, toCanvas * view, alpha, clip);
            }
        }

        IReadOnlyList<Node> children = node.Children;
        DrawNodes(node.Guests, guests: true, toCanvas, alpha, clip);
        if (children.Count == 0)
        {
            return;
        }

        if (node.Clip is { IsOn: true } own)
        {
            clip = notes.Add(clip, own, box, toCanvas * view);
            if (notes.Clips[clip].Bounds.IsEmpty)
            {
                return;
            }
        }

        DrawNodes(children, guests: false, toCanvas, alpha, clip);
    }

    private void DrawNodes(IReadOnlyList<Node> nodes, bool guests, in Matrix3x2 toCanvas, float alpha, int clip)
    {
        for (int i = 0; i < nodes.Count; i++)
        {
            Node node = nodes[i];
            if (node.ActiveInTree && (guests || node.ShownOver == null))
            {
                Matrix3x2 there = node.ToParentAsSeen * toCanvas;
                DrawNode(node, in there, alpha, clip);
            }
        }
    }

    private void Note(Component component, SKRect box, in Matrix3x2 matrix, float alpha, int clip)
    {
        Scale = ScaleOf(matrix);
        int still = notes == next ? shown.StillAt(component, matrix) + 1 : next.StillAt(component, matrix);
        Canvas.BeginNote(matrix, still >= Notes.Rests, notes.Clips[clip]);
        if (!Draw(component, box, alpha))
        {
            return;
        }

        Note note = new() { Component = component, Box = box, Matrix = matrix, Alpha = alpha, Clip = clip, Still = still, Before = -1 };
        Canvas.EndNote(ref note);
        if (note.Bounds.IsEmpty)
        {
            return;
        }

        if (notes == next)
        {
            note.Before = shown.Holds(component) ? component.Noted : -1;
            component.Noted = notes.Drawn.Count;
            if (component.Still?.Shows(note) == false)
            {
                Still.Drop(component);
            }
        }

        note.Uncut = component.Still == null ? note.Uncut : SKRectI.Empty;
        NotedClip within = notes.Clips[clip];
        if (within.HoldsAll(note.Bounds))
        {
            note.Clip = 0; // in one with soft edges all is drawn more slowly
        }
        else if (!within.Round.IsEmpty && note.Hides != Rects.Covered(Rects.Overlap(within.Open, note.Bounds)))
        {
            note.Uncut = within.Round; // what is not solid depends on where the clip begins
        }

        notes.Drawn.Add(note);
    }

    // What cannot be drawn is left out, and told once instead of in every frame.
    private bool Draw(Component component, SKRect box, float alpha)
    {
        try
        {
            component.Draw(this, box, alpha);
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

    private static float ScaleOf(in Matrix3x2 m) => MathF.Sqrt(Math.Max(m.M11 * m.M11 + m.M12 * m.M12, m.M21 * m.M21 + m.M22 * m.M22));

    internal static SKMatrix ToSkia(in Matrix3x2 m) => new(m.M11, m.M21, m.M31, m.M12, m.M22, m.M32, 0, 0, 1);

    /// <summary>Draws a stored picture over a box, with the margin that it was made with.</summary>
    public void Draw(Raster raster, SKRect box, float alpha, SKColorFilter? filter = null)
    {
        if (raster.Image is not { } image)
        {
            return;
        }

        Paint paint = new() { Color = SKColors.White.WithAlpha((byte)(alpha * 255 + 0.5f)), ColorFilter = filter };
        float marginY = raster.Margin * box.Height / raster.Height, marginX = raster.Sides > 0 ? marginY : raster.Margin * box.Width / raster.Width;
        SKRect target = new(box.Left - marginX, box.Top - marginY, box.Right + marginX, box.Bottom + marginY);
        SKRectI solid = raster.Silhouette?.Solid ?? default;
        if (raster.Sides > 0)
        {
            Canvas.DrawStretched(image, (raster.Margin + raster.Sides) / (2 * raster.Margin + raster.Width), target, paint, solid);
            return;
        }

        // A picture that is shown much smaller than it was made needs its smaller versions.
        bool shrinks = image.Width > target.Width * Scale * 1.6f;
        SKSamplingOptions sampling = shrinks ? shrinking : raster.Drawing.IsSoft ? plain : smooth;
        if (!Canvas.IsTurned || raster.Silhouette is not { } silhouette)
        {
            Canvas.DrawImage(image, target, sampling, paint, solid);
            return;
        }

        int saved = Canvas.Save();
        Canvas.Translate(target.Left, target.Top);
        Canvas.Scale(target.Width / image.Width, target.Height / image.Height);
        Canvas.Within(image.Width / 2f, image.Height / 2f, silhouette.Reach);
        if (byProcessor && !shrinks && silhouette.Outline is { } outline)
        {
            Canvas.ClipPath(outline, antialias: false);
        }

        Canvas.DrawImage(image, SKRect.Create(image.Width, image.Height), sampling, paint);
        Canvas.RestoreToCount(saved);
    }
}
