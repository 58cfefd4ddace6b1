using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>
/// The bulbs around the machine. Every second bulb is lit. Lit and dark bulbs swap at intervals, faster while the reels spin.
/// </summary>
internal sealed class BlinkingBulbs(SlotGame game) : Component
{
    private const double StoppedIntervalSeconds = 0.5, SpinningIntervalSeconds = 0.12;
    private double lastChangeTime;

    protected override void OnUpdate(double seconds)
    {
        if (Host.Now - lastChangeTime >= (game.Reels.IsStopped ? StoppedIntervalSeconds : SpinningIntervalSeconds))
        {
            lastChangeTime = Host.Now;
            Picture bulbs = Node.Get<Picture>();
            bulbs.Name = bulbs.Name == "heroes/bulbs-1" ? "heroes/bulbs-2" : "heroes/bulbs-1";
        }
    }
}
