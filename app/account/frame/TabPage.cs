namespace Korval.AccountUi.Frame;

/// <summary>The content of a tab.</summary>
internal abstract class TabPage : Component
{
    private LoadingIndicator? loadingIndicator;
    private bool isLoaded;

    /// <summary>The name of the node over which the loading indicator appears.</summary>
    protected virtual string LoadingAreaName => "content";

    /// <summary>Called when the tab has been selected, while the page starts to slide in.</summary>
    public virtual void OnSelected() { }

    /// <summary>Requests the content of the page. Called when the page has stopped sliding.</summary>
    public virtual void RequestTabData() { }

    /// <summary>Sends a request for the page's content.</summary>
    protected void Load(OutgoingRequest request, Action<IncomingMessage> onReply)
    {
        loadingIndicator ??= AddLoadingIndicator();
        this.LoadList(loadingIndicator, request, reply =>
        {
            onReply(reply);
            isLoaded = true;
        }, hasContent: isLoaded);
    }

    private LoadingIndicator AddLoadingIndicator()
    {
        System.Numerics.Vector2 centre = Node.Find(LoadingAreaName)?.Box.Centre ?? new(Node.Width / 2, Node.Height / 2 + 36);
        Node indicator = LoadingIndicator.MakeNode(Box.AroundPointInParent(centre.X, centre.Y, 30));
        Node.Add(indicator);
        return indicator.Get<LoadingIndicator>();
    }
}
