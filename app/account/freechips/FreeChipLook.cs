using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.FreeChips;

internal static class FreeChipLook
{
    public const string Screen = "free chips";
    private const float Width = 435, Height = 712, Step = 459, Room = 1352;

    public static Node Make()
    {
        FreeChipControl ways = new();
        return FrameLook.Make(Screen, "Gold miễn phí",
            new Node("window", On(149, 118, 1408, 768), new Clip(22),
                Ui.Group("cards", On(177, 146, Room, Height),
                    Card("phone", "#45D3A4 #128068 #07403F", "#07403F", "Xác thực số điện thoại", "Bảo vệ tài khoản và nhận\nGold thưởng một lần.", "Xác thực", ButtonColour.Gold, null, ways.Verify,
                        Ui.Picture("picture", InDisc(Width / 2, 184, 135), "shop/text-message")).As(out ways.verify).As(out ways.phone),
                    Card("share", "#7FA4FF #3450C0 #16205E", "#16205E", "Chia sẻ", "Chia sẻ KORVAL với bạn bè\ntrên mạng xã hội.", "Chia sẻ", ButtonColour.Blue, "open-outside", ways.ShareFacebook,
                        Ui.Picture("picture", InDisc(Width / 2, 184, 140), "shop/reward-box")).As(out ways.tell).As(out ways.share),
                    Card("invite", "#FF9AB0 #C03A6A #561040", "#561040", "Mời bạn bè", "Bạn bè vào chơi,\ncả hai cùng có quà.", "Mời ngay", ButtonColour.Blue, null, ways.InviteFriends,
                        Ui.Face("left", InDisc(Width / 2 - 86, 154, 67), "avatars/panda"),
                        Ui.Face("right", InDisc(Width / 2 + 86, 154, 67), "avatars/fisher-girl"),
                        Ui.Face("front", InDisc(Width / 2, 218, 84), "avatars/fox")).As(out ways.invite))))
            .With(ways);
    }

    private static Node Card(string name, string colours, string dark, string heading, string text, string act, ButtonColour colour, string? icon, Action clicked, params ReadOnlySpan<Part> pictures)
    {
        Node card = Ui.Surface(name, In(0, 0, Width, Height), new TileBody(colours, Hovered: false));
        card.Add(new Node("foot", In(4, 300, Width - 8, Height - 304), new Skin(new TileFoot(dark))));
        card.Add(pictures);
        return card.With(
            Ui.Text("heading", Mid(Width / 2, 432, 387).Inside, heading, new(30, Weight.ExtraBold, SKColors.White) { Outline = 7, OutlineColour = SKColor.Parse(dark) }),
            new Node("text", In(24, 458, Width - 48, 70), new Label(text, new(21, Weight.SemiBold, Palette.Cream)) { Wrap = true }),
            Ui.Button("act", In(64, 606, 307, 66), act, colour, clicked, icon, 26));
    }

    /// <summary>Two cards stand in the middle.</summary>
    public static void Arrange(IReadOnlyList<Node> cards)
    {
        float left = (Room - Width - Step * (cards.Count - 1)) / 2;
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].Box = In(left + Step * i, 0, Width, Height);
        }
    }
}
