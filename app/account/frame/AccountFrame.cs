using System.Numerics;

namespace Korval.AccountUi.Frame;

/// <summary>
/// The frame of an account screen, which fills the canvas. The previous screen slides out when an account screen opens, and slides
/// back when the account screen closes. Account screens are created when they open and destroyed when they have closed.
/// </summary>
/// <param name="background">Covers the previous screen.</param>
/// <param name="playerName">Shows the player's name in the top bar.</param>
/// <param name="avatar">Shows the player's avatar in the top bar.</param>
/// <param name="panel">The panel that fades in and grows when the screen opens. Null if the screen has panels that slide in.</param>
/// <param name="slidingParts">The parts that slide in when the screen opens, and the offset at which each of them starts.</param>
internal sealed class AccountFrame(
    Node background, Label playerName, Picture avatar, Node? panel, (Node Part, Vector2 HiddenOffset)[] slidingParts) : Pane
{
    public const double OpenSeconds = 0.35;
    private const double CloseSeconds = 0.3;

    private ScreenSlideOut? coveredScreen;
    private bool isClosing;

    /// <summary>Goes back one step within the screen. Returns false if there is no such step; the screen then closes.</summary>
    public Func<bool>? TryStepBack { get; set; }

    /// <summary>
    /// Opens a screen, or brings it to the front if it is already open. Account screens are in the same layer as the windows of mini
    /// games, so that the screen or window that was opened last is in front.
    /// </summary>
    public static void Open(Host host, string name, Func<Node> makeScreen)
    {
        // Popups lie in front of the layer with the windows, so an open popup would cover the new screen.
        IEnumerable<Popup> popups = host.Panes.OpenPanes.OfType<Popup>();
        foreach (Popup popup in popups.Where(static popup => popup.AutoClose == AutoClose.WhenPlayerChangesScreen).ToArray())
        {
            popup.CloseRequested?.Invoke();
        }

        Node windows = host.Get<Layers>()[Layer.Windows];
        if (windows.Children.FirstOrDefault(screen => screen.Name == name && !screen.Get<AccountFrame>().isClosing) is { } openScreen)
        {
            openScreen.BringToFront();
        }
        else if (FindScreenToCover(host) is { } screenToCover)
        {
            screenToCover.SlideOut(() => AddScreen(screenToCover));
        }
        else
        {
            AddScreen(null);
        }

        void AddScreen(ScreenSlideOut? screenBehind)
        {
            Node screen = makeScreen();
            screen.Get<AccountFrame>().coveredScreen = screenBehind;
            windows.Add(screen);
        }
    }

    /// <summary>Returns the current screen if its parts can slide out, as in the lobby and the large slots; otherwise null.</summary>
    private static ScreenSlideOut? FindScreenToCover(Host host) =>
        host.Scenes.Current is { IsInScene: true } screen ? screen.TryGet<ScreenSlideOut>() : null;

    protected override void OnCreated()
    {
        AutoClose = AutoClose.WhenPlayerChangesScreen;
        CloseRequested = Close;
        background.Transparency = 1;
        panel?.Transparency = 1;
        panel?.Zoom = 0.9f;
        foreach ((Node part, Vector2 hiddenOffset) in slidingParts)
        {
            part.DrawOffset = hiddenOffset;
        }
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        SessionData session = Host.Get<SessionData>();
        playerName.UsesMarkup = false;
        playerName.Text = session.ShownName;
        avatar.Name = session.avatarSprite;
        session.AvatarChanged.Listen(UntilDestroyed, picture => avatar.Name = picture);
        AnimateParts(OpenSeconds, hiddenFraction: 0, Ease.CubicOut);
    }

    private void AnimateParts(double seconds, float hiddenFraction, Ease ease)
    {
        background.AnimateTransparency(hiddenFraction, seconds);
        panel?.AnimateTransparency(hiddenFraction, seconds * 0.6);
        panel?.ZoomTo(1 - 0.1f * hiddenFraction, seconds).With(ease);
        foreach ((Node part, Vector2 hiddenOffset) in slidingParts)
        {
            part.AnimateDrawOffset(hiddenOffset * hiddenFraction, seconds).With(ease);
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

    /// <summary>Opens another screen in front of this screen, and destroys this screen as soon as the other one covers it.</summary>
    public void ReplaceWith(Action openOtherScreen)
    {
        Node.InputLocked = isClosing = true;
        openOtherScreen();
        RestoreCoveredScreen();
        Node.Animate("closing", 0, 1, OpenSeconds, static _ => { }).Then(Node.Destroy);
    }

    // Moves the parts of the covered screen, such as the lobby, back into view while this account screen closes.
    private void RestoreCoveredScreen()
    {
        if (coveredScreen is { IsInScene: true }) // the player may have left the covered screen meanwhile
        {
            coveredScreen.SlideBack();
        }
    }
}
