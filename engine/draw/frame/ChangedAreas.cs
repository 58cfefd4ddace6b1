using SkiaSharp;

namespace Korval.Engine;

/// <summary>What has changed of a picture: few rectangles, none much larger than the changes that it holds.</summary>
internal sealed class ChangedAreas
{
    private const int MaxCount = 12;

    // How many pixels more are still cheaper than another rectangle.
    private const long MaxExtraPixels = 4096;
    private readonly List<SKRectI> all = [];

    public List<SKRectI> All => all;

    public long PixelCount
    {
        get
        {
            long sum = 0;
            foreach (SKRectI area in all)
            {
                sum += Rects.CountPixels(area);
            }

            return sum;
        }
    }

    public void Clear() => all.Clear();

    /// <summary>One of them holds all of a thing.</summary>
    public bool Contains(SKRectI rect)
    {
        foreach (SKRectI area in all)
        {
            if (area.Contains(rect))
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>Widens an area whose edge runs through something.</summary>
    public bool ExpandOverlappingArea(SKRectI rect)
    {
        for (int i = 0; i < all.Count; i++)
        {
            SKRectI area = all[i];
            if (area.IntersectsWith(rect) && !area.Contains(rect))
            {
                all.RemoveAt(i);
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

        while (FindMergePartner(area) is var partner and >= 0)
        {
            area = SKRectI.Union(all[partner], area); // and may reach others by now
            all.RemoveAt(partner);
        }

        all.Add(area);
    }

    private int FindMergePartner(SKRectI area)
    {
        long least = all.Count < MaxCount ? MaxExtraPixels : long.MaxValue;
        int best = -1;
        for (int i = 0; i < all.Count; i++)
        {
            long more = Rects.CountPixels(SKRectI.Union(all[i], area)) - Rects.CountPixels(all[i]) - Rects.CountPixels(area);
            if (more < least)
            {
                (least, best) = (more, i);
            }
        }

        return best;
    }
}
