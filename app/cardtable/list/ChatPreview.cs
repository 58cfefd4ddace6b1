/*
 * Fills a fixed set of labels with the last messages of the chat ticker, once at start and again
 * when the ticker changes.
 */
namespace Korval.CardTable.List;

/// <summary>Shows the latest messages of the general chat, with the newest at the bottom.</summary>
internal sealed class ChatPreview : Component
{
    public required IReadOnlyList<Label> Lines { get; init; }

    public required PointerListener Panel { get; init; }
    public required Button OpenButton { get; init; }

    protected override void OnStart()
    {
        IChat chat = Host.Get<IChat>();
        chat.ChatTickerChanged.Listen(UntilDestroyed, messages => Node.FadeInContent(() => Show(messages)));
        Show(chat.ChatTicker);
        OpenButton.Clicked = () => chat.openChatBox(ChatChannel.General);
        Panel.Clicked = OpenButton.Click;
        chat.loadChatData(ChatChannel.General, removesShownMessages: true);
    }

    private void Show(IReadOnlyList<string> messages)
    {
        // Five messages on three labels give 2, so messages 2 to 4 are shown; a single message
        // gives 0, fills the first label and leaves the others empty.
        int skipped = Math.Max(0, messages.Count - Lines.Count);
        for (int i = 0; i < Lines.Count; i++)
        {
            Lines[i].Text = skipped + i < messages.Count ? messages[skipped + i] : "";
        }
    }
}
