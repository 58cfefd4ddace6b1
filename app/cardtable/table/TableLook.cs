using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The parts that a game adds to the shared table. The nodes are ordered from back to front.</summary>
public sealed record TableParts
{
    public required SeatLayout[] Seats { get; init; }

    /// <summary>The cards of the other players and in the centre of the table.</summary>
    public Node[] Cards { get; init; } = [];

    /// <summary>The player's cards and the texts about them.</summary>
    public Node[] Hand { get; init; } = [];

    /// <summary>The buttons for the player's actions. Each has a <see cref="VisibleInStates"/> with its states.</summary>
    public Node[] Buttons { get; init; } = [];

    /// <summary>Panels that open in front of the seats, cards and buttons, such as a bet panel.</summary>
    public Node[] Panels { get; init; } = [];

    /// <summary>Below this line the table gets darker, so that the player's cards stand out.</summary>
    public float ShadeTop { get; init; } = 690;

    /// <summary>The position of <see cref="WatchingText"/>.</summary>
    public TextPosition WatchingTextPosition { get; init; } = TextPosition.Centre(853, 872);

    /// <summary>The text for a player who only watches.</summary>
    public string WatchingText { get; init; } = "Bạn đang xem, chờ ván sau để vào chơi";

    /// <summary>The window with the rules of the game.</summary>
    public required Node HelpWindow { get; init; }
}

/// <summary>Builds what all card tables share: the room, the seats, the table's sign and the corner buttons.</summary>
public static class TableLook
{
    public static readonly TextStyle Countdown =
        new TextStyle(90, FontWeight.ExtraBold, "#FFFFFF #FFF0B8 #FFC63D #E8901A").WithOutline(12, Palette.Red4);

    /// <summary>The style of hints. Their outline keeps them legible on the floor and on the table.</summary>
    public static readonly TextStyle HintStyle = TextStyles.Secondary.WithFill(Palette.Cream).WithOutline(4, "#04252A");

    public static Node MakeNode(TableController table, TableParts parts)
    {
        // The seats are hidden until the players are known.
        Node[] seats = [.. parts.Seats.Select((layout, seat) => SeatLook.MakeNode(seat, layout).AssignTo(out table.seats[seat]).Hidden())];

        // Seats further down lie in front, because a chat bubble must cover the name plate of the seat above it.
        IEnumerable<Node> otherSeats = Enumerable.Range(1, seats.Length - 1)
            .OrderBy(seat => parts.Seats[seat].Y)
            .Select(seat => seats[seat]);
        return new Node(table.Game.Scene, FillParent,
            new Node("room", FillParent, new Picture("places/table-jade").AssignTo(out table.room)),
            new Node("dusk", OnCanvas(0, 0, 1706, 130), new DrawingView(new Surface("#9E04061A #0004061A", 0))),
            Ui.Group("cards", FillParent, parts.Cards),

            // Payments are behind the texts that show how much each player has won.
            Ui.Group("payment", FillParent, new Node("coins", FillParent).AssignTo(out table.coinLayer)).AssignTo(out table.paymentLayer),
            Ui.Group("seats", FillParent, [.. otherSeats]),
            new Node("shade", OnCanvas(0, parts.ShadeTop, 1706, 960 - parts.ShadeTop),
                new DrawingView(new Surface("#0004061A #BF04061A", 0))),
            Ui.Text("watching", parts.WatchingTextPosition, parts.WatchingText, HintStyle).Hidden().AssignTo(out table.watchingNotice),
            Ui.Group("hand layer", FillParent, parts.Hand),
            Ui.Group("buttons", FillParent, parts.Buttons).AssignTo(out table.buttons),
            seats[0],
            Ui.Group("panels", FillParent, parts.Panels),
            Ui.Text("countdown", TextPosition.Centre(853, 420 + 32), "", Countdown)
                .With(new StartCountdown().AssignTo(out table.countdown)).Hidden(),

            // The loading indicator is below the cards and betting areas of all tables.
            LoadingIndicator.MakeNode(AroundPointOnCanvas(853, 900, 30)).AssignTo(out table.loadingIndicator),
            TableBanner.MakeNode().AssignTo(out table.banner),
            Ui.Group("air", FillParent).AssignTo(out table.flyingCardLayer),
            MakeTitle(table),
            SlidingNotice.MakeNode().AssignTo(out table.leaveNotice),
            Ui.RoundButton("back", AroundPointOnCanvas(48, 46, 30), "back", clicked: table.showNoti).AsBackButton()
                .AssignTo(out table.back),
            Ui.RoundButton("help", AroundPointOnCanvas(1514, 46, 30), "help", clicked: () => table.showHelpPanel(true)),
            Ui.RoundButton("chat", AroundPointOnCanvas(1586, 46, 30), "chat", clicked: table.showChatBox)
                .With(Ui.Badge("badge", new(52, 8), "").AssignTo(out table.unreadBadge)),
            Ui.RoundButton("settings", AroundPointOnCanvas(1658, 46, 30), "gear", clicked: table.showSettingPanel),
            parts.HelpWindow.AssignTo(out table.rules),
            TurnReminder.MakeNode(table))
            .With(table);
    }

    private static Node MakeTitle(TableController table) => new(
        "title board", OnCanvas(753, 0, 200, 54),
        new DrawingView(new TableSignDrawing()),
        new TitleAutoWidth { ExtraWidth = 100, MinWidth = 220 },
        new Node("title", FillParent, new Label("", TextStyles.ScreenTitle) { MaxWidth = 640 }.AssignTo(out table.tableSignLabel))
        {
            Y = 1,
        });

    /// <summary>The sign with the table's name and bet, which hangs from the upper edge of the screen.</summary>
    private sealed record TableSignDrawing : Drawing
    {
        public override float Margin => 16;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            using SKPath shadow = CreateShape(width, height + 5, 0);
            using SKPath frame = CreateShape(width, height, 0);
            using SKPath lacquer = CreateShape(width, height, 4);
            canvas.DrawShadow(shadow, 5, 0.5f);
            canvas.DrawShape(frame, "#9A5A1E #FFF0B8", 0, height);
            canvas.DrawShape(lacquer, "#B5252E #7C1024", 0, height);
        }

        // The shape is narrower at the bottom than at the top.
        private static SKPath CreateShape(float width, float height, float inset)
        {
            float side = inset * 1.15f;
            float slant = 20 * (height - inset) / height;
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
