/*
 * Lets the user search for players by name, page through the results and pick one. A search or a
 * page turn goes through RequestPage, whose reply handler stores the name and the neighbouring
 * page numbers before it fills the list and updates the pager. Later page turns use these stored
 * values, not the text in the field, so editing the name does not mix two searches. A click on a
 * row or on its button hands the player to PlayerSelected.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Players;

internal sealed record FoundPlayer(long Id, string Nick, int Avatar, bool IsOnline)
{
    /// <summary>
    /// Reads one row in the order in which its values arrive. Values that are not needed must still
    /// be read, otherwise the following reads would start at the wrong position.
    /// </summary>
    public static FoundPlayer Read(IncomingMessage row)
    {
        long id = row.ReadLong();
        string nick = row.ReadAsciiString();
        row.ReadByte();
        int avatar = row.ReadShort();
        row.ReadAsciiString();
        row.ReadLong();
        row.ReadLong();
        // Only the value 1 counts as online.
        return new(id, nick, avatar, row.ReadByte() == 1);
    }
}

/// <summary>Finds players by a part of their name and shows them page by page.</summary>
internal sealed class PlayerSearch : Component
{
    private const int MaxShownNameLength = 15;
    /// <summary>
    /// The list gives up 98 units of height while the pager is visible.
    /// </summary>
    private const float ListHeight = 582, ListHeightWithPager = 484;

    private TextField nameField = null!;
    private Button searchButton = null!;
    private RowList<FoundPlayer> rows = null!;
    private Label emptyText = null!;
    private Pager pager = null!;
    private LoadingIndicator loadingIndicator = null!;
    private string searchedName = "";
    /// <summary>
    /// Page numbers from the latest reply. Zero or less means that there is no page in that
    /// direction.
    /// </summary>
    private (int Previous, int Next) adjacentPages;

    public required Action<FoundPlayer> PlayerSelected { get; init; }

    /// <summary>
    /// The pager's number gives only the direction of a page turn. If page 3 is shown, the pager
    /// asks for 4 and the server has named 5 as the next page, page 5 is requested.
    /// </summary>
    public static Node MakeNode(string name, PlayerSearch search) => Ui.Group(name, FillParent,
        Ui.Field("name", OnCanvas(481, 170, 812, 58), "Tên người chơi", "search", maxLength: 30).AssignTo(out search.nameField),
        Ui.Button("search", OnCanvas(1309, 170, 196, 58), "Tìm", clicked: search.Search).AssignTo(out search.searchButton),
        Ui.Rows("players", OnCanvas(481, 252, 1024, ListHeight), 8, MakeRow, out search.rows, MakeEmptyMessage(out search.emptyText)),
        LoadingIndicator.MakeNode(AroundPointOnCanvas(993, 470, 30)).AssignTo(out search.loadingIndicator),
        Pager.MakeNode("pager", 850, 688,
            page => search.RequestPage(
                search.searchedName, page > search.pager.Page ? search.adjacentPages.Next : search.adjacentPages.Previous))
            .Hidden().AssignTo(out search.pager),
        search);

    private static Node MakeEmptyMessage(out Label text) => Ui.Group("empty", FillParent,
        SoftLight.CreateInParent(512, 218, 130),
        Ui.Picture("picture", AroundPointInParent(512, 218, 70), "avatars/unknown"),
        Ui.Text("text", Centre(512, 340).InParent, "", new(21, FontWeight.SemiBold, Palette.SoftBlue)).AssignTo(out text));

    /// <summary>
    /// The row is created without a click handler and without texts. FillRow finds the parts by the
    /// names given here, so both methods must change together.
    /// </summary>
    private static Node MakeRow() => Ui.Pressable(
        "player", InParent(0, 0, 1024, 74), null, new PressableLook { Light = 0.06f, Radius = 14, PressedScale = 0.99f },
        new DrawingView(),
        Ui.Avatar("face", AroundPointInParent(48, 37, 27)),
        Ui.Text("name", Left(94, 45, 420).InParent, "", TextStyles.Name.WithFill(SKColors.White)),
        Ui.Picture("mark", AroundPointInParent(560, 37, 17), "badges/offline"),
        Ui.Text("state", Left(586, 44).InParent, "", TextStyles.Secondary),
        Ui.Button("choose", InParent(870, 13, 130, 46), "Chọn", ButtonColour.Blue, fontSize: 19).WithoutTabStop());

    protected override void OnCreated() => nameField.Submitted = _ => Search();

    protected override void OnEnable()
    {
        nameField.Text = "";
        // Show writes the "not found" text, so the prompt has to be set after it.
        Show([]);
        emptyText.Text = "Nhập tên hoặc một phần tên của người chơi.";
        loadingIndicator.Show(false);
        pager.Node.Active = false;
        Host.Input.SetFocus(nameField);
    }

    private void Search()
    {
        if (nameField.Text.Length > 0)
        {
            RequestPage(nameField.Text, 1, searchButton);
        }
        else
        {
            Host.Input.SetFocus(nameField);
        }
    }

    private void RequestPage(string name, int page, Control? pressedControl = null)
    {
        // Reached when the stored neighbour is zero or less. Nothing is sent, and the pager stays
        // on its page.
        if (page < 1)
        {
            pager.KeepCurrentPage();
            return;
        }

        rows.EmptyMessage!.Active = false; // its text refers to the previous search
        pager.Node.InputLocked = true;
        this.LoadList(
            loadingIndicator,
            new OutgoingRequest("FRIEND.LIST").WriteByte(0).WriteString(name).WriteShort(page),
            reply =>
            {
                List<FoundPlayer> players = reply.ReadList(FoundPlayer.Read);
                // Both numbers follow the list in the reply, the previous page first. They must be
                // stored before Show, which decides from them whether the pager is needed.
                adjacentPages = (reply.ReadShort(), reply.ReadShort());
                searchedName = name;
                Show(players, page);
            },
            pager.KeepCurrentPage,
            hasContent: rows.Rows.Count > 0,
            onRetry: Search,
            pressedControl);
    }

    private void Show(List<FoundPlayer> players, int page)
    {
        Show(players);
        // With the neighbours (0, 0) all results fit on one page: the pager is hidden and the list
        // gets its full height of 582.
        pager.Node.Active = adjacentPages.Previous > 0 || adjacentPages.Next > 0;
        Node list = rows.Node.FindUpwards<ScrollView>()!.Node;
        list.Box = list.Box with { Height = pager.Node.Active ? ListHeightWithPager : ListHeight };
        pager.Show(page, hasNext: adjacentPages.Next > 0);
    }

    private void Show(List<FoundPlayer> players)
    {
        emptyText.Text = "Không tìm thấy người chơi nào.";
        // The whole record serves as the row's key, so equal records are removed first. Two
        // entries with the same Id but another nick or state both remain.
        rows.Show([.. players.Distinct()], static (player, _) => player, FillRow);
        rows.Node.FindUpwards<ScrollView>()!.Offset = 0;
    }

    private void FillRow(Node row, FoundPlayer player, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index, 14);
        row.Get<Picture>("face/face").Name = Avatars.GetPictureName(player.Avatar);
        Label name = row.Get<Label>("name");
        // Nicks are chosen by other players. Without markup, any tags in them appear as ordinary
        // characters.
        name.UsesMarkup = false;
        name.Text = AppUtil.TruncateText(player.Nick, MaxShownNameLength);
        Label state = row.Get<Label>("state");
        state.Text = player.IsOnline ? "Online" : "Offline";
        state.Colour = player.IsOnline ? Palette.Jade1 : Palette.Caption;
        row.Get<Picture>("mark").Name = player.IsOnline ? "badges/online" : "badges/offline";
        // The row and its button do the same. The handler passes on the complete record, with the
        // nick not shortened.
        row.Get<Button>().Clicked = row.Get<Button>("choose").Clicked = () => PlayerSelected(player);
    }
}
