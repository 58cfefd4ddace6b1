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
            ReloadInfoPlayerAfterCloseWebView();
        }
    }

    /// <summary>On the page the player may have verified his phone, and been given Gold for it.</summary>
    private void ReloadInfoPlayerAfterCloseWebView() =>
        this.Send(new OutgoingRequest("PLAYER_PROFILE").WriteLong(Host.Get<SessionData>().userId).WriteByte(15).WriteAsciiString(""), OnPlayerProfile);

    private void OnPlayerProfile(IncomingMessage profile)
    {
        SessionData session = Host.Get<SessionData>();
        session.ReadProfile(profile);
        session.BalanceChanged.Raise("chip");
        session.BalanceChanged.Raise("man");
    }
}
