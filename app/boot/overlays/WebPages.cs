namespace Korval.Boot.Overlays;

/// <summary>Shows web pages for captchas, for verifying a phone number and for lost passwords.</summary>
internal sealed class WebPages : Component, IWebPages
{
    private bool isPasswordRecoveryPage;

    private WebPageDialog Page => Node.Get<WebPageDialog>();

    protected override void OnCreated() => Page.Closed = OnClosed;

    // Hides banners while the player reads the page.
    protected override void OnEnable() => Host.Get<IBanners>().Suppress(UntilDisabled);

    public void openWebview(string address, bool recovery = false)
    {
        if (Page.Open(address))
        {
            this.isPasswordRecoveryPage = recovery;
        }
    }

    public void closeWebview() => Page.Close();

    private void OnClosed()
    {
        if (!isPasswordRecoveryPage && Host.Get<SessionData>().loggedIn)
        {
            Host.GetLobby()?.RefreshMenuEntries();
            ReloadInfoPlayerAfterCloseWebView();
        }
    }

    /// <summary>
    /// Updates the balance, because players can receive Gold for verifying their phone number. This component is
    /// already disabled when the page has closed and would ignore the reply, so the socket sends the request.
    /// </summary>
    private void ReloadInfoPlayerAfterCloseWebView() => Host.Get<RequestSender>().Socket.RequestOwnProfile(() =>
    {
        SessionData session = Host.Get<SessionData>();
        session.BalanceChanged.Raise("chip");
        session.BalanceChanged.Raise("man");
    });
}
