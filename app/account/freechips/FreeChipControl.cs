using Korval.AccountUi.Frame;

namespace Korval.AccountUi.FreeChips;

/// <summary>Offers ways to get Gold for free: verifying a phone number, sharing a link and inviting friends.</summary>
internal sealed class FreeChipControl : Component
{
    private const int MinPhoneNumberLength = 7;
    private const string InDevelopment = "Đang phát triển", ComingSoon = "Sắp ra mắt";

    private SessionData session = null!;

    // Set by FreeChipLook. The tiles are in display order; the phone tile is only visible until the player has a phone number.
    internal Node phoneTile = null!, shareTile = null!, inviteTile = null!;
    internal Button verifyButton = null!, shareButton = null!;

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        foreach (Node tile in Host.TryGet<ISocialNetwork>() == null ? [shareTile, inviteTile] : (Node[])[inviteTile])
        {
            tile.Get<Label>("text").Text = ComingSoon; // the feature does not exist yet, so the tile must not promise Gold
            tile.Get<Button>("act").LooksDisabled = true; // the button still accepts clicks and then shows a message
        }

        // The player may have verified their phone number, which brings Gold and hides the phone tile.
        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowTiles(animate: false));
        ShowTiles(animate: true);
    }

    public void VerifyPhone() => Host.Get<ILogin>().DoAuthen(this, verifyButton);
    public void InviteFriends() => Host.Get<AppUtil>().ShowMessage(InDevelopment);

    private void ShowTiles(bool animate)
    {
        phoneTile.Active = session.phoneNumber.Length < MinPhoneNumberLength;
        FreeChipLook.Arrange([.. new[] { phoneTile, shareTile, inviteTile }.Where(static tile => tile.Active)]);
        Ui.SetButtonColour(shareButton.Node, phoneTile.Active ? ButtonColour.Blue : ButtonColour.Gold);
        if (animate)
        {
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
                if (IsInScene && network.UserId != null)
                {
                    ShareFacebook();
                }
            });
        }
    }

    private void OnShareInfo(IncomingMessage reply)
    {
        SharedLink link = new(reply.ReadString(), reply.ReadString(), reply.ReadString(), reply.ReadString());
        if (Uri.TryCreate(link.Address, UriKind.Absolute, out _) && Uri.TryCreate(link.ImageAddress, UriKind.Absolute, out _))
        {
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
            host.Get<OrderSender>().Send(
                new OutgoingRequest("SOCIAL.COMPLETE_FB_SHARING").WriteString(host.Get<ISocialNetwork>().UserId ?? ""),
                static reply => reply.ReadString(),
                pressedControl);
        }
    }
}
