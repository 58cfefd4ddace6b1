namespace Korval.Engine;

/// <summary>
/// Returns the keyboard focus to the chat when typed text is meant for it. A player can begin a message, play a card and then
/// continue to type.
/// </summary>
public sealed partial class Input
{
    /// <summary>The chat fields that have had the focus, the most recent last.</summary>
    private readonly List<TextField> chatFields = [];

    /// <summary>The control that would receive text typed now; null if there is none.</summary>
    internal Control? TextReceiver => Focus == null ? ActiveChatField : Focus.AcceptsText ? Focus : null;

    // The chat field that was used last, if at least its left or right end is not covered by another window.
    private TextField? ActiveChatField => chatFields.FindLast(static textField => textField.AcceptsInput) is { } chatField && (CanReach(chatField.Node, new(0.05f, 0.5f)) || CanReach(chatField.Node, new(0.95f, 0.5f))) ? chatField : null;

    // Called before typed text is processed. If no text field has the focus, letters go to the chat, even from a keypad, which only
    // uses digits. Digits go to the chat only if no other window can be meant, so that a bet is never sent as a chat message. Other
    // characters only continue a message that has already been begun.
    private void ReturnToChat(string text)
    {
        bool hasNoFocus = Focus == null, isKeypadFocused = Focus is { CapturesTyping: true } and not TextField;
        if (text.Length > 0 && (hasNoFocus || isKeypadFocused) && ActiveChatField is { } chatField
            && (char.IsLetter(text[0]) || hasNoFocus && (char.IsDigit(text[0]) ? !IsTextForOtherWindow(chatField) : chatField.Text.Length > 0)))
        {
            if (isKeypadFocused && IsTyping)
            {
                Focus!.OnText(text); // a letter makes the keypad discard its digits: they were part of the message, not a bet
            }

            SetFocus(chatField);
        }
    }

    // Whether the player has touched another window with a text control since they last touched the chat. Hidden controls count,
    // because a keypad can close while the player is still typing.
    private bool IsTextForOtherWindow(TextField chatField)
    {
        long chatTouchOrder = PaneManager.GetPane(chatField.Node)?.TouchOrder ?? 0;
        return host.Panes.OpenPanes.Any(pane => pane.TouchOrder > chatTouchOrder && pane.Node.FindAll<Control>(includeHidden: true).Any(static control => control.AcceptsText));
    }

    // Called before Enter is processed. Moves the focus to an unsent chat message, so that Enter sends it, unless this is the second
    // Enter of a double press.
    private void ReturnToUnsentMessage()
    {
        bool isRepeatedEnter = lastEnterControlPath.Length > 0 && host.Now < lastEnterOrStrayKeyTime + TypingReactionSeconds;
        if (Focus == null && !isRepeatedEnter && ActiveChatField is { } chatField && !string.IsNullOrWhiteSpace(chatField.Text))
        {
            SetFocus(chatField);
        }
    }
}
