namespace Korval.Reels;

/// <summary>What a spin has won, large before the reels: it counts up while it grows, then drops into the strip.</summary>
internal sealed class WinTotalView : Component
{
    private const double CountSeconds = 0.5, StaySeconds = 0.55, DropSeconds = 0.25;

    /// <summary>Until it has been read.</summary>
    public const double ShownSeconds = CountSeconds + StaySeconds;

    private Routine? showRoutine;

    /// <summary>By then all that the last spin has brought has been read.</summary>
    public double ReadingEndTime { get; private set; }

    /// <summary>Where it drops.</summary>
    public required Func<Node> DropTarget { get; init; }

    /// <param name="winAmount">The Gold; it may be none.</param>
    /// <param name="extraText">What else the spin has brought. It is told after the Gold.</param>
    /// <param name="onLanded">Told when the sum has got there.</param>
    public void Show(long winAmount, string? extraText, Action onLanded)
    {
        Hide();
        if (winAmount == 0 && extraText == null)
        {
            return;
        }

        ReadingEndTime = Host.Now + (winAmount > 0 && extraText != null ? ShownSeconds + DropSeconds + ShownSeconds : ShownSeconds);
        Node.Active = true;
        showRoutine = UntilDisabled.Run(PlayAnimation());

        IEnumerator<Wait> PlayAnimation()
        {
            if (winAmount > 0)
            {
                CountUp sum = Node.FindAll<CountUp>().First();
                sum.Seconds = CountSeconds;
                sum.Show(0, immediately: true);
                sum.Show(winAmount);
                Grow();
                yield return ShownSeconds;
                Node.ZoomTo(0.42f, DropSeconds).With(Ease.CubicIn);
                Node.OffsetTo(DropTarget().CanvasPosition - Node.CanvasPosition, DropSeconds).With(Ease.CubicIn);
                yield return DropSeconds;
                onLanded();
            }

            if (extraText != null)
            {
                Node.FindAll<Label>().First().Text = extraText;
                Grow();
                yield return ShownSeconds;
                yield return Node.TransparencyTo(1, DropSeconds);
            }

            Node.Active = false;
        }
    }

    private void Grow()
    {
        Node.StopTweens("lift"); // the sum before it drops until this frame
        (Node.Zoom, Node.DrawOffset, Node.Transparency) = (0.5f, default, 0);
        Node.ZoomTo(1, CountSeconds).With(Ease.BackOut);
    }

    public void Hide()
    {
        showRoutine?.Stop();
        Node.StopTweens();
        Node.Active = false;
    }
}
