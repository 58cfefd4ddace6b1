/*
 * Shows a message in a bar whose width follows its text, with an optional countdown clock at the
 * left end. `MakeNode` creates the parts hidden and must run first. `Show` and `StartClock` each
 * reveal the bar, while `StopClock` hides only the clock. Whatever changes the text or the clock's
 * visibility then calls `UpdateLayout`, which reads both.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The text above the board that describes the current phase of the match, with a clock for the remaining seconds.</summary>
internal sealed class StatusLine : Component
{
    private const float LeftMarginWithClock = 66, LeftMargin = 30, RightMargin = 30;
    private const int PulsingSeconds = 5;
    private Label text = null!, secondsLabel = null!;
    private Node clock = null!;
    private Routine? countRoutine;

    public Node MakeNode()
    {
        Surface clockSurface = new(Palette.ClockBackground, 99) { Line = Palette.GoldLeafFrame, LineWidth = 4, Shadow = (4, 4, 0.45f) };
        TextStyle secondsStyle = new TextStyle(33, FontWeight.ExtraBold, SKColors.White).WithOutline(5, Palette.Jade4);
        return new Node("status", OnCanvas(753, 416, 200, 46), this,
            new DrawingView(new Surface(SKColor.Parse("#F00A0E2E"), 99) { Line = Palette.GoldLeaf, Shadow = (4, 4, 0.45f) }),
            Ui.Text("text", TextPosition.Left(LeftMargin, 31).InParent, "", new(21, FontWeight.Bold, Palette.Cream))
                .AssignTo(out text),
            Ui.Surface("clock", AroundPointInParent(18, 23, 33), clockSurface,
                Ui.Text("seconds", TextPosition.Centre(33, 45).InParent, "", secondsStyle).AssignTo(out secondsLabel))
                .Hidden()
                .AssignTo(out clock))
            .Hidden();
    }

    public void Show(string message)
    {
        text.Text = message;
        Node.Active = true;
        UpdateLayout();
    }

    private void UpdateLayout()
    {
        // A text 100 wide gives a bar of 30 + 100 + 30 = 160, or 66 + 100 + 30 = 196 with the
        // clock, which covers the left end.
        float left = clock.Active ? LeftMarginWithClock : LeftMargin;
        Node.Width = left + text.PreferredWidth + RightMargin;
        text.Node.X = left;
    }

    /// <summary>Starts the countdown. At its end, the clock stays at 1 until the next phase begins.</summary>
    public void StartClock(int seconds)
    {
        // Ends a countdown that is still running, as two routines would both write to the same
        // label. With zero or negative seconds, the clock then simply stays hidden.
        StopClock();
        if (seconds > 0)
        {
            Node.Active = clock.Active = true;
            UpdateLayout();
            countRoutine = UntilDestroyed.Run(CountDown(seconds));
        }
    }

    public void StopClock()
    {
        countRoutine?.Stop();
        clock.Active = false;
        UpdateLayout();
    }

    private IEnumerator<Wait> CountDown(int remainingSeconds)
    {
        // Starting from 3, this shows 3, 2 and 1, with a wait after each.
        for (; remainingSeconds > 0; remainingSeconds--)
        {
            secondsLabel.Text = remainingSeconds.ToString(System.Globalization.CultureInfo.InvariantCulture);
            if (remainingSeconds <= PulsingSeconds)
            {
                // The clock jumps to the larger size and shrinks back in 0.4 seconds, so each
                // pulse ends before the next number appears.
                clock.Zoom = 1.16f;
                clock.ZoomTo(1, 0.4);
            }

            yield return 1;
        }
    }
}
