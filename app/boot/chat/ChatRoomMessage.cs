namespace Korval.Boot.Chat;

/// <summary>A message in a chat. Messages are compared by reference, because players can send the same text twice.</summary>
internal sealed class ChatRoomMessage(string sender, string text, string emoticon = "")
{
    public string Sender { get; } = sender;
    public string Text { get; } = AppUtil.RemoveLineBreaks(text);

    /// <summary>The code of the emoticon that is shown instead of the text; empty if there is none.</summary>
    public string Emoticon { get; } = Emoticons.Has(emoticon) ? emoticon : "";

    /// <summary>Whether the message comes from the portal instead of a player.</summary>
    public bool IsFromAdmin => Sender.Equals("admin", StringComparison.OrdinalIgnoreCase);

    public bool HasSameContent(ChatRoomMessage other) => Sender == other.Sender && Text == other.Text;
    public override string ToString() => $"{Sender}: {Text}";
}
