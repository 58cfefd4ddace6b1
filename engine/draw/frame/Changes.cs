using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What of a frame differs from the one before.</summary>
internal sealed class Changes
{
    private readonly Areas areas = new();

    // The farthest place in the last frame of what is still the same: behind it, things have changed places.
    private int farthest;

    public Areas Find(Notes before, Notes now)
    {
        areas.Clear();
        farthest = 0;
        now.FindHidden();
        foreach (ref Note note in CollectionsMarshal.AsSpan(now.All))
        {
            Compare(before, ref note);
        }

        foreach (ref readonly Note note in CollectionsMarshal.AsSpan(before.All))
        {
            if (!now.Holds(note.Component))
            {
                Add(note);
                KeptDrawing.Drop(note.Component);
            }
        }

        SpareCurves(now);
        return areas;
    }

    private void Compare(Notes before, ref Note note)
    {
        if (note.Before < 0)
        {
            Add(note);
            return;
        }

        Note last = before.All[note.Before];
        bool isSame = last.Print == note.Print && last.Bounds == note.Bounds;
        note.Same = isSame ? last.Same + 1 : 0;
        if (isSame && note.Before >= farthest)
        {
            farthest = note.Before;
            return;
        }

        Add(last);
        Add(note);
    }

    // Behind something else it changes nothing that is seen.
    private void Add(in Note note)
    {
        if (!note.Hidden)
        {
            areas.Add(note.Bounds);
        }
    }

    // A wider area can reach the next one.
    private void SpareCurves(Notes now)
    {
        bool more = areas.All.Count > 0;
        while (more)
        {
            more = false;
            foreach (ref readonly Note note in CollectionsMarshal.AsSpan(now.All))
            {
                more |= !note.Hidden && !note.Uncut.IsEmpty && areas.Spare(note.Uncut);
            }

            foreach (SKRectI round in now.Corners)
            {
                more |= areas.Spare(round);
            }
        }
    }
}
