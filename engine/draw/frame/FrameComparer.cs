using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>What of a frame differs from the one before.</summary>
internal sealed class FrameComparer
{
    private readonly ChangedAreas areas = new();

    // The farthest place in the last frame of what is still the same: behind it, things have changed places.
    private int maxUnchangedIndex;

    public ChangedAreas FindChanges(DisplayList previousFrame, DisplayList currentFrame)
    {
        areas.Clear();
        maxUnchangedIndex = 0;
        currentFrame.MarkHiddenItems();
        foreach (ref DisplayItem item in CollectionsMarshal.AsSpan(currentFrame.Items))
        {
            CompareItem(previousFrame, ref item);
        }

        foreach (ref readonly DisplayItem item in CollectionsMarshal.AsSpan(previousFrame.Items))
        {
            if (!currentFrame.Contains(item.Component))
            {
                AddArea(item);
                CachedDisplayItem.RemoveFrom(item.Component);
            }
        }

        ExpandAreasAroundCurves(currentFrame);
        return areas;
    }

    private void CompareItem(DisplayList previousFrame, ref DisplayItem item)
    {
        if (item.PreviousIndex < 0)
        {
            AddArea(item);
            return;
        }

        DisplayItem last = previousFrame.Items[item.PreviousIndex];
        bool isSame = last.Fingerprint == item.Fingerprint && last.Bounds == item.Bounds;
        item.UnchangedFrames = isSame ? last.UnchangedFrames + 1 : 0;
        if (isSame && item.PreviousIndex >= maxUnchangedIndex)
        {
            maxUnchangedIndex = item.PreviousIndex;
            return;
        }

        AddArea(last);
        AddArea(item);
    }

    // Behind something else it changes nothing that is seen.
    private void AddArea(in DisplayItem item)
    {
        if (!item.IsHidden)
        {
            areas.Add(item.Bounds);
        }
    }

    // A wider area can reach the next one.
    private void ExpandAreasAroundCurves(DisplayList currentFrame)
    {
        bool more = areas.All.Count > 0;
        while (more)
        {
            more = false;
            foreach (ref readonly DisplayItem item in CollectionsMarshal.AsSpan(currentFrame.Items))
            {
                more |= !item.IsHidden && !item.IndivisibleArea.IsEmpty && areas.ExpandOverlappingArea(item.IndivisibleArea);
            }

            foreach (SKRectI round in currentFrame.RoundCorners)
            {
                more |= areas.ExpandOverlappingArea(round);
            }
        }
    }
}
