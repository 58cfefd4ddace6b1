using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>What a game lays on the shared table, from back to front.</summary>
public sealed record TableParts
{
    public required SeatPlace[] Seats { get; init; }

    /// <summary>The other players' cards and what lies in the middle.</summary>
    public Node[] Cards { get; init; } = [];

    /// <summary>The player's own cards and what is said of them.</summary>
    public Node[] Hand { get; init; } = [];

    /// <summary>The player's acts; each says with <see cref="ShownIn"/> in which states it is offered.</summary>
    public Node[] Buttons { get; init; } = [];

    /// <summary>What opens over all that, as a bet panel does.</summary>
    public Node[] Panels { get; init; } = [];

    /// <summary>From here on downwards it gets darker, so that the own cards stand out.</summary>
    public float ShadeTop { get; init; } = 690;

    /// <summary>Where a watcher reads that he is one.</summary>
    public TextPlace Watching { get; init; } = TextPlace.Mid(853, 872);

    /// <summary>What he reads there.</summary>
    public string WatchingText { get; init; } = "Bạn đang xem, chờ ván sau để vào chơi";

    /// <summary>The rules in a window.</summary>
    public required Node Help { get; init; }
}

/// <summary>The look that all card tables share: room, seats, title, corner buttons.</summary>
public static class TableLook
{
    public static readonly TextStyle Countdown = new TextStyle(90, Weight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A").Outlined(12, Palette.Red4);

    /// <summary>A quiet word that can be read on floor and felt alike.</summary>
    public static readonly TextStyle Told = Texts.Secondary.In(Palette.Cream).Outlined(4, "#04252A");

    public static Node Make(TableController table, TableParts parts)
    {
        Node[] seats = [.. parts.Seats.Select((place, seat) => SeatLook.Make(seat, place).As(out table.seats[seat]).Hidden())]; // until it is known who sits there
        return new Node(table.Game.Scene, All,
            new Node("room", All, new Picture("places/table-jade").Out(out table.room)),
            new Node("dusk", On(0, 0, 1706, 130), new Skin(new Surface("#9E04061A #0004061A", 0))),
            Ui.Group("cards", All, parts.Cards),
            Ui.Group("payment", All, new Node("coins", All).As(out table.coins)).As(out table.payment), // under all that tells who has won how much
            Ui.Group("seats", All, [.. Enumerable.Range(1, seats.Length - 1).OrderBy(seat => parts.Seats[seat].Y).Select(seat => seats[seat])]), // what is said lies over the plate above
            new Node("shade", On(0, parts.ShadeTop, 1706, 960 - parts.ShadeTop), new Skin(new Surface("#0004061A #BF04061A", 0))),
            Ui.Text("watching", parts.Watching, parts.WatchingText, Told).Hidden().As(out table.watching),
            Ui.Group("hand layer", All, parts.Hand),
            Ui.Group("buttons", All, parts.Buttons).As(out table.buttons),
            seats[0],
            Ui.Group("panels", All, parts.Panels),
            Ui.Text("countdown", TextPlace.Mid(853, 420 + 32), "", Countdown).With(new StartCountdown().Out(out table.countdown)).Hidden(),
            Waiting.Make(OnDisc(853, 900, 30)).As(out table.waiting), // below all decks and gates
            Banner.Make().As(out table.banner),
            Ui.Group("air", All).As(out table.air),
            Title(table),
            Notice(table),
            Ui.RoundButton("back", OnDisc(48, 46, 30), "back", clicked: table.showNoti).LeadingBack().As(out table.back).As(out table.wayBack),
            Ui.RoundButton("help", OnDisc(1514, 46, 30), "help", clicked: () => table.showHelpPanel(true)),
            Ui.RoundButton("chat", OnDisc(1586, 46, 30), "chat", clicked: table.showChatBox).With(Ui.Badge("badge", new(52, 8), "").As(out table.news)),
            Ui.RoundButton("settings", OnDisc(1658, 46, 30), "gear", clicked: table.showSettingPanel),
            parts.Help.As(out table.rules),
            TurnCall.Make(table))
            .With(table);
    }

    private static Node Title(TableController table) => new("title board", On(753, 0, 200, 54), new Skin(new TableSign()), new PlaqueWidth { More = 100, Least = 220 },
        new Node("title", All, new Label("", Texts.ScreenTitle) { Maximum = 640 }.Out(out table.sign)) { Y = 1 });

    // Slides out of the back button.
    private static Node Notice(TableController table) => new Node("notice", All,
        new Node("tip", On(92, 22, 200, 48), new Skin(new Surface(SKColor.Parse("#0A0E2E"), 12) { Line = Palette.Leaf, LineWidth = 1.8f, Shadow = (4, 4, 0.45f) }), new PlaqueWidth { More = 36, Least = 0 },
            new Node("title", All, new Label("", Texts.Body.Sized(18)).Out(out table.noticeText)) { Pivot = new(0, 0.5f) })
        { Pivot = new(0, 0.5f) }).Hidden().As(out table.notice);

    /// <summary>The board with the table's name and bet, hanging from the upper edge.</summary>
    private sealed record TableSign : Drawing
    {
        public override float Margin => 16;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPath shadow = Shape(width, height + 5, 0), frame = Shape(width, height, 0), lacquer = Shape(width, height, 4);
            canvas.Shadow(shadow, 5, 0.5f);
            canvas.Shape(frame, "#9A5A1E #FFF0B8", 0, height);
            canvas.Shape(lacquer, "#B5252E #7C1024", 0, height);
        }

        // Narrower below than above.
        private static SKPath Shape(float width, float height, float inset)
        {
            float side = inset * 1.15f, slant = 20 * (height - inset) / height;
            using SKPathBuilder path = new();
            path.MoveTo(side - 5, -9);
            path.LineTo(width - side + 5, -9);
            path.ArcTo(new SKPoint(width - slant - side, height - inset), new SKPoint(width / 2, height - inset), 9);
            path.ArcTo(new SKPoint(slant + side, height - inset), new SKPoint(side - 5, -9), 9);
            path.Close();
            return path.Detach();
        }
    }
}
