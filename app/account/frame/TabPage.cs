namespace Korval.AccountUi.Frame;

/// <summary>The content of a tab.</summary>
internal abstract class TabPage : Component
{
    private const double FadeInSeconds = 0.2;
    private LoadingIndicator? loadingIndicator;
    private bool isLoaded;

    /// <summary>The name of the node over which the loading indicator appears.</summary>
    protected virtual string LoadingAreaName => "content";

    /// <summary>Called when the tab has been selected, while the page starts to slide in.</summary>
    public virtual void OnSelected() { }

    /// <summary>Requests the content of the page. Called when the page has stopped sliding.</summary>
    public virtual void RequestTabData() { }

    /// <summary>Sends a request for the page's content. Nodes that appear when the reply arrives fade in.</summary>
    protected void Load(OutgoingRequest request, Action<IncomingMessage> onReply)
    {
        loadingIndicator ??= AddLoadingIndicator();
        this.LoadList(loadingIndicator, request, reply =>
        {
            HashSet<Node> previouslyVisible = [.. GetVisibleNodes(Node)];
            onReply(reply);
            isLoaded = true;
            IEnumerable<Node> newNodes = GetVisibleNodes(Node).Where(part =>
                !previouslyVisible.Contains(part) && previouslyVisible.Contains(part.Parent!));
            foreach (Node part in newNodes.ToArray())
            {
                float alpha = part.Alpha;
                part.Alpha = 0;
                part.FadeTo(alpha, FadeInSeconds);
            }
        }, hasContent: isLoaded);
    }

    private static IEnumerable<Node> GetVisibleNodes(Node node) => node.Active ? node.Children.SelectMany(GetVisibleNodes).Prepend(node) : [];

    private LoadingIndicator AddLoadingIndicator()
    {
        System.Numerics.Vector2 centre = Node.Find(LoadingAreaName)?.Box.Centre ?? new(Node.Width / 2, Node.Height / 2 + 36);
        Node indicator = LoadingIndicator.MakeNode(Box.AroundPointInParent(centre.X, centre.Y, 30));
        Node.Add(indicator);
        return indicator.Get<LoadingIndicator>();
    }
}
