/*
 * Shows a storm while free spins are left and hides it when none remain. Show runs on enabling and
 * on stake.Changed, compares the count with shown, and calls Break when the storm starts or ends;
 * otherwise the badge turns. Lighten runs beside it and reads shown to decide whether the bolts
 * may flash. The node fields must be filled before a count above zero arrives.
 */
using Korval.Reels;

namespace Korval.Games.Heroes;

/// <summary>Free spins break a storm loose: the sky flashes, the heroes fly, and the lamp on the roof throws their number onto a cloud.</summary>
internal sealed class Storm(Stake stake) : Component
{
    private const double Breaks = 0.4, Flashes = 0.09, TurnsBadge = 0.3;

    // Its parts, filled in by the look: they stand at different depths.
    public Node sky = null!, bolts = null!, white = null!, lamp = null!, badge = null!, light = null!;
    public Label number = null!;
    public Figure[] heroes = [];

    private int shown;

    protected override void OnEnable()
    {
        stake.Changed.Listen(UntilDisabled, _ => Show());
        UntilDisabled.Run(Lighten());
        Show();
    }

    private IEnumerator<Wait> Lighten()
    {
        while (true)
        {
            yield return 2 + 3 * Host.Random.NextDouble();
            bolts.Active = shown > 0;
            yield return Flashes;
            bolts.Active = false;
        }
    }

    private void Show()
    {
        int left = stake.Free?.Left ?? 0;
        if (left == shown)
        {
            return;
        }

        if (shown == 0 || left == 0)
        {
            Break(left > 0);
        }
        else
        {
            badge.RotateBy(-360, TurnsBadge);
        }

        // Set after Break but before its fades end, so their callbacks read the new count.
        shown = left;
        if (left > 0)
        {
            number.Text = $"{left}";
        }
    }

    private void Break(bool loose)
    {
        foreach (Node part in (ReadOnlySpan<Node>)[sky, lamp, light])
        {
            // A part that is still fading goes on from its present veil; a hidden one starts at 1.
            part.Veil = part.Active ? part.Veil : 1;
            part.Active = true;
            part.VeilTo(loose ? 0 : 1, Breaks).Then(() => part.Active = shown > 0);
        }

        (white.Active, white.Veil) = (true, 0);
        white.VeilTo(1, Breaks).Then(() => white.Active = false);
        bolts.Active = loose;
        UntilDisabled.After(Breaks, () => bolts.Active = false);
        Array.ForEach(heroes, hero => hero.Fly(loose));
    }
}
