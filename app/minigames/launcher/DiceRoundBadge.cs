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
    private static readonly TextFill normalTimerFill = Palette.ClockBackground;
    private static readonly TextFill warningTimerFill = "#F0A02A #9A4A10";
    private static readonly TextFill urgentTimerFill = "#E23A2E #A3131F";

    private DiceRound round = null!;
    private Node timer = null!, countdown = null!, wave = null!, result = null!;
    private ProgressRing ring = null!;
    private DrawingView resultPlate = null!;
    private LightRays rays = null!;
    private Label winnerLabel = null!;
    private (int? Seconds, bool IsBettingOpen, int? WinningSide, bool IsWindowOpen, bool IsLauncherOpen) shownState;

    /// <summary>Returns whether the wheel of games is open. In that case the wheel shows the seconds next to the dice game.</summary>
    public Func<bool> IsLauncherOpen { get; set; } = static () => false;

    /// <summary>
    /// The timer on the wheel of games. Null if the floating button opens the small panel with the games, which has no timer.
    /// </summary>
    public required Node? WheelTimer { get; init; }

    /// <summary>The light that rotates behind the button.</summary>
    public required Node Light { get; init; }

    /// <summary>Creates the nodes that lie on the button. The centre of the button is at (49, 49).</summary>
    public Node[] MakeNodes()
    {
        Surface waveRing = new(SKColors.Transparent, 99) { Line = Palette.Red1, LineWidth = 2 };
        Surface countdownDisc = new("#FF7A5C #E23A2E #A3131F", 99) { Line = Palette.GoldLeafFrame, LineWidth = 4 };
        Surface resultDisc = new(urgentTimerFill, 99) { Line = Palette.GoldLeafFrame, LineWidth = 4 };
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
            MakeTimer("seconds", 15, 15, 23, 24).Hidden().AssignTo(out timer),
            Ui.Group("last", FillParent,
                Ui.Picture("glow", AroundPointInParent(49, 49, 62), "effects/glow-disc", Palette.Red1),
                Ui.Surface("wave", AroundPointInParent(49, 49, 39), waveRing).AssignTo(out wave),
                Ui.Surface("disc", AroundPointInParent(49, 49, 39), countdownDisc),
                new Node("ring", AroundPointInParent(49, 49, 35.5f), ring),
                Ui.Text("number", TextPosition.Centre(49, 66).InParent, "", countdownStyle))
                .Hidden().AssignTo(out countdown),
            Ui.Group("result", FillParent,
                new Node("rays", AroundPointInParent(49, 49, 78), new LightRays(Palette.Gold2, 12).AssignTo(out rays)),
                Ui.Surface("disc", AroundPointInParent(49, 49, 39), resultDisc).AssignTo(out resultPlate),
                Ui.Text("word", TextPosition.Centre(49, 59, 72).InParent, "", new(29, FontWeight.ExtraBold, Palette.GoldText))
                    .AssignTo(out winnerLabel))
                .Hidden().AssignTo(out result),
        ];
    }

    /// <summary>Creates a round plate that shows seconds.</summary>
    public static Node MakeTimer(string name, float x, float y, float radius, float textSize)
    {
        Surface plate = new(normalTimerFill, 99) { Line = Palette.GoldLeafFrame, LineWidth = 3 };
        TextPosition textPosition = TextPosition.Centre(radius, radius + 0.36f * textSize, 2 * radius - 8).InParent;
        TextStyle textStyle = new TextStyle(textSize, FontWeight.ExtraBold, SKColors.White).WithOutline(5, "#04261E");
        return Ui.Surface(name, AroundPointInParent(x, y, radius), plate, Ui.Text("number", textPosition, "", textStyle));
    }

    protected override void OnCreated() => round = Host.Get<DiceRound>();

    protected override void OnUpdate(double seconds)
    {
        bool isLauncherOpen = IsLauncherOpen();
        int? remainingSeconds = round.GetRemainingSeconds(Host.Now);
        Light.Active = isLauncherOpen || round.IsBettingOpen && !round.IsWindowOpen;
        double secondsPerRotation = remainingSeconds switch
        {
            _ when isLauncherOpen => 2,
            > 20 => 3,
            > 10 => 1.4,
            _ => 0.9,
        };
        // The angle stays below 360 degrees. After some hours it would otherwise be so large that a float could not store the small steps.
        Light.Rotation = (Light.Rotation - (float)(seconds * 360 / secondsPerRotation)) % 360;
        bool isAtLeftEdge = Node.CanvasPosition.X < Host.CanvasWidth / 2 && !isLauncherOpen;
        timer.X = isAtLeftEdge ? 83 : 15;

        (int?, bool, int?, bool, bool) state = (remainingSeconds, round.IsBettingOpen, round.WinningSide, round.IsWindowOpen, isLauncherOpen);
        if (shownState != state)
        {
            shownState = state;
            Show(remainingSeconds);
        }
    }

    private void Show(int? remainingSeconds)
    {
        bool isHidden = shownState.IsWindowOpen || shownState.IsLauncherOpen;
        bool isCountdown = shownState is { IsBettingOpen: true, Seconds: <= 5 and > 0 };
        ShowSeconds(timer, isHidden || isCountdown || shownState.WinningSide != null ? null : remainingSeconds);
        ShowSeconds(WheelTimer, remainingSeconds);
        if (shownState is { WinningSide: { } winner, IsWindowOpen: false } && WheelTimer != null)
        {
            WheelTimer.Active = true;
            WheelTimer.SetText($"<size=22>{GetSideName(winner)}</size>");
            WheelTimer.Get<DrawingView>().Drawing = MakePlateSurface(GetSideColour(winner));
        }

        countdown.Active = isCountdown && !isHidden;
        if (countdown.Active)
        {
            ShowCountdownSecond(remainingSeconds!.Value);
        }

        bool showsWinner = shownState.WinningSide != null && !isHidden;
        if (result.Active != showsWinner)
        {
            result.Active = showsWinner;
            result.StopTweensInSubtree();
            if (showsWinner)
            {
                ShowWinningSide(shownState.WinningSide!.Value);
            }
        }
    }

    private void ShowSeconds(Node? timerNode, int? remainingSeconds)
    {
        timerNode?.Active = remainingSeconds != null;
        if (remainingSeconds is { } number && timerNode != null)
        {
            timerNode.SetText($"{number}");
            TextFill fill = normalTimerFill;
            if (shownState.IsBettingOpen && number <= 20)
            {
                fill = number > 10 ? warningTimerFill : urgentTimerFill;
            }

            timerNode.Get<DrawingView>().Drawing = MakePlateSurface(fill);
        }
    }

    private static Surface MakePlateSurface(TextFill colour, float lineWidth = 3) =>
        new(colour, 99) { Line = Palette.GoldLeafFrame, LineWidth = lineWidth };

    private static TextFill GetSideColour(int side) => side == 0 ? "#E8402F #A3131F #5E0A1C" : "#5C78E0 #2B3FA0 #141F66";

    private static string GetSideName(int side) => side == 0 ? "TÀI" : "XỈU";

    private void ShowCountdownSecond(int remainingSeconds)
    {
        // The sound is played only in the lobby: elsewhere the player could think that their own time is running out.
        bool isLobbyInFront = Host.GetLobby() is { BannerContainer: not null }
            && !Host.Panes.IsWindowMinimised
            && !Host.Get<GameWindows>().IsAnyOpen;
        if (isLobbyInFront && Host.Get<RequestSender>().Socket.IsConnected)
        {
            PlaySound("sl7_click", SoundChannel.Interface);
        }

        countdown.SetText($"{remainingSeconds}");
        ring.Start(remainingSeconds, 5);
        countdown.ZoomTo(1.12f, CountdownPulseSeconds).Then(() => countdown.ZoomTo(1, CountdownPulseSeconds));
        wave.Zoom = 1;
        wave.Transparency = 0;
        wave.ZoomTo(65f / 39, WaveSeconds);
        wave.AnimateTransparency(1, WaveSeconds);
    }

    private void ShowWinningSide(int side)
    {
        bool isBig = side == 0;
        resultPlate.Drawing = MakePlateSurface(GetSideColour(side), lineWidth: 4);
        rays.SetColour(isBig ? Palette.Gold2 : SKColor.Parse("#A8C4FF"));
        winnerLabel.Text = GetSideName(side);
        TextFill textFill = isBig ? Palette.GoldText : "#FFFFFF #E4EBFF #A9BCF6";
        winnerLabel.Style = (winnerLabel.Style with { Fill = textFill }).WithOutline(6, isBig ? "#5E0A1C" : "#141F66");
        result.Zoom = 1;
        result.ZoomTo(1.2f, WinnerPulseSeconds).With(loops: -1, backAndForth: true);
    }
}
