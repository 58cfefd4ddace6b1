using SkiaSharp;

namespace Korval.Engine;

/// <summary>What has changed of a picture: few rectangles, none much larger than the changes that it holds.</summary>
internal sealed class Areas
{
    private const int Most = 12;

    // How many pixels more are still cheaper than another rectangle.
    private const long Slack = 4096;
    private readonly List<SKRectI> all = [];

    public List<SKRectI> All => all;

    public long Pixels
    {
        get
        {
            long sum = 0;
            foreach (SKRectI area in all)
            {
                sum += Rects.Size(area);
            }

            return sum;
        }
    }

    public void Clear() => all.Clear();

    /// <summary>One of them holds all of a thing.</summary>
    public bool Holds(SKRectI thing)
    {
        foreach (SKRectI area in all)
        {
            if (area.Contains(thing))
            {
                return true;
            }
        }

        return false;
    }

    /// <summary>Widens an area whose edge runs through something.</summary>
    public bool Spare(SKRectI thing)
    {
        for (int i = 0; i < all.Count; i++)
        {
            SKRectI area = all[i];
            if (area.IntersectsWith(thing) && !area.Contains(thing))
            {
                all.RemoveAt(i);
                Add(SKRectI.Union(area, thing));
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

        while (Partner(area) is var partner and >= 0)
        {
            area = SKRectI.Union(all[partner], area); // and may reach others by now
            all.RemoveAt(partner);
        }

        all.Add(area);
    }

    private int Partner(SKRectI area)
    {
        long least = all.Count < Most ? Slack : long.MaxValue;
        int best = -1;
        for (int i = 0; i < all.Count; i++)
        {
            long more = Rects.Size(SKRectI.Union(all[i], area)) - Rects.Size(all[i]) - Rects.Size(area);
            if (more < least)
            {
                (least, best) = (more, i);
            }
        }

        return best;
    }
}
