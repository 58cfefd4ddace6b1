using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Journey;

internal static class JourneyLook
{
    /// <summary>From the least to the most precious.</summary>
    public static readonly string[] Symbols =
    [
        "journey/symbol-1-lotus", "journey/symbol-2-peach", "journey/symbol-3-gourd", "journey/symbol-4-fan", "journey/symbol-5-scroll",
        "journey/symbol-6-horse", "journey/symbol-7-pig", "journey/symbol-8-monk", "journey/symbol-9-monkey-king",
    ];

    public static readonly string[] Confetti =
    [
        .. new[] { "strip-jade", "square-red", "star-pink", "curl-gold", "strip-violet", "square-blue", "triangle-gold", "curl-red" }.Select(static piece => "effects/confetti-" + piece),
    ];

    private static readonly Box King = On(2, 272, 280, 336);

    private static readonly LineColours lines = new([.. new[]
    {
        "#2F9BFF", "#17B978", "#FF8A1E", "#9A5CF0", "#12B8C8", "#FF5FA2", "#8CC32A", "#FF4A3A", "#F0B000", "#C83BDC",
        "#5A74F8", "#0FA07A", "#E86A1A", "#7A44E0", "#0A94BC", "#E0407E", "#6AAA14", "#D0283A", "#B88400", "#A02CBC",
    }.Select(SKColor.Parse)]);

    private static ReelPlan Reels(FishGameControllUI game) => new()
    {
        Reels = SlotLook.Windows(),
        Rests = SlotLook.Rests,
        Symbols = Symbols.Length,
        Face = static symbol => new ArtDrawing(Symbols[symbol]),
        Gold = new GoldCell(),
        Tempts = symbols => PayLines.IsPromising(symbols, game.JackpotSymbol),
        LinesBehind = true,
        Line = static (way, colour) => WinLineLook.Make(way, colour, 9),
    };

    public static Node Make(KeptSpins kept)
    {
        FishGameControllUI game = new(kept);
        Night night = game.night = new();
        Node screen = SlotLook.Make(game, new()
        {
            Name = JourneyGame.Info.Id,
            Behind =
            [
                Ui.Picture("sky", All, "journey/background"),
                Ui.Picture("night", All, "journey/background-free").Hidden().As(out night.sky),
                Ui.Surface("glow", On(270, 150, 1166, 606), new Surface(SKColors.Transparent, 46) { Glow = (Palette.Gold2.Fade(0.7f), 16) }).Hidden().As(out night.glow),
                Ui.Picture("tree", On(1424, 158, 290, 660), "journey/peach-tree"),
                MonkeyKing.Make(King, out game.king),
                FreeSpinBadge.Make(game.Stake),
            ],
            Cabinet = [Ui.Picture("cabinet", On(276, 156, 1154, 594), "journey/cabinet")],
            Over =
            [
                .. Corners(),
                Ui.Group("lamps", All,
                    Ui.Picture("even", On(276, 156, 1154, 594), "journey/lights-1").As(out night.lamps),
                    Ui.Picture("odd", On(276, 156, 1154, 594), "journey/lights-2").Hidden().As(out night.otherLamps)).Hidden(),
            ],
            Reels = Reels(game),
            Lines = lines,
            Pot =
            [
                Ui.Surface("plate", On(520, 0, 666, 134), new PotPlate("#B5252E #6A0C1E")),
                Lantern(461), Lantern(1245),
            ],
            Moments = [Board(game)],
            Panels = [SlotPanel.History(game.Key), PrizeGuide.Make(game, Symbols, lines, ("#C9302F", "#8E1422", "#5E0A1C"), SKColor.Parse("#FF9A5A")), SlotPanel.BestWins(JourneyGame.Command + ".GLORY_BOARD", Peeking.Make(In(259, -152, 270, 135)))],
        });
        night.reels = game.Reels;
        return screen.With(night);
    }

    // The same ornament in each corner of the window, turned.
    private static IEnumerable<Node> Corners()
    {
        (float X, float Y)[] middles = [(387.6f, 205.6f), (1318.4f, 205.6f), (1318.4f, 700.4f), (387.6f, 700.4f)];
        return middles.Select(static (middle, i) =>
        {
            Node corner = Ui.Picture("corner", OnDisc(middle.X, middle.Y, 29.4f), "journey/corner");
            corner.Rotation = -90 * i;
            return corner;
        });
    }

    private static Node Lantern(float middle) => Ui.Surface("lantern", On(middle - 50, 0, 100, 140), new LanternFace("#FF8A50 #E2342C@48 #9A1420"));

    private static Node Board(FishGameControllUI game)
    {
        Node peeks = Ui.Picture("king", On(718, 160, 270, 135), "journey/king-peeks"), cheers = Ui.Picture("king", King, "journey/king-cheers");
        Node shade = new("shade", All, new Shade(SKColor.Parse("#2A0620")));
        Node hoard = new("hoard", On(0, 692, 1706, 120), new Skin(new Hoard()));
        game.board = new() { Pictures = ("journey/banner-big-win", "journey/banner-jackpot"), HasBulbs = true, Dark = shade, Shown = Show };
        return game.board.Make(On(295, 144, 1116, 521),
            (Mid(558, 289, 700), new TextStyle(77, Weight.ExtraBold, Palette.GoldText).Outlined(13, Palette.Red4)),
            (Mid(558, 403, 694), new TextStyle(88, Weight.ExtraBold, Palette.GoldText)),
            behind:
            [
                shade,
                new("red light", OnDisc(853, 404, 1000), new Skin(new LightDisc(SKColor.Parse("#B3A3131F")))),
                new("rays", OnDisc(853, 414, 950), new Rays(Palette.Gold2) { Turn = 40 }),
                Ui.Picture("light", OnDisc(853, 400, 650), "effects/glow-disc").Faded(0.9f),
                peeks, cheers,
                Fireworks.Make((190, 230, 330), (1522, 214, 300), (1590, 590, 230), (118, 590, 210)),
            ],
            front:
            [
                new("confetti", All, new Downpour(Confetti) { Count = 26, Size = (32, 54), Free = (340, 1366) }),
                new("coins", All, new Downpour("effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/coin-4") { Count = 12, Size = (70, 112), Free = (340, 1366) }),
                hoard,
            ]);

        // The hoard rises while the sum counts up.
        void Show(bool isJackpot)
        {
            const double Drops = 0.5, Counts = 1.5;
            (peeks.Active, cheers.Active) = (isJackpot, !isJackpot);
            hoard.Lift = new(0, -hoard.Height);
            hoard.LiftTo(default, Counts).With(delay: Drops);
        }
    }
}
