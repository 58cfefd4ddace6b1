/*
 * Builds the node tree of the profile screen around a ProfileController. Make creates the
 * controller first, because the As(out ...) calls store the menu, the labels and the player's
 * picture in it while the tree grows, and the callbacks refer to it. Player makes the wide panel
 * at the top, Card the three cards below it, and the history and password pages start hidden. The
 * controller joins the tree last, through With.
 */
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Profile;

internal static class ProfileLook
{
    public const string Screen = "account profile";

    /// <summary>
    /// One surface serves all the cards.
    /// </summary>
    private static readonly Surface card = new(new SKColor(0x06, 0x0A, 0x24, 115), 20) { Line = "#4A5CA8 #2A3A7C" };

    public static Node Make()
    {
        ProfileController profile = new();
        return FrameLook.Make(Screen, "Hồ sơ",
            SideMenu.Make(("profile", "user", "Hồ sơ"), ("history", "clock", "Lịch sử chơi"), ("password", "lock", "Đổi mật khẩu"), ("verify", "phone", "Xác thực SĐT")).As(out profile.menu),
            FrameLook.Content(),
            Ui.Group("profile page", All,
                Player(profile),
                Card("money", 0, "shop/coins-4", 84, "Số dư", Texts.Balance.Sized(38), out _, new BalanceText { Growth = 1.2f }),
                Card("vip", 1, "shop/vip-3", 84, "Điểm VIP", new(38, Weight.ExtraBold, SKColors.White), out profile.txtPointVip),
                Card("phone", 2, "menu/security-phone", 70, "Số điện thoại", new(33, Weight.ExtraBold, SKColors.White), out profile.txtSDT)),
            ProfileHistoryController.Make().Hidden(),
            Ui.Group("password page", All,
                Ui.Picture("picture", OnDisc(993, 236, 66), "badges/lock"),
                Ui.Text("heading", Mid(993, 330), "Đổi mật khẩu", new(30, Weight.ExtraBold, SKColors.White)),
                PasswordForm.Make(On(713, 364, 0, 0), new() { Changed = () => profile.Open("profile") })).Hidden())
            .With(profile);
    }

    /// <summary>
    /// Takes the controller because the click handlers use it: its Host is read on the click, not
    /// while the tree is built.
    /// </summary>
    private static Node Player(ProfileController profile) => Ui.Surface("player", On(481, 170, 1024, 252), new PlayerPlate(),
        FrameLook.OwnFace(150, 126, () => AccountScreens.OpenPlayerInfo(profile.Host)).As(out profile.face),
        Ui.Text("name", Left(276, 114, 460).Inside, "", new TextStyle(42, Weight.ExtraBold, SKColors.White).Outlined(7, Palette.Navy)).As(out profile.name),
        Ui.Text("number", Left(276, 156).Inside, "", new(21, Weight.SemiBold, Palette.Soft)).As(out profile.number),
        Ui.Button("recharge", In(768, 93, 222, 66), "Nạp Gold", clicked: profile.buttonAddMoney, icon: "plus", size: 26));

    /// <summary>
    /// The extra parts go onto the value label. With a place of 1 the card starts at 828 and ends
    /// at 1158, 17 before the next one at 1175.
    /// </summary>
    private static Node Card(string name, int place, string picture, float radius, string label, TextStyle style, out Label value, params ReadOnlySpan<Part> parts) =>
        Ui.Surface(name, On(481 + 347 * place, 446, 330, 388), card,
            SoftLight.In(165, 128, 130),
            Ui.Picture("picture", InDisc(165, 128, radius), picture),
            Ui.Text("label", Mid(165, 274).Inside, label, new(21, Weight.SemiBold, Palette.Soft)),
            Ui.Text("value", Mid(165, 328, 286).Inside, "", style).With(parts).As(out value));

    private sealed record PlayerPlate : Drawing
    {
        /// <summary>
        /// The order of painting matters: the fill lies below, the faint star above it, and the
        /// line on top.
        /// </summary>
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect box = new(0, 0, width, height);
            canvas.Round(box, 16, "#4A60C8 #2C3C94@60 #222D72");
            canvas.Save();
            using SKRoundRect inner = new(box, 16, 16);
            // Cuts the star off at the rounded corners. The clip must end before the line is
            // drawn, which is why Restore comes first.
            canvas.ClipRoundRect(inner, antialias: true);
            canvas.DrumStar(150, height / 2, 230, SKColors.White, 0.07f);
            canvas.Restore();
            // Inset by half the line's width, so that the line does not reach past the panel's
            // edge.
            canvas.RoundLine(box.Inset(1), 15, "#66FFFFFF #1AFFFFFF", 2);
        }
    }
}
