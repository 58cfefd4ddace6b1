using static Korval.Engine.Box;

namespace Korval.Look;

/// <summary>
/// In the place of what the server has still to tell: a ring that turns when the answer takes its time, and the way to ask
/// again when there was none.
/// </summary>
public sealed class LoadingIndicator : Component
{
    private const double RingDelaySeconds = 0.4;
    private const float ButtonWidth = 180;

    private Node ring = null!;
    private Button retryButton = null!;
    private bool isWaiting;

    private LoadingIndicator() { }

    /// <summary>What was asked last. An answer to anything else is out of date.</summary>
    public object? CurrentRequest { get; set; }

    /// <param name="ringBox">Of the ring; the button stands round its middle.</param>
    /// <param name="buttonHeight">Of the button.</param>
    public static Node Make(Box ringBox, float buttonHeight = 60)
    {
        LoadingIndicator look = new();
        return new("waiting", ringBox, look,
            new Node("ring", FillParent, new ProgressRing { IsSpinner = true }) { Alpha = 0, AcceptsPointer = false }.AssignTo(out look.ring),
            Ui.Button("again", InParent((ringBox.Width - ButtonWidth) / 2, (ringBox.Height - buttonHeight) / 2, ButtonWidth, buttonHeight), "Thử lại", ButtonColour.Blue).Hidden().AssignTo(out look.retryButton));
    }

    /// <param name="isLoading">An answer is on its way. A quick one needs no ring.</param>
    public void Show(bool isLoading)
    {
        retryButton.Node.Active = false;
        if (isLoading == isWaiting)
        {
            return; // for the next answer the ring turns on
        }

        isWaiting = isLoading;
        ring.StopTweens("alpha");
        ring.Alpha = 0;
        if (isLoading)
        {
            ring.FadeTo(1, 0.2).With(delay: RingDelaySeconds);
        }
    }

    /// <summary>The request was refused or lost.</summary>
    /// <param name="onRetry">Asks again; none where an earlier answer is still to be seen.</param>
    public void ShowRetry(Action? onRetry)
    {
        Show(false);
        (retryButton.Clicked, retryButton.Node.Active) = (onRetry, onRetry != null);
    }
}
