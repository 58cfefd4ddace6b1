using System.Numerics;

namespace Korval.AccountUi.Frame;

/// <summary>
/// What all account screens have in common: they come over whatever shows, fill the canvas, and give that back when they
/// close. A screen lives from its opening to its end.
/// </summary>
internal sealed class AccountFrame : Pane
{
    public const double OpenSeconds = 0.35, CloseSeconds = 0.3;

    private ScreenSlideOut? coveredScreen;
    private bool isClosing;

    // Its parts, filled in by the look.
    internal Node background = null!;
    internal Label name = null!;
    internal Picture avatar = null!;

    /// <summary>The panel that grows into its place, where there is one.</summary>
    internal Node? panel;

    /// <summary>What comes from beyond the edges, and from where.</summary>
    internal (Node Part, Vector2 HiddenOffset)[] slidingParts = [];

    /// <summary>A way back inside the screen; false when there is none left and the screen closes.</summary>
    public Func<bool>? TryStepBack { get; set; }

    /// <summary>
    /// Opens a screen. It lies among the windows of the small games, as whatever is opened last is in front. One that is open
    /// already comes there, too.
    /// </summary>
    public static void Open(Host host, string name, Func<Node> makeScreen)
    {
        Node windows = host.Get<Layers>()[Layer.Windows];
        if (windows.Children.FirstOrDefault(screen => screen.Name == name && !screen.Get<AccountFrame>().isClosing) is { } open)
        {
            open.BringToFront();
        }
        else if (FindScreenToCover(host) is { } behind)
        {
            behind.SlideOut(() => Show(behind));
        }
        else
        {
            Show(null);
        }

        void Show(ScreenSlideOut? from)
        {
            Node screen = makeScreen();
            screen.Get<AccountFrame>().coveredScreen = from;
            windows.Add(screen);
        }
    }

    /// <summary>The lobby and the large slots make way.</summary>
    private static ScreenSlideOut? FindScreenToCover(Host host) => host.Scenes.Current is { IsLive: true } screen ? screen.TryGet<ScreenSlideOut>() : null;

    protected override void OnCreated()
    {
        (AutoClose, CloseRequested) = (AutoClose.WhenPlayerLeaves, Close);
        background.Transparency = 1;
        panel?.Transparency = 1;
        panel?.Zoom = 0.9f;
        foreach ((Node part, Vector2 from) in slidingParts)
        {
            part.DrawOffset = from;
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        SessionData session = Host.Get<SessionData>();
        (name.UsesMarkup, name.Text) = (false, session.ShownName);
        avatar.Name = session.avatarSprite;
        session.AvatarChanged.Listen(UntilDestroyed, picture => avatar.Name = picture);
        AnimateParts(OpenSeconds, hiddenFraction: 0, Ease.CubicOut);
    }

    private void AnimateParts(double seconds, float hiddenFraction, Ease ease)
    {
        background.TransparencyTo(hiddenFraction, seconds);
        panel?.TransparencyTo(hiddenFraction, seconds * 0.6);
        panel?.ZoomTo(1 - 0.1f * hiddenFraction, seconds).With(ease);
        foreach ((Node part, Vector2 from) in slidingParts)
        {
            part.OffsetTo(from * hiddenFraction, seconds).With(ease);
        }
    }

    public void GoBack()
    {
        if (TryStepBack?.Invoke() != true)
        {
            Close();
        }
    }

    public void Close()
    {
        if (!isClosing)
        {
            isClosing = Node.InputLocked = true;
            RestoreCoveredScreen();
            AnimateParts(CloseSeconds, hiddenFraction: 1, Ease.CubicIn);
            Node.Animate("closing", 0, 1, CloseSeconds, static _ => { }).Then(Node.Destroy);
        }
    }

    /// <summary>Leads on to another screen, behind which this one ends.</summary>
    public void ReplaceWith(Action open)
    {
        Node.InputLocked = isClosing = true;
        open();
        RestoreCoveredScreen();
        Node.Animate("closing", 0, 1, OpenSeconds, static _ => { }).Then(Node.Destroy);
    }

    // What it has covered comes back while it goes.
    private void RestoreCoveredScreen()
    {
        if (coveredScreen is { IsLive: true }) // else the player has been taken elsewhere meanwhile
        {
            coveredScreen.SlideBack();
        }
    }
}
