using static Korval.Engine.Box;

namespace Korval.Boot.Chat;

/// <summary>Creates and fills the rows of a <see cref="ChatMessageList"/>.</summary>
internal interface IChatRowLook
{
    Node MakeRow(float width);

    /// <summary>Shows a message. The row becomes as high as the text.</summary>
    void FillRow(Node row, ChatRoomMessage message, string ownName);
}

/// <summary>The rows of the main chat: each message has a background and can be an emoticon.</summary>
internal sealed class ChatRowLook : IChatRowLook
{
    private const float TextInset = 16, EmoticonSize = 36;

    public Node MakeRow(float width) => new("line", InParent(0, 0, width, 44), new DrawingView(new Surface("#0FFFFFFF", 12)),
        new Node("text", InParent(TextInset, 7.3f, width - 2 * TextInset, 29),
            new Label("", TextStyles.Body.WithSize(20), Align.Left) { Wrap = true, UsesMarkup = false, VerticalAlign = 0 }),
        Ui.Picture("emoticon", InParent(0, 4, EmoticonSize, EmoticonSize), ""));

    public void FillRow(Node row, ChatRoomMessage message, string ownName)
    {
        bool hasEmoticon = message.Emoticon.Length > 0;
        Label text = row.Get<Label>("text");
        text.Text = hasEmoticon ? message.Sender + ":" : message.ToString();
        text.Colour = message switch
        {
            { IsFromAdmin: true } => Palette.Gold2,
            _ when message.Sender == ownName => Palette.LightGreen,
            _ => Palette.Cream,
        };
        row.Height = text.PreferredHeight + 15;

        Node emoticon = row.Find("emoticon")!;
        emoticon.Active = hasEmoticon;
        if (hasEmoticon)
        {
            emoticon.Box = InParent(TextInset + text.PreferredWidth + 8, 4, EmoticonSize, EmoticonSize);
            emoticon.Get<Picture>().Name = Emoticons.GetPictureName(message.Emoticon);
        }
    }
}
