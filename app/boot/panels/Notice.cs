namespace Korval.Boot.Panels;

/// <summary>A text for the player, and the buttons with which they can reply.</summary>
internal sealed record Notice(string Title, string Text)
{
    /// <summary>The text of the gold button; if empty, there is no such button.</summary>
    public string AcceptButtonText { get; init; } = "Đồng ý";
    public Action? Accepted { get; init; }

    /// <summary>Whether the box stays open after a click on the gold button, for example if the button opens a web page.</summary>
    public bool StaysOpenAfterAccept { get; init; }

    /// <summary>The text of the blue button; if empty, there is no such button.</summary>
    public string BackButtonText { get; init; } = "";

    /// <summary>Called when the blue button is clicked. If null, the button calls <see cref="Declined"/> instead.</summary>
    public Action? BackClicked { get; init; }

    /// <summary>Called when the player declines or closes the box, and when another notice replaces this one.</summary>
    public Action? Declined { get; init; }

    /// <summary>
    /// Whether the player must close the box before another notice is shown. Of the notices that arrive meanwhile, only the latest is
    /// shown then. A click outside the box does not close it.
    /// </summary>
    public bool HasToBeRead { get; init; }

    /// <summary>Called when the box closes, no matter how. Not called when another notice replaces this one.</summary>
    public Action? Closed { get; init; }

    /// <summary>The minimum distance of the buttons from the upper edge of the screen.</summary>
    public float MinButtonTop { get; init; }

    /// <summary>Whether there is a red button that closes the box.</summary>
    public bool IsClosable { get; init; } = true;

    /// <summary>
    /// Whether the notice only informs the player. The Enter key then closes it, even if the player has clicked another window since.
    /// </summary>
    public bool IsInformational => Accepted == null && BackButtonText.Length == 0 && Declined == null;
}
