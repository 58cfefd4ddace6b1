/*
 * Builds the node tree of the free chips screen: a clipped window with tiles for verifying a phone
 * number, sharing and inviting friends. Make creates the FreeChipControl first, hands its methods
 * to the buttons and fills its fields with the nodes, then attaches it to the finished tree. Tile
 * builds each card at the left edge of its parent, so the cards share one place until Arrange
 * gives them their columns.
 */
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.FreeChips;

internal static class FreeChipLook
{
    public const string ScreenName = "free chips";
    /// <summary>
    /// TileSpacing runs from one left edge to the next, so the gap between two tiles is 459 - 435 =
    /// 24.
    /// </summary>
    private const float TileWidth = 435, TileHeight = 712, TileSpacing = 459, TotalWidth = 1352;

    public static Node Make()
    {
        FreeChipControl ways = new();
        return FrameLook.Make(ScreenName, "Gold miễn phí",
            new Node("window", On(149, 118, 1408, 768), new ClipMask(22),
                Ui.Group("cards", On(177, 146, TotalWidth, TileHeight),
                    Tile("phone", "#45D3A4 #128068 #07403F", "#07403F", "Xác thực số điện thoại", "Bảo vệ tài khoản và nhận\nGold thưởng một lần.", "Xác thực", ButtonColour.Gold, null, ways.VerifyPhone,
                        Ui.Picture("picture", AroundPointInParent(TileWidth / 2, 184, 135), "shop/text-message")).AssignTo(out ways.verifyButton).AssignTo(out ways.phoneTile),
                    Tile("share", "#7FA4FF #3450C0 #16205E", "#16205E", "Chia sẻ", "Chia sẻ KORVAL với bạn bè\ntrên mạng xã hội.", "Chia sẻ", ButtonColour.Blue, "open-outside", ways.ShareFacebook,
                        Ui.Picture("picture", AroundPointInParent(TileWidth / 2, 184, 140), "shop/reward-box")).AssignTo(out ways.shareButton).AssignTo(out ways.shareTile),
                    Tile("invite", "#FF9AB0 #C03A6A #561040", "#561040", "Mời bạn bè", "Bạn bè vào chơi,\ncả hai cùng có quà.", "Mời ngay", ButtonColour.Blue, null, ways.InviteFriends,
                        Ui.Avatar("left", AroundPointInParent(TileWidth / 2 - 86, 154, 67), "avatars/panda"),
                        Ui.Avatar("right", AroundPointInParent(TileWidth / 2 + 86, 154, 67), "avatars/fisher-girl"),
                        Ui.Avatar("front", AroundPointInParent(TileWidth / 2, 218, 84), "avatars/fox")).AssignTo(out ways.inviteTile))))
            .With(ways);
    }

    /// <summary>
    /// darkColour fills the foot and outlines the heading. In the calls in Make it equals the last
    /// of the three colours, so change both together.
    /// </summary>
    private static Node Tile(string name, string colours, string darkColour, string heading, string text, string buttonText, ButtonColour colour, string? icon, Action clicked, params ReadOnlySpan<Part> pictures)
    {
        Node card = Ui.Surface(name, InParent(0, 0, TileWidth, TileHeight), new TileBackground(colours, IsHovered: false));
        card.Add(new Node("foot", InParent(4, 300, TileWidth - 8, TileHeight - 304), new DrawingView(new TileFooter(darkColour))));
        card.Add(pictures);
        return card.With(
            Ui.Text("heading", Centre(TileWidth / 2, 432, 387).InParent, heading, new(30, FontWeight.ExtraBold, SKColors.White) { OutlineWidth = 7, OutlineColour = SKColor.Parse(darkColour) }),
            new Node("text", InParent(24, 458, TileWidth - 48, 70), new Label(text, new(21, FontWeight.SemiBold, Palette.Cream)) { Wrap = true }),
            Ui.Button("act", InParent(64, 606, 307, 66), buttonText, colour, clicked, icon, 26));
    }

    /// <summary>Two cards stand in the middle.</summary>
    public static void Arrange(IReadOnlyList<Node> cards)
    {
        // The row of n tiles is TileWidth + TileSpacing * (n - 1) wide, and half of the remaining
        // width goes to its left. Two tiles take 894 of 1352 and start at 229 and 688; three take
        // 1353, so left is -0.5.
        float left = (TotalWidth - TileWidth - TileSpacing * (cards.Count - 1)) / 2;
        for (int i = 0; i < cards.Count; i++)
        {
            cards[i].Box = InParent(left + TileSpacing * i, 0, TileWidth, TileHeight);
        }
    }
}
