namespace Korval.Boot.Chat;

/// <summary>
/// The input field of the main chat and its send button. Every channel and every private conversation has its own unsent text, so that a
/// text is never sent to the wrong player.
/// </summary>
internal sealed class ChatInput(ChatRooms rooms, TextField textField, Button sendButton) : Component
{
    /// <param name="Channel">A constant of <see cref="ChatChannel"/>.</param>
    /// <param name="PartnerId">The other player of a private conversation; null until the partners have been loaded.</param>
    private readonly record struct Conversation(int Channel, long? PartnerId = null);

    private static readonly Conversation generalChat = new(ChatChannel.General);

    /// <summary>Unsent texts of the conversations that are not open.</summary>
    private readonly Dictionary<Conversation, string> drafts = [];

    /// <summary>The conversation to which the text in the field belongs.</summary>
    private Conversation openConversation = generalChat;

    // Whether the player typed the text in the field for a table from which they have been removed.
    private bool isTextForTable;

    private PrivateChat PrivateChat => rooms.PrivateChat;
    private bool IsPrivate => openConversation.Channel == ChatChannel.Private;

    /// <summary>Whether the player has typed a text and not sent it yet.</summary>
    public bool IsTyping => textField.IsFocused && textField.Text.Length > 0;

    protected override void OnCreated()
    {
        textField.Changed = text =>
        {
            isTextForTable &= text.Length > 0;
            RefreshSendButton();
        };
        textField.Submitted = _ => OnSubmitted();
        sendButton.Clicked = Send;
        PrivateChat.Changed.Listen(UntilDestroyed, _ => OnPrivateChatChanged());
    }

    public void Focus() => Host.Input.SetFocus(textField);

    private void RefreshSendButton()
    {
        // Without partners there is nobody to write to.
        textField.Node.Active = sendButton.Node.Active = !IsPrivate || PrivateChat.Partners.Count > 0;
        sendButton.Usable = !string.IsNullOrWhiteSpace(textField.Text) && (!IsPrivate || PrivateChat.CurrentPartner != null);
    }

    // ---- unsent texts

    /// <summary>
    /// Continues the unsent text of a channel. The private chat opens the previous conversation again if it has an unsent text, otherwise the
    /// conversation with the latest message.
    /// </summary>
    public void OpenChannel(int channel)
    {
        StoreDraft();
        Conversation conversation = new(channel, channel == ChatChannel.Private ? PrivateChat.CurrentPartner?.Id : null);
        if (channel == ChatChannel.Private && !drafts.ContainsKey(conversation))
        {
            PrivateChat.Close();
            conversation = new(channel);
        }

        OpenDraft(conversation);
    }

    private void OnPrivateChatChanged()
    {
        if (IsPrivate && PrivateChat.CurrentPartner is { } partner && partner.Id != openConversation.PartnerId)
        {
            Conversation conversation = new(ChatChannel.Private, partner.Id);
            if (openConversation.PartnerId == null && textField.Text.Length > 0)
            {
                // The player typed this text before anybody was selected, so it is for the player whose conversation opens now.
                openConversation = conversation;
            }
            else
            {
                StoreDraft();
                OpenDraft(conversation);
            }
        }

        RefreshSendButton();
    }

    private void StoreDraft()
    {
        if (textField.Text.Length > 0)
        {
            drafts[openConversation] = textField.Text;
        }
    }

    private void OpenDraft(Conversation conversation)
    {
        openConversation = conversation;
        drafts.Remove(conversation, out string? draft);
        textField.Text = draft ?? "";
        RefreshSendButton();
    }

    /// <summary>
    /// Called when the player has been removed from a table while typing. The text now belongs to the general chat, where the player can
    /// still send it. If the general chat already has an unsent text, that text is kept for the next table.
    /// </summary>
    public void MoveTextToGeneralChat()
    {
        if (drafts.Remove(generalChat, out string? generalDraft))
        {
            drafts[openConversation] = generalDraft;
        }

        openConversation = generalChat;
        isTextForTable = true;
    }

    // ---- sending

    // Called on Enter. If the player typed the text for a table, the first Enter only selects it, so that the player notices that everybody
    // would read it now.
    private void OnSubmitted()
    {
        if (isTextForTable && openConversation == generalChat)
        {
            textField.Select(0, textField.Text.Length);
        }
        else
        {
            Send();
        }

        isTextForTable = false;
    }

    private void Send()
    {
        if (!sendButton.Usable)
        {
            return;
        }

        Conversation conversation = openConversation;
        string text = textField.Text;
        textField.Text = "";
        Focus();
        rooms.SendMessage(conversation.Channel, text, onFailed: () => RestoreUnsentText(conversation, text));
    }

    // Restores a text that could not be sent, unless the player has already typed another text.
    private void RestoreUnsentText(Conversation conversation, string text)
    {
        if (conversation != openConversation)
        {
            drafts.TryAdd(conversation, text);
        }
        else if (textField.Text.Length == 0)
        {
            textField.Text = text;
        }
    }
}
