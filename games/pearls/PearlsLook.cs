using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

internal static class PearlsLook
{
    /// <summary>From the least to the most precious.</summary>
    public static readonly string[] Symbols =
    [
        .. new[] { "radish", "cloud", "boy", "turtle", "pearl-one-moon", "pearl-two-moons", "pearl-three-moons", "pearl-four-moons", "dragon" }.Select(static (name, i) => $"pearls/symbol-{i + 1}-{name}"),
    ];

    private static readonly string[] confetti =
    [
        .. new[] { "strip-jade", "square-red", "star-pink", "curl-gold", "strip-violet", "square-blue", "triangle-gold", "curl-red" }.Select(static piece => "effects/confetti-" + piece),
    ];

    private static readonly string[] coins = ["effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/coin-4"];

    private static readonly LineColours lines = new([.. new[]
    {
        "#12B4E8", "#FF7A2E", "#2CC48F", "#B264FF", "#FFA81E", "#FF5A5A", "#3F7BFF", "#8CC32A", "#F04FC0", "#19C9C0",
        "#FF8A5A", "#FF4F96", "#5A74F8", "#17B978", "#E0407E", "#D09A00", "#22C4FF", "#D04BE0", "#FF4A3A", "#7A5CFF",
    }.Select(SKColor.Parse)])
    {
        Face = "#4FC0D6 #0C5480",
        Rim = SKColor.Parse("#D8FFF8"),
        Number = new TextStyle(20, Weight.ExtraBold, SKColors.White).Outlined(4, "#06304C"),
    };

    public static Node Make()
    {
        BirdControl game = new();
        Node picker = BirdBetPick.Make(game, out Action open);
        Node news = NewsBand.Make(On(395, 758, 916, 44), new Surface("#CC04142C", 99) { Line = "#E8D8FF #9FE8E0@40 #FFD8F0@70 #8FD0FF" }, new(20, Weight.SemiBold, Palette.Soft));
        Node screen = Make(game, static _ => "Quay miễn phí", room => room with
        {
            Pot = [.. room.Pot, TrialSwitch.Make(game), Player.Make()],
            Cabinet = [.. room.Cabinet, news],
            Moments = [.. room.Moments, picker],
            OpenBets = open,
            Buttons = [("chat", () => game.Host.Get<IChat>().openChatBox(ChatChannel.General))],
        });
        game.lake.News = news;
        return screen;
    }

    /// <summary>The lake with its dragon, for either layout.</summary>
    /// <param name="game">Plays in it.</param>
    /// <param name="caption">Tells of so many free spins.</param>
    /// <param name="furnish">Adds what only its layout has.</param>
    public static Node Make(BirdControl game, Func<int, string> caption, Func<SlotRoom, SlotRoom> furnish)
    {
        Lake lake = game.lake = new(game.Stake);
        Popup eggs = null!;
        Node screen = SlotLook.Make(game, furnish(new()
        {
            Name = PearlsGame.Info.Id,
            Behind = [lake.Sky(), Dragon.Make(out game.dragon), lake.Rings()],
            Cabinet = [Ui.Surface("paper", On(359, 179, 988, 548), new ReelPaper())],
            Between = [Ui.Picture("cabinet", On(276, 156, 1154, 594), "pearls/cabinet")],
            Over = [lake.Bubbles()],
            Reels = new()
            {
                Reels = SlotLook.Windows(),
                Rests = SlotLook.Rests,
                Symbols = Symbols.Length,
                Face = static symbol => new ArtDrawing(Symbols[symbol]),
                Gold = new GoldCell(),
                Line = (way, colour) => PearlString.Make(game.Reels, way, colour),
            },
            Lines = lines,
            Pot = [lake.Lights(), Ui.Picture("plate", On(520, 0, 666, 146), "pearls/pot")],
            Sum = Sum(),
            Shutter = new DarkBlind(),
            Moments = [BigWin(game), PotBreak(game)],
            Panels = [PearlLists.History(game.Key), PearlGuide.Make(game, () => eggs.Open()), PearlLists.BestWins()],
        }));
        screen.Add(EggGuide.Make(game, out eggs));
        screen.Find("strip")!.Add(FreePearls.Make(game.Stake, caption)); // their number stands in front of it
        lake.Floats = [screen.Find("machine")!, screen.Find("dragon")!, screen.Find("lights")!];
        return screen;
    }

    private static Node Sum()
    {
        SKColor white = SKColors.White.Fade(0.7f);
        return Ui.Surface("sum", On(643, 236, 420, 124), new Surface(white.Fade(0), 60) { Glow = (white, 40) }, new PlaqueWidth { More = 60, Least = 420 },
            new Node("title", All, new Label("", new TextStyle(80, Weight.ExtraBold, Palette.GoldText).Outlined(14, "#04203C")) { Maximum = 900 }, new CountUp { Format = static gold => $"+{gold:N0}" }));
    }

    private static Node BigWin(BirdControl game)
    {
        game.bigWin = new() { Pictures = ("pearls/banner-big-win", "pearls/banner-jackpot") };
        return game.bigWin.Make(On(295, 144, 1116, 521),
            (Mid(558, 289, 700), new TextStyle(77, Weight.ExtraBold, Palette.GoldText).Outlined(13, "#0A2658")),
            (Mid(558, 403, 694), new TextStyle(88, Weight.ExtraBold, Palette.GoldText)),
            behind: Light("#071050", 0.72f),
            front: [new("confetti", All, new Downpour(confetti) { Size = (32, 46), Free = (340, 1366) }), new("coins", All, new Downpour(coins) { Count = 10, Size = (54, 84), Free = (340, 1366) })]);
    }

    // The dragon comes up out of the water with the jackpot in his arms.
    private static Node PotBreak(BirdControl game)
    {
        Sparks splash = new() { Pictures = [.. coins, "pearls/pearl"], Size = 70, Speed = 900, Gravity = 900, Life = 1.8 };
        Node[] light = Light("#071050", 0.98f);
        game.potBreak = new()
        {
            Dark = light[0],
            Pictures = ("pearls/banner-dragon", "pearls/banner-dragon"),
            Comes = board =>
            {
                board.Lift = new(0, -748);
                return board.LiftTo(default, 0.5).With(Ease.BackOut);
            },
            Shown = _ => splash.Burst(36),
        };
        return game.potBreak.Make(On(203, 64, 1300, 800),
            (Mid(650, 410, 600), new TextStyle(64, Weight.ExtraBold, Palette.GoldText).Outlined(12, "#0A2658")),
            (Mid(650, 533, 620), new TextStyle(86, Weight.ExtraBold, Palette.GoldText).Outlined(4, Palette.Red4)),
            behind: [.. light, new("splash", On(753, 700, 200, 100), splash)],
            front:
            [
                new("confetti", All, new Downpour(confetti) { Count = 20, Size = (34, 44), Free = (300, 1406) }),
                new("pearls", All, new Downpour("pearls/pearl") { Count = 8, Size = (66, 100), Free = (260, 1446) }),
                new("coins", All, new Downpour(coins) { Count = 12, Size = (54, 84), Free = (260, 1446) }),
            ]);
    }

    private static Node[] Light(string shade, float strength) =>
    [
        new("shade", All, new Shade(SKColor.Parse(shade).Fade(strength))),
        new("rays", OnDisc(853, 420, 850), new Rays(Palette.Gold2.Fade(0.8f)) { Turn = 40 }),
        Ui.Picture("light", OnDisc(853, 400, 600), "effects/glow-disc").Faded(0.75f),
    ];
}
