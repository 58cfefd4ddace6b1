namespace Korval.Boot.Overlays;

/// <summary>Tells of jackpots on a board that hangs from above, over whatever screen there is.</summary>
internal sealed class Banners : Component, IBanners
{
    private const double SlideSeconds = 0.5, TextSeconds = 8;
    private Node? banner;
    private int hideRequests;

    protected override void OnCreated() => this.Listen("NOTIFY_ALL", OnNotifyAll);

    private void OnNotifyAll(IncomingMessage message)
    {
        message.ReadByte();
        (string player, string bet, string prize, string game) = (message.ReadString(), message.ReadString(), message.ReadString(), message.ReadString());
        if (IsOwn(player))
        {
            this.RunAfterResults(() => showNotifyAll(player, game, bet, prize)); // all may hear of it before his reels have stopped
        }
        else
        {
            showNotifyAll(player, game, bet, prize);
        }
    }

    private bool IsOwn(string player) => Host.Get<SessionData>() is var session && (player == session.ShownName || player == session.nickname);

    public void Suppress(Lifetime until)
    {
        hideRequests++;
        if (banner is { IsLive: true } shown)
        {
            shown.FadeTo(0, AnimationSeconds.ToastOut).Then(shown.Destroy);
            banner = null;
        }

        until.AtEnd(() => hideRequests--);
    }

    public void showNotifyAll(string player, string game, string bet, string prize)
    {
        const float Afar = 0.3f; // his own game is louder than the luck of strangers, of whom there is one every other minute
        if (!Host.Panes.IsWindowMinimised)
        {
            PlaySound("congratulations", SoundChannel.Interface, IsOwn(player) ? 1 : Afar);
        }

        if (hideRequests > 0)
        {
            return;
        }

        if (banner is not { IsLive: true })
        {
            // In the lobby it hangs behind the strips, elsewhere from the screen's edge. It ends with its screen.
            Node? lobby = Host.GetLobby()?.BannerContainer;
            banner = BannerLook.Make(inLobby: lobby != null);
            (lobby ?? Node).Add(banner);
            if (lobby == null)
            {
                // The player's Gold and buttons stand beside it, or somebody sits there.
                banner.ChangePivotInPlace(() => banner.Pivot = new(0.5f, 1));
                banner.Scale = new(0.72f);
            }
        }

        Node shown = banner; // by the end it can have made way
        BannerLook.SetTexts(shown, player, game, bet, prize);
        Node board = shown.Find("board")!, text = shown.Find("text")!;
        board.MoveYTo(0, SlideSeconds);
        text.X = BannerLook.TextStartX;
        text.MoveXTo(0, TextSeconds).With(Ease.CubicOut).Then(() => board.MoveYTo(BannerLook.HiddenOffset, SlideSeconds).Then(shown.Destroy));
    }
}
