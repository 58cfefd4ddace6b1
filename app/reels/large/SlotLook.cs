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
        Node scrim = new Node("dark", FillParent, new ColourFill(Palette.Scrim), new InputBlocker()) { Transparency = 1 }.Hidden();
        Node screen = new(design.Name, FillParent, game, game.Turns);
        Node machine = new("machine", FillParent);
        Node ornaments = new Node("over", FillParent).With(design.Ornaments);
        Node topBar = new("top", FillParent);
        game.LineMarks = new(
            game.Stake, [.. Enumerable.Range(0, PayLines.Count).Select(PayLines.GetMarkPosition)], 22,
            design.LineColours.GetMarkStyle, game.ShowLine);
        game.WinTotal = new() { GetTargetNode = () => game.ControlBar.WinAmountNode };
        screen.Add(design.Background);
        screen.Add(machine
            .With(design.Cabinet)
            .With(
                ReelSet.MakeNode(FillParent, design.Reels, out ReelSet reels, design.NodesBehindWinningSymbols),
                ornaments,
                new Node("marks", FillParent, game.LineMarks),
                (design.WinTotal ?? MakeWinTotal()).With(game.WinTotal).Hidden()));
        screen.Add(topBar
            .With(design.JackpotBoard)
            .With(MakeJackpotLabel(game), MakeTopLeftCorner(game))
            .With([.. design.Buttons.Select((button, i) =>
                MakeRoundButton(button.Icon, i - design.Buttons.Length - design.Panels.Length, button.Icon, button.Clicked))])
            .With([.. design.Panels.Select((panel, i) =>
                MakeRoundButton(panel.Name + " button", i - design.Panels.Length, panel.Icon, panel.Open))])
            .With(MakeRoundButton("settings", 0, "gear", () => game.Host.Get<ScreenOpener>().Open(Door.Settings))));
        screen.Add(design.Overlays);
        screen.Add(BonusTotalView.MakeNode(out BonusTotalView bonusTotal));
        screen.Add(SlotControlBar.MakeNode(game, design).AssignTo(out Node controlBar), scrim);
        if (design.LineSelectionWindow is { } window)
        {
            screen.Add(Ui.Dialog("lines", window, hasCloseButton: true, closesOnOutsidePress: true, slideOffset: new(0, 100))
                .AssignTo(out Popup lines));
            lines.SlideSeconds = 0.1;
            game.LineChoice = new(lines.Open, lines.Close, "lines/window/quick/tab2");
        }
        else
        {
            machine.Add(LineSelectionShutter.MakeNode(game, design, machine, ornaments, scrim));
        }

        screen.Add([.. design.Panels.Select(static panel => panel.MakeNode())]);
        screen.Add(new ScreenSlideOut((topBar, new(0, 300)), (controlBar, new(0, -300)), (machine, new(-1800, 0))) { SlideSeconds = 0.35 });
        if (design.OpenBetPicker is { } open)
        {
            game.OpenBetPicker = open;
        }
        else
        {
            screen.Add(BetPicker.MakeNode(game));
        }

        game.Reels = reels;
        game.LineColours = design.LineColours;
        game.BonusTotal = bonusTotal;
        return screen;
    }

    private static Node MakeJackpotLabel(SlotGame game)
    {
        game.JackpotLabel = new() { Game = game.Key };
        string title = string.Join('\u200A', "HŨ THƯỞNG".ToCharArray());
        return Ui.Group("pot", OnCanvas(586, 0, 534, 134), game.JackpotLabel,
            Ui.Text("label", Centre(267, 34).InParent, title, new(22, FontWeight.ExtraBold, Palette.Gold1)),
            Ui.Text("amount", Centre(267, 100, 500).InParent, "", TextStyles.Jackpot)
                .With(new CountUp { Seconds = AnimationSeconds.JackpotCountUp }));
    }

    private static Node MakeTopLeftCorner(SlotGame game) => Ui.Group("corner", FillParent,
        Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back", clicked: game.LeaveAfterSpin, shortcut: Key.Escape)
            .WithClickSound("sl7_click"),
        Ui.Balance("gold", OnCanvas(92, 20, 250, 52)).ShowOwnBalance(),
        Ui.RoundButton("recharge", AroundPointOnCanvas(376, 46, 24), "plus", ButtonColour.Jade, game.OpenRecharge));

    /// <summary>Creates a round button at the upper right. Index 0 is the rightmost button, -1 the one to its left.</summary>
    private static Node MakeRoundButton(string name, int index, string icon, Action clicked) =>
        Ui.RoundButton(name, AroundPointOnCanvas(1658 + 72 * index, 46, 30), icon, clicked: clicked);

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
