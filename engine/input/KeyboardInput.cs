namespace Korval.Engine;

/// <summary>
/// Passes typed text and keys to the control with the focus. Text that is meant for the chat goes there, and Enter and Escape click
/// the buttons of the panes.
/// </summary>
internal sealed class KeyboardInput(PaneManager panes, KeyboardFocus focus, KeyHistory history, Action<Component> onInputReceived)
{
    public void TypeText(string text)
    {
        ReturnFocusToChat(text);
        if (focus.KeyReceiver is { } receiver)
        {
            history.RecordTyping();
            onInputReceived(receiver);
            receiver.OnTextTyped(text);
        }
    }

    public void SetComposition(string text)
    {
        ReturnFocusToChat(text);
        if (focus.KeyReceiver is { } receiver)
        {
            if (text.Length > 0)
            {
                history.RecordTyping();
            }

            receiver.OnCompositionChanged(text);
        }
    }

    public void PressKey(Key key, KeyModifiers modifiers)
    {
        bool isCharacter = key >= Key.Character && !modifiers.HasFlag(KeyModifiers.Control);
        bool isStrayCharacter = isCharacter && focus.KeyReceiver is not { AcceptsText: true };
        history.RecordKey(key, isStrayCharacter);
        if (isStrayCharacter && focus is { Control: { AcceptsText: false } button, ActiveChatField: not null })
        {
            focus.Leave(button); // the player is writing a message: Space must not click the button
        }

        if (key == Key.Enter)
        {
            FocusUnsentMessage();
        }

        if (focus.KeyReceiver is { } receiver && CanReceiveKey(receiver, key) && receiver.OnKey(key, modifiers))
        {
            history.RecordUsedKey(key, receiver);
            onInputReceived(receiver);
            return;
        }

        switch (key)
        {
            case Key.Tab:
                focus.MoveToNext(backwards: modifiers.HasFlag(KeyModifiers.Shift));
                break;
            case Key.Enter:
                ClickEnterButton();
                break;
            case Key.Escape:
                HandleEscapeKey();
                break;
            case Key.Up or Key.Down or Key.PageUp or Key.PageDown:
                Scroll(key);
                break;
        }
    }

    // The player can continue to type in a covered text field, but Enter has no effect there.
    private bool CanReceiveKey(Control control, Key key) => key == Key.Enter
        ? HitTest.IsReachable(control.Node) && !history.IsAccidentalEnterKey(control)
        : control.AcceptsText || HitTest.IsReachable(control.Node);

    // ---- chat

    // A player can begin a message, play a card and then continue to type. Typed text therefore moves the focus to the chat if no control
    // has the focus and the text begins with a letter. A digit can be part of a bet, so it goes to the chat only if no other window
    // expects it. Other characters only continue a message that has not been sent yet. An on-screen keypad uses only digits, so letters go
    // to the chat even if the keypad has the focus.
    private void ReturnFocusToChat(string typedText)
    {
        Control? focusedControl = focus.Control;
        bool isKeypadFocused = focusedControl is { GetsFocusWhenWindowPressed: true } and not TextField;
        bool canMoveFocus = focusedControl == null || isKeypadFocused;
        if (typedText.Length == 0 || !canMoveFocus || focus.ActiveChatField is not { } chatField)
        {
            return;
        }

        char firstCharacter = typedText[0];
        bool continuesMessage = char.IsDigit(firstCharacter) ? !IsTextForOtherWindow(chatField) : chatField.Text.Length > 0;
        if (char.IsLetter(firstCharacter) || !isKeypadFocused && continuesMessage)
        {
            if (isKeypadFocused && history.IsTyping)
            {
                focusedControl!.OnTextTyped(typedText); // a letter makes the keypad discard its digits: they belonged to the message
            }

            focus.Set(chatField);
        }
    }

    // Whether the player has touched another window with a text control since they last touched the chat. Hidden controls count,
    // because a keypad can close while the player is still typing.
    private bool IsTextForOtherWindow(TextField chatField) => focus.GetPanesTouchedAfter(chatField)
        .Any(static pane => pane.Node.FindAll<Control>(includeHidden: true).Any(static control => control.AcceptsText));

    // Moves the focus to an unsent chat message, so that Enter sends it. Does nothing if the player has pressed Enter twice in quick
    // succession.
    private void FocusUnsentMessage()
    {
        bool canFocus = focus.Control == null && !history.HasJustPressedEnter;
        if (canFocus && focus.ActiveChatField is { } chatField && !string.IsNullOrWhiteSpace(chatField.Text))
        {
            focus.Set(chatField);
        }
    }

    // ---- panes

    // Enter goes to the pane that was touched last, or to the screen. Message boxes with priority come first if the player is not typing.
    // If the focused control is disabled, Enter was meant for this control and clicks no other button.
    private void ClickEnterButton()
    {
        Pane? priorityPane = history.HasJustTyped
            ? null
            : panes.OpenPanes.LastOrDefault(pane => pane.HasEnterKeyPriority && panes.FindButton(pane, Key.Enter) != null);
        bool isFocusOnDisabledControl = focus is { Control: { } control, KeyReceiver: null } && HitTest.IsReachable(control.Node);
        Button? button = priorityPane == null && isFocusOnDisabledControl
            ? null
            : panes.FindButton(priorityPane ?? focus.LastTouchedPane, Key.Enter);
        if (history.TryAcceptEnterKey(button))
        {
            Click(button);
        }
    }

    // Escape closes the pane that was opened last and can be reached. If there is none, it clicks the back button of the screen.
    private void HandleEscapeKey()
    {
        Pane? latestPane = panes.LatestClosablePane;
        Button? button = latestPane == null
            ? panes.FindButton(null, Key.Escape)
            : panes.FindButtons(latestPane, Key.Escape).LastOrDefault();
        if (button != null)
        {
            Click(button);
        }
        else
        {
            latestPane?.CloseRequested?.Invoke();
        }
    }

    // The keys scroll the pane that was touched last, or the screen.
    private void Scroll(Key key)
    {
        if (panes.FindScrollView(focus.LastTouchedPane) is { } view)
        {
            float pageSteps = view.WheelStepsPerPage;
            view.ScrollByWheel(key switch { Key.Up => 1, Key.Down => -1, Key.PageUp => pageSteps, _ => -pageSteps });
        }
    }

    private void Click(Button button)
    {
        onInputReceived(button);
        button.ClickByKey();
    }
}
