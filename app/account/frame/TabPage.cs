namespace Korval.AccountUi.Frame;

/// <summary>What a tab shows.</summary>
internal abstract class TabPage : Component
{
    private const double FadesIn = 0.2;
    private Waiting? waiting;
    private bool isKnown;

    /// <summary>The part of the page that waits for the answer.</summary>
    protected virtual string Awaited => "content";

    /// <summary>The tab has been chosen; the page begins to come in.</summary>
    public virtual void Enter() { }

    /// <summary>The page is in its place: time to ask for what it shows.</summary>
    public virtual void RequestTabData() { }

    /// <summary>Asks for it. What the answer brings fades in.</summary>
    protected void Load(OutgoingRequest request, Action<IncomingMessage> read) => this.Load(waiting ??= AddRing(), request, reply =>
    {
        HashSet<Node> before = [.. Shown(Node)];
        read(reply);
        isKnown = true;
        foreach (Node part in Shown(Node).Where(part => !before.Contains(part) && before.Contains(part.Parent!)).ToArray())
        {
            float alpha = part.Alpha;
            part.Alpha = 0;
            part.FadeTo(alpha, FadesIn);
        }
    }, stays: isKnown);

    private static IEnumerable<Node> Shown(Node node) => node.Active ? node.Children.SelectMany(Shown).Prepend(node) : [];

    private Waiting AddRing()
    {
        System.Numerics.Vector2 middle = Node.Find(Awaited)?.Box.Middle ?? new(Node.Width / 2, Node.Height / 2 + 36);
        Node ring = Waiting.Make(Box.InDisc(middle.X, middle.Y, 30));
        Node.Add(ring);
        return ring.Get<Waiting>();
    }
}
