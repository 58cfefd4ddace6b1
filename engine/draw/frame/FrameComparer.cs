using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Finds the areas in which a frame differs from the previous one.</summary>
internal sealed class FrameComparer
{
    private readonly ChangedAreas areas = new();

    // The index, in the previous frame, of the frontmost item that is unchanged so far. If a later item has a lower index there, the
    // two have changed their order.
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

        DisplayItem previous = previousFrame.Items[item.PreviousIndex];
        bool isSame = previous.Fingerprint == item.Fingerprint && previous.Bounds == item.Bounds;
        item.UnchangedFrames = isSame ? previous.UnchangedFrames + 1 : 0;
        if (isSame && item.PreviousIndex >= maxUnchangedIndex)
        {
            maxUnchangedIndex = item.PreviousIndex;
            return;
        }

        AddArea(previous);
        AddArea(item);
    }

    // A change of a hidden item is invisible.
    private void AddArea(in DisplayItem item)
    {
        if (!item.IsHidden)
        {
            areas.Add(item.Bounds);
        }
    }

    // Repeats until nothing changes, because an expanded area can reach further curves.
    private void ExpandAreasAroundCurves(DisplayList currentFrame)
    {
        bool hasExpanded = areas.All.Count > 0;
        while (hasExpanded)
        {
            hasExpanded = false;
            foreach (ref readonly DisplayItem item in CollectionsMarshal.AsSpan(currentFrame.Items))
            {
                hasExpanded |= !item.IsHidden && !item.IndivisibleArea.IsEmpty && areas.ExpandOverlappingArea(item.IndivisibleArea);
            }

            foreach (SKRectI corner in currentFrame.RoundCorners)
            {
                hasExpanded |= areas.ExpandOverlappingArea(corner);
            }
        }
    }
}
