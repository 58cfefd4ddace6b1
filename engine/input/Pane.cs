namespace Korval.Engine;

/// <summary>When a pane closes by itself.</summary>
public enum AutoClose
{
    /// <summary>The pane stays open on all screens. Used for mini games, the chat and important messages.</summary>
    Never,

    /// <summary>The pane closes when the player goes to another screen, but not when the program changes the screen by itself.</summary>
    WhenPlayerChangesScreen,

    /// <summary>The pane closes whenever the screen changes.</summary>
    OnScreenChange,
}

/// <summary>
/// A part of the screen that can open and close, such as a window, a page or a drop-down list. It is open while its node is active
/// and accepts input; during a closing animation, the input is locked.
/// </summary>
public class Pane : Component
{
    public AutoClose AutoClose { get; set; }

    /// <summary>
    /// Called when the pane should close: on Escape, when the screen changes, or when another pane opens. If the pane has a button for
    /// Escape, the key clicks this button instead.
    /// </summary>
    public Action? CloseRequested { get; set; }

    /// <summary>Whether the pane closes when another pane opens.</summary>
    public bool ClosesWhenOthersOpen { get; init; }

    /// <summary>
    /// Whether Enter goes to this pane even if the player has last touched another pane. Set for message boxes that only inform the player,
    /// and for those that the player must answer.
    /// </summary>
    public bool HasEnterKeyPriority { get; set; }

    /// <summary>The node that moves in front of its siblings when the player touches this pane.</summary>
    public Node? NodeToBringToFront { get; set; }

    public virtual bool IsOpen => IsActive && !Node.InputLocked;

    protected override void OnEnable() => Host.Panes.OnOpened(this);
    protected override void OnDisable() => Host.Panes.OnClosed(this);
}
