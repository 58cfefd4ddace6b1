namespace Korval.Boot.Overlays;

/// <summary>Shows a banner over the current screen when a player wins a jackpot.</summary>
internal sealed class JackpotBanners : Component, IBanners
{
    private const double SlideSeconds = 0.5, TextSlideSeconds = 8;
    private Node? banner;
    private int suppressionCount;

    protected override void OnCreated() => this.Listen("NOTIFY_ALL", OnJackpotAnnounced);

    private void OnJackpotAnnounced(IncomingMessage message)
    {
        message.ReadByte();
        string player = message.ReadString();
        string bet = message.ReadString();
        string prize = message.ReadString();
        string game = message.ReadString();
        if (IsLocalPlayer(player))
        {
            // The server may announce the jackpot before the player's own reels have stopped.
            this.RunAfterPendingResults(() => showNotifyAll(player, game, bet, prize));
        }
        else
        {
            showNotifyAll(player, game, bet, prize);
        }
    }

    private bool IsLocalPlayer(string player)
    {
        SessionData session = Host.Get<SessionData>();
        return player == session.ShownName || player == session.nickname;
    }

    public void Suppress(Lifetime lifetime)
    {
        suppressionCount++;
        HideBanner();
        lifetime.AtEnd(() => suppressionCount--);
    }

    private void HideBanner()
    {
        if (banner is { IsInScene: true } shownBanner)
        {
            shownBanner.FadeTo(0, AnimationSeconds.ToastFadeOut).Then(shownBanner.Destroy);
            banner = null;
        }
    }

    // A banner that appeared on another screen would cover the balance in the lobby.
    protected override void OnUpdate(double seconds)
    {
        if (banner?.Parent == Node && Host.GetLobby()?.BannerContainer != null)
        {
            HideBanner();
        }
    }

    public void showNotifyAll(string player, string game, string bet, string prize)
    {
        const float OtherPlayersVolume = 0.3f; // other players win jackpots often, so the sound for them is quieter
        if (!Host.IsWindowMinimised)
        {
            PlaySound("congratulations", SoundChannel.Interface, IsLocalPlayer(player) ? 1 : OtherPlayersVolume);
        }

        if (suppressionCount > 0)
        {
            return;
        }

        if (banner is not { IsInScene: true })
        {
            // In the lobby the banner hangs behind the top bar and is destroyed with the lobby. On other screens it hangs from the upper edge.
            Node? lobby = Host.GetLobby()?.BannerContainer;
            banner = JackpotBannerLook.MakeNode(isInLobby: lobby != null);
            (lobby ?? Node).Add(banner);
            if (lobby == null)
            {
                // Outside the lobby the banner is smaller, to leave room for the balance, the buttons and the seats.
                banner.ChangePivotInPlace(() => banner.Pivot = new(0.5f, 1));
                banner.Scale = new(0.72f);
            }
        }

        Node shownBanner = banner; // HideBanner can set the field to null during the animation
        JackpotBannerLook.SetTexts(shownBanner, player, game, bet, prize);
        Node board = shownBanner.Find("board")!;
        Node text = shownBanner.Find("text")!;
        board.MoveYTo(0, SlideSeconds);
        text.X = JackpotBannerLook.TextStartX;
        text.MoveXTo(0, TextSlideSeconds).With(Ease.CubicOut).Then(
            () => board.MoveYTo(JackpotBannerLook.HiddenOffset, SlideSeconds).Then(shownBanner.Destroy));
    }
}
