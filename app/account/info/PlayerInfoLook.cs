/*
 * Builds the node tree of the account screen: profile, action buttons, match history and popups.
 * MakeNode creates one PlayerInfoControl and hands it to the panel builders, which store the nodes
 * needed later in its fields and connect clicks to its methods. The history table and the control
 * work in both directions: the table asks the control for the entered query, and passes the games
 * it receives on to the control's filter popup. The popups are built after the panels, so panel
 * code can reach them only from inside a click handler.
 */
using Korval.AccountUi.Frame;
using Korval.AccountUi.Profile;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Info;

internal static class PlayerInfoLook
{
    public const string ScreenName = "player info";

    public static Node MakeNode()
    {
        PlayerInfoControl info = new();
        // Must be set before MakeHistoryPanel runs, because that method binds the search button to
        // this very object. The lambdas read info only when they are called, so each request uses
        // the query of that moment, and gameFilterPopup may still be unset here. An empty list of
        // games keeps the popup's present list, so a reply without filters does not erase the
        // choices.
        info.history = new()
        {
            GetQuery = () => info.Query,
            GameFiltersReceived = games => info.gameFilterPopup.Games = games.Count > 0 ? games : info.gameFilterPopup.Games,
            EmptyText = "Chưa có ván nào trong những ngày này.",
        };
        // Arguments are evaluated from left to right: the panels, then the popups, and info last.
        // When the control is added to the tree, the out arguments have therefore already filled
        // its fields.
        return AccountFrameLook.MakeNode(ScreenName, "Tài khoản",
            (MakePlayerPanel(info), new(-560, 0)),
            (MakeActionsPanel(info).AssignTo(out info.actionsPanel), new(0, -280)),
            (MakeHistoryPanel(info), new(1200, 0)))
            .With(
                Ui.Dialog("password popup",
                    Ui.Window("window", OnCanvas(539, 220, 628, 520), "Đổi mật khẩu", null,
                        PasswordForm.MakeNode(InParent(34, 52, 0, 0), new() { PasswordChanged = () => info.passwordPopup.Close() })),
                    hasCloseButton: true).AssignTo(out info.passwordPopup),
                Ui.Dialog("avatar popup",
                    Ui.Window("window", OnCanvas(501, 170, 704, 620), "Chọn avatar", null, MakeAvatarGrid(info.SelectAvatar)),
                    hasCloseButton: true,
                    closesOnOutsidePress: true).AssignTo(out info.avatarPopup),
                DatePopup.MakeNode(out info.datePopup),
                GameFilterPopup.MakeNode(out info.gameFilterPopup),
                info);
    }

    /// <summary>
    /// Texts are centred on x = 215, half of the window's width of 430. The swap badge is a child
    /// of the avatar button, so its centre (152, 152) is measured from that button and moves with
    /// it.
    /// </summary>
    private static Node MakePlayerPanel(PlayerInfoControl info) => Ui.Window("player", OnCanvas(24, 112, 430, 544), "", null,
        AccountFrameLook.MakeAvatarButton(215, 144, info.OpenAvatarPopup).AssignTo(out info.avatar).With(
            Ui.Surface("change", AroundPointInParent(152, 152, 24),
                new Surface("#6F86E8 #2F3F9C", 24) { Line = SKColors.White, LineWidth = 2.5f, Shadow = (4, 4, 0.45f) },
                Ui.Icon("swap", InParent(10, 10, 28, 28), SKColors.White))),
        Ui.Text("nick", Centre(215, 298, 370).InParent, "", new TextStyle(36, FontWeight.ExtraBold, SKColors.White).WithOutline(6, Palette.Navy))
            .AssignTo(out info.nick),
        Ui.Balance("balance", InParent(60, 330, 310, 54), coinRadius: 28).ShowOwnBalance(),
        Ui.Text("phone", Centre(215, 434, 370).InParent, "", TextStyles.Body).AssignTo(out info.phoneLabel),
        Ui.Text("vip", Centre(215, 476, 370).InParent, "", TextStyles.Body.WithFill(Palette.Gold2)).AssignTo(out info.vipLabel));

    /// <summary>
    /// The upper row fills its width exactly: 174 + 14 + 174 = 362. Opening the password popup
    /// needs a lambda, because info.passwordPopup is assigned only after this panel has been built.
    /// </summary>
    private static Node MakeActionsPanel(PlayerInfoControl info) => Ui.Window("ways", OnCanvas(24, 676, 430, 216), "", null,
        new Node("buttons", InParent(34, 26, 362, 164), new StackLayout { IsVertical = true, Gap = 18, Align = 0.5f },
            new Node("account", InParent(0, 0, 362, 60), new StackLayout { Gap = 14, Align = 0.5f },
                Ui.Button("change password", InParent(0, 0, 174, 60), "Đổi mật khẩu", ButtonColour.Blue,
                    () => info.passwordPopup.Open(), fontSize: 20).AssignTo(out info.changePasswordButton),
                Ui.Button("verify", InParent(0, 0, 174, 60), "Xác thực SĐT", ButtonColour.Blue, info.VerifyPhone, fontSize: 20)
                    .AssignTo(out info.verifyButton)).AssignTo(out info.accountButtons),
            Ui.Button("recharge", InParent(0, 0, 362, 64), "Nạp Gold", clicked: info.OpenRecharge, icon: "plus")
                .AssignTo(out info.rechargeButton)));

    /// <summary>
    /// Positions here are canvas coordinates, so moving the window means moving its contents too.
    /// The table is 1024 by 564, which leaves a margin of 24 to the left, right and bottom edges of
    /// the sunken area.
    /// </summary>
    private static Node MakeHistoryPanel(PlayerInfoControl info) => Ui.Window("matches", OnCanvas(474, 112, 1140, 780), "", null,
        Ui.SunkenArea("content", OnCanvas(508, 146, 1072, 712), 20),
        Ui.Text("caption", Left(536, 180), "Từ ngày", TextStyles.Label),
        MakePickerField("from", OnCanvas(532, 190, 200, 58), "calendar", info.OpenFirstDayPopup).AssignTo(out info.firstDayLabel),
        Ui.Text("caption", Left(752, 180), "Đến ngày", TextStyles.Label),
        MakePickerField("to", OnCanvas(748, 190, 200, 58), "calendar", info.OpenLastDayPopup).AssignTo(out info.lastDayLabel),
        Ui.Text("caption", Left(968, 180), "Trò chơi", TextStyles.Label),
        MakePickerField("game", OnCanvas(964, 190, 280, 58), "down", info.OpenGameFilterPopup).AssignTo(out info.gameLabel),
        Ui.Button("search", OnCanvas(1260, 190, 180, 58), "Tìm", ButtonColour.Blue, info.history.Search, icon: "search"),
        MatchHistoryTable.MakeNode(532, 270, info.history));

    /// <summary>Builds a button that looks like an input field. It opens a window in which the player selects the value.</summary>
    private static Node MakePickerField(string name, Box box, string icon, Action clicked) => new(name, box,
        new FieldLook(),
        new Button { Clicked = clicked },
        new Node("label", InParent(18, 0, box.Width - 66, 58), new Label("", TextStyles.Body, Align.Left)),
        Ui.Icon(icon, InParent(box.Width - 44, 16, 26, 26), Palette.MutedBlue));

    private static Node MakeAvatarGrid(Action<int> onSelected)
    {
        GridLayout layout = new() { Columns = 6, CellSize = new(88, 88), CellStep = new(105.6f, 104) };
        // Six columns fill the width exactly: 5 * 105.6 + 88 = 616. Five rows need 4 * 104 + 88 =
        // 504 of the height of 530.
        Node grid = new("avatars", InParent(44, 60, 616, 530), layout);
        for (int i = 0; i < Avatars.Count; i++)
        {
            // A for loop has one variable for all its rounds. Without this copy, every click would
            // report the final value, Avatars.Count, instead of its own avatar.
            int index = i;
            grid.Add(Ui.Pressable(
                "avatar" + i, InParent(0, 0, 88, 88), () => onSelected(index),
                new PressableLook { Radius = 44, HoverRise = 3, PressedScale = 0.94f },
                Ui.Avatar("face", AroundPointInParent(44, 44, 42), Avatars.GetPictureName(i))));
        }

        return grid;
    }
}
