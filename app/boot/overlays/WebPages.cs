namespace Korval.Boot.Overlays;

/// <summary>Pages of the web that belong to an account: its phone is verified there, or a lost password won back.</summary>
internal sealed class WebPages : Component, IWebPages
{
    private bool isPasswordRecovery;

    private WebPageDialog Page => Node.Get<WebPageDialog>();

    protected override void OnCreated() => Page.Closed = OnClosed;

    // Nothing moves over a page that is being read.
    protected override void OnEnable() => Host.Get<IBanners>().Suppress(UntilDisabled);

    public void openWebview(string address, bool recovery = false)
    {
        if (Page.Open(address))
        {
            this.isPasswordRecovery = recovery;
        }
    }

    public void closeWebview() => Page.Close();

    private void OnClosed()
    {
        if (!isPasswordRecovery && Host.Get<SessionData>().loggedIn)
        {
            Host.GetLobby()?.RefreshMenuEntries();
            ReloadInfoPlayerAfterCloseWebView();
        }
    }

    /// <summary>On the page the player may have verified his phone, and been given Gold for it. By now this panel is off.</summary>
    private void ReloadInfoPlayerAfterCloseWebView() => Host.Get<RequestSender>().Socket.RequestOwnProfile(() =>
    {
        SessionData session = Host.Get<SessionData>();
        session.BalanceChanged.Raise("chip");
        session.BalanceChanged.Raise("man");
    });
}
