using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>
/// How a frame comes into the window, whose surface still holds the last one:
/// 1. Note: every component that is seen draws on a canvas that only writes down what and where (<see cref="Notes"/>).
/// 2. Compare: where this differs from the last frame, the picture has changed (<see cref="Changes"/>).
/// 3. Keep: what is costly to draw, and rests while something near it changes, is kept as pixels (<see cref="KeptDrawing"/>).
/// 4. Draw: in the changed areas the components draw again, from back to front, now on the surface itself; several threads
/// share it in slices (<see cref="Slices"/>).
/// A graphics card needs neither the third step nor slices.
/// </summary>
internal sealed partial class Renderer(Host host)
{
    // Nanoseconds: in a frame, and for the memory of a pixel.
    private const float MostForKeeping = 1e6f, NewPixel = 8;
    private readonly Painter painter = new(host.Pictures);
    private readonly Notes once = new();
    private readonly Changes changes = new();
    private Notes last = new(), next = new();
    private SKSurface? window, scratch;

    /// <summary>Pixels of the window for a unit of the canvas.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>Draws what has changed since the last call with the same surface, and returns where.</summary>
    public IReadOnlyList<SKRectI> DrawChanges(SKSurface surface, float pixelsPerUnit, SKPoint corner)
    {
        painter.ByProcessor = surface.Context == null;
        (last, next) = (next, last);
        Note(next, pixelsPerUnit, corner);
        Areas changed = Compare(surface);
        if (painter.ByProcessor && changed.All.Count > 0)
        {
            Keep(changed, surface.Canvas.DeviceClipBounds.Size);
        }

        foreach (SKRectI area in changed.All)
        {
            if (painter.ByProcessor)
            {
                Slices.Draw(surface, area, (on, part) => DrawNotes(on, next, part, clear: true, kept: true));
            }
            else
            {
                DrawNotes(surface.Canvas, next, area, clear: true, kept: false);
            }
        }

        return changed.All;
    }

    /// <summary>Draws all of the scene, whatever was drawn before.</summary>
    public void DrawAll(SKCanvas canvas, float pixelsPerUnit, bool kept = false)
    {
        painter.ByProcessor = canvas.Context == null;
        Note(once, pixelsPerUnit, default);
        if (painter.ByProcessor)
        {
            SKRectI whole = canvas.DeviceClipBounds;
            Slices.Draw(canvas, whole, whole.Height, (on, slice) => DrawNotes(on, once, slice, clear: false, kept));
        }
        else
        {
            DrawNotes(canvas, once, null, clear: false, kept: false);
        }

        once.Begin(default); // holds nothing that has ended
    }

    /// <summary>The last frame as it stands in the window: drawing it once more would hold up a change of screens.</summary>
    public SKImage CopyWindow()
    {
        SKRectI scene = SKRectI.Intersect(SKRectI.Ceiling(next.Whole, outwards: true), window!.Canvas.DeviceClipBounds);
        return Slices.Copy(window, scene);
    }

    private Areas Compare(SKSurface surface)
    {
        Areas changed = changes.Find(last, next);
        SKRectI whole = surface.Canvas.DeviceClipBounds;
        if (surface != window || changed.Pixels * 3 > Rects.Size(whole) * 2)
        {
            window = surface;
            changed.Clear();
            changed.Add(whole);
        }

        return changed;
    }

    // Only what is drawn whole in this frame: a part of it could differ a little from the rest.
    private void Keep(Areas changed, SKSizeI size)
    {
        float left = MostForKeeping;
        foreach (Note note in next.All)
        {
            if (left > 0 && !note.Hidden && note.Same >= Notes.Rests && note.Component.Kept == null && changed.Holds(note.Bounds) && KeptDrawing.IsWorthIt(note))
            {
                left -= note.Cost + NewPixel * Rects.Size(note.Bounds);
                if (scratch == null || scratch.Canvas.DeviceClipBounds.Size != size)
                {
                    scratch?.Dispose();
                    scratch = SKSurface.Create(new SKImageInfo(size.Width, size.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
                }

                note.Component.Kept = KeptDrawing.Make(note, scratch, canvas => DrawNote(canvas, note));
            }
        }
    }

    private void DrawNotes(SKCanvas canvas, Notes from, SKRectI? area, bool clear, bool kept)
    {
        int saved = canvas.Save(), clip = -1;
        canvas.ResetMatrix();
        if (clear && area is { } cleared)
        {
            canvas.Save();
            canvas.ClipRect(cleared);
            canvas.Clear(host.Options.Ground); // seen beside the picture
        }

        Span<Note> all = CollectionsMarshal.AsSpan(from.All);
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

            if (kept && note.Component.Kept is { } drawing && drawing.Shows(note))
            {
                drawing.Draw(canvas);
            }
            else
            {
                DrawNote(canvas, note);
            }
        }

        canvas.RestoreToCount(saved);
    }

    private void DrawNote(SKCanvas canvas, in Note note)
    {
        painter.Scale = ScaleOf(note.Matrix);
        painter.Canvas.BeginDrawing(canvas, note.Matrix, note.Unmoved >= Notes.Rests);
        TryDraw(note.Component, note.Box, note.Alpha);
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
