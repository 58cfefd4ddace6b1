using SkiaSharp;

namespace Korval.Engine;

/// <summary>At most 12 rectangles that cover all changed parts of a surface, and as few unchanged pixels as possible.</summary>
internal sealed class ChangedAreas
{
    private const int MaxCount = 12;

    // Two areas are merged if this adds fewer than MaxExtraPixels unchanged pixels, because drawing each area separately has a cost.
    private const long MaxExtraPixels = 4096;
    private readonly List<SKRectI> areas = [];

    public List<SKRectI> All => areas;

    public long PixelCount
    {
        get
        {
            long pixelCount = 0;
            foreach (SKRectI area in areas)
            {
                pixelCount += Rects.CountPixels(area);
            }

            return pixelCount;
        }
    }

    public void Clear() => areas.Clear();

    /// <summary>Whether a single area contains the whole rectangle.</summary>
    public bool Contains(SKRectI rect)
    {
        foreach (SKRectI area in areas)
        {
            if (area.Contains(rect))
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>If an area contains only a part of the rectangle, expands the area to include all of it and returns true.</summary>
    public bool ExpandOverlappingArea(SKRectI rect)
    {
        for (int i = 0; i < areas.Count; i++)
        {
            SKRectI area = areas[i];
            if (area.IntersectsWith(rect) && !area.Contains(rect))
            {
                areas.RemoveAt(i);
                Add(SKRectI.Union(area, rect));
                return true;
            }
        }

        return false;
    }

    public void Add(SKRectI area)
    {
        if (area.IsEmpty)
        {
            return;
        }

        while (FindAreaToMerge(area) is var partner and >= 0)
        {
            area = SKRectI.Union(areas[partner], area); // it may now be worth merging the larger area with another one
            areas.RemoveAt(partner);
        }

        areas.Add(area);
    }

    private int FindAreaToMerge(SKRectI area)
    {
        long minExtraPixels = areas.Count < MaxCount ? MaxExtraPixels : long.MaxValue;
        int partner = -1;
        for (int i = 0; i < areas.Count; i++)
        {
            long extraPixels = Rects.CountPixels(SKRectI.Union(areas[i], area)) - Rects.CountPixels(areas[i]) - Rects.CountPixels(area);
            if (extraPixels < minExtraPixels)
            {
                minExtraPixels = extraPixels;
                partner = i;
            }
        }

        return partner;
    }
}
