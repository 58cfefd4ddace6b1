namespace Korval.Engine;

public sealed class Button : ClickableControl
{
    /// <summary>Set by the behaviour; setting it replaces the listener before.</summary>
    public Action? Clicked { get; set; }

    /// <summary>Belongs to the look: stays when the behaviour changes its own listener.</summary>
    public Action? BuiltInClicked { get; set; }

    /// <summary>The key that presses this button while nothing covers it: Enter for the window's act, Escape for its way back.</summary>
    public Key? Shortcut { get; set; }

    /// <summary>A small extra of a neighbour, past which the Tab key goes on.</summary>
    public bool IsSkippedByTab { get; set; }

    public override bool AcceptsFocus => !IsSkippedByTab && Shortcut != Key.Escape;

    private protected override void OnClick()
    {
        BuiltInClicked?.Invoke();
        Clicked?.Invoke();
    }
}
