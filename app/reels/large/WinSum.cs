namespace Korval.Reels;

/// <summary>What a spin has won, large before the reels: it counts up while it grows, then drops into the strip.</summary>
internal sealed class WinSum : Component
{
    private const double Counts = 0.5, Stays = 0.55, Drops = 0.25;

    /// <summary>Until it has been read.</summary>
    public const double Seconds = Counts + Stays;

    private Routine? showing;

    /// <summary>By then all that the last spin has brought has been read.</summary>
    public double Read { get; private set; }

    /// <summary>Where it drops.</summary>
    public required Func<Node> Into { get; init; }

    /// <param name="won">The Gold; it may be none.</param>
    /// <param name="besides">What else the spin has brought. It is told after the Gold.</param>
    /// <param name="landed">Told when the sum has got there.</param>
    public void Show(long won, string? besides, Action landed)
    {
        Hide();
        if (won == 0 && besides == null)
        {
            return;
        }

        Read = Host.Now + (won > 0 && besides != null ? Seconds + Drops + Seconds : Seconds);
        Node.Active = true;
        showing = UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            if (won > 0)
            {
                CountUp sum = Node.All<CountUp>().First();
                sum.Seconds = Counts;
                sum.Show(0, atOnce: true);
                sum.Show(won);
                Grow();
                yield return Seconds;
                Node.ZoomTo(0.42f, Drops).With(Ease.CubicIn);
                Node.LiftTo(Into().CanvasPosition - Node.CanvasPosition, Drops).With(Ease.CubicIn);
                yield return Drops;
                landed();
            }

            if (besides != null)
            {
                Node.All<Label>().First().Text = besides;
                Grow();
                yield return Seconds;
                yield return Node.VeilTo(1, Drops);
            }

            Node.Active = false;
        }
    }

    private void Grow()
    {
        Node.StopTweens("lift"); // the sum before it drops until this frame
        (Node.Zoom, Node.Lift, Node.Veil) = (0.5f, default, 0);
        Node.ZoomTo(1, Counts).With(Ease.BackOut);
    }

    public void Hide()
    {
        showing?.Stop();
        Node.StopTweens();
        Node.Active = false;
    }
}
