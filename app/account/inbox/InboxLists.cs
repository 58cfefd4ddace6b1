using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>The four lists of messages in the inbox. One of them is visible.</summary>
internal sealed class InboxLists : Component
{
    public const string General = "general", System = "system", Subscriptions = "subscriptions", Personal = "personal";

    private const int EntriesPerPage = 10, SystemListId = 4, MaxPreviewLength = 100;
    // The numbers by which the server identifies the lists of conversations.
    private static readonly Dictionary<string, int> listIdByName = new() { [General] = 2, [Subscriptions] = 5, [Personal] = 0 };

    private RowList<ConversationPreview> conversations = null!;
    private RowList<SystemMessage> systemMessages = null!;
    private Pager pager = null!;
    private LoadingIndicator loadingIndicator = null!;
    private (int Previous, int Next) adjacentPages;
    private bool isLoaded; // also true if the list is empty

    public required Action<ConversationPreview> ConversationClicked { get; init; }

    /// <summary>The list that is visible.</summary>
    public string CurrentList { get; private set; } = "";

    public static Node MakeNode(InboxLists lists) => Ui.Group("lists", FillParent,
        Ui.Rows("letters", OnCanvas(481, 170, 1024, 664), 12, MakeConversationRow, out lists.conversations, MakeEmptyMessage()),
        Ui.Rows("news", OnCanvas(481, 170, 1024, 626), 12, MakeSystemMessageRow, out lists.systemMessages, MakeEmptyMessage()),
        Pager.MakeNode("pager", 850, 718,
            page => lists.RequestSystemMessages(page > lists.pager.Page ? lists.adjacentPages.Next : lists.adjacentPages.Previous))
            .Hidden().AssignTo(out lists.pager),
        LoadingIndicator.MakeNode(AroundPointOnCanvas(993, 500, 30)).AssignTo(out lists.loadingIndicator),
        lists);

    private static Node MakeEmptyMessage() => Ui.EmptyListMessage(1024, 664, "Chưa có tin nhắn nào.", "menu/inbox");

    private static Node MakeConversationRow() => Ui.Pressable(
        "letter", InParent(0, 0, 1024, 100), null, new PressableLook { Light = 0.05f, Radius = 14, PressedScale = 0.99f },
        new DrawingView(),
        Ui.Avatar("face", AroundPointInParent(57, 50, 33)),
        Ui.Picture("house", AroundPointInParent(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43, 600).InParent, "", new(22, FontWeight.ExtraBold, SKColors.White)),
        new Node("text", InParent(113, 54, 690, 28),
            new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 1, UsesMarkup = false }),
        Ui.Text("day", Right(1000, 43).InParent, "", TextStyles.Label.WithFill(Palette.Caption)),
        Ui.Text("time", Right(1000, 71).InParent, "", TextStyles.Label.WithFill(Palette.Caption)));

    private static Node MakeSystemMessageRow() => new("news", InParent(0, 0, 1024, 100), new DrawingView(),
        Ui.Picture("house", AroundPointInParent(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43).InParent, "Admin", new(22, FontWeight.ExtraBold, Palette.Gold2)),
        new Node("text", InParent(113, 55, 850, 28), new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, VerticalAlign = 0 }),
        Ui.Text("when", Right(1000, 43).InParent, "", TextStyles.Label.WithFill(Palette.Caption)));

    /// <summary>Creates the request for a list of conversations with other players.</summary>
    public static OutgoingRequest CreateConversationsRequest(string list) =>
        ConversationPreview.CreateListRequest(listIdByName[list], EntriesPerPage);

    /// <summary>Shows a list and loads its content again.</summary>
    public void Show(string list)
    {
        if (list != CurrentList)
        {
            conversations.Clear();
            systemMessages.Clear();
            isLoaded = pager.Node.Active = false;
        }

        CurrentList = list;
        conversations.Node.FindUpwards<ScrollView>()!.Node.Active = list != System;
        systemMessages.Node.FindUpwards<ScrollView>()!.Node.Active = list == System;
        if (list == System)
        {
            RequestSystemMessages(1);
            return;
        }

        this.LoadList(loadingIndicator, CreateConversationsRequest(list), reply =>
        {
            int rowIndex = 0;
            Show(
                conversations,
                reply.ReadList(ConversationPreview.Read),
                static preview => (preview.PlayerId, preview.SentUnixMilliseconds, preview.Text),
                (row, preview) => FillConversationRow(row, preview, rowIndex++));
        }, hasContent: isLoaded);
    }

    /// <summary>
    /// Replaces the entries. If the player has scrolled down, the first visible entry keeps its position on the screen,
    /// provided that it still exists.
    /// </summary>
    private void Show<T>(RowList<T> rows, List<T> entries, Func<T, object> key, Action<Node, T> fill)
    {
        isLoaded = true;
        ScrollView scrollView = rows.Node.FindUpwards<ScrollView>()!;
        Node? firstVisibleRow = scrollView.Offset > 0
            ? rows.Node.Children.FirstOrDefault(row => row.Box.Y + row.Height > scrollView.Offset)
            : null;
        float offsetInRow = firstVisibleRow == null ? 0 : scrollView.Offset - firstVisibleRow.Box.Y;
        rows.Show(entries, key, fill);
        rows.Node.ArrangeChildrenNow();
        scrollView.Offset = firstVisibleRow is { Destroyed: false } ? firstVisibleRow.Box.Y + offsetInRow : 0;
    }

    /// <summary>Loads the visible list again, unless the player is reading an older page of system messages.</summary>
    public void Refresh()
    {
        if (CurrentList != System || pager.Page == 1)
        {
            Show(CurrentList);
        }
    }

    private void FillConversationRow(Node row, ConversationPreview preview, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        row.Get<Button>().Clicked = () => ConversationClicked(preview);

        bool hasAvatar = CurrentList != Subscriptions;
        bool isFromStaff = preview.IsFromStaff && CurrentList == General;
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
        name.Node.Box = name.Node.Box with { X = hasAvatar ? 113 : 24 };
        text.Node.Box = text.Node.Box with { X = hasAvatar ? 113 : 24 };
        (row.Get<Label>("day").Text, row.Get<Label>("time").Text) = MessageTime.Format(Host.Options.Clock, preview.SentUnixMilliseconds);
    }

    // ---- system messages

    private void RequestSystemMessages(int page)
    {
        if (page < 0)
        {
            pager.KeepCurrentPage();
            return;
        }

        this.LoadList(
            loadingIndicator,
            new OutgoingRequest("PM.LIST").WriteByte(SystemListId).WriteShort(page),
            reply =>
            {
                List<SystemMessage> messages = reply.ReadList(SystemMessage.Read);
                adjacentPages = (reply.ReadShort(), reply.ReadShort());
                int rowIndex = 0;
                Show(
                    systemMessages,
                    messages,
                    static message => (message.SentUnixMilliseconds, message.Text),
                    (row, message) => FillSystemMessageRow(row, message, rowIndex++));
                pager.Node.Active = adjacentPages.Previous >= 0 || adjacentPages.Next >= 0;
                pager.Show(page, hasNext: adjacentPages.Next >= 0);
            },
            pager.KeepCurrentPage,
            hasContent: isLoaded);
    }

    private void FillSystemMessageRow(Node row, SystemMessage message, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        Label text = row.Get<Label>("text");
        text.ShowTextWithLinks(message.Text);
        text.Colour = message.IsRead ? Palette.SoftBlue : Palette.Cream;
        (string day, string time) = MessageTime.Format(Host.Options.Clock, message.SentUnixMilliseconds);
        row.Get<Label>("when").Text = $"{day}  {time}";
        text.Node.Box = InParent(113, 55, 850, text.PreferredHeight);
        row.Height = 72 + text.PreferredHeight;
    }
}
