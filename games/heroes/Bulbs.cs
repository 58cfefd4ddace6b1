using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>The bulbs round the billboard: every second one is lit, and they change.</summary>
internal sealed class Bulbs : Component
{
    private const double Resting = 0.5, Turning = 0.12;
    private double changed;

    public ReelSet reels = null!;

    protected override void OnUpdate(double seconds)
    {
        if (Host.Now - changed >= (reels.AtRest ? Resting : Turning))
        {
            changed = Host.Now;
            Picture bulbs = Node.Get<Picture>();
            bulbs.Name = bulbs.Name == "heroes/bulbs-1" ? "heroes/bulbs-2" : "heroes/bulbs-1";
        }
    }
}
