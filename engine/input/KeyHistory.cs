using System.Diagnostics.CodeAnalysis;

namespace Korval.Engine;

/// <summary>
/// Remembers what the player has typed. An Enter that follows too soon was meant for the text or for the previous control, not for
/// a button that has just appeared.
/// </summary>
internal sealed class KeyHistory(Host host)
{
    /// <summary>How long Enter is ignored after a <see cref="BlindKey"/> of another control.</summary>
    private const double EnterKeyBlockSeconds = 0.7;

    /// <summary>For this time after the last typed character, Enter belongs to the typed text and not to a message box.</summary>
    private const double TypingPrioritySeconds = 1;

    /// <summary>
    /// An Enter that a control has used, or a typed character that no control has received. The player was probably not looking at the
    /// screen.
    /// </summary>
    /// <param name="ReceiverPath">The path of the control that has used Enter; null for a character.</param>
    private sealed record BlindKey(Key Key, string? ReceiverPath, double Time);

    private BlindKey? lastBlindKey;

    // Whether an action after the last blind key shows that the player is looking at the screen.
    private bool isLookingAtScreen;

    // Whether the player's last action was a press or the Tab key. Enter then works even on a control that has just appeared.
    private bool wasLastActionPressOrTab;

    private double? lastTypingTime;

    /// <summary>Whether the player is typing. A pane that opens meanwhile was not opened by them and must not take the focus.</summary>
    public bool IsTyping { get; private set; }

    public bool HasJustTyped => host.Now < lastTypingTime + TypingPrioritySeconds;

    /// <summary>Whether an Enter now would be the second in quick succession.</summary>
    public bool HasJustPressedEnter => HasJustPressedBlindKey && lastBlindKey?.Key == Key.Enter;

    private bool HasJustPressedBlindKey => !isLookingAtScreen && host.Now < lastBlindKey?.Time + EnterKeyBlockSeconds;

    public void RecordPointerPress()
    {
        IsTyping = false;
        wasLastActionPressOrTab = true;
        isLookingAtScreen = true;
    }

    /// <summary>Must be called when a control receives text that is typed or still being composed.</summary>
    public void RecordTyping()
    {
        IsTyping = true;
        isLookingAtScreen = true;
        lastTypingTime = host.Now;
    }

    /// <summary>Must be called for each key, before a control receives it.</summary>
    /// <param name="isStrayCharacter">Whether the key types a character that no control will receive.</param>
    public void RecordKey(Key key, bool isStrayCharacter)
    {
        IsTyping &= key is not (Key.Enter or Key.Escape or Key.Tab);
        wasLastActionPressOrTab = key == Key.Tab || wasLastActionPressOrTab && key == Key.Enter;
        isLookingAtScreen |= key is Key.Tab or Key.Escape;
        if (isStrayCharacter)
        {
            RecordBlindKey(key, receiver: null);
        }
    }

    /// <summary>Must be called when a control has used a key.</summary>
    public void RecordUsedKey(Key key, Control receiver)
    {
        if (key == Key.Enter)
        {
            RecordBlindKey(key, receiver);
        }
        else
        {
            isLookingAtScreen |= receiver.AcceptsText; // the key has edited a text
        }
    }

    private void RecordBlindKey(Key key, Control? receiver)
    {
        lastBlindKey = new(key, receiver?.Node.Path, host.Now);
        isLookingAtScreen = false;
    }

    /// <summary>
    /// Must be called for an Enter that no control has used. Returns whether the key clicks the given button, which is null if there is
    /// none. A button that has just become usable is only clicked if the player can expect that.
    /// </summary>
    public bool TryAcceptEnterKey([NotNullWhen(true)] Button? button)
    {
        bool isAccepted = button != null && IsEnterKeyExpected(button) && !IsAccidentalEnterKey(button);
        wasLastActionPressOrTab = false;
        if (isAccepted)
        {
            RecordBlindKey(Key.Enter, button);
        }

        return isAccepted;
    }

    private bool IsEnterKeyExpected(Button button)
    {
        bool hasJustBecomeUsable = host.Now < button.LastEnabledTime + PressFilter.PlayerReactionSeconds;
        bool wasEnabledByTyping = button.LastEnabledTime <= lastTypingTime;
        return !hasJustBecomeUsable || wasLastActionPressOrTab || wasEnabledByTyping || button.Node.Path == lastBlindKey?.ReceiverPath;
    }

    /// <summary>
    /// Whether Enter comes too soon after an Enter for another control or after a typed character that no control received. Message boxes
    /// with priority for Enter are exempt, because an accidental Enter does no harm there.
    /// </summary>
    public bool IsAccidentalEnterKey(Control control) =>
        HasJustPressedBlindKey
        && control.Node.Path != lastBlindKey?.ReceiverPath
        && control.Node.FindUpwards<Pane>() is not { HasEnterKeyPriority: true };
}
