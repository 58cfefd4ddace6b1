namespace Korval.Engine;

/// <summary>How long something stays open that nobody closes.</summary>
public enum AutoClose
{
    /// <summary>Over all screens: the small games, the chat, what has to be read.</summary>
    Never,

    /// <summary>Until the player goes on to another screen. One to which he is sent back he reaches with it.</summary>
    WhenPlayerLeaves,

    /// <summary>With the screen over which it has opened.</summary>
    OnScreenChange,
}

/// <summary>
/// Makes its node something that opens and closes: a window, a page, a list that drops down. It is open while the node is
/// on, and not locked on its way out.
/// </summary>
public class Pane : Component
{
    public AutoClose AutoClose { get; set; }

    /// <summary>For Escape, and for the end of its screen. Escape presses its button with that key, if there is one.</summary>
    public Action? CloseRequested { get; set; }

    /// <summary>It gives way to whatever opens next.</summary>
    public bool ClosesWhenOthersOpen { get; init; }

    /// <summary>It leaves no other way on: Enter is for it, whatever was touched last.</summary>
    public bool HasEnterPriority { get; set; }

    /// <summary>What the player touches last lies in front of its brothers.</summary>
    public Node? NodeToBringToFront { get; set; }

    public virtual bool IsOpen => IsActive && !Node.InputLocked;

    /// <summary>A higher number has been touched later.</summary>
    internal long TouchOrder { get; set; }

    /// <summary>What had the keys before it.</summary>
    internal (Control Control, bool IsFocusVisible)? PreviousFocus { get; set; }

    protected override void OnEnable() => Host.Panes.Open(this);
    protected override void OnDisable() => Host.Panes.Close(this);
}
