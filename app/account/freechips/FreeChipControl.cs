using Korval.AccountUi.Frame;

namespace Korval.AccountUi.FreeChips;

/// <summary>Ways to Gold that cost nothing: a proven phone number, a shared link, invited friends.</summary>
internal sealed class FreeChipControl : Component
{
    private const int MinPhoneLength = 7;
    private const string InDevelopment = "Đang phát triển", ComingSoon = "Sắp ra mắt";

    private SessionData session = null!;

    // Its parts, filled in by the look: the cards in their order, of which the phone is only there as long as no number is known.
    internal Node phoneTile = null!, shareTile = null!, inviteTile = null!;
    internal Button verifyButton = null!, shareButton = null!;

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        foreach (Node card in Host.TryGet<ISocialNetwork>() == null ? [shareTile, inviteTile] : (Node[])[inviteTile])
        {
            card.Get<Label>("text").Text = ComingSoon; // nothing is promised that cannot be done
            card.Get<Button>("act").LooksDisabled = true; // a press says why
        }

        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowTiles(animate: false)); // a number has just been proven, perhaps
        ShowTiles(animate: true);
    }

    public void VerifyPhone() => Host.Get<ILogin>().DoAuthen(this, verifyButton);
    public void InviteFriends() => Host.Get<AppUtil>().ShowMessage(InDevelopment);

    private void ShowTiles(bool animate)
    {
        phoneTile.Active = session.phoneNumber.Length < MinPhoneLength;
        FreeChipLook.Arrange([.. new[] { phoneTile, shareTile, inviteTile }.Where(static card => card.Active)]);
        Ui.Recolour(shareButton.Node, phoneTile.Active ? ButtonColour.Blue : ButtonColour.Gold);
        if (animate)
        {
            shareTile.Parent!.DrawOffset = new(1500, 0);
            shareTile.Parent!.OffsetTo(default, AccountFrame.OpenSeconds).With(Ease.CubicOut);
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
                if (IsLive && network.UserId != null)
                {
                    ShareFacebook();
                }
            });
        }
    }

    private void OnShareInfo(IncomingMessage reply)
    {
        SharedLink link = new(reply.ReadString(), reply.ReadString(), reply.ReadString(), reply.ReadString());
        if (Uri.TryCreate(link.Address, UriKind.Absolute, out _) && Uri.TryCreate(link.Image, UriKind.Absolute, out _))
        {
            (Host host, Control pressed) = (Host, shareButton);
            host.Get<ISocialNetwork>().Share(link, result => OnShareResult(host, pressed, result));
        }
    }

    // Nobody stays here while he writes to his friends.
    private static void OnShareResult(Host host, Control pressed, ShareResult result)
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
                pressed);
        }
    }
}
