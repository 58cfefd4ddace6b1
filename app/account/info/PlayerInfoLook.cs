using Korval.AccountUi.Frame;
using Korval.AccountUi.Profile;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Info;

internal static class PlayerInfoLook
{
    public const string Screen = "player info";

    public static Node Make()
    {
        PlayerInfoControl info = new();
        info.history = new()
        {
            Question = () => info.Question,
            GamesRead = read => info.gamePopup.Games = read.Count > 0 ? read : info.gamePopup.Games,
            Nothing = "Chưa có ván nào trong những ngày này.",
        };
        return FrameLook.Make(Screen, "Tài khoản",
            (Player(info), new(-560, 0)),
            (Ways(info).As(out info.ways), new(0, -280)),
            (Matches(info), new(1200, 0)))
            .With(
                Ui.Dialog("password popup", Ui.Window("window", On(539, 220, 628, 520), "Đổi mật khẩu", null,
                    PasswordForm.Make(In(34, 52, 0, 0), new() { Changed = () => info.passwordPopup.Close() })), close: true).As(out info.passwordPopup),
                Ui.Dialog("avatar popup", Ui.Window("window", On(501, 170, 704, 620), "Chọn avatar", null,
                    AvatarGrid(info.SelectAvatar)), close: true, pressBeside: true).As(out info.avatarPopup),
                DatePopup.Make(out info.datePopup),
                GamePopup.Make(out info.gamePopup),
                info);
    }

    private static Node Player(PlayerInfoControl info) => Ui.Window("player", On(24, 112, 430, 544), "", null,
        FrameLook.OwnFace(215, 144, info.OpenChangeAva).As(out info.face).With(
            Ui.Surface("change", InDisc(152, 152, 24), new Surface("#6F86E8 #2F3F9C", 24) { Line = SKColors.White, LineWidth = 2.5f, Shadow = (4, 4, 0.45f) },
                Ui.Icon("swap", In(10, 10, 28, 28), SKColors.White))),
        Ui.Text("nick", Mid(215, 298, 370).Inside, "", new TextStyle(36, Weight.ExtraBold, SKColors.White).Outlined(6, Palette.Navy)).As(out info.nick),
        Ui.Balance("balance", In(60, 330, 310, 54), coinRadius: 28).WithOwnGold(),
        Ui.Text("phone", Mid(215, 434, 370).Inside, "", Texts.Body).As(out info.phone),
        Ui.Text("vip", Mid(215, 476, 370).Inside, "", Texts.Body.In(Palette.Gold2)).As(out info.vip));

    private static Node Ways(PlayerInfoControl info) => Ui.Window("ways", On(24, 676, 430, 216), "", null,
        new Node("buttons", In(34, 26, 362, 164), new Row { Downwards = true, Gap = 18, Align = 0.5f },
            new Node("account", In(0, 0, 362, 60), new Row { Gap = 14, Align = 0.5f },
                Ui.Button("change password", In(0, 0, 174, 60), "Đổi mật khẩu", ButtonColour.Blue, () => info.passwordPopup.Open(), size: 20).As(out info.changePassword),
                Ui.Button("verify", In(0, 0, 174, 60), "Xác thực SĐT", ButtonColour.Blue, info.Verify, size: 20).As(out info.verify)).As(out info.account),
            Ui.Button("recharge", In(0, 0, 362, 64), "Nạp Gold", clicked: info.Recharge, icon: "plus").As(out info.recharge)));

    private static Node Matches(PlayerInfoControl info) => Ui.Window("matches", On(474, 112, 1140, 780), "", null,
        Ui.Well("content", On(508, 146, 1072, 712), 20),
        Ui.Text("caption", Left(536, 180), "Từ ngày", Texts.Label),
        Opener("from", On(532, 190, 200, 58), "calendar", info.ChooseFirstDay).As(out info.from),
        Ui.Text("caption", Left(752, 180), "Đến ngày", Texts.Label),
        Opener("to", On(748, 190, 200, 58), "calendar", info.ChooseLastDay).As(out info.to),
        Ui.Text("caption", Left(968, 180), "Trò chơi", Texts.Label),
        Opener("game", On(964, 190, 280, 58), "down", info.ChooseGame).As(out info.played),
        Ui.Button("search", On(1260, 190, 180, 58), "Tìm", ButtonColour.Blue, info.history.Search, icon: "search"),
        HistoryTable.Make(532, 270, info.history));

    /// <summary>Looks like an input, and opens a window of its own.</summary>
    private static Node Opener(string name, Box box, string icon, Action clicked) => new(name, box, new FieldLook(), new Button { Clicked = clicked },
        new Node("label", In(18, 0, box.Width - 66, 58), new Label("", Texts.Body, Align.Left)),
        Ui.Icon(icon, In(box.Width - 44, 16, 26, 26), Palette.Quiet));

    private static Node AvatarGrid(Action<int> chosen)
    {
        Node grid = new("avatars", In(44, 60, 616, 530), new Grid { Columns = 6, Cell = new(88, 88), Step = new(105.6f, 104) });
        for (int i = 0; i < Avatars.Count; i++)
        {
            int index = i;
            grid.Add(Ui.Pressable("avatar" + i, In(0, 0, 88, 88), () => chosen(index), new PressLook { Radius = 44, Rise = 3, PressedScale = 0.94f },
                Ui.Face("face", InDisc(44, 44, 42), Avatars.Picture(i))));
        }

        return grid;
    }
}
