namespace Korval.AccountUi.Frame;

/// <summary>What a tab shows.</summary>
internal abstract class TabPage : Component
{
    private const double FadeInSeconds = 0.2;
    private LoadingIndicator? loadingIndicator;
    private bool isLoaded;

    /// <summary>The part of the page that waits for the answer.</summary>
    protected virtual string LoadingPartName => "content";

    /// <summary>The tab has been chosen; the page begins to come in.</summary>
    public virtual void OnSelected() { }

    /// <summary>The page is in its place: time to ask for what it shows.</summary>
    public virtual void RequestTabData() { }

    /// <summary>Asks for it. What the answer brings fades in.</summary>
    protected void Load(OutgoingRequest request, Action<IncomingMessage> onReply) => this.LoadList(loadingIndicator ??= AddLoadingIndicator(), request, reply =>
    {
        HashSet<Node> before = [.. GetVisibleNodes(Node)];
        onReply(reply);
        isLoaded = true;
        foreach (Node part in GetVisibleNodes(Node).Where(part => !before.Contains(part) && before.Contains(part.Parent!)).ToArray())
        {
            float alpha = part.Alpha;
            part.Alpha = 0;
            part.FadeTo(alpha, FadeInSeconds);
        }
    }, hasContent: isLoaded);

    private static IEnumerable<Node> GetVisibleNodes(Node node) => node.Active ? node.Children.SelectMany(GetVisibleNodes).Prepend(node) : [];

    private LoadingIndicator AddLoadingIndicator()
    {
        System.Numerics.Vector2 middle = Node.Find(LoadingPartName)?.Box.Centre ?? new(Node.Width / 2, Node.Height / 2 + 36);
        Node ring = LoadingIndicator.Make(Box.AroundPointInParent(middle.X, middle.Y, 30));
        Node.Add(ring);
        return ring.Get<LoadingIndicator>();
    }
}
