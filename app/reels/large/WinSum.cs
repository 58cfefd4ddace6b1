namespace Korval.Reels;

/// <summary>What a spin has won, large before the reels: it counts up while it grows, then drops into the strip.</summary>
internal sealed class WinSum : Component
{
    private const double Counts = 0.5, Stays = 0.55, Drops = 0.25;

    /// <summary>Until it has been read.</summary>
    public const double Seconds = Counts + Stays;

    private Routine? showing;

    /// <summary>Where it drops.</summary>
    public required Func<Node> Into { get; init; }

    /// <param name="won">More than nothing.</param>
    /// <param name="landed">Told when it has got there.</param>
    public void Show(long won, Action landed)
    {
        Hide();
        Node.Active = true;
        showing = UntilDisabled.Run(Steps());

        IEnumerator<Wait> Steps()
        {
            CountUp sum = Node.All<CountUp>().First();
            (Node.Zoom, Node.Lift, Node.Veil, sum.Seconds) = (0.5f, default, 0, Counts);
            sum.Show(0, atOnce: true);
            sum.Show(won);
            Node.ZoomTo(1, Counts).With(Ease.BackOut);
            yield return Counts + Stays;
            Node.ZoomTo(0.42f, Drops).With(Ease.CubicIn);
            Node.LiftTo(Into().CanvasPosition - Node.CanvasPosition, Drops).With(Ease.CubicIn);
            yield return Drops;
            landed();
            Node.Active = false;
        }
    }

    public void Hide()
    {
        showing?.Stop();
        Node.StopTweens();
        Node.Active = false;
    }
}
