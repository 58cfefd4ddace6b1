namespace Korval.Engine;

/// <summary>
/// Remembers what the player has typed. An Enter that follows too soon was meant for the text or for the previous control, not for
/// a button that has just appeared.
/// </summary>
internal sealed class KeyHistory(Host host)
{
    /// <summary>
    /// How long Enter is ignored after another Enter, or after typing that no control has received. The player is probably not
    /// looking at the screen.
    /// </summary>
    private const double EnterKeyBlockSeconds = 0.7;

    /// <summary>For this time after the last typed character, Enter belongs to the typed text and not to a message box.</summary>
    private const double TypingPrioritySeconds = 1;

    private double? lastTypingTime;

    // Whether the player's last action was a press or the Tab key. Enter then works even on a control that has just appeared.
    private bool wasLastActionPressOrTab;

    // The path of the control that received the last Enter. Null if the player has since typed a character that no control received.
    private string? lastEnterKeyControlPath;

    // When the player last pressed Enter on a control or typed a character that no control received. Null after an action which
    // shows that the player is looking at the screen.
    private double? lastBlindKeyTime;

    /// <summary>Whether the player is typing. A pane that opens meanwhile was not opened by them and must not take the focus.</summary>
    public bool IsTyping { get; private set; }

    public bool HasJustTyped => host.Now < lastTypingTime + TypingPrioritySeconds;

    /// <summary>Whether an Enter now would be the second in quick succession.</summary>
    public bool HasJustPressedEnter => lastEnterKeyControlPath != null && HasJustPressedBlindKey;

    private bool HasJustPressedBlindKey => host.Now < lastBlindKeyTime + EnterKeyBlockSeconds;

    public void RecordPointerPress()
    {
        IsTyping = false;
        wasLastActionPressOrTab = true;
        lastBlindKeyTime = null;
    }

    /// <summary>Must be called when a control receives text that is typed or still being composed.</summary>
    public void RecordTyping()
    {
        IsTyping = true;
        lastTypingTime = host.Now;
    }

    /// <summary>Must be called when typing or a key such as Backspace changes the text of a control.</summary>
    public void RecordEdit() => lastBlindKeyTime = null;

    /// <summary>Must be called for each key, before a control receives it.</summary>
    public void RecordKey(Key key)
    {
        IsTyping &= key is not (Key.Enter or Key.Escape or Key.Tab);
        wasLastActionPressOrTab = key == Key.Tab || wasLastActionPressOrTab && key == Key.Enter;
        if (key is Key.Tab or Key.Escape)
        {
            lastBlindKeyTime = null;
        }
    }

    /// <summary>Must be called for a typed character that no control receives.</summary>
    public void RecordStrayCharacter()
    {
        lastEnterKeyControlPath = null;
        lastBlindKeyTime = host.Now;
    }

    public void RecordEnterKey(Control receiver)
    {
        lastEnterKeyControlPath = receiver.Node.Path;
        lastBlindKeyTime = host.Now;
    }

    /// <summary>
    /// Returns whether Enter, which no control has used, can click a certain button, and if so, records the key press. A button that has
    /// just become usable is only clicked if the player can expect that.
    /// </summary>
    public bool TryAcceptEnterKey(Button button)
    {
        bool hasJustBecomeUsable = host.Now < button.LastEnabledTime + PressFilter.PlayerReactionSeconds;
        bool wasEnabledByTyping = button.LastEnabledTime <= lastTypingTime;
        bool isExpected = wasLastActionPressOrTab || wasEnabledByTyping || button.Node.Path == lastEnterKeyControlPath;
        if (IsAccidentalEnterKey(button) || hasJustBecomeUsable && !isExpected)
        {
            return false;
        }

        RecordEnterKey(button);
        return true;
    }

    /// <summary>Must be called after an Enter that no control has used, even if it has clicked a button.</summary>
    public void RecordUnusedEnterKey() => wasLastActionPressOrTab = false;

    /// <summary>
    /// Whether Enter comes too soon after an Enter for another control or after a typed character that no control received. Message boxes
    /// with priority for Enter are exempt, because the player is allowed to close them without reading them.
    /// </summary>
    public bool IsAccidentalEnterKey(Control control) =>
        HasJustPressedBlindKey
        && control.Node.Path != lastEnterKeyControlPath
        && control.Node.FindUpwards<Pane>() is not { HasEnterKeyPriority: true };
}
