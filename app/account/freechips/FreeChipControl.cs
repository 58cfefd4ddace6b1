/*
 * Builds a screen of up to three tiles and runs the actions behind their buttons. MakeNode creates
 * the tiles and stores them in the control, and OnEnable then adapts them to the session and to
 * whether a social network is available. ShowTiles decides on the phone tile, lays out the visible
 * tiles and is repeated whenever the balance changes. Sharing runs in steps: log in if necessary,
 * request the link from the server, let the social network share it, and report the result to the
 * server through OrderSender.
 */
using Korval.AccountUi.Frame;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.FreeChips;

/// <summary>Offers ways to get Gold for free: verifying a phone number, sharing a link and inviting friends.</summary>
internal sealed class FreeChipControl : Component
{
    public const string ScreenName = "free chips";
    /// <summary>
    /// TileSpacing runs from one left edge to the next, so the gap between tiles is 459 - 435 = 24.
    /// </summary>
    private const float TileWidth = 435, TileHeight = 712, TileSpacing = 459, TotalWidth = 1352;
    private const int MinPhoneNumberLength = 7;
    private const string InDevelopment = "Đang phát triển", ComingSoon = "Sắp ra mắt";

    /// <summary>
    /// Set in OnEnable, before ShowTiles reads the phone number from it.
    /// </summary>
    private SessionData session = null!;

    // The tiles in display order. The first one is only visible until the player has a phone number.
    private Node phoneTile = null!, shareTile = null!, inviteTile = null!;
    private Button verifyButton = null!, shareButton = null!;

    public static Node MakeNode()
    {
        // The control has to exist before the tiles, because their buttons call its methods. It is
        // attached last, when the tile and button fields that OnEnable and ShowTiles use have been
        // filled.
        FreeChipControl control = new();
        return AccountFrameLook.MakeNode(ScreenName, "Gold miễn phí",
            new Node("window", OnCanvas(149, 118, 1408, 768), new ClipMask(22),
                Ui.Group("cards", OnCanvas(177, 146, TotalWidth, TileHeight),
                    MakeTile(
                        "phone", "#45D3A4 #128068 #07403F", "#07403F",
                        "Xác thực số điện thoại", "Bảo vệ tài khoản và nhận\nGold thưởng một lần.",
                        "Xác thực", ButtonColour.Gold, null, control.VerifyPhone,
                        Ui.Picture("picture", AroundPointInParent(TileWidth / 2, 184, 135), "shop/text-message"))
                        .AssignTo(out control.verifyButton).AssignTo(out control.phoneTile),
                    MakeTile(
                        "share", "#7FA4FF #3450C0 #16205E", "#16205E",
                        "Chia sẻ", "Chia sẻ KORVAL với bạn bè\ntrên mạng xã hội.",
                        "Chia sẻ", ButtonColour.Blue, "open-outside", control.ShareFacebook,
                        Ui.Picture("picture", AroundPointInParent(TileWidth / 2, 184, 140), "shop/reward-box"))
                        .AssignTo(out control.shareButton).AssignTo(out control.shareTile),
                    MakeTile(
                        "invite", "#FF9AB0 #C03A6A #561040", "#561040",
                        "Mời bạn bè", "Bạn bè vào chơi,\ncả hai cùng có quà.",
                        "Mời ngay", ButtonColour.Blue, null, control.InviteFriends,
                        Ui.Avatar("left", AroundPointInParent(TileWidth / 2 - 86, 154, 67), "avatars/panda"),
                        Ui.Avatar("right", AroundPointInParent(TileWidth / 2 + 86, 154, 67), "avatars/fisher-girl"),
                        Ui.Avatar("front", AroundPointInParent(TileWidth / 2, 218, 84), "avatars/fox"))
                        .AssignTo(out control.inviteTile))))
            .With(control);
    }

    private static Node MakeTile(
        string name, string colours, string darkColour, string heading, string text, string buttonText, ButtonColour colour, string? icon,
        Action clicked, params ReadOnlySpan<NodeOrComponent> pictures)
    {
        Node tile = Ui.Surface(name, InParent(0, 0, TileWidth, TileHeight), new TileBackground(colours, IsHighlighted: false));
        // The foot leaves a margin of 4 at the left, right and bottom: 4 + 427 = 431 of 435
        // across, and 300 + 408 = 708 of 712 down.
        tile.Add(new Node("foot", InParent(4, 300, TileWidth - 8, TileHeight - 304), new DrawingView(new TileFooter(darkColour))));
        tile.Add(pictures);
        TextStyle headingStyle = new(30, FontWeight.ExtraBold, SKColors.White) { OutlineWidth = 7, OutlineColour = SKColor.Parse(darkColour) };
        // OnEnable looks up the parts "text" and "act" by name in the tiles, so these names have
        // to stay the same in both places.
        return tile.With(
            Ui.Text("heading", Centre(TileWidth / 2, 432, 387).InParent, heading, headingStyle),
            new Node("text", InParent(24, 458, TileWidth - 48, 70),
                new Label(text, new(21, FontWeight.SemiBold, Palette.Cream)) { Wrap = true }),
            Ui.Button("act", InParent(64, 606, 307, 66), buttonText, colour, clicked, icon, 26));
    }

    /// <summary>Places the tiles side by side and centres them.</summary>
    private static void Arrange(IReadOnlyList<Node> tiles)
    {
        // The row is as wide as one tile plus one spacing for each further tile, and half of the
        // remaining width goes to the left. Two tiles: (1352 - 435 - 459) / 2 = 229, so they start
        // at 229 and 688. Three tiles fill the width almost exactly and start at -0.5.
        float left = (TotalWidth - TileWidth - TileSpacing * (tiles.Count - 1)) / 2;
        for (int i = 0; i < tiles.Count; i++)
        {
            tiles[i].Box = InParent(left + TileSpacing * i, 0, TileWidth, TileHeight);
        }
    }

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        // Without a social network neither sharing nor inviting works; with one, only the
        // invitation remains unavailable.
        foreach (Node tile in Host.TryGet<ISocialNetwork>() == null ? [shareTile, inviteTile] : (Node[])[inviteTile])
        {
            tile.Get<Label>("text").Text = ComingSoon; // the feature does not exist yet, so the tile must not promise Gold
            tile.Get<Button>("act").LooksDisabled = true; // the button still accepts clicks and then shows a message
        }

        // The player may have verified their phone number, which brings Gold and hides the phone tile.
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowTiles(animate: false));
        ShowTiles(animate: true);
    }

    /// <summary>
    /// Nothing here waits for the result. The phone tile disappears when a change of balance, or
    /// the next OnEnable, runs ShowTiles again.
    /// </summary>
    private void VerifyPhone() => Host.Get<ILogin>().DoAuthen(this, verifyButton);
    private void InviteFriends() => Host.Get<AppUtil>().ShowMessage(InDevelopment);

    private void ShowTiles(bool animate)
    {
        // A number of 6 characters, or an empty one, still shows the tile; 7 characters hide it.
        phoneTile.Active = session.phoneNumber.Length < MinPhoneNumberLength;
        // Runs after the phone tile has been switched, so that a hidden tile leaves no gap.
        Arrange([.. new[] { phoneTile, shareTile, inviteTile }.Where(static tile => tile.Active)]);
        // Only one of these two buttons is gold at a time: the phone tile's while it is visible,
        // otherwise the share button.
        Ui.SetButtonColour(shareButton.Node, phoneTile.Active ? ButtonColour.Blue : ButtonColour.Gold);
        if (animate)
        {
            // Moves the container of the tiles, not the tiles themselves, so the slide does not
            // interfere with the boxes set by Arrange. A change of balance skips it and only
            // rearranges the tiles.
            shareTile.Parent!.DrawOffset = new(1500, 0);
            shareTile.Parent!.AnimateDrawOffset(default, AccountFrame.OpenSeconds).With(Ease.CubicOut);
        }
    }

    // ---- sharing

    public void ShareFacebook()
    {
        if (Host.TryGet<ISocialNetwork>() is not { } network)
        {
            Host.Get<AppUtil>().ShowMessage(InDevelopment);
        }
        else if (network.UserId != null)
        {
            this.Send(new OutgoingRequest("SOCIAL.VALIDATE_FB_SHARING").WriteAsciiString(AppUtil.PlatformTag), OnShareInfo);
        }
        else
        {
            network.LogIn(() =>
            {
                // The player may have left the screen during the login. The check of UserId also
                // keeps an unsuccessful login from opening the next one without a click.
                if (IsInScene && network.UserId != null)
                {
                    ShareFacebook();
                }
            });
        }
    }

    private void OnShareInfo(IncomingMessage reply)
    {
        // Arguments are evaluated from left to right, so the four strings have to arrive in the
        // order of SharedLink's parameters.
        SharedLink link = new(reply.ReadString(), reply.ReadString(), reply.ReadString(), reply.ReadString());
        // Sharing starts only if both addresses are absolute; an empty or relative one ends the
        // process here.
        if (Uri.TryCreate(link.Address, UriKind.Absolute, out _) && Uri.TryCreate(link.ImageAddress, UriKind.Absolute, out _))
        {
            // These are copied into locals so that the callback does not need this component,
            // which may be gone by then.
            Host host = Host;
            Control pressedControl = shareButton;
            host.Get<ISocialNetwork>().ShareLink(link, result => OnShareResult(host, pressedControl, result));
        }
    }

    // Static, because the player may have left this screen by the time the link is shared.
    private static void OnShareResult(Host host, Control pressedControl, LinkSharingResult result)
    {
        if (!result.IsShared)
        {
            host.Get<AppUtil>().ShowMessage("Share không thành công! ");
        }
        else if (result.PostId.Length == 0)
        {
            // OrderSender drops this order if one with the same command is still pending. It shows
            // the string from the reply, or its own confirmation if that string is blank.
            host.Get<OrderSender>().Send(
                new OutgoingRequest("SOCIAL.COMPLETE_FB_SHARING").WriteString(host.Get<ISocialNetwork>().UserId ?? ""),
                static reply => reply.ReadString(),
                pressedControl);
        }
    }
}
