using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>The screen of a large slot: a machine that all of them share, in a room of its own.</summary>
public static class SlotLook
{
    /// <summary>Five windows with three symbols each, where every cabinet has them. Each reel is quicker than the one before it.</summary>
    /// <param name="size">The width of a symbol.</param>
    public static Reel[] Windows(float size = 156) => [.. Enumerable.Range(0, 5).Select(reel => new Reel(In(368 + 196 * reel, 186, 186, 534), size, Rows: 3) { Speed = 2500 + 300 * reel })];

    /// <summary>When they stop, in seconds from the answer. Two seconds after it all are at rest.</summary>
    public static readonly double[] Rests = [0.54, 0.94, 1.24, 1.54, 1.84];

    public static Node Make(SlotGame game, SlotRoom room)
    {
        Node scrim = new Node("dark", All, new Shade(Palette.Scrim), new Cover()) { Veil = 1 }.Hidden();
        Node screen = new(room.Name, All, game, game.Turns), machine = new("machine", All), over = new Node("over", All).With(room.Over), top = new("top", All);
        screen.Add(room.Behind);
        screen.Add(machine
            .With(room.Cabinet)
            .With(
                ReelSet.Make(All, room.Reels, out ReelSet reels, room.Between),
                over,
                new Node("marks", All, game.Marks = new(game.Stake, [.. Enumerable.Range(0, PayLines.Count).Select(PayLines.Mark)], 22, room.Lines.Mark, game.ShowLine)),
                (room.Sum ?? Sum()).With(game.Sum = new() { Into = () => game.Strip.WonPlace }).Hidden()));
        screen.Add(top
            .With(room.Pot)
            .With(Pot(game), Corner(game))
            .With([.. room.Buttons.Select((button, i) => Round(button.Icon, i - room.Buttons.Length - room.Panels.Length, button.Icon, button.Clicked))])
            .With([.. room.Panels.Select((panel, i) => Round(panel.Name + " button", i - room.Panels.Length, panel.Icon, panel.Open))])
            .With(Round("settings", 0, "gear", () => game.Host.Get<Doors>().Open(Door.Settings))));
        screen.Add(room.Moments);
        screen.Add(BonusTotal.Make(out BonusTotal total));
        screen.Add(SlotStrip.Make(game, room).As(out Node strip), scrim);
        if (room.LineWindow is { } window)
        {
            screen.Add(Ui.Dialog("lines", window, close: true, pressBeside: true, from: new(0, 100)).As(out Popup lines));
            (lines.SlideSeconds, game.Lines) = (0.1, new(lines.Open, lines.Close, "lines/window/quick/tab2"));
        }
        else
        {
            machine.Add(LineShutter.Make(game, room, machine, over, scrim));
        }

        screen.Add([.. room.Panels.Select(static panel => panel.Make())]);
        screen.Add(new SlidesAway((top, new(0, 300)), (strip, new(0, -300)), (machine, new(-1800, 0))) { Seconds = 0.35 });
        if (room.OpenBets is { } open)
        {
            game.OpenBets = open;
        }
        else
        {
            screen.Add(BetPicker.Make(game));
        }

        (game.Reels, game.Colours, game.BonusTotal) = (reels, room.Lines, total);
        return screen;
    }

    private static Node Pot(SlotGame game) => Ui.Group("pot", On(586, 0, 534, 134),
        game.Pot = new() { Game = game.Key },
        Ui.Text("label", Mid(267, 34).Inside, string.Join('\u200A', "HŨ THƯỞNG".ToCharArray()), new(22, Weight.ExtraBold, Palette.Gold1)),
        Ui.Text("amount", Mid(267, 100, 500).Inside, "", Texts.Jackpot).With(new CountUp { Seconds = Motion.JackpotCountUp }));

    private static Node Corner(SlotGame game) => Ui.Group("corner", All,
        Ui.RoundButton("back", OnDisc(48, 46, 30), "back", clicked: game.Back, shortcut: Key.Escape).Sounding("sl7_click"),
        Ui.Balance("gold", On(92, 20, 250, 52)).WithOwnGold(),
        Ui.RoundButton("recharge", OnDisc(376, 46, 24), "plus", ButtonColour.Jade, game.Recharge));

    /// <summary>A round button at the upper right; places count from the last one.</summary>
    private static Node Round(string name, int place, string icon, Action clicked) => Ui.RoundButton(name, OnDisc(1658 + 72 * place, 46, 30), icon, clicked: clicked);

    private static Node Sum()
    {
        SKColor white = SKColors.White.Fade(0.75f);
        return Ui.Surface("sum", On(623, 232, 460, 136), new Surface(white.Fade(0), 60) { Glow = (white, 40) }, new PlaqueWidth { More = 60, Least = 460 },
            new Node("title", All, new Label("", new TextStyle(84, Weight.ExtraBold, Palette.GoldText).Outlined(15, Palette.Red4)) { Maximum = 900 }, new CountUp { Format = static gold => $"+{gold:N0}" }));
    }
}
