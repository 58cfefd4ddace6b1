using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>
/// Shows the dice round on the floating button: the remaining seconds, a large countdown for the last five seconds of betting,
/// and the winning side. Shows nothing while the window of the dice game is open.
/// </summary>
internal sealed class DiceRoundBadge : Component
{
    private const double WinnerPulseSeconds = 0.125, CountdownPulseSeconds = 0.12, WaveSeconds = 0.6;
    private const int CountdownStartSeconds = 5;
    private const float ButtonCentre = 49, DiscRadius = 39, WaveRadius = 65;

    private DiceRound round = null!;
    private DiceRoundTimer timer = null!;
    private Node countdown = null!, wave = null!, result = null!;
    private ProgressRing ring = null!;
    private DrawingView resultPlate = null!;
    private LightRays rays = null!;
    private Label winnerLabel = null!;
    private State shownState;

    private enum Content { Nothing, Timer, Countdown, Winner }

    private readonly record struct State(
        int? RemainingSeconds, bool IsBettingOpen, DiceSide? WinningSide, bool IsWindowOpen, bool IsLauncherOpen)
    {
        public Content Content => this switch
        {
            { IsWindowOpen: true } or { IsLauncherOpen: true } => Content.Nothing,
            { WinningSide: not null } => Content.Winner,
            { IsBettingOpen: true, RemainingSeconds: > 0 and <= CountdownStartSeconds } => Content.Countdown,
            { RemainingSeconds: not null } => Content.Timer,
            _ => Content.Nothing,
        };
    }

    /// <summary>Returns whether the wheel of games is open. In that case the wheel shows the seconds next to the dice game.</summary>
    public required Func<bool> IsLauncherOpen { get; init; }

    /// <summary>
    /// The timer on the wheel of games. Null if the floating button opens the small panel with the games, which has no timer.
    /// </summary>
    public required DiceRoundTimer? WheelTimer { get; init; }

    /// <summary>The light that rotates behind the button.</summary>
    public required Node Light { get; init; }

    /// <summary>Creates the nodes that lie on the button.</summary>
    public Node[] MakeNodes()
    {
        Box discBox = AroundPointInParent(ButtonCentre, ButtonCentre, DiscRadius);
        Surface waveRing = new(SKColors.Transparent, 99) { Line = Palette.Red1, LineWidth = 2 };
        TextStyle countdownStyle = new TextStyle(48, FontWeight.ExtraBold, SKColors.White).WithOutline(7, Palette.Red4);
        ring = new()
        {
            HasTrack = false,
            RingWidth = 5,
            ArcWidth = 5,
            NormalFill = Palette.GoldFace,
            UrgentFill = Palette.GoldFace,
        };
        return
        [
            DiceRoundTimer.MakeNode("seconds", 15, 15, 23, 24, out timer),
            Ui.Group("last", FillParent,
                Ui.Picture("glow", AroundPointInParent(ButtonCentre, ButtonCentre, 62), "effects/glow-disc", Palette.Red1),
                Ui.Surface("wave", discBox, waveRing).AssignTo(out wave),
                Ui.Surface("disc", discBox, MakeDisc("#FF7A5C #E23A2E #A3131F")),
                new Node("ring", AroundPointInParent(ButtonCentre, ButtonCentre, 35.5f), ring),
                Ui.Text("number", TextPosition.Centre(ButtonCentre, 66).InParent, "", countdownStyle))
                .Hidden().AssignTo(out countdown),
            Ui.Group("result", FillParent,
                new Node("rays", AroundPointInParent(ButtonCentre, ButtonCentre, 78), new LightRays(Palette.Gold2, 12).AssignTo(out rays)),
                Ui.Surface("disc", discBox, MakeDisc(DiceSide.Tai.GetColour())).AssignTo(out resultPlate),
                Ui.Text("word", TextPosition.Centre(ButtonCentre, 59, 72).InParent, "", new(29, FontWeight.ExtraBold, Palette.GoldText))
                    .AssignTo(out winnerLabel))
                .Hidden().AssignTo(out result),
        ];
    }

    private static Surface MakeDisc(TextFill colour) => new(colour, 99) { Line = Palette.GoldLeafFrame, LineWidth = 4 };

    protected override void OnCreated() => round = Host.Get<DiceRound>();

    protected override void OnUpdate(double seconds)
    {
        State state = new(
            round.GetRemainingSeconds(Host.Now), round.IsBettingOpen, round.WinningSide, round.IsWindowOpen, IsLauncherOpen());
        RotateLight(state, seconds);
        bool isAtLeftEdge = Node.CanvasPosition.X < Host.CanvasWidth / 2 && !state.IsLauncherOpen;
        timer.Node.X = isAtLeftEdge ? 83 : 15;
        if (shownState != state)
        {
            shownState = state;
            Show(state);
        }
    }

    private void RotateLight(State state, double seconds)
    {
        Light.Active = state.IsLauncherOpen || state is { IsBettingOpen: true, IsWindowOpen: false };
        double secondsPerRotation = state.RemainingSeconds switch
        {
            _ when state.IsLauncherOpen => 2,
            > 20 => 3,
            > 10 => 1.4,
            _ => 0.9,
        };
        // The angle stays below 360 degrees. After some hours it would otherwise be so large that a float could not store the small steps.
        Light.Rotation = (Light.Rotation - (float)(seconds * 360 / secondsPerRotation)) % 360;
    }

    private void Show(State state)
    {
        timer.ShowSeconds(state.Content == Content.Timer ? state.RemainingSeconds : null, state.IsBettingOpen);
        if (state is { WinningSide: { } winner, IsWindowOpen: false })
        {
            WheelTimer?.ShowWinner(winner);
        }
        else
        {
            WheelTimer?.ShowSeconds(state.RemainingSeconds, state.IsBettingOpen);
        }

        countdown.Active = state.Content == Content.Countdown;
        if (countdown.Active)
        {
            ShowCountdownSecond(state.RemainingSeconds!.Value);
        }

        bool showsWinner = state.Content == Content.Winner;
        if (result.Active != showsWinner)
        {
            result.Active = showsWinner;
            result.StopTweensInSubtree();
            if (showsWinner)
            {
                ShowWinningSide(state.WinningSide!.Value);
            }
        }
    }

    private void ShowCountdownSecond(int remainingSeconds)
    {
        // The sound is played only in the lobby: elsewhere the player could think that their own time is running out.
        bool isLobbyInFront = Host.GetLobby() is { BannerContainer: not null }
            && !Host.IsWindowMinimised
            && !Host.Get<GameWindows>().IsAnyOpen;
        if (isLobbyInFront && Host.Get<RequestSender>().Socket.IsConnected)
        {
            PlaySound("sl7_click", SoundChannel.Interface);
        }

        countdown.SetText($"{remainingSeconds}");
        ring.Start(remainingSeconds, CountdownStartSeconds);
        countdown.ZoomTo(1.12f, CountdownPulseSeconds).Then(() => countdown.ZoomTo(1, CountdownPulseSeconds));
        wave.Zoom = 1;
        wave.Transparency = 0;
        wave.ZoomTo(WaveRadius / DiscRadius, WaveSeconds);
        wave.AnimateTransparency(1, WaveSeconds);
    }

    private void ShowWinningSide(DiceSide side)
    {
        bool isTai = side == DiceSide.Tai;
        resultPlate.Drawing = MakeDisc(side.GetColour());
        rays.SetColour(isTai ? Palette.Gold2 : SKColor.Parse("#A8C4FF"));
        winnerLabel.Text = side.GetName();
        TextFill textFill = isTai ? Palette.GoldText : "#FFFFFF #E4EBFF #A9BCF6";
        winnerLabel.Style = (winnerLabel.Style with { Fill = textFill }).WithOutline(6, isTai ? "#5E0A1C" : "#141F66");
        result.Zoom = 1;
        result.ZoomTo(1.2f, WinnerPulseSeconds).With(loops: -1, backAndForth: true);
    }
}
