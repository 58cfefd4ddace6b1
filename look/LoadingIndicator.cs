using static Korval.Engine.Box;

namespace Korval.Look;

/// <summary>
/// Shown in place of data that the server has not sent yet: a ring if the reply takes a while, or a button to try again if the
/// request has failed.
/// </summary>
public sealed class LoadingIndicator : Component
{
    private const double RingDelaySeconds = 0.4;
    private const float ButtonWidth = 180;

    private Node ring = null!;
    private Button retryButton = null!;
    private bool wasLoading;

    private LoadingIndicator() { }

    /// <summary>Identifies the latest request. Callers compare it to ignore replies to earlier requests.</summary>
    public object? CurrentRequest { get; set; }

    /// <param name="ringBox">The box of the ring. The retry button has the same centre.</param>
    public static Node MakeNode(Box ringBox, float buttonHeight = 60)
    {
        LoadingIndicator indicator = new();
        Box buttonBox = InParent((ringBox.Width - ButtonWidth) / 2, (ringBox.Height - buttonHeight) / 2, ButtonWidth, buttonHeight);
        return new("waiting", ringBox, indicator,
            new Node("ring", FillParent, new Spinner()) { Alpha = 0, AcceptsPointer = false }.AssignTo(out indicator.ring),
            Ui.Button("again", buttonBox, "Thử lại", ButtonColour.Blue).Hidden().AssignTo(out indicator.retryButton));
    }

    /// <param name="isLoading">Whether a reply is pending. The ring appears only after a short delay.</param>
    public void Show(bool isLoading)
    {
        retryButton.Node.Active = false;
        if (isLoading == wasLoading)
        {
            return; // a visible ring continues its animation
        }

        wasLoading = isLoading;
        ring.StopTweens("alpha");
        ring.Alpha = 0;
        if (isLoading)
        {
            ring.FadeTo(1, 0.2).With(delay: RingDelaySeconds);
        }
    }

    /// <summary>Offers to try again after a request was refused or lost.</summary>
    /// <param name="onRetry">Sends the request again. Null if earlier data is still visible and no button is needed.</param>
    public void ShowRetry(Action? onRetry)
    {
        Show(false);
        retryButton.Clicked = onRetry;
        retryButton.Node.Active = onRetry != null;
    }
}
