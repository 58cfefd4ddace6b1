namespace Korval.Engine;

/// <summary>
/// Returns the keyboard focus to the chat. A player who types a message, plays a card and continues to type still writes in
/// the chat.
/// </summary>
public sealed partial class Input
{
    /// <summary>The chat fields that have had the focus, the most recent last.</summary>
    private readonly List<TextField> chatFields = [];

    /// <summary>The control that would receive text typed now; null if there is none.</summary>
    internal Control? TextReceiver => Focus == null ? ActiveChatField : Focus.AcceptsText ? Focus : null;

    // The last used chat field. Another window can cover half of it, so it counts if either end can be reached.
    private TextField? ActiveChatField => chatFields.FindLast(static textField => textField.AcceptsInput) is { } chatField && (CanReach(chatField.Node, new(0.05f, 0.5f)) || CanReach(chatField.Node, new(0.95f, 0.5f))) ? chatField : null;

    // Called before typed text is processed. Letters go to the chat even if a keypad has the focus, which only uses digits.
    // Digits go there only if they cannot be meant for another window, so that a bet is never sent as a chat message.
    private void ReturnToChat(string text)
    {
        bool isFree = Focus == null, isOnPad = Focus is { CapturesTyping: true } and not TextField;
        if (text.Length > 0 && (isFree || isOnPad) && ActiveChatField is { } chatField
            && (char.IsLetter(text[0]) || isFree && (char.IsDigit(text[0]) ? !IsTextForOtherWindow(chatField) : chatField.Text.Length > 0))) // other characters only continue a message: a space does not begin one
        {
            if (isOnPad && IsTyping)
            {
                Focus!.OnText(text); // the keypad discards its digits when it receives a letter: they belong to the same sentence
            }

            SetFocus(chatField);
        }
    }

    // Whether the player has touched another window with a text control since they last touched the chat. Hidden controls count, because a
    // keypad can close while the player is still typing.
    private bool IsTextForOtherWindow(TextField chatField)
    {
        long chatTouchOrder = PaneManager.GetPane(chatField.Node)?.TouchOrder ?? 0;
        return host.Panes.OpenPanes.Any(pane => pane.TouchOrder > chatTouchOrder && pane.Node.FindAll<Control>(includeHidden: true).Any(static control => control.AcceptsText));
    }

    // Moves the focus to the chat if it contains an unsent message, so that Enter sends it. The second Enter of a double press does not.
    private void ReturnToUnsentMessage()
    {
        bool isRepeatedEnter = lastEnterControlPath.Length > 0 && host.Now < lastEnterOrStrayKeyTime + TypingReactionSeconds;
        if (Focus == null && !isRepeatedEnter && ActiveChatField is { } chatField && !string.IsNullOrWhiteSpace(chatField.Text))
        {
            SetFocus(chatField);
        }
    }
}
