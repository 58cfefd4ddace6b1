using System.Numerics;

namespace Korval.AccountUi.Frame;

/// <summary>
/// What all account screens have in common: they come over whatever shows, fill the canvas, and give that back when they
/// close. A screen lives from its opening to its end.
/// </summary>
internal sealed class AccountFrame : Pane
{
    public const double ComesIn = 0.35, GoesOut = 0.3;

    private SlidesAway? behind;
    private bool closing;

    // Its parts, filled in by the look.
    internal Node sky = null!;
    internal Label name = null!;
    internal Picture face = null!;

    /// <summary>The panel that grows into its place, where there is one.</summary>
    internal Node? panel;

    /// <summary>What comes from beyond the edges, and from where.</summary>
    internal (Node Part, Vector2 From)[] sliding = [];

    /// <summary>A way back inside the screen; false when there is none left and the screen closes.</summary>
    public Func<bool>? StepBack { get; set; }

    /// <summary>
    /// Opens a screen. It lies among the windows of the small games, as whatever is opened last is in front. One that is open
    /// already comes there, too.
    /// </summary>
    public static void Open(Host host, string name, Func<Node> make)
    {
        Node windows = host.Get<Layers>()[Layer.Windows];
        if (windows.Children.FirstOrDefault(screen => screen.Name == name && !screen.Get<AccountFrame>().closing) is { } open)
        {
            open.ToFront();
        }
        else if (ScreenOf(host) is { } behind)
        {
            behind.MakeWay(() => Show(behind));
        }
        else
        {
            Show(null);
        }

        void Show(SlidesAway? from)
        {
            Node screen = make();
            screen.Get<AccountFrame>().behind = from;
            windows.Add(screen);
        }
    }

    /// <summary>The lobby and the large slots make way.</summary>
    private static SlidesAway? ScreenOf(Host host) => host.Scenes.Current is { IsLive: true } screen ? screen.TryGet<SlidesAway>() : null;

    protected override void OnCreated()
    {
        (Stays, Closes) = (Stays.WithPlayer, Close);
        sky.Veil = 1;
        panel?.Veil = 1;
        panel?.Zoom = 0.9f;
        foreach ((Node part, Vector2 from) in sliding)
        {
            part.Lift = from;
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        SessionData session = Host.Get<SessionData>();
        (name.Tags, name.Text) = (false, session.ShownName);
        face.Name = session.avatarSprite;
        session.AvatarChanged.Listen(UntilDestroyed, picture => face.Name = picture);
        Move(ComesIn, away: 0, Ease.CubicOut);
    }

    private void Move(double seconds, float away, Ease ease)
    {
        sky.VeilTo(away, seconds);
        panel?.VeilTo(away, seconds * 0.6);
        panel?.ZoomTo(1 - 0.1f * away, seconds).With(ease);
        foreach ((Node part, Vector2 from) in sliding)
        {
            part.LiftTo(from * away, seconds).With(ease);
        }
    }

    public void GoBack()
    {
        if (StepBack?.Invoke() != true)
        {
            Close();
        }
    }

    public void Close()
    {
        if (!closing)
        {
            closing = Node.Locked = true;
            GiveBack();
            Move(GoesOut, away: 1, Ease.CubicIn);
            Node.Animate("closing", 0, 1, GoesOut, static _ => { }).Then(Node.Destroy);
        }
    }

    /// <summary>Leads on to another screen, behind which this one ends.</summary>
    public void LeadTo(Action open)
    {
        Node.Locked = closing = true;
        open();
        GiveBack();
        Node.Animate("closing", 0, 1, ComesIn, static _ => { }).Then(Node.Destroy);
    }

    // What it has covered comes back while it goes.
    private void GiveBack()
    {
        if (behind is { IsLive: true }) // else the player has been taken elsewhere meanwhile
        {
            behind.ComeBack();
        }
    }
}
