namespace Korval.Boot.Overlays;

/// <summary>Pages of the web that belong to an account: its phone is verified there, or a lost password won back.</summary>
internal sealed class WebPages : Component, IWebPages
{
    private bool recovery;

    private WebPage Page => Node.Get<WebPage>();

    protected override void OnCreated() => Page.Closed = OnClosed;

    // Nothing moves over a page that is being read.
    protected override void OnEnable() => Host.Get<IBanners>().KeepAway(UntilDisabled);

    public void openWebview(string address, bool recovery = false)
    {
        if (Page.Open(address))
        {
            this.recovery = recovery;
        }
    }

    public void closeWebview() => Page.Close();

    private void OnClosed()
    {
        if (!recovery && Host.Get<SessionData>().loggedIn)
        {
            Host.Lobby()?.CheckButtons();
            ReloadInfoPlayerAfterCloseWebView();
        }
    }

    /// <summary>On the page the player may have verified his phone, and been given Gold for it. By now this panel is off.</summary>
    private void ReloadInfoPlayerAfterCloseWebView() => Host.Get<RequestSender>().Socket.AskOwnProfile(() =>
    {
        SessionData session = Host.Get<SessionData>();
        session.BalanceChanged.Raise("chip");
        session.BalanceChanged.Raise("man");
    });
}
