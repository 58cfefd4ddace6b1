using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Players;

internal sealed record FoundPlayer(long Id, string Nick, int Avatar, bool IsOnline)
{
    public static FoundPlayer Read(IncomingMessage row)
    {
        (long id, string nick) = (row.ReadLong(), row.ReadAsciiString());
        row.ReadByte();
        int avatar = row.ReadShort();
        row.ReadAsciiString();
        row.ReadLong();
        row.ReadLong();
        return new(id, nick, avatar, row.ReadByte() == 1);
    }
}

/// <summary>Finds players by a part of their names, page by page.</summary>
internal sealed class PlayerSearch : Component
{
    private const int LongestName = 15;
    private const float Height = 582, AbovePager = 484;

    private TextField field = null!;
    private RowList<FoundPlayer> rows = null!;
    private Label nobody = null!;
    private Pager pager = null!;
    private Waiting waiting = null!;
    private string found = ""; // by what name
    private (int Previous, int Next) around;

    public required Action<FoundPlayer> Chosen { get; init; }

    public static Node Make(string name, PlayerSearch search) => Ui.Group(name, All,
        Ui.Field("name", On(481, 170, 812, 58), "Tên người chơi", "search", limit: 30).As(out search.field),
        Ui.Button("search", On(1309, 170, 196, 58), "Tìm", clicked: search.Search),
        Ui.Rows("players", On(481, 252, 1024, Height), 8, Row, out search.rows, Empty(out search.nobody)),
        Waiting.Make(OnDisc(993, 470, 30)).As(out search.waiting),
        Ui.Pager("pager", 850, 688, page => search.Ask(search.found, page > search.pager.Page ? search.around.Next : search.around.Previous)).Hidden().As(out search.pager),
        search);

    private static Node Empty(out Label text) => Ui.Group("empty", All,
        SoftLight.In(512, 218, 130),
        Ui.Picture("picture", InDisc(512, 218, 70), "avatars/unknown"),
        Ui.Text("text", Mid(512, 340).Inside, "", new(21, Weight.SemiBold, Palette.Soft)).As(out text));

    private static Node Row() => Ui.Pressable("player", In(0, 0, 1024, 74), null, new PressLook { Light = 0.06f, Radius = 14, PressedScale = 0.99f },
        new Skin(),
        Ui.Face("face", InDisc(48, 37, 27)),
        Ui.Text("name", Left(94, 45, 420).Inside, "", Texts.Name.In(SKColors.White)),
        Ui.Picture("mark", InDisc(560, 37, 17), "badges/offline"),
        Ui.Text("state", Left(586, 44).Inside, "", Texts.Secondary),
        Ui.Button("choose", In(870, 13, 130, 46), "Chọn", ButtonColour.Blue, size: 19).PastTab());

    protected override void OnCreated() => field.Submitted = _ => Search();

    protected override void OnEnable()
    {
        field.Text = "";
        Show([]);
        nobody.Text = "Nhập tên hoặc một phần tên của người chơi.";
        waiting.Show(false);
        pager.Node.Active = false;
        Host.Input.SetFocus(field);
    }

    private void Search()
    {
        if (field.Text.Length > 0)
        {
            Ask(field.Text, 1);
        }
        else
        {
            Host.Input.SetFocus(field);
        }
    }

    private void Ask(string name, int page)
    {
        if (page < 1)
        {
            pager.Stay();
            return;
        }

        rows.Empty!.Active = false; // that was said of another name
        pager.Node.Locked = true;
        this.Load(
            waiting,
            new OutgoingRequest("FRIEND.LIST").WriteByte(0).WriteString(name).WriteShort(page),
            answer =>
            {
                List<FoundPlayer> players = answer.ReadList(FoundPlayer.Read);
                around = (answer.ReadShort(), answer.ReadShort());
                found = name;
                Show(players, page);
            },
            pager.Stay,
            stays: rows.Rows.Count > 0,
            again: Search);
    }

    private void Show(List<FoundPlayer> players, int page)
    {
        Show(players);
        pager.Node.Active = around.Previous > 0 || around.Next > 0;
        Node list = rows.Node.Above<ScrollView>()!.Node;
        list.Box = list.Box with { Height = pager.Node.Active ? AbovePager : Height };
        pager.Show(page, more: around.Next > 0);
    }

    private void Show(List<FoundPlayer> players)
    {
        int place = 0;
        nobody.Text = "Không tìm thấy người chơi nào.";
        rows.Show([.. players.Distinct()], static player => player, (row, player) => Fill(row, player, place++));
        rows.Node.Above<ScrollView>()!.Offset = 0;
    }

    private void Fill(Node row, FoundPlayer player, int place)
    {
        row.Get<Skin>().Drawing = RowSurface.Of(place, 14);
        row.Get<Picture>("face/face").Name = Avatars.Picture(player.Avatar);
        Label name = row.Get<Label>("name"), state = row.Get<Label>("state");
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(player.Nick, LongestName));
        (state.Text, state.Colour) = player.IsOnline ? ("Online", Palette.Jade1) : ("Offline", Palette.Caption);
        row.Get<Picture>("mark").Name = player.IsOnline ? "badges/online" : "badges/offline";
        row.Get<Button>().Clicked = row.Get<Button>("choose").Clicked = () => Chosen(player);
    }
}
