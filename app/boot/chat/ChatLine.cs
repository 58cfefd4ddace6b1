namespace Korval.Boot.Chat;

/// <summary>A line of a chat. The same words said twice are two lines.</summary>
internal sealed class ChatLine(string sender, string text, string emoticon = "")
{
    public string Sender { get; } = sender;
    public string Text { get; } = AppUtil.RemoveLineBreaks(text);

    /// <summary>Shown in place of the text when it is one of <see cref="Emoticons"/>.</summary>
    public string Emoticon { get; } = Emoticons.Has(emoticon) ? emoticon : "";

    /// <summary>The portal itself speaks.</summary>
    public bool IsFromPortal => Sender.Equals("admin", StringComparison.OrdinalIgnoreCase);

    public bool HasSameContent(ChatLine other) => Sender == other.Sender && Text == other.Text;
    public override string ToString() => $"{Sender}: {Text}";
}
