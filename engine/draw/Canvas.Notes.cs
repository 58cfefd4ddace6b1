using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The first round: what a component would draw becomes a <see cref="Note"/>.</summary>
public sealed partial class Canvas
{
    // In pixels of the window: what the clips leave, and where no round corner of theirs takes anything away.
    private SKRect clip, open;

    // The clip that others have laid round the component.
    private SKRect frame;

    // What becomes the note.
    private Fingerprint print;
    private SKRect seen, curvedClips;
    private SKRectI hides;
    private bool curved, reachesOut;
    private float cost;

    /// <summary>A picture of so many pixels lies behind all others.</summary>
    internal float Ground { get; set; }

    /// <param name="at">The place of the component's box in the window.</param>
    /// <param name="rests">It does not move: pictures stand on whole pixels.</param>
    /// <param name="within">The clip through which it is seen.</param>
    internal void BeginNote(in Matrix3x2 at, bool rests, in NotedClip within)
    {
        (target, matrix, this.rests) = (null, at, rests);
        (clip, open, frame) = (within.Bounds, within.Open, within.Bounds);
        (print, seen, curvedClips, hides, curved, reachesOut, cost) = (default, SKRect.Empty, SKRect.Empty, SKRectI.Empty, false, false, 0);
        saved.Clear();
        print.Add(within.Print);
        print.Add(at);
    }

    /// <summary>Tells what has been drawn since the beginning.</summary>
    internal void EndNote(ref Note note)
    {
        (note.Bounds, note.Print, note.Hides, note.Cost, note.ReachesOut) = (Rects.Touched(seen), print.Value, hides, cost, reachesOut);
        note.Uncut = curved ? Rects.Touched(Rects.Union(seen, curvedClips)) : SKRectI.Empty;
    }

    // What else makes a difference to how it looks comes as two numbers.
    private void Note(ShapeKind shape, SKRect box, in Paint with, float a = 0, float b = 0)
    {
        print.Add(shape.Number);
        print.Add(box);
        print.Add(a, b);
        with.AddTo(ref print);
        float reach = with.Reach;
        SKRect at = Rects.Place(new(box.Left - reach, box.Top - reach, box.Right + reach, box.Bottom + reach), matrix);
        at = new(at.Left - 1, at.Top - 1, at.Right + 1, at.Bottom + 1); // a soft edge takes part of the next pixel
        reachesOut |= Rects.Overlap(frame, at).IsEmpty;
        at = Rects.Overlap(clip, at);
        seen = Rects.Union(seen, at);
        curved |= shape.IsCurved;
        cost += at.Width * at.Height * (IsTurned ? shape.CostTurned : shape.Cost);
    }

    // A picture pixel for pixel, and what of it is solid: both in pixels of the window.
    private void NotePixels(SKImage image, SKRect at, SKRect solid, in Paint with, float side = 0)
    {
        Matrix3x2 own = matrix;
        matrix = Matrix3x2.Identity;
        print.Add(image.UniqueId);
        Note(ShapeKind.Pixels, at, with, side);
        Hide(solid, with);
        matrix = own;
    }

    private void NoteClip(ShapeKind shape, SKRect box, float radius = 0)
    {
        print.Add(-shape.Number); // not the same as drawing it
        print.Add(box);
        print.Add(radius);
        SKRect at = Rects.Place(box, matrix);
        if (shape.IsCurved)
        {
            curved = true;
            curvedClips = Rects.Union(curvedClips, Rects.Overlap(clip, at)); // it can reach far beyond what is drawn in it
        }

        clip = Rects.Overlap(clip, at);
        open = !shape.IsCurved && IsUpright ? Rects.Overlap(open, at) : SKRect.Empty;
    }

    /// <summary>Nothing of what follows is to be seen farther from a point.</summary>
    internal void Within(float x, float y, float reach)
    {
        if (target == null)
        {
            Vector2 middle = Vector2.Transform(new(x, y), matrix);
            reach *= Math.Max(new Vector2(matrix.M11, matrix.M12).Length(), new Vector2(matrix.M21, matrix.M22).Length());
            clip = Rects.Overlap(clip, new(middle.X - reach, middle.Y - reach, middle.X + reach, middle.Y + reach));
        }
    }

    /// <summary>Nothing is to be seen any more of what lies behind a box.</summary>
    private void Hide(SKRect box, in Paint with)
    {
        if (with.Color.Alpha < 255 || with.ColorFilter != null || !IsUpright || open.IsEmpty || box.Width <= 0 || box.Height <= 0)
        {
            return;
        }

        SKRectI whole = Rects.Covered(Rects.Overlap(open, Rects.Place(box, matrix)));
        if (Rects.Size(whole) > Rects.Size(hides))
        {
            hides = whole;
        }
    }
}
