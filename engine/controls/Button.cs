namespace Korval.Engine;

public sealed class Button : ClickableControl
{
    /// <summary>The action of the screen that uses this button.</summary>
    public Action? Clicked { get; set; }

    /// <summary>
    /// The action of a composite control that contains this button, such as a calendar. It runs before <see cref="Clicked"/>.
    /// </summary>
    public Action? BuiltInClicked { get; set; }

    /// <summary>
    /// The key that clicks this button while nothing covers it: Enter for the main action of a window, Escape for closing it.
    /// </summary>
    public Key? Shortcut { get; set; }

    /// <summary>Whether the Tab key skips this button, because it is only a small addition to another control.</summary>
    public bool IsSkippedByTab { get; set; }

    public override bool AcceptsFocus => !IsSkippedByTab && Shortcut != Key.Escape;

    private protected override void OnClick()
    {
        BuiltInClicked?.Invoke();
        Clicked?.Invoke();
    }
}
