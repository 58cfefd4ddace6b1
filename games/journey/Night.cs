using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>The free spins change the light: lanterns rise into a dark sky, and lamps run round the cabinet.</summary>
internal sealed class Night : Component
{
    private const double Falls = 0.8, Resting = 0.4, Turning = 0.12;

    private bool fallen;
    private double changed;

    // Its parts, filled in by the look: they stand at different depths.
    public Node sky = null!, glow = null!, lamps = null!, otherLamps = null!;
    public ReelSet reels = null!;

    public void Show(bool falls)
    {
        if (fallen == falls)
        {
            return;
        }

        fallen = falls;
        foreach (Node part in (ReadOnlySpan<Node>)[sky, glow, lamps.Parent!])
        {
            part.Veil = part.Active ? part.Veil : 1;
            part.Active = true;
            part.VeilTo(falls ? 0 : 1, Falls).Then(() => part.Active = fallen);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        if (fallen && Host.Now - changed >= (reels.AtRest ? Resting : Turning))
        {
            changed = Host.Now;
            (lamps.Active, otherLamps.Active) = (otherLamps.Active, lamps.Active);
        }
    }
}
