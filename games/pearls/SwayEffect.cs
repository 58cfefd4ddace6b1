/*
 * Moves the given parts gently up and down while the stake has free spins. A change of the stake
 * runs Update, which acts only when free spins begin or end. At the beginning a Sway routine for
 * each part waits until it has settled; at the end the parts glide back to no offset.
 */
using Korval.Reels;

namespace Korval.Games.Pearls;

/// <summary>Lets parts of the screen sway during free spins, when they are under water.</summary>
internal sealed class SwayEffect(Stake stake, params Node[] parts) : Component
{
    private const double SwaySeconds = 2;
    private bool isSwaying;

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Update());
        Update();
    }

    private void Update()
    {
        if (isSwaying == (stake.FreeSpins != null))
        {
            return;
        }

        isSwaying = !isSwaying;
        foreach (Node part in parts)
        {
            if (isSwaying)
            {
                UntilDisabled.Run(Sway(part));
            }
            else
            {
                part.AnimateDrawOffset(default, SwaySeconds).With(Ease.QuadInOut);
            }
        }
    }

    private IEnumerator<Wait> Sway(Node part)
    {
        // Free spins can end during this wait, so the flag is checked here and again after the
        // loop.
        while (isSwaying && (!part.Active || part.DrawOffset != default))
        {
            yield return Wait.NextFrame; // the part may still be moving to its position
        }

        if (isSwaying)
        {
            part.AnimateDrawOffset(new(0, 3), SwaySeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }
    }
}
