/*
 * Loads the conversations of one inbox list from the server and shows each as a pressable row.
 * MakeNode creates the rows and joins them with a loading indicator supplied by the caller; Load
 * sends the request and fills the rows from the reply, and a press hands the row's preview to
 * conversationClicked. The same rows serve several lists, so Clear must run before another list is
 * loaded, as InboxLists.Show does, or the old rows count as content of the new list.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>A list of conversations with other players. Each row shows the latest message of a conversation.</summary>
internal sealed class ConversationList(
    MessageRows<ConversationPreview> rows, LoadingIndicator loadingIndicator, Action<ConversationPreview> conversationClicked) : Component
{
    private const int MaxConversations = 10, MaxPreviewLength = 100;

    public static Node MakeNode(LoadingIndicator loadingIndicator, Action<ConversationPreview> conversationClicked, out ConversationList list)
    {
        Node node = MessageRows<ConversationPreview>.MakeNode("letters", 664, MakeRow, out MessageRows<ConversationPreview> rows);
        list = new(rows, loadingIndicator, conversationClicked);
        return node.With(list);
    }

    private static Node MakeRow() => Ui.Pressable(
        "letter", InParent(0, 0, 1024, 100), null, new PressableLook { Light = 0.05f, Radius = 14, PressedScale = 0.99f },
        new DrawingView(),
        Ui.Avatar("face", AroundPointInParent(57, 50, 33)),
        Ui.Picture("house", AroundPointInParent(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43, 600).InParent, "", new(22, FontWeight.ExtraBold, SKColors.White)),
        new Node("text", InParent(113, 54, 690, 28),
            new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 1, UsesMarkup = false }),
        Ui.Text("day", Right(1000, 43).InParent, "", TextStyles.Label.WithFill(Palette.Caption)),
        Ui.Text("time", Right(1000, 71).InParent, "", TextStyles.Label.WithFill(Palette.Caption)));

    /// <summary>
    /// InboxControl sends this request too, to count unread personal conversations, so a change to
    /// MaxConversations also affects that count.
    /// </summary>
    public static OutgoingRequest CreateRequest(InboxList list) => ConversationPreview.CreateListRequest(list.ServerNumber, MaxConversations);

    public void Clear() => rows.Clear();

    /// <summary>
    /// The key holds time and text besides the player, so a new message gives its conversation a
    /// different key. FillRow gets the list for which the request was made.
    /// </summary>
    public void Load(InboxList list) => this.LoadList(
        loadingIndicator,
        CreateRequest(list),
        reply => rows.Show(
            reply.ReadList(ConversationPreview.Read),
            static preview => (preview.PlayerId, preview.SentUnixMilliseconds, preview.Text),
            (row, preview, index) => FillRow(row, preview, index, list)),
        hasContent: rows.IsLoaded);

    private void FillRow(Node row, ConversationPreview preview, int index, InboxList list)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        row.Get<Button>().Clicked = () => conversationClicked(preview);

        bool hasAvatar = list != InboxList.Subscriptions;
        // InboxControl.OpenConversation picks the portal's picture by the same test, so keep the
        // two alike. In the personal list staff keep their avatar, though their name is still
        // gold.
        bool isFromStaff = preview.IsFromStaff && list == InboxList.General;
        row.Find("face")!.Active = hasAvatar && !isFromStaff;
        row.Find("house")!.Active = hasAvatar && isFromStaff;
        row.Get<Picture>("face/face").Name = Avatars.GetPictureName(preview.Avatar);

        Label name = row.Get<Label>("name");
        name.UsesMarkup = false;
        name.Text = preview.Nick;
        name.Colour = preview.IsFromStaff ? Palette.Gold2 : SKColors.White;
        Label text = row.Get<Label>("text");
        text.Text = AppUtil.TruncateText(AppUtil.RemoveLineBreaks(preview.Text), MaxPreviewLength);
        text.Colour = preview.IsRead ? Palette.SoftBlue : Palette.Cream;
        // Without an avatar the texts move to 24, the left edge of the avatar's circle (57 - 33).
        float textX = hasAvatar ? 113 : 24;
        name.Node.Box = name.Node.Box with { X = textX };
        text.Node.Box = text.Node.Box with { X = textX };
        (string day, string time) = MessageTime.Format(Host.Options.Clock, preview.SentUnixMilliseconds);
        row.Get<Label>("day").Text = day;
        row.Get<Label>("time").Text = time;
    }
}
