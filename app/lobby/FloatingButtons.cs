using static Korval.Engine.Box;

namespace Korval.Lobby;

/// <summary>The round buttons at the right edge of the lobby. They leave a gap for the floating button of the mini games.</summary>
internal sealed class FloatingButtons(LuckyWheelStatus wheel) : Component
{
    private Node wheelButton = null!, chatButton = null!, jackpotButton = null!;
    private Label spinCount = null!;
    private int coveringPanelCount;

    private SessionData Session => Host.Get<SessionData>();

    public static Node MakeNode(LuckyWheelStatus wheel, Action<Door> openScreen, Action toggleJackpots, out FloatingButtons buttons)
    {
        buttons = new(wheel);
        Surface chatDisc = new("#7FA4FF #3450C0 #16205E", 42) { Line = Palette.GoldLeafFrame, LineWidth = 4.5f, Shadow = (4, 4, 0.45f) };
        return Ui.Group("floating", FillParent,
            MakeRoundButton("wheel", 236, 50, "QUAY : 0", () => openScreen(Door.LuckyWheel),
                Ui.Picture("picture", FillParent, "launcher/game-wheel"))
                .AssignTo(out buttons.spinCount).AssignTo(out buttons.wheelButton),
            MakeRoundButton("chat", 592, 42, "Chat", () => openScreen(Door.Chat),
                Ui.Surface("disc", FillParent, chatDisc),
                Ui.Picture("picture", AroundPointInParent(42, 42, 29), "menu/chat"))
                .AssignTo(out buttons.chatButton),
            new Node("jackpots", AroundPointOnCanvas(1639, 750, 62),
                new Button { Clicked = toggleJackpots },
                new PressableLook { HoverRise = 3, Radius = 62 },
                new DragHandle { StaysFullyVisible = true },
                Ui.Picture("picture", FillParent, "launcher/jackpot"))
                .AssignTo(out buttons.jackpotButton),
            buttons);
    }

    private static Node MakeRoundButton(
        string name, float centreY, float radius, string text, Action clicked, params ReadOnlySpan<NodeOrComponent> parts)
    {
        Node button = Ui.Pressable(name, AroundPointOnCanvas(1639, centreY, radius), clicked,
            new PressableLook { HoverRise = 3, Radius = radius }, parts);
        return button.With(Ui.NamePlate("plate", radius, radius + 37, text));
    }

    protected override void OnEnable()
    {
        Session.LuckySpinsChanged.Listen(UntilDisabled, ShowSpinCount);
        ShowSpinCount(Session.luckySpins);
    }

    private void ShowSpinCount(int spins) => spinCount.Text = $"QUAY : {spins}";

    protected override void OnUpdate(double seconds)
    {
        bool isCovered = coveringPanelCount > 0;
        // The open chat has its own close button, so the floating button is hidden.
        chatButton.SetVisible(Session.loggedIn && !isCovered && Host.TryGet<IChat>() is not { IsOpen: true });
        wheelButton.SetVisible(Session.loggedIn && !isCovered && wheel.IsAvailable);
    }

    public void ShowJackpotButton(bool isVisible) => jackpotButton.Active = isVisible;

    /// <summary>Hides the buttons of the chat and the wheel until the lifetime of the panel that covers them ends.</summary>
    public void HideUntilEndOf(Lifetime panelLifetime)
    {
        coveringPanelCount++;
        panelLifetime.AtEnd(() => coveringPanelCount--);
    }

    /// <summary>Fades all buttons out while another screen covers the lobby, and back in.</summary>
    public void Fade(bool fadesOut)
    {
        Node.Active = true;
        Node.InputLocked = fadesOut;
        Node.AnimateTransparency(fadesOut ? 1 : 0, AnimationSeconds.ChangeScreen).Then(() => Node.Active = !fadesOut);
    }
}
