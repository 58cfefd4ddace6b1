using System.Runtime.InteropServices;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Finds the areas in which a frame differs from the previous one.</summary>
internal sealed class FrameComparer
{
    private readonly ChangedAreas areas = new();

    // Items are compared from back to front. This is the highest index that an unchanged item compared so far had in the previous frame.
    // If the previous index of the next item is lower, this item was behind the unchanged item and has moved in front of it.
    private int maxUnchangedItemIndex;

    public ChangedAreas CompareFrames(DisplayList previousFrame, DisplayList currentFrame)
    {
        areas.Clear();
        maxUnchangedItemIndex = 0;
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
        if (item.IndexInPreviousFrame is not { } previousIndex)
        {
            AddArea(item);
            return;
        }

        DisplayItem previous = previousFrame.Items[previousIndex];
        bool isSame = previous.Fingerprint == item.Fingerprint && previous.Bounds == item.Bounds;
        item.UnchangedFrames = isSame ? previous.UnchangedFrames + 1 : 0;
        if (isSame && previousIndex >= maxUnchangedItemIndex)
        {
            maxUnchangedItemIndex = previousIndex;
            return;
        }

        AddArea(previous);
        AddArea(item);
    }

    // Skips hidden items, because their changes are invisible.
    private void AddArea(in DisplayItem item)
    {
        if (!item.IsHidden)
        {
            areas.Add(item.Bounds);
        }
    }

    // Expands the areas until each curve lies completely inside or outside of them. An expanded area can reach further curves.
    private void ExpandAreasAroundCurves(DisplayList currentFrame)
    {
        bool hasExpanded = areas.All.Count > 0;
        while (hasExpanded)
        {
            hasExpanded = false;
            foreach (ref readonly DisplayItem item in CollectionsMarshal.AsSpan(currentFrame.Items))
            {
                hasExpanded |= !item.IsHidden && !item.AreaRedrawnAsWhole.IsEmpty && areas.ExpandOverlappingArea(item.AreaRedrawnAsWhole);
            }

            foreach (SKRectI corner in currentFrame.RoundCorners)
            {
                hasExpanded |= areas.ExpandOverlappingArea(corner);
            }
        }
    }
}
