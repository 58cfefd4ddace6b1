namespace Korval.Reels;

/// <summary>Shows the win amount of a spin in large digits over the reels: the amount counts up, then moves into the control bar.</summary>
internal sealed class WinTotalView(SlotControlBar controlBar) : Component
{
    private const double CountUpSeconds = 0.5, StaySeconds = 0.55, HideSeconds = 0.25, ExtraTextSeconds = 2;

    /// <summary>How long the amount is shown over the reels.</summary>
    public const double ShownSeconds = CountUpSeconds + StaySeconds;

    private Routine? showRoutine;

    /// <summary>When the amount, or the extra text after it, starts to disappear. The next autoplay spin does not start earlier.</summary>
    public double PlannedHideTime { get; private set; }

    /// <param name="winAmount">The Gold won, or 0.</param>
    /// <param name="extraText">A message about free spins or a bonus game that appears after the amount, or null.</param>
    public void Show(long winAmount, string? extraText)
    {
        Hide();
        if (winAmount == 0 && extraText == null)
        {
            return;
        }

        double extraTextDelay = winAmount > 0 ? ShownSeconds + HideSeconds : 0;
        PlannedHideTime = Host.Now + (extraText != null ? extraTextDelay + ExtraTextSeconds : ShownSeconds);
        Node.Active = true;
        showRoutine = UntilDisabled.Run(PlayAnimation());

        IEnumerator<Wait> PlayAnimation()
        {
            if (winAmount > 0)
            {
                CountUp amount = Node.FindAll<CountUp>().First();
                amount.Seconds = CountUpSeconds;
                amount.Show(0, immediately: true);
                amount.Show(winAmount);
                Grow();
                yield return ShownSeconds;
                Node.ZoomTo(0.42f, HideSeconds).With(Ease.CubicIn);
                Node.AnimateDrawOffset(controlBar.WinAmountPosition - Node.CanvasPosition, HideSeconds).With(Ease.CubicIn);
                yield return HideSeconds;
                controlBar.ShowWin(winAmount);
            }

            if (extraText != null)
            {
                Node.FindAll<Label>().First().Text = extraText;
                Grow();
                yield return ExtraTextSeconds;
                yield return Node.AnimateTransparency(1, HideSeconds);
            }

            Node.Active = false;
        }
    }

    private void Grow()
    {
        Node.StopTweens("lift"); // the node may still be moving into the control bar in this frame
        Node.Zoom = 0.5f;
        Node.DrawOffset = default;
        Node.Transparency = 0;
        Node.ZoomTo(1, CountUpSeconds).With(Ease.BackOut);
    }

    /// <summary>Hides the large digits and shows an amount in the control bar.</summary>
    public void ShowOnlyInControlBar(long winAmount)
    {
        Hide();
        controlBar.ShowWin(winAmount);
    }

    private void Hide()
    {
        showRoutine?.Stop();
        Node.StopTweens();
        Node.Active = false;
    }
}
