namespace Korval.Reels;

/// <summary>Darkens the screen of a large slot except for the machine.</summary>
/// <param name="machine">The machine, which moves in front of the scrim.</param>
/// <param name="ornaments">The ornaments of the machine, which are hidden meanwhile.</param>
/// <param name="scrim">The dark layer. It is a sibling of the machine's node.</param>
internal sealed class MachineSpotlight(Node machine, Node ornaments, Node scrim)
{
    private int originalSiblingIndex;

    public void Show()
    {
        originalSiblingIndex = machine.SiblingIndex;
        scrim.Active = true;
        scrim.BringToFront();
        machine.BringToFront();
        scrim.AnimateTransparency(0, AnimationSeconds.FadeScrim);
        ornaments.Active = false;
    }

    public void FadeOut() => scrim.AnimateTransparency(1, AnimationSeconds.FadeScrim);

    public void Hide()
    {
        scrim.Active = false;
        ornaments.Active = true;
        machine.SiblingIndex = originalSiblingIndex;
    }
}
