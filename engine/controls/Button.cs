namespace Korval.Engine;

public sealed class Button : ClickableControl
{
    /// <summary>Called when the button is clicked. Set by the screen that uses the button.</summary>
    public Action? Clicked { get; set; }

    /// <summary>
    /// Called before <see cref="Clicked"/>. Set by a control that consists of several parts, such as a calendar, for its own buttons.
    /// </summary>
    public Action? BeforeClicked { get; set; }

    /// <summary>The key that clicks this button: Enter for the main action of a window, Escape for closing it.</summary>
    public Key? Shortcut { get; set; }

    /// <summary>Whether the Tab key skips this button, because players can do the same elsewhere or hardly ever need it.</summary>
    public bool IsSkippedByTab { get; set; }

    public override bool AcceptsFocus => !IsSkippedByTab && Shortcut != Key.Escape;

    private protected override void OnClick()
    {
        BeforeClicked?.Invoke();
        Clicked?.Invoke();
    }
}
