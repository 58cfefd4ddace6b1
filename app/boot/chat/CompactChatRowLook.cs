using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>The rows of a mini game's chat: they have a smaller font, no background, and a coloured sender.</summary>
internal sealed class CompactChatRowLook : IChatRowLook
{
    public Node MakeRow(float width) => new("line", InParent(0, 0, width, 44),
        new Node("text", InParent(12, 4, width - 24, 29),
            new Label("", TextStyles.Body.WithSize(18), Align.Left) { Wrap = true, VerticalAlign = 0 }));

    public void FillRow(Node row, ChatRoomMessage message, string ownName)
    {
        Label text = row.Get<Label>("text");
        text.Text = FormatAsMarkup(message, ownName);
        row.Height = text.PreferredHeight + 8;
    }

    /// <summary>Returns the message as markup. Tags that a player has typed are escaped, so that nobody can imitate another sender.</summary>
    internal static string FormatAsMarkup(ChatRoomMessage message, string ownName)
    {
        string sender = Markup.Escape(message.Sender);
        string text = Markup.Escape(message.Text);
        if (message.IsFromAdmin)
        {
            return $"<color=#FFC63D>[{sender}]: {text}</color>";
        }

        string senderColour = message.Sender == ownName ? "#8FF0C4" : "#6FD8F0";
        return $"<color={senderColour}>{sender}: </color>{text}";
    }
}
