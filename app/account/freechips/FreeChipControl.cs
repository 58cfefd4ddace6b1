using Korval.AccountUi.Frame;

namespace Korval.AccountUi.FreeChips;

/// <summary>Ways to Gold that cost nothing: a proven phone number, a shared link, invited friends.</summary>
internal sealed class FreeChipControl : Component
{
    private const int LeastPhone = 7;
    private const string StillToCome = "Đang phát triển", Soon = "Sắp ra mắt";

    private SessionData session = null!;

    // Its parts, filled in by the look: the cards in their order, of which the phone is only there as long as no number is known.
    internal Node phone = null!, share = null!, invite = null!;
    internal Button verify = null!, tell = null!;

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        foreach (Node card in Host.TryGet<ISocialNetwork>() == null ? [share, invite] : (Node[])[invite])
        {
            card.Get<Label>("text").Text = Soon; // nothing is promised that cannot be done
            card.Get<Button>("act").LooksOff = true; // a press says why
        }

        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowCards(moving: false)); // a number has just been proven, perhaps
        ShowCards(moving: true);
    }

    public void Verify() => Host.Get<ILogin>().DoAuthen(this, verify);
    public void InviteFriends() => Host.Get<AppUtil>().ShowMessage(StillToCome);

    private void ShowCards(bool moving)
    {
        phone.Active = session.phoneNumber.Length < LeastPhone;
        FreeChipLook.Arrange([.. new[] { phone, share, invite }.Where(static card => card.Active)]);
        Ui.Recolour(tell.Node, phone.Active ? ButtonColour.Blue : ButtonColour.Gold);
        if (moving)
        {
            share.Parent!.Lift = new(1500, 0);
            share.Parent!.LiftTo(default, AccountFrame.ComesIn).With(Ease.CubicOut);
        }
    }

    // ---- sharing

    public void ShareFacebook()
    {
        if (Host.TryGet<ISocialNetwork>() is not { } network)
        {
            Host.Get<AppUtil>().ShowMessage(StillToCome);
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
            (Host host, Control pressed) = (Host, tell);
            host.Get<ISocialNetwork>().Share(link, result => OnShareResult(host, pressed, result));
        }
    }

    // Nobody stays here while he writes to his friends.
    private static void OnShareResult(Host host, Control pressed, ShareResult result)
    {
        if (!result.Shared)
        {
            host.Get<AppUtil>().ShowMessage("Share không thành công! ");
        }
        else if (result.Post.Length == 0)
        {
            host.Get<Orders>().Send(
                new OutgoingRequest("SOCIAL.COMPLETE_FB_SHARING").WriteString(host.Get<ISocialNetwork>().UserId ?? ""),
                static reply => reply.ReadString(),
                pressed);
        }
    }
}
