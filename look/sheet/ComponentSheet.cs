using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Look.Sheet;

/// <summary>Every panel and control of the game on one page, alive: the place to look when something is to be built.</summary>
public static class ComponentSheet
{
    public const string Scene = "ComponentSheet";

    private sealed record Player(int Place, string Name, string Avatar, long Gold);

    private static readonly Player[] players =
    [
        new(1, "Hải Âu", "dragon", 92_450_000), new(2, "Hạ Vy", "cat", 71_208_000), new(3, "Gió Mùa", "horse", 55_900_000),
        new(4, "Trống Choai", "rooster", 31_775_000), new(5, "Mây Trắng", "monkey", 28_640_000), new(6, "Bánh Bao", "pig", 19_020_000),
        new(7, "Ổ Bánh Mì Thịt Nướng", "fox", 999_999_999_999), new(8, "Sóc Nâu", "mouse", 8_100), new(9, "Ễnh Ương", "frog", 350),
    ];

    public static Node Make()
    {
        Node page = new(Scene, All,
            new Node("sky", All, new Picture("places/river-night")),
            new Node("dim", All, new Shade(Palette.Dusk)),
            Messages(),
            Ranking(),
            Login(),
            Fields(),
            Buttons(),
            Pieces());
        return page;
    }

    private static Node Messages() => Ui.Group("messages", All,
        Ui.Window("news", On(34, 54, 470, 236), "Thông báo", static () => { },
            Ui.Paragraph("text", In(34, 47, 402, 64), "Nạp thành công 500,000 Gold.\nChúc bạn chơi vui!", Texts.Body, Align.Middle),
            Ui.Button("ok", In(135, 136, 200, 60), "Đồng ý", size: 25)),
        Ui.Window("question", On(34, 352, 470, 248), "Xác nhận", static () => { },
            Ui.Text("title", Mid(235, 76).Inside, "Bạn muốn rời bàn?", Texts.Name),
            Ui.Text("text", Mid(235, 108).Inside, "Ván đang chơi sẽ bị xử thua.", Texts.Body.In(Palette.Soft)),
            Ui.Button("stay", In(34, 148, 190, 58), "Ở lại", ButtonColour.Blue, size: 25),
            Ui.Button("leave", In(246, 148, 190, 58), "Rời bàn", ButtonColour.Red, size: 25)));

    private static Node Ranking()
    {
        Node panel = Ui.Window("ranking", On(544, 54, 584, 546), "Bảng xếp hạng", static () => { },
            Ui.Tabs("tabs", In(30, 48, 524, 52), null, "Ngày", "Tuần", "Tháng"),
            Ui.Rows("rows", In(30, 114, 506, 398), 10, RankingRow, out RowList<Player> list));
        panel.Find("tabs")!.Get<Tabs>().Chosen = 1;
        return panel.With(new Filler { List = list });
    }

    private static Node RankingRow() => Ui.Surface("row", In(0, 0, 506, 58), new Surface("#13FFFFFF", 12),
        new Node("rosette", InDisc(34, 29, 22), new Picture("badges/place-1")),
        Ui.Text("place", Mid(34, 37).Inside, "1", new(20, Weight.Bold, Palette.Soft)),
        Ui.Face("face", InDisc(86, 29, 23)),
        Ui.Text("name", Left(122, 37, 166).Inside, "", Texts.Name),
        Ui.Text("money", Right(460, 37, 164).Inside, "", Texts.Money),
        Ui.Coin(InDisc(482, 29, 13)));

    private sealed class Filler : Component
    {
        public required RowList<Player> List { get; init; }

        protected override void OnStart() => List.Show(players, player => player.Place, (row, player) =>
        {
            bool own = player.Place == 5, medal = player.Place <= 3;
            row.Get<Skin>().Drawing = own ? RowSurface.Own : RowSurface.Of(player.Place - 1);
            row.Find("rosette")!.Active = medal;
            row.Get<Picture>("rosette").Name = "badges/place-" + Math.Min(3, player.Place);
            row.Find("place")!.Active = !medal;
            row.Get<Label>("place").Text = player.Place.ToString();
            row.Get<Picture>("face/face").Name = "avatars/" + player.Avatar;
            row.Get<Label>("name").Text = player.Name;
            row.Get<Label>("money").Text = player.Gold.ToString("N0");
        });
    }

    private static Node Login() => Ui.Window("login", On(1168, 54, 504, 402), "Đăng nhập", static () => { },
        Ui.Field("name", In(36, 58, 432, 58), "Tên tài khoản", "user", limit: 40),
        Ui.Field("password", In(36, 130, 432, 58), "Mật khẩu", "lock", TextFieldKind.Password),
        Ui.Switch("remember", In(36, 206, 72, 38), on: true),
        Ui.Text("remember text", Left(120, 232).Inside, "Ghi nhớ", Texts.Body.Sized(20)),
        Ui.TextButton("forgotten", Right(468, 232).Inside, "Quên mật khẩu?", Texts.Link with { Size = 20, Weight = Weight.Bold }),
        Ui.Button("login", In(36, 268, 432, 62), "Đăng nhập", size: 27, shortcut: Key.Enter),
        Ui.Text("new", Right(292, 367).Inside, "Chưa có tài khoản?", Texts.Secondary),
        Ui.TextButton("register", Left(300, 367).Inside, "Đăng ký", Texts.Link));

    private static Node Fields() => Ui.Group("fields", All,
        Ui.Text("l1", Left(34, 648), "Thông báo nổi", Texts.Label),
        Toasts.Make(Toast.Good, "Đã nhận quà nhiệm vụ", On(34, 660, 0, 58)),
        Toasts.Make(Toast.Bad, "Mất kết nối, đang thử lại", On(34, 730, 0, 58)),
        Ui.Text("l2", Left(34, 828), "Chú thích", Texts.Label),
        Ui.Surface("tip", On(47, 844, 198, 44), new Tip(), new Node("text", All, new Label("Mức cược tối thiểu", Texts.Body.Sized(18)))),
        Ui.Text("l3", Left(304, 828), "Huy hiệu", Texts.Label),
        Ui.RoundButton("mail", OnDisc(332, 878, 27), "mail").With(Ui.Badge("badge", new(46, 8), "3")),
        Ui.RoundButton("gift", OnDisc(410, 878, 27), "gift").With(Ui.Badge("badge", new(46, 8), "12")),
        Ui.Group("new", On(460, 864, 28, 28), Ui.Badge("badge", new(14, 14), "Mới")),
        Ui.Text("l4", Left(544, 648), "Ô nhập", Texts.Label),
        Ui.Field("code", On(544, 660, 270, 58), "Nhập giftcode", "ticket"),
        Ui.Field("wrong", On(544, 732, 270, 58)).As(out FieldLook wrong).As(out TextField text),
        Ui.Text("error", Left(548, 812), "Mã không hợp lệ.", Texts.Error),
        Ui.Text("l5", Left(544, 848), "Tiến độ", Texts.Label),
        Ui.Group("progress", On(544, 858, 270, 28), new ProgressBar { Value = 0.64f }, new Node("text", All, new Label("640 / 1,000", Texts.Badge.Outlined(4, Palette.Jade4)))),
        Ui.Text("l6", Left(844, 648), "Danh sách chọn", Texts.Label),
        Ui.Dropdown("bet", On(844, 660, 284, 58), 1, null, "500 Gold", "1,000 Gold", "5,000 Gold"),
        Ui.Text("l7", Left(844, 776), "Thẻ", Texts.Label),
        Ui.Tabs("small tabs", On(890, 752, 238, 46), null, "Nạp", "Lịch sử"),
        Ui.Text("l8", Left(844, 834), "Đang tải", Texts.Label),
        Ui.Group("bar", On(844, 846, 284, 28), new ProgressBar { Value = -1 }))
        .With(new Setup { Do = () => (wrong.Error, text.Text) = (true, "KV2024") });

    private static Node Buttons() => Ui.Group("buttons", All,
        Ui.Text("l1", Left(1168, 498), "Nút bấm", Texts.Label),
        Ui.Button("gold", On(1168, 512, 158, 60), "Chính", size: 22),
        Ui.Button("blue", On(1342, 512, 158, 60), "Phụ", ButtonColour.Blue, size: 22),
        Ui.Button("red", On(1516, 512, 158, 60), "Nguy hiểm", ButtonColour.Red, size: 22),
        Ui.Button("jade", On(1168, 592, 158, 60), "Nhận quà", ButtonColour.Jade, size: 22),
        Ui.Button("waiting", On(1342, 592, 158, 60), "Đang gửi", size: 22).As(out Button waiting),
        Ui.Button("locked", On(1516, 592, 158, 60), "Khóa", size: 22).As(out Button locked),
        Ui.Text("l2", Left(1168, 690), "Nút tròn", Texts.Label),
        Ui.RoundButton("back", OnDisc(1198, 734, 30), "back").With(new Tooltip("Quay lại")),
        Ui.RoundButton("chat", OnDisc(1286, 734, 30), "chat").With(new Tooltip("Trò chuyện")),
        Ui.RoundButton("settings", OnDisc(1374, 734, 30), "gear").With(new Tooltip("Cài đặt")),
        Ui.RoundButton("plus", OnDisc(1462, 734, 30), "plus", ButtonColour.Jade),
        Ui.RoundButton("close", OnDisc(1550, 734, 30), "x", ButtonColour.Red),
        Ui.RoundButton("help", OnDisc(1638, 734, 30), "help").As(out Button help))
        .With(new Setup { Do = () => (waiting.Waiting, locked.Usable, help.Usable) = (true, false, false) });

    private static Node Pieces() => Ui.Group("pieces", All,
        Ui.Text("l1", Left(1168, 804), "Công tắc", Texts.Label),
        Ui.Switch("on", On(1168, 816, 84, 44), on: true),
        Ui.Switch("off", On(1268, 816, 84, 44)),
        Ui.Text("l2", Left(1388, 804), "Thanh trượt", Texts.Label),
        Ui.Icon("speaker", On(1388, 824, 28, 28), Palette.Gold2),
        Ui.Slider("volume", On(1434, 820, 220, 36), 0, 1, 0.62f),
        Ui.Text("l3", Left(1168, 906), "Tiền", Texts.Label),
        Ui.Balance("money", On(1218, 876, 204, 48), 1_234_567, style: Texts.Balance.Sized(25), coinRadius: 24),
        Ui.Text("l4", Left(1450, 906), "Đếm giờ", Texts.Label),
        Clock(1558, 12, 15), Clock(1632, 4, 18));

    private static Node Clock(float x, double left, double whole) => Ui.Group("clock", OnDisc(x, 900, 31),
        new Ring { Plate = true },
        new Node("number", All, new Label("", Texts.Balance.Sized(22).In(SkiaSharp.SKColors.White))),
        new Countdown { Left = left, Whole = whole });

    /// <summary>Runs down, then begins anew.</summary>
    private sealed class Countdown : Component
    {
        public double Left { get; set; }
        public double Whole { get; init; }

        protected override void OnStart() => Node.Get<Ring>().Start(Left, Whole);

        protected override void OnUpdate(double seconds)
        {
            Ring ring = Node.Get<Ring>();
            if (ring.Left <= 0)
            {
                ring.Start(Whole, Whole);
            }

            double now = Math.Ceiling(ring.Left);
            if (now != Left || Node.Get<Label>("number").Text.Length == 0)
            {
                Left = now;
                Node.Get<Label>("number").Text = now.ToString();
            }
        }
    }

    /// <summary>Brings parts of the page into a state that they show.</summary>
    private sealed class Setup : Component
    {
        public required Action Do { get; init; }
        protected override void OnStart() => Do();
    }
}
