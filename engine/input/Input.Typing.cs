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
    internal Control? TextReceiver => Focus switch
    {
        null => ActiveChatField,
        { AcceptsText: true } => Focus,
        _ => null,
    };

    // The chat field that was used last. Null if other windows cover both its ends, or if no chat field accepts input.
    private TextField? ActiveChatField
    {
        get
        {
            if (chatFields.FindLast(static textField => textField.AcceptsInput) is not { } chatField)
            {
                return null;
            }

            bool isReachable = IsReachable(chatField.Node, new(0.05f, 0.5f)) || IsReachable(chatField.Node, new(0.95f, 0.5f));
            return isReachable ? chatField : null;
        }
    }

    // Called before typed text is processed. Moves the focus to the chat if no control has the focus and the text begins with a letter.
    // A digit can be part of a bet, so it goes to the chat only if no other window expects it. Other characters only continue a message
    // that has not been sent yet. An on-screen keypad uses only digits, so letters go to the chat even if the keypad has the focus.
    private void ReturnFocusToChat(string typedText)
    {
        bool hasNoFocus = Focus == null;
        bool isKeypadFocused = Focus is { GetsFocusWhenWindowPressed: true } and not TextField;
        if (typedText.Length == 0 || !hasNoFocus && !isKeypadFocused || ActiveChatField is not { } chatField)
        {
            return;
        }

        char firstCharacter = typedText[0];
        bool isForChat = char.IsLetter(firstCharacter)
            || hasNoFocus && (char.IsDigit(firstCharacter) ? !IsTextForOtherWindow(chatField) : chatField.Text.Length > 0);
        if (isForChat)
        {
            if (isKeypadFocused && IsTyping)
            {
                Focus!.OnTextTyped(typedText); // a letter makes the keypad discard its digits: they were part of the message, not a bet
            }

            SetFocus(chatField);
        }
    }

    // Whether the player has touched another window with a text control since they last touched the chat. Hidden controls count,
    // because a keypad can close while the player is still typing.
    private bool IsTextForOtherWindow(TextField chatField)
    {
        long chatTouchNumber = PaneManager.GetPane(chatField.Node)?.LastTouchNumber ?? 0;
        return host.Panes.OpenPanes
            .Where(pane => pane.LastTouchNumber > chatTouchNumber)
            .Any(static pane => pane.Node.FindAll<Control>(includeHidden: true).Any(static control => control.AcceptsText));
    }

    // Called before Enter is processed. Moves the focus to an unsent chat message, so that Enter sends it. Does nothing if the player has
    // pressed Enter twice in quick succession.
    private void FocusUnsentMessage()
    {
        bool isRepeatedEnterKey = lastEnterKeyControlPath.Length > 0 && host.Now < lastEnterOrStrayKeyTime + EnterKeyBlockSeconds;
        if (Focus == null && !isRepeatedEnterKey && ActiveChatField is { } chatField && !string.IsNullOrWhiteSpace(chatField.Text))
        {
            SetFocus(chatField);
        }
    }
}
