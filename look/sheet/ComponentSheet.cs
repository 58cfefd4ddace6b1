/*
 * Builds a showcase screen from six groups of panels and controls, filled with fixed sample data.
 * MakeNode calls one private builder per group, and each builder returns a finished subtree. Work
 * that has to wait until the page starts or runs is done by small components attached to those
 * subtrees: RankingFiller fills the ranking rows, ActionOnStart puts some controls in an error,
 * busy or disabled state, and Countdown drives the clocks. They get their controls through
 * captured out variables or by node name, so a name used in a builder and in a lookup must be
 * changed in both places.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Look.Sheet;

/// <summary>A page with examples of the most common panels and controls, as a reference for new screens.</summary>
public static class ComponentSheet
{
    public const string Scene = "ComponentSheet";

    /// <summary>
    /// Gold must be a long: the sample amounts go up to 999,999,999,999, and an int ends at
    /// 2,147,483,647.
    /// </summary>
    private sealed record Player(int Rank, string Name, string Avatar, long Gold);

    /// <summary>
    /// The row code works from Rank, not from the position in this array, so a new entry needs a
    /// rank of its own. The seventh entry is the hardest case for the layout, with a long name
    /// beside a twelve-digit amount.
    /// </summary>
    private static readonly Player[] players =
    [
        new(1, "Hải Âu", "dragon", 92_450_000), new(2, "Hạ Vy", "cat", 71_208_000), new(3, "Gió Mùa", "horse", 55_900_000),
        new(4, "Trống Choai", "rooster", 31_775_000), new(5, "Mây Trắng", "monkey", 28_640_000), new(6, "Bánh Bao", "pig", 19_020_000),
        new(7, "Ổ Bánh Mì Thịt Nướng", "fox", 999_999_999_999), new(8, "Sóc Nâu", "mouse", 8_100), new(9, "Ễnh Ương", "frog", 350),
    ];

    public static Node MakeNode()
    {
        Node page = new(Scene, FillParent,
            new Node("sky", FillParent, new Picture("places/river-night")),
            new Node("dim", FillParent, new ColourFill(Palette.Dusk)),
            MakeMessages(),
            MakeRanking(),
            MakeLoginWindow(),
            MakeFields(),
            MakeButtons(),
            MakeOtherControls());
        return page;
    }

    /// <summary>
    /// The windows are placed on the canvas and their contents relative to the window, so a window
    /// can be moved by changing its own box alone. The buttons have no click action here.
    /// </summary>
    private static Node MakeMessages() => Ui.Group("messages", FillParent,
        Ui.Window("news", OnCanvas(34, 54, 470, 236), "Thông báo", static () => { },
            Ui.Paragraph("text", InParent(34, 47, 402, 64), "Nạp thành công 500,000 Gold.\nChúc bạn chơi vui!",
                TextStyles.Body, Align.Centre),
            Ui.Button("ok", InParent(135, 136, 200, 60), "Đồng ý", fontSize: 25)),
        Ui.Window("question", OnCanvas(34, 352, 470, 248), "Xác nhận", static () => { },
            Ui.Text("title", Centre(235, 76).InParent, "Bạn muốn rời bàn?", TextStyles.Name),
            Ui.Text("text", Centre(235, 108).InParent, "Ván đang chơi sẽ bị xử thua.", TextStyles.Body.WithFill(Palette.SoftBlue)),
            Ui.Button("stay", InParent(34, 148, 190, 58), "Ở lại", ButtonColour.Blue, fontSize: 25),
            Ui.Button("leave", InParent(246, 148, 190, 58), "Rời bàn", ButtonColour.Red, fontSize: 25)));

    private static Node MakeRanking()
    {
        // Ui.Rows takes MakeRankingRow as the factory for its rows and hands back the list through
        // the out variable, which RankingFiller needs below.
        Node panel = Ui.Window("ranking", OnCanvas(544, 54, 584, 546), "Bảng xếp hạng", static () => { },
            Ui.Tabs("tabs", InParent(30, 48, 524, 52), null, "Ngày", "Tuần", "Tháng"),
            Ui.Rows("rows", InParent(30, 114, 506, 398), 10, MakeRankingRow, out RowList<Player> list));
        // The index counts from 0, so 1 selects "Tuần". The lookup relies on the name given to the
        // tabs above; the "!" only silences the compiler and does not guard against a wrong name.
        panel.Find("tabs")!.Get<Tabs>().SelectedIndex = 1;
        return panel.With(new RankingFiller { List = list });
    }

    /// <summary>
    /// Creates one row without player data; RankingFiller fills it by the node names used here. The
    /// rosette and the place number share the spot around x = 34, so just one of them may be active
    /// at a time.
    /// </summary>
    private static Node MakeRankingRow() => Ui.Surface("row", InParent(0, 0, 506, 58), new Surface("#13FFFFFF", 12),
        new Node("rosette", AroundPointInParent(34, 29, 22), new Picture("badges/place-1")),
        Ui.Text("place", Centre(34, 37).InParent, "1", new(20, FontWeight.Bold, Palette.SoftBlue)),
        Ui.Avatar("face", AroundPointInParent(86, 29, 23)),
        Ui.Text("name", Left(122, 37, 166).InParent, "", TextStyles.Name),
        Ui.Text("money", Right(460, 37, 164).InParent, "", TextStyles.Money),
        Ui.Coin(AroundPointInParent(482, 29, 13)));

    private sealed class RankingFiller : Component
    {
        public required RowList<Player> List { get; init; }

        /// <summary>
        /// The callback sets every part that differs between players, including both Active values,
        /// so the result does not depend on what the row showed before. The rank is the key of a
        /// row and is different for each player.
        /// </summary>
        protected override void OnStart() => List.Show(players, player => player.Rank, (row, player) =>
        {
            // Rank 5 is hard-coded as the player's own row, so that the page shows the highlighted
            // surface once.
            bool isOwnRow = player.Rank == 5;
            bool hasMedal = player.Rank <= 3;
            // Ranks start at 1 and the row index at 0: rank 1 asks for the surface of row 0, rank
            // 4 for that of row 3. Rank 5 skips this and gets the highlight.
            row.Get<DrawingView>().Drawing = isOwnRow ? RowSurface.Highlighted : RowSurface.ForRow(player.Rank - 1);
            row.Find("rosette")!.Active = hasMedal;
            // The limit keeps the name within the three medal pictures. Rank 7 gives
            // "badges/place-3", which stays unseen because its rosette is inactive.
            row.Get<Picture>("rosette").Name = "badges/place-" + Math.Min(3, player.Rank);
            row.Find("place")!.Active = !hasMedal;
            row.Get<Label>("place").Text = player.Rank.ToString();
            // The path has two steps: the avatar node of the row, then the picture of the same
            // name inside it.
            row.Get<Picture>("face/face").Name = "avatars/" + player.Avatar;
            row.Get<Label>("name").Text = player.Name;
            // "N0" groups the digits and drops decimals by the rules of the current culture; in
            // English, 8100 becomes 8,100.
            row.Get<Label>("money").Text = player.Gold.ToString("N0");
        });
    }

    /// <summary>
    /// The controls have no callbacks, so nothing is sent; Enter is the shortcut of the login
    /// button. The question at the bottom is aligned right at 292 and its link starts at 300, so
    /// the two read as one sentence with a gap of 8.
    /// </summary>
    private static Node MakeLoginWindow() => Ui.Window("login", OnCanvas(1168, 54, 504, 402), "Đăng nhập", static () => { },
        Ui.Field("name", InParent(36, 58, 432, 58), "Tên tài khoản", "user", maxLength: 40),
        Ui.Field("password", InParent(36, 130, 432, 58), "Mật khẩu", "lock", TextFieldKind.Password),
        Ui.Switch("remember", InParent(36, 206, 72, 38), isOn: true),
        Ui.Text("remember text", Left(120, 232).InParent, "Ghi nhớ", TextStyles.Body.WithSize(20)),
        Ui.TextButton("forgotten", Right(468, 232).InParent, "Quên mật khẩu?",
            TextStyles.Link with { Size = 20, Weight = FontWeight.Bold }),
        Ui.Button("login", InParent(36, 268, 432, 62), "Đăng nhập", fontSize: 27, shortcut: Key.Enter),
        Ui.Text("new", Right(292, 367).InParent, "Chưa có tài khoản?", TextStyles.Secondary),
        Ui.TextButton("register", Left(300, 367).InParent, "Đăng ký", TextStyles.Link));

    /// <summary>
    /// Positions without InParent are on the canvas here. The value of the progress bar and the
    /// text over it are set separately, so 0.64 and "640 / 1,000" must be changed together. The bar
    /// under "Đang tải" gets -1, which lies outside the range of 0 to 1, because it has no progress
    /// to report.
    /// </summary>
    private static Node MakeFields() => Ui.Group("fields", FillParent,
        Ui.Text("l1", Left(34, 648), "Thông báo nổi", TextStyles.Label),
        Toasts.MakeNode(ToastKind.Success, "Đã nhận quà nhiệm vụ", left: 34, top: 660),
        Toasts.MakeNode(ToastKind.Error, "Mất kết nối, đang thử lại", left: 34, top: 730),
        Ui.Text("l3", Left(34, 828), "Huy hiệu", TextStyles.Label),
        Ui.RoundButton("mail", AroundPointOnCanvas(62, 878, 27), "mail").With(Ui.Badge("badge", new(46, 8), "3")),
        Ui.RoundButton("gift", AroundPointOnCanvas(140, 878, 27), "gift").With(Ui.Badge("badge", new(46, 8), "12")),
        Ui.Group("new", OnCanvas(190, 864, 28, 28), Ui.Badge("badge", new(14, 14), "Mới")),
        Ui.Text("l4", Left(544, 648), "Ô nhập", TextStyles.Label),
        Ui.Field("code", OnCanvas(544, 660, 270, 58), "Nhập giftcode", "ticket"),
        Ui.Field("wrong", OnCanvas(544, 732, 270, 58)).AssignTo(out FieldLook invalidFieldLook).AssignTo(out TextField invalidField),
        Ui.Text("error", Left(548, 812), "Mã không hợp lệ.", TextStyles.Error),
        Ui.Text("l5", Left(544, 848), "Tiến độ", TextStyles.Label),
        Ui.Group("progress", OnCanvas(544, 858, 270, 28),
            new ProgressBar { Value = 0.64f },
            new Node("text", FillParent, new Label("640 / 1,000", TextStyles.Badge.WithOutline(4, Palette.Jade4)))),
        Ui.Text("l6", Left(844, 648), "Danh sách chọn", TextStyles.Label),
        Ui.Dropdown("bet", OnCanvas(844, 660, 284, 58), 1, null, "500 Gold", "1,000 Gold", "5,000 Gold"),
        Ui.Text("l7", Left(844, 776), "Thẻ", TextStyles.Label),
        Ui.Tabs("small tabs", OnCanvas(890, 752, 238, 46), null, "Nạp", "Lịch sử"),
        Ui.Text("l8", Left(844, 834), "Đang tải", TextStyles.Label),
        Ui.Group("bar", OnCanvas(844, 846, 284, 28), new ProgressBar { Value = -1 }))
        .With(new ActionOnStart
        {
            Action = () =>
            {
                // The field was captured while the tree was built, and is marked once the page
                // starts. No Changed handler is attached here to clear the mark, unlike in
                // ExamplePage.
                invalidFieldLook.HasError = true;
                invalidField.Text = "KV2024";
            },
        });

    /// <summary>
    /// The out variables are assigned while the group is built, before the argument of With is
    /// evaluated, so the start action can use the three buttons directly.
    /// </summary>
    private static Node MakeButtons() => Ui.Group("buttons", FillParent,
        Ui.Text("l1", Left(1168, 498), "Nút bấm", TextStyles.Label),
        Ui.Button("gold", OnCanvas(1168, 512, 158, 60), "Chính", fontSize: 22),
        Ui.Button("blue", OnCanvas(1342, 512, 158, 60), "Phụ", ButtonColour.Blue, fontSize: 22),
        Ui.Button("red", OnCanvas(1516, 512, 158, 60), "Nguy hiểm", ButtonColour.Red, fontSize: 22),
        Ui.Button("jade", OnCanvas(1168, 592, 158, 60), "Nhận quà", ButtonColour.Jade, fontSize: 22),
        Ui.Button("waiting", OnCanvas(1342, 592, 158, 60), "Đang gửi", fontSize: 22).AssignTo(out Button waiting),
        Ui.Button("locked", OnCanvas(1516, 592, 158, 60), "Khóa", fontSize: 22).AssignTo(out Button locked),
        Ui.Text("l2", Left(1168, 690), "Nút tròn", TextStyles.Label),
        Ui.RoundButton("back", AroundPointOnCanvas(1198, 734, 30), "back"),
        Ui.RoundButton("chat", AroundPointOnCanvas(1286, 734, 30), "chat"),
        Ui.RoundButton("settings", AroundPointOnCanvas(1374, 734, 30), "gear"),
        Ui.RoundButton("plus", AroundPointOnCanvas(1462, 734, 30), "plus", ButtonColour.Jade),
        Ui.RoundButton("close", AroundPointOnCanvas(1550, 734, 30), "x", ButtonColour.Red),
        Ui.RoundButton("help", AroundPointOnCanvas(1638, 734, 30), "help").AssignTo(out Button help))
        .With(new ActionOnStart
        {
            Action = () =>
            {
                // Nothing on this page ends the waiting state, so the button keeps its busy look
                // for as long as the page is shown.
                waiting.Waiting = true;
                locked.Usable = false;
                help.Usable = false;
            },
        });

    private static Node MakeOtherControls() => Ui.Group("pieces", FillParent,
        Ui.Text("l1", Left(1168, 804), "Công tắc", TextStyles.Label),
        Ui.Switch("on", OnCanvas(1168, 816, 84, 44), isOn: true),
        Ui.Switch("off", OnCanvas(1268, 816, 84, 44)),
        Ui.Text("l2", Left(1388, 804), "Thanh trượt", TextStyles.Label),
        Ui.Icon("speaker", OnCanvas(1388, 824, 28, 28), Palette.Gold2),
        Ui.Slider("volume", OnCanvas(1434, 820, 220, 36), 0, 1, 0.62f),
        Ui.Text("l3", Left(1168, 906), "Tiền", TextStyles.Label),
        Ui.Balance("money", OnCanvas(1218, 876, 204, 48), 1_234_567, style: TextStyles.Balance.WithSize(25), coinRadius: 24),
        Ui.Text("l4", Left(1450, 906), "Đếm giờ", TextStyles.Label),
        MakeClock(1558, 12, 15),
        MakeClock(1632, 4, 18));

    /// <summary>
    /// The ring and the Countdown sit on the same node, and the number is a child of it; Countdown
    /// depends on this arrangement to find both. With 12 of 15 seconds, the ring starts with four
    /// fifths of its time left.
    /// </summary>
    private static Node MakeClock(float x, double remainingSeconds, double totalSeconds) => Ui.Group("clock", AroundPointOnCanvas(x, 900, 31),
        new ProgressRing { HasBackground = true },
        new Node("number", FillParent, new Label("", TextStyles.Balance.WithSize(22).WithFill(SkiaSharp.SKColors.White))),
        new Countdown { RemainingSeconds = remainingSeconds, TotalSeconds = totalSeconds });

    /// <summary>Counts down, then starts again.</summary>
    private sealed class Countdown : Component
    {
        /// <summary>
        /// Has two uses: until OnStart it is the time left in the first round, and from then on the
        /// whole second that was last written to the label.
        /// </summary>
        public double RemainingSeconds { get; set; }
        /// <summary>
        /// The length of every round after the first. The first may be shorter: the second clock
        /// begins at 4 of 18 seconds and then runs the full 18.
        /// </summary>
        public double TotalSeconds { get; init; }

        protected override void OnStart() => Node.Get<ProgressRing>().Start(RemainingSeconds, TotalSeconds);

        protected override void OnUpdate(double seconds)
        {
            // The ring keeps the time. This method only reads it, which is why the frame time
            // passed in is not used.
            ProgressRing ring = Node.Get<ProgressRing>();
            // Restarting comes before the number is worked out, so the frame in which the time
            // runs out shows the full time again and not 0.
            if (ring.RemainingSeconds <= 0)
            {
                ring.Start(TotalSeconds, TotalSeconds);
            }

            // Rounding up keeps a second on display until it has fully passed: 11.2 gives 12, and
            // 1 stays until the time is up.
            double wholeSeconds = Math.Ceiling(ring.RemainingSeconds);
            // The text is written only when the whole second changes. The check for an empty label
            // is needed at the start: 11.98 rounds up to 12, which equals the initial value, so
            // the clock would otherwise stay blank for its first second.
            if (wholeSeconds != RemainingSeconds || Node.Get<Label>("number").Text.Length == 0)
            {
                RemainingSeconds = wholeSeconds;
                Node.Get<Label>("number").Text = wholeSeconds.ToString();
            }
        }
    }

    /// <summary>Runs an action when the page starts, for example to disable a button.</summary>
    private sealed class ActionOnStart : Component
    {
        public required Action Action { get; init; }
        protected override void OnStart() => Action();
    }
}
