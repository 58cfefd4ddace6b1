using Korval.Engine;
using Korval.Kit;
using Korval.Look;
using SkiaSharp;

namespace Korval.Monkey;

/// <summary>
/// Now and then follows the scene as a window does, drawing what changes alone, and holds the result against the same
/// scene drawn whole: not a pixel may differ. Drawn whole and anew, with nothing that is kept, it may differ by what is lost
/// in rounding.
/// </summary>
internal sealed class KeptPicture : IDisposable
{
    private const int Followed = 40, Rest = 400;

    /// <summary>Each of the layers that lie over each other, as the edges of a seat's five cards, can lose one.</summary>
    private const int Rounding = 6;

    private readonly TestHost host;
    private readonly string? folder;
    private readonly float scale;
    private readonly SKSurface kept, whole;
    private int frame;

    /// <param name="host">Whose frames are followed.</param>
    /// <param name="scale">Of the window.</param>
    /// <param name="folder">Takes both pictures when they differ.</param>
    public KeptPicture(TestHost host, float scale, string? folder)
    {
        (this.host, this.scale, this.folder) = (host, scale, folder);
        (kept, whole) = (Make(), Make());
        host.FrameBegins += _ => Follow();
    }

    public int Compared { get; private set; }

    private SKSurface Make() => SKSurface.Create(new SKImageInfo((int)(Host.CanvasWidth * scale), (int)(Host.CanvasHeight * scale), SKImageInfo.PlatformColorType, SKAlphaType.Opaque));

    private void Follow()
    {
        int at = frame++ % (Followed + Rest);
        if (at < Followed)
        {
            host.Engine.DrawChanges(kept, scale);
        }
        else if (at == Followed)
        {
            Compare();
        }
    }

    private void Compare()
    {
        host.Engine.DrawChanges(kept, scale);
        host.Engine.DrawChanges(kept, scale); // a picture that was made larger for one node is seen by the others now
        whole.Canvas.Clear(Palette.Ink);
        host.Engine.Draw(whole.Canvas, scale, kept: true);
        Compare(most: 0);
        whole.Canvas.Clear(Palette.Ink);
        host.Engine.Draw(whole.Canvas, scale);
        Compare(most: Rounding);
        Compared++;
    }

    private void Compare(int most)
    {
        using SKPixmap one = kept.PeekPixels(), other = whole.PeekPixels();
        ReadOnlySpan<uint> a = one.GetPixelSpan<uint>(), b = other.GetPixelSpan<uint>();
        int count = 0, worst = 0;
        SKRectI where = new(int.MaxValue, int.MaxValue, 0, 0);
        for (int i = a.CommonPrefixLength(b); i < a.Length; i++)
        {
            int apart = a[i] == b[i] ? 0 : Apart(a[i], b[i]);
            if (apart > most)
            {
                (int y, int x) = Math.DivRem(i, one.Width);
                where = new(Math.Min(where.Left, x), Math.Min(where.Top, y), Math.Max(where.Right, x + 1), Math.Max(where.Bottom, y + 1));
                count++;
                worst = Math.Max(worst, apart);
            }
        }

        if (count == 0)
        {
            return;
        }

        if (folder != null)
        {
            Save(kept, "kept.png");
            Save(whole, "whole.png");
        }

        throw new InvalidOperationException($"The kept picture differs from the whole one in {count} pixels by up to {worst}, in {where}.");
    }

    private static int Apart(uint a, uint b)
    {
        int most = 0;
        for (int shift = 0; shift < 32; shift += 8)
        {
            most = Math.Max(most, Math.Abs((int)(a >> shift & 255) - (int)(b >> shift & 255)));
        }

        return most;
    }

    private void Save(SKSurface surface, string name)
    {
        using SKImage image = surface.Snapshot();
        using SKData data = image.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(Path.Combine(folder!, name), data.ToArray());
    }

    public void Dispose()
    {
        kept.Dispose();
        whole.Dispose();
    }
}
