/*
 * Builds the node tree of a large slot's screen from a SlotGame, which supplies state and actions,
 * and a SlotDesign, which supplies the surroundings. MakeNode creates the control bar, machine,
 * top bar and win display, joins them under one screen node, and adds the line choice, panels and
 * bet choice. The helpers return nodes and pass the components that are needed later through out
 * parameters. Those components are collected in a SlotParts and given to the game at the end, so a
 * part must exist before that call.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>Creates the screen of a large slot. The machine is the same in all large slots, the surroundings differ.</summary>
public static class SlotLook
{
    /// <summary>Creates the five reels of a large slot, with three rows each. Each reel is faster than the one to its left.</summary>
    public static Reel[] MakeReels(float symbolWidth = 156) =>
    [
        .. Enumerable.Range(0, 5).Select(reel =>
            new Reel(InParent(368 + 196 * reel, 186, 186, 534), symbolWidth, RowCount: 3) { Speed = 2500 + 300 * reel }),
    ];

    /// <summary>When each reel stops, in seconds after the server's reply. Two seconds after the reply, no reel moves any more.</summary>
    public static readonly double[] StopDelaySeconds = [0.54, 0.94, 1.24, 1.54, 1.84];

    public static Node MakeNode(SlotGame game, SlotDesign design)
    {
        Node controlBarNode = SlotControlBar.MakeNode(game, design).AssignTo(out SlotControlBar controlBar);
        // Mark positions are listed by pay line index, from 0 to PayLines.Count - 1, so the order
        // of this list must stay that of the line numbers.
        LineMarks lineMarks = new(
            game.Stake, [.. Enumerable.Range(0, PayLines.Count).Select(PayLines.GetMarkPosition)], 22,
            design.LineColours.GetMarkStyle, game.ShowLine);
        WinTotalView winTotal = new(controlBar);
        Node ornaments = new Node("over", FillParent).With(design.Ornaments);
        // The design's own win total, or the default one if it has none, receives the same
        // WinTotalView component. WinDisplay can therefore drive either of them, and both start
        // hidden.
        Node machine = new Node("machine", FillParent).With(design.Cabinet).With(
            ReelSet.MakeNode(FillParent, design.Reels, out ReelSet reels, design.NodesBehindWinningSymbols),
            ornaments,
            new Node("marks", FillParent, lineMarks),
            (design.WinTotal ?? MakeWinTotal()).With(winTotal).Hidden());
        Node topBar = MakeTopBar(game, design, out JackpotLabel jackpotLabel);
        Node bonusTotalNode = BonusTotalView.MakeNode().AssignTo(out BonusTotalView bonusTotal);
        // Starts hidden and fully transparent. Only the shutter branch below receives it.
        Node scrim = new Node("dark", FillParent, new ColourFill(Palette.Scrim), new InputBlocker()) { Transparency = 1 }.Hidden();

        WinDisplay winDisplay = new(design, game.Turns, new(reels, lineMarks, design.LineColours), winTotal, bonusTotal);
        Node screen = new Node(design.Name, FillParent, game, game.Turns, winDisplay)
            .With(design.Background)
            .With(machine, topBar)
            .With(design.Overlays)
            .With(bonusTotalNode, controlBarNode, scrim);
        // Both branches assign this, so the game gets a LineChoice whether the lines are chosen in
        // a dialog or behind the machine's shutter.
        LineChoice lineChoice;
        if (design.LineSelectionWindow is { } window)
        {
            screen.Add(MakeLineDialog(window, out lineChoice));
        }
        else
        {
            machine.Add(LineSelectionShutter.MakeNode(game, design, machine, ornaments, scrim, out lineChoice));
        }

        // MakeNode also sets the popup that SlotPanel.Open uses. The top bar's buttons already
        // hold Open by now, which works because the popup is read only at the press.
        screen.Add([.. design.Panels.Select(static panel => panel.MakeNode())]);
        // The bars get opposite vertical offsets and the machine a sideways one, so the three
        // parts leave in different directions.
        screen.Add(new ScreenSlideOut((topBar, new(0, 300)), (controlBarNode, new(0, -300)), (machine, new(-1800, 0))) { SlideSeconds = 0.35 });
        // A design may bring its own bet choice. Otherwise the picker below fills the same
        // variable, so it is set when SetParts runs.
        BetChoice? betChoice = design.BetChoice;
        if (betChoice == null)
        {
            screen.Add(BetPicker.MakeNode(game, out betChoice));
        }

        game.SetParts(new(reels, winDisplay, controlBar, jackpotLabel, betChoice, lineChoice));
        return screen;
    }

    private static Node MakeLineDialog(Node window, out LineChoice lineChoice)
    {
        Node dialog = Ui.Dialog("lines", window, hasCloseButton: true, closesOnOutsidePress: true, slideOffset: new(0, 100))
            .AssignTo(out Popup popup);
        popup.SlideSeconds = 0.1;
        // The window that the design supplies is expected to hold a node at this path. The
        // exclamation mark silences the compiler only and checks nothing.
        lineChoice = new(popup.Open, popup.Close, AllLinesButton: window.Find("quick/tab2")!);
        return dialog;
    }

    /// <summary>
    /// Numbers the round buttons from the right: settings at 0, then the panels, then the design's
    /// own buttons. With two buttons and one panel, the buttons get -3 and -2 and the panel -1,
    /// which puts their centres at x = 1442, 1514 and 1586, left of settings at 1658.
    /// </summary>
    private static Node MakeTopBar(SlotGame game, SlotDesign design, out JackpotLabel jackpotLabel) => new Node("top", FillParent)
        .With(design.JackpotBoard)
        .With(MakeJackpotLabel(game.Key, out jackpotLabel), MakeTopLeftCorner(game))
        .With([.. design.Buttons.Select((button, i) =>
            MakeRoundButton(button.Icon, i - design.Buttons.Length - design.Panels.Length, button.Icon, button.Clicked))])
        .With([.. design.Panels.Select((panel, i) =>
            MakeRoundButton(panel.Name + " button", i - design.Panels.Length, panel.Icon, panel.Open))])
        .With(MakeRoundButton("settings", 0, "gear", () => game.Host.Get<ScreenOpener>().Open(Door.Settings)));

    private static Node MakeJackpotLabel(string game, out JackpotLabel jackpotLabel)
    {
        jackpotLabel = new() { Game = game };
        // Spaces the letters by putting a hair space between the characters. The split is by
        // UTF-16 unit, so a combining mark in the title would be parted from its letter.
        string title = string.Join('\u200A', "HŨ THƯỞNG".ToCharArray());
        return Ui.Group("pot", OnCanvas(586, 0, 534, 134), jackpotLabel,
            Ui.Text("label", Centre(267, 34).InParent, title, new(22, FontWeight.ExtraBold, Palette.Gold1)),
            Ui.Text("amount", Centre(267, 100, 500).InParent, "", TextStyles.Jackpot)
                .With(new CountUp { Seconds = AnimationSeconds.LongCountUp }));
    }

    private static Node MakeTopLeftCorner(SlotGame game) => Ui.Group("corner", FillParent,
        Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back", clicked: game.LeaveAfterSpin, shortcut: Key.Escape)
            .WithClickSound("sl7_click"),
        Ui.Balance("gold", OnCanvas(92, 20, 250, 52)).ShowOwnBalance(),
        Ui.RoundButton("recharge", AroundPointOnCanvas(376, 46, 24), "plus", ButtonColour.Jade, game.OpenRecharge));

    /// <summary>Creates a round button at the upper right. Index 0 is the rightmost button, -1 the one to its left.</summary>
    private static Node MakeRoundButton(string name, int index, string icon, Action clicked) =>
        Ui.RoundButton(name, AroundPointOnCanvas(1658 + 72 * index, 46, 30), icon, clicked: clicked);

    /// <summary>
    /// Used when the design has no win total of its own. The minimum width equals the width of the
    /// box, so short sums keep the box's size.
    /// </summary>
    private static Node MakeWinTotal()
    {
        SKColor white = SKColors.White.Fade(0.75f);
        Surface glow = new(white.Fade(0), 60) { Glow = (white, 40) };
        TextStyle textStyle = new TextStyle(84, FontWeight.ExtraBold, Palette.GoldText).WithOutline(15, Palette.Red4);
        return Ui.Surface("sum", OnCanvas(623, 232, 460, 136), glow, new TitleAutoWidth { ExtraWidth = 60, MinWidth = 460 },
            new Node("title", FillParent,
                new Label("", textStyle) { MaxWidth = 900 },
                new CountUp { FormatAmount = static gold => $"+{gold:N0}" }));
    }
}
