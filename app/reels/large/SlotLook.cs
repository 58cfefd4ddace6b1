using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Reels;

/// <summary>The screen of a large slot: a machine that all of them share, in a room of its own.</summary>
public static class SlotLook
{
    /// <summary>Five windows with three symbols each, where every cabinet has them. Each reel is quicker than the one before it.</summary>
    /// <param name="symbolWidth">The width of a symbol.</param>
    public static Reel[] MakeReels(float symbolWidth = 156) => [.. Enumerable.Range(0, 5).Select(reel => new Reel(InParent(368 + 196 * reel, 186, 186, 534), symbolWidth, RowCount: 3) { Speed = 2500 + 300 * reel })];

    /// <summary>When they stop, in seconds from the answer. Two seconds after it all are at rest.</summary>
    public static readonly double[] StopSeconds = [0.54, 0.94, 1.24, 1.54, 1.84];

    public static Node Make(SlotGame game, SlotDesign room)
    {
        Node scrim = new Node("dark", FillParent, new ColourFill(Palette.Scrim), new InputBlocker()) { Transparency = 1 }.Hidden();
        Node screen = new(room.Name, FillParent, game, game.Turns), machine = new("machine", FillParent), over = new Node("over", FillParent).With(room.Ornaments), top = new("top", FillParent);
        screen.Add(room.Background);
        screen.Add(machine
            .With(room.Cabinet)
            .With(
                ReelSet.Make(FillParent, room.Reels, out ReelSet reels, room.BehindWinningSymbols),
                over,
                new Node("marks", FillParent, game.LineMarks = new(game.Stake, [.. Enumerable.Range(0, PayLines.Count).Select(PayLines.MarkPosition)], 22, room.LineColours.GetMarkStyle, game.ShowLine)),
                (room.WinTotal ?? MakeWinTotal()).With(game.WinTotal = new() { DropTarget = () => game.ControlBar.WinAmountNode }).Hidden()));
        screen.Add(top
            .With(room.Pot)
            .With(Pot(game), MakeTopLeftCorner(game))
            .With([.. room.Buttons.Select((button, i) => MakeRoundButton(button.Icon, i - room.Buttons.Length - room.Panels.Length, button.Icon, button.Clicked))])
            .With([.. room.Panels.Select((panel, i) => MakeRoundButton(panel.Name + " button", i - room.Panels.Length, panel.Icon, panel.Open))])
            .With(MakeRoundButton("settings", 0, "gear", () => game.Host.Get<ScreenOpener>().Open(Door.Settings))));
        screen.Add(room.Overlays);
        screen.Add(BonusTotalView.Make(out BonusTotalView total));
        screen.Add(SlotControlBar.Make(game, room).AssignTo(out Node strip), scrim);
        if (room.LineWindow is { } window)
        {
            screen.Add(Ui.Dialog("lines", window, close: true, closesOnOutsidePress: true, from: new(0, 100)).AssignTo(out Popup lines));
            (lines.SlideSeconds, game.LineChoice) = (0.1, new(lines.Open, lines.Close, "lines/window/quick/tab2"));
        }
        else
        {
            machine.Add(LineSelectionShutter.Make(game, room, machine, over, scrim));
        }

        screen.Add([.. room.Panels.Select(static panel => panel.Make())]);
        screen.Add(new ScreenSlideOut((top, new(0, 300)), (strip, new(0, -300)), (machine, new(-1800, 0))) { SlideSeconds = 0.35 });
        if (room.OpenBetPicker is { } open)
        {
            game.OpenBetPicker = open;
        }
        else
        {
            screen.Add(BetPicker.Make(game));
        }

        (game.Reels, game.LineColours, game.BonusTotal) = (reels, room.LineColours, total);
        return screen;
    }

    private static Node Pot(SlotGame game) => Ui.Group("pot", On(586, 0, 534, 134),
        game.Pot = new() { Game = game.Key },
        Ui.Text("label", Centre(267, 34).InParent, string.Join('\u200A', "HŨ THƯỞNG".ToCharArray()), new(22, FontWeight.ExtraBold, Palette.Gold1)),
        Ui.Text("amount", Centre(267, 100, 500).InParent, "", TextStyles.Jackpot).With(new CountUp { Seconds = AnimationSeconds.JackpotCountUp }));

    private static Node MakeTopLeftCorner(SlotGame game) => Ui.Group("corner", FillParent,
        Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back", clicked: game.Back, shortcut: Key.Escape).WithClickSound("sl7_click"),
        Ui.Balance("gold", On(92, 20, 250, 52)).WithOwnGold(),
        Ui.RoundButton("recharge", AroundPointOnCanvas(376, 46, 24), "plus", ButtonColour.Jade, game.OpenRecharge));

    /// <summary>A round button at the upper right; places count from the last one.</summary>
    private static Node MakeRoundButton(string name, int index, string icon, Action clicked) => Ui.RoundButton(name, AroundPointOnCanvas(1658 + 72 * index, 46, 30), icon, clicked: clicked);

    private static Node MakeWinTotal()
    {
        SKColor white = SKColors.White.Fade(0.75f);
        return Ui.Surface("sum", On(623, 232, 460, 136), new Surface(white.Fade(0), 60) { Glow = (white, 40) }, new TitleAutoWidth { ExtraWidth = 60, MinWidth = 460 },
            new Node("title", FillParent, new Label("", new TextStyle(84, FontWeight.ExtraBold, Palette.GoldText).WithOutline(15, Palette.Red4)) { MaxWidth = 900 }, new CountUp { Format = static gold => $"+{gold:N0}" }));
    }
}
