using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Inbox;

/// <summary>The four lists of the inbox, one of which shows.</summary>
internal sealed class InboxLists : Component
{
    public const string General = "general", System = "system", Subscriptions = "subscriptions", Personal = "personal";

    private const int PageLength = 10, SystemKind = 4, MaxPreviewLength = 100;
    private static readonly Dictionary<string, int> kindNumbers = new() { [General] = 2, [Subscriptions] = 5, [Personal] = 0 };

    private RowList<ConversationPreview> conversations = null!;
    private RowList<SystemMessage> systemMessages = null!;
    private Pager pager = null!;
    private LoadingIndicator loadingIndicator = null!;
    private (int Previous, int Next) adjacentPages;
    private bool isLoaded; // what the list holds, be it nothing

    public required Action<ConversationPreview> ConversationClicked { get; init; }

    /// <summary>The list that shows.</summary>
    public string Kind { get; private set; } = "";

    public static Node Make(InboxLists lists) => Ui.Group("lists", FillParent,
        Ui.Rows("letters", On(481, 170, 1024, 664), 12, ConversationRow, out lists.conversations, EmptyMessage()),
        Ui.Rows("news", On(481, 170, 1024, 626), 12, SystemMessageRow, out lists.systemMessages, EmptyMessage()),
        Ui.Pager("pager", 850, 718, page => lists.RequestSystemMessages(page > lists.pager.Page ? lists.adjacentPages.Next : lists.adjacentPages.Previous)).Hidden().AssignTo(out lists.pager),
        LoadingIndicator.Make(AroundPointOnCanvas(993, 500, 30)).AssignTo(out lists.loadingIndicator),
        lists);

    private static Node EmptyMessage() => Ui.EmptyListHint(1024, 664, "Chưa có tin nhắn nào.", "menu/inbox");

    private static Node ConversationRow() => Ui.Pressable("letter", InParent(0, 0, 1024, 100), null, new PressLook { Light = 0.05f, Radius = 14, PressedScale = 0.99f },
        new DrawingView(),
        Ui.Avatar("face", AroundPointInParent(57, 50, 33)),
        Ui.Picture("house", AroundPointInParent(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43, 600).InParent, "", new(22, FontWeight.ExtraBold, SKColors.White)),
        new Node("text", InParent(113, 54, 690, 28), new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, MaxLines = 1, UsesMarkup = false }),
        Ui.Text("day", Right(1000, 43).InParent, "", TextStyles.Label.WithFill(Palette.Caption)),
        Ui.Text("time", Right(1000, 71).InParent, "", TextStyles.Label.WithFill(Palette.Caption)));

    private static Node SystemMessageRow() => new("news", InParent(0, 0, 1024, 100), new DrawingView(),
        Ui.Picture("house", AroundPointInParent(57, 50, 33), "title/app-icon"),
        Ui.Text("name", Left(113, 43).InParent, "Admin", new(22, FontWeight.ExtraBold, Palette.Gold2)),
        new Node("text", InParent(113, 55, 850, 28), new Label("", TextStyles.Secondary, Align.Left) { Wrap = true, VerticalAlign = 0 }),
        Ui.Text("when", Right(1000, 43).InParent, "", TextStyles.Label.WithFill(Palette.Caption)));

    /// <summary>Asks for what a list of players' letters shows.</summary>
    public static OutgoingRequest CreateConversationsRequest(string kind) => ConversationPreview.CreateListRequest(kindNumbers[kind], PageLength);

    /// <summary>Loads a list anew.</summary>
    public void Show(string kind)
    {
        if (kind != Kind)
        {
            conversations.Clear();
            systemMessages.Clear();
            isLoaded = pager.Node.Active = false;
        }

        Kind = kind;
        (conversations.Node.FindUpwards<ScrollView>()!.Node.Active, systemMessages.Node.FindUpwards<ScrollView>()!.Node.Active) = (kind != System, kind == System);
        if (kind == System)
        {
            RequestSystemMessages(1);
            return;
        }

        this.LoadList(loadingIndicator, CreateConversationsRequest(kind), answer =>
        {
            int place = 0;
            Show(conversations, answer.ReadList(ConversationPreview.Read), static letter => (letter.PlayerId, letter.Time, letter.Text), (row, letter) => Fill(row, letter, place++));
        }, hasContent: isLoaded);
    }

    /// <summary>Whoever has gone on to a letter that stays goes on reading there.</summary>
    private void Show<T>(RowList<T> rows, List<T> read, Func<T, object> key, Action<Node, T> fill)
    {
        isLoaded = true;
        ScrollView view = rows.Node.FindUpwards<ScrollView>()!;
        Node? first = view.Offset > 0 ? rows.Node.Children.FirstOrDefault(row => row.Box.Y + row.Height > view.Offset) : null;
        float above = first == null ? 0 : view.Offset - first.Box.Y;
        rows.Show(read, key, fill);
        rows.Node.ArrangeNow();
        view.Offset = first is { Destroyed: false } ? first.Box.Y + above : 0;
    }

    /// <summary>Loads what shows again, unless the player has gone on to older pages.</summary>
    public void Refresh()
    {
        if (Kind != System || pager.Page == 1)
        {
            Show(Kind);
        }
    }

    private void Fill(Node row, ConversationPreview preview, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        row.Get<Button>().Clicked = () => ConversationClicked(preview);

        bool withFace = Kind != Subscriptions, fromPortal = preview.IsFromPortal && Kind == General;
        row.Find("face")!.Active = withFace && !fromPortal;
        row.Find("house")!.Active = withFace && fromPortal;
        row.Get<Picture>("face/face").Name = Avatars.GetPictureName(preview.Avatar);

        Label name = row.Get<Label>("name"), text = row.Get<Label>("text");
        (name.UsesMarkup, name.Text, name.Colour) = (false, preview.Nick, preview.IsFromPortal ? Palette.Gold2 : SKColors.White);
        (text.Text, text.Colour) = (AppUtil.TruncateText(AppUtil.RemoveLineBreaks(preview.Text), MaxPreviewLength), preview.IsRead ? Palette.SoftBlue : Palette.Cream);
        name.Node.Box = name.Node.Box with { X = withFace ? 113 : 24 };
        text.Node.Box = text.Node.Box with { X = withFace ? 113 : 24 };
        (row.Get<Label>("day").Text, row.Get<Label>("time").Text) = MessageTime.Show(Host.Options.Clock, preview.Time);
    }

    // ---- news of the portal, in pages

    private void RequestSystemMessages(int page)
    {
        if (page < 0)
        {
            pager.KeepCurrentPage();
            return;
        }

        this.LoadList(
            loadingIndicator,
            new OutgoingRequest("PM.LIST").WriteByte(SystemKind).WriteShort(page),
            answer =>
            {
                List<SystemMessage> read = answer.ReadList(SystemMessage.Read);
                adjacentPages = (answer.ReadShort(), answer.ReadShort());
                int place = 0;
                Show(systemMessages, read, static letter => (letter.Time, letter.Text), (row, letter) => FillSystemMessage(row, letter, place++));
                pager.Node.Active = adjacentPages.Previous >= 0 || adjacentPages.Next >= 0;
                pager.Show(page, hasNext: adjacentPages.Next >= 0);
            },
            pager.KeepCurrentPage,
            hasContent: isLoaded);
    }

    private void FillSystemMessage(Node row, SystemMessage message, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        Label text = row.Get<Label>("text");
        text.ShowTextWithLinks(message.Text);
        text.Colour = message.IsRead ? Palette.SoftBlue : Palette.Cream;
        (string day, string time) = MessageTime.Show(Host.Options.Clock, message.Time);
        row.Get<Label>("when").Text = $"{day}  {time}";
        text.Node.Box = InParent(113, 55, 850, text.PreferredHeight);
        row.Height = 72 + text.PreferredHeight;
    }
}
