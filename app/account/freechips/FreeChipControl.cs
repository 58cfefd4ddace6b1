using Korval.AccountUi.Frame;

namespace Korval.AccountUi.FreeChips;

/// <summary>Ways to Gold that cost nothing: a proven phone number, a shared link, invited friends.</summary>
internal sealed class FreeChipControl : Component
{
    private const int LeastPhone = 7;
    private const string StillToCome = "Đang phát triển", Soon = "Sắp ra mắt";

    private SessionData session = null!;

    /// <summary>The cards in their order: the phone is only there as long as no number is known.</summary>
    public required Node Phone { get; init; }
    public required Node Share { get; init; }
    public required Node Invite { get; init; }

    protected override void OnEnable()
    {
        session = Host.Get<SessionData>();
        Phone.Get<Button>("act").Clicked = () => Host.Get<ILogin>().DoAuthen(this, Phone.Get<Button>("act"));
        Share.Get<Button>("act").Clicked = ShareFacebook;
        Invite.Get<Button>("act").Clicked = () => Host.Get<AppUtil>().ShowMessage(StillToCome);
        foreach (Node card in Host.TryGet<ISocialNetwork>() == null ? [Share, Invite] : (Node[])[Invite])
        {
            card.Get<Label>("text").Text = Soon; // nothing is promised that cannot be done
            card.Get<Button>("act").LooksOff = true; // a press says why
        }

        session.BalanceChanged.Listen(UntilDestroyed, _ => ShowCards(moving: false)); // a number has just been proven, perhaps
        ShowCards(moving: true);
    }

    private void ShowCards(bool moving)
    {
        Phone.Active = session.phoneNumber.Length < LeastPhone;
        FreeChipLook.Arrange([.. new[] { Phone, Share, Invite }.Where(static card => card.Active)]);
        Ui.Recolour(Share.Find("act")!, Phone.Active ? ButtonColour.Blue : ButtonColour.Gold);
        if (moving)
        {
            Share.Parent!.Lift = new(1500, 0);
            Share.Parent!.LiftTo(default, AccountFrame.ComesIn).With(Ease.CubicOut);
        }
    }

    // ---- sharing

    private void ShareFacebook()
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
            (Host host, Control pressed) = (Host, Share.Get<Button>("act"));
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
