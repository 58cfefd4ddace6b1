using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>What a game lays on the shared table, from back to front.</summary>
public sealed record TableParts
{
    public required SeatLayout[] Seats { get; init; }

    /// <summary>The other players' cards and what lies in the middle.</summary>
    public Node[] Cards { get; init; } = [];

    /// <summary>The player's own cards and what is said of them.</summary>
    public Node[] Hand { get; init; } = [];

    /// <summary>The player's acts; each says with <see cref="VisibleInStates"/> in which states it is offered.</summary>
    public Node[] Buttons { get; init; } = [];

    /// <summary>What opens over all that, as a bet panel does.</summary>
    public Node[] Panels { get; init; } = [];

    /// <summary>From here on downwards it gets darker, so that the own cards stand out.</summary>
    public float ShadeTop { get; init; } = 690;

    /// <summary>Where a watcher reads that he is one.</summary>
    public TextPosition WatchingTextPosition { get; init; } = TextPosition.Centre(853, 872);

    /// <summary>What he reads there.</summary>
    public string WatchingText { get; init; } = "Bạn đang xem, chờ ván sau để vào chơi";

    /// <summary>The rules in a window.</summary>
    public required Node HelpWindow { get; init; }
}

/// <summary>The look that all card tables share: room, seats, title, corner buttons.</summary>
public static class TableLook
{
    public static readonly TextStyle Countdown = new TextStyle(90, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A").WithOutline(12, Palette.Red4);

    /// <summary>A quiet word that can be read on floor and felt alike.</summary>
    public static readonly TextStyle HintStyle = TextStyles.Secondary.WithFill(Palette.Cream).WithOutline(4, "#04252A");

    public static Node Make(TableController table, TableParts parts)
    {
        Node[] seats = [.. parts.Seats.Select((place, seat) => SeatLook.Make(seat, place).AssignTo(out table.seats[seat]).Hidden())]; // until it is known who sits there
        return new Node(table.Game.Scene, FillParent,
            new Node("room", FillParent, new Picture("places/table-jade").AssignTo(out table.room)),
            new Node("dusk", On(0, 0, 1706, 130), new DrawingView(new Surface("#9E04061A #0004061A", 0))),
            Ui.Group("cards", FillParent, parts.Cards),
            Ui.Group("payment", FillParent, new Node("coins", FillParent).AssignTo(out table.coinLayer)).AssignTo(out table.paymentLayer), // under all that tells who has won how much
            Ui.Group("seats", FillParent, [.. Enumerable.Range(1, seats.Length - 1).OrderBy(seat => parts.Seats[seat].Y).Select(seat => seats[seat])]), // what is said lies over the plate above
            new Node("shade", On(0, parts.ShadeTop, 1706, 960 - parts.ShadeTop), new DrawingView(new Surface("#0004061A #BF04061A", 0))),
            Ui.Text("watching", parts.WatchingTextPosition, parts.WatchingText, HintStyle).Hidden().AssignTo(out table.watchingNotice),
            Ui.Group("hand layer", FillParent, parts.Hand),
            Ui.Group("buttons", FillParent, parts.Buttons).AssignTo(out table.buttons),
            seats[0],
            Ui.Group("panels", FillParent, parts.Panels),
            Ui.Text("countdown", TextPosition.Centre(853, 420 + 32), "", Countdown).With(new StartCountdown().AssignTo(out table.countdown)).Hidden(),
            LoadingIndicator.Make(AroundPointOnCanvas(853, 900, 30)).AssignTo(out table.loadingIndicator), // below all decks and gates
            Banner.Make().AssignTo(out table.banner),
            Ui.Group("air", FillParent).AssignTo(out table.flyingCardLayer),
            Title(table),
            Notice(table),
            Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back", clicked: table.showNoti).AsBackButton().AssignTo(out table.back).AssignTo(out table.backArrow),
            Ui.RoundButton("help", AroundPointOnCanvas(1514, 46, 30), "help", clicked: () => table.showHelpPanel(true)),
            Ui.RoundButton("chat", AroundPointOnCanvas(1586, 46, 30), "chat", clicked: table.showChatBox).With(Ui.Badge("badge", new(52, 8), "").AssignTo(out table.unreadBadge)),
            Ui.RoundButton("settings", AroundPointOnCanvas(1658, 46, 30), "gear", clicked: table.showSettingPanel),
            parts.HelpWindow.AssignTo(out table.rules),
            TurnReminder.Make(table))
            .With(table);
    }

    private static Node Title(TableController table) => new("title board", On(753, 0, 200, 54), new DrawingView(new TableSign()), new TitleAutoWidth { ExtraWidth = 100, MinWidth = 220 },
        new Node("title", FillParent, new Label("", TextStyles.ScreenTitle) { MaxWidth = 640 }.AssignTo(out table.signLabel)) { Y = 1 });

    // Slides out of the back button.
    private static Node Notice(TableController table) => new Node("notice", FillParent,
        new Node("tip", On(92, 22, 200, 48), new DrawingView(new Surface(SKColor.Parse("#0A0E2E"), 12) { Line = Palette.GoldLeaf, LineWidth = 1.8f, Shadow = (4, 4, 0.45f) }), new TitleAutoWidth { ExtraWidth = 36, MinWidth = 0 },
            new Node("title", FillParent, new Label("", TextStyles.Body.WithSize(18)).AssignTo(out table.noticeText)) { Pivot = new(0, 0.5f) })
        { Pivot = new(0, 0.5f) }).Hidden().AssignTo(out table.notice);

    /// <summary>The board with the table's name and bet, hanging from the upper edge.</summary>
    private sealed record TableSign : Drawing
    {
        public override float Margin => 16;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            using SKPath shadow = CreateShape(width, height + 5, 0), frame = CreateShape(width, height, 0), lacquer = CreateShape(width, height, 4);
            canvas.DrawShadow(shadow, 5, 0.5f);
            canvas.DrawShape(frame, "#9A5A1E #FFF0B8", 0, height);
            canvas.DrawShape(lacquer, "#B5252E #7C1024", 0, height);
        }

        // Narrower below than above.
        private static SKPath CreateShape(float width, float height, float inset)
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
