using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

internal static class XocDiaLook
{
    private const float Radius = 44;

    // The player, two at the left, the dealer at the top, and so on round the board.
    private static readonly (float X, float Y)[] seats = [(105, 546), (105, 370), (438, 112), (853, 112), (1268, 112), (1601, 370), (1601, 546)];
    private static readonly TextStyle talk = new(18, Weight.Bold, Palette.Outline);

    private static bool IsTop(int seat) => seat is 2 or 3 or 4;

    /// <summary>Of the two at each edge the upper one has no room below his plate.</summary>
    private static bool IsUpper(int seat) => seat is 1 or 5;

    public static Node Make()
    {
        XocDiaControler table = new();
        return TableLook.Make(table, new()
        {
            Seats = [.. seats.Select(static (seat, i) => SeatPlace.Small(seat.X, seat.Y) with { WordsBeside = true, TalkRise = i == 0 || IsTop(i) ? null : 22 })],
            Cards =
            [
                new Node("tint", All, new Shade(SKColor.Parse("#6B0A0620"))),
                PastResults.Make().As(out table.history),
                Ui.Picture("board", On(315, 474, 1075, 361), "xocdia/board", null, false, [.. Enumerable.Range(0, Gate.Count).Select(gate => Gate.Make(gate, () => table.bets.Lay(gate)).As(out table.gates[gate]))]),
                MomentLight.Make("weighing").As(out table.weighing),
                GateScale.Make().As(out table.scale),
                Ui.Surface("bar", On(0, 850, 1706, 110), new Bar()),
                Ui.Balance("purse", On(52, 880, 268, 50), style: Texts.Balance.Sized(28)).As(out table.purse.Sum).With(table.purse),
                .. Enumerable.Range(1, 6).Where(static seat => seat != 3).Select(seat => AskButton(table.sideBets, seat)),
            ],
            ShadeTop = 960,
            Watching = TextPlace.Mid(853, 912),
            Buttons =
            [
                ChipChoices(table),
                Act("rebet", 1058, "Đặt lại", table.bets.Again).As(out table.bets.again),
                Act("betx2", 1264, "Gấp đôi", table.bets.Twice).As(out table.bets.twice),
                Act("unbet", 1470, "Hủy cược", table.bets.Withdraw).As(out table.bets.back),
                // Not where the bets are: who presses one of those late does not want a gate.
                Ui.Button("buyGate", On(852, 875, 190, 60), "Mua cửa", clicked: table.doBuyGate).With(new ShownIn("buyGate") { When = () => table.MayBuy }).Hidden().As(out table.buy),
                Ui.Text("price", TextPlace.Left(1066, 912, 610), "", Texts.Secondary).With(new ShownIn("buyGate") { When = () => table.MayBuy }).Hidden().As(out table.price),
                Ui.Button("sellEven", On(449, 872, 280, 66), "Bán chẵn", ButtonColour.Red, () => table.doSellGate(Gate.Even), size: 27).With(new ShownIn { When = () => table.IsDealer }).Hidden().As(out table.sell[0]),
                Ui.Button("sellOdd", On(976, 872, 280, 66), "Bán lẻ", ButtonColour.Blue, () => table.doSellGate(Gate.Odd), size: 27).With(new ShownIn { When = () => table.IsDealer }).Hidden().As(out table.sell[1]),
                Ui.Button("sellNone", On(1470, 875, 190, 60), "Không bán", ButtonColour.Blue, () => table.doSellGate(-1)).With(new ShownIn { When = () => table.IsDealer }).Hidden().As(out table.sell[2]),
                Ui.Button("prepare", On(758, 875, 190, 60), "Xóc thử", ButtonColour.Blue, () => table.dish.Rattle()).With(new ShownIn { When = () => table.MayPrepare }).Hidden(),
            ],
            Panels =
            [
                .. Enumerable.Range(0, 7).SelectMany(seat => Buyer(table, seat)),
                .. Enumerable.Range(1, 6).Select(seat => Note(seat).As(out table.sideBets.notes[seat]!)),
                Offer(table.sideBets),
                SideBetPanel.Make(table.sideBets.Send).As(out table.sideBets.panel),
                Dish.Make().As(out table.dish),
                StatusLine.Make().As(out table.status),
                new Node("flying chips", All, new ChipFlights().Out(out table.chips)) { TakesHits = false },
                .. Enumerable.Range(0, 7).Select(seat => Earned(seat).As(out table.earned[seat])), // chips that come home do not cover it
            ],
            Help = XocDiaRules.Make(),
        }).With(table.bets, table.sideBets);

        Node Act(string name, float left, string text, Action clicked) =>
            Ui.Button(name, On(left, 875, 190, 60), text, ButtonColour.Blue, clicked).With(new ShownIn("bet") { When = () => !table.IsDealer }).Hidden();
    }

    private static Node ChipChoices(XocDiaControler table)
    {
        Node choices = Ui.Group("chips to bet", On(380, 856, 430, 104), new ToggleGroup(), new ShownIn("bet") { When = () => !table.IsDealer }).Hidden();
        for (int i = 0; i < OwnBets.Chips.Length; i++)
        {
            int chip = i;
            choices.Add(ChipChoice.Make("chip" + i, 44 + i * 112, 40, OwnBets.Chips[i], on =>
            {
                if (on)
                {
                    table.bets.Choose(chip);
                }
            }).As(out table.bets.chips[i]));
        }

        return choices.Sounding("sl7_click");
    }

    // ---- what stands at the seats

    private static Node AskButton(SideBets bets, int seat) =>
        Ui.RoundButton("ask" + seat, OnDisc(seats[seat].X + (seat < 5 ? 77 : -77), seats[seat].Y, 21), "swap", clicked: () => bets.Open(seat)).Hidden().As(out bets.ask[seat]!);

    private static Node[] Buyer(XocDiaControler table, int seat)
    {
        (float x, float y) = seats[seat];
        return
        [
            Ui.Picture("buyer" + seat, OnDisc(x + (seat < 5 ? -52 : 52), y, 25), "xocdia/gate-buyer").Hidden().As(out table.buyers[seat]),
            (IsTop(seat) ? Tag.Make("bought" + seat, x - 146, y, 36, 18, 0) : Tag.Make("bought" + seat, x, y + (IsUpper(seat) ? -68 : 122), 36, 18, 0)).As(out table.bought[seat]),
        ];
    }

    // Across the face, as at other tables; that of the dealer lies below the bowl by then.
    private static Node Earned(int seat)
    {
        (float x, float y) = seats[seat];
        return Ui.Text("earned" + seat, TextPlace.Mid(x, y + 10, 112), "", Texts.Money).Hidden();
    }

    private static Node Note(int seat)
    {
        const float Width = 170, Height = 62, Gap = 26, Tail = 17;
        (float x, float y) = seats[seat];
        float below = y + Radius + 52 + Gap;
        (float left, float top, Bubble bubble) = seat switch
        {
            2 => (x + 110, below - 88, new Bubble(-Tail, 16)), // the results lie below him
            _ when IsUpper(seat) => (x - Width / 2, y - Radius - Gap - Height, new(Width / 2, Height + Tail)),
            _ => (x - Width / 2, below, new(Width / 2, -Tail)),
        };
        return Ui.Surface("note" + seat, On(left, top, Width, Height), bubble, new Node("text", In(8, 0, Width - 16, Height), new Label("", talk) { Wrap = true })).Hidden();
    }

    /// <summary>A neighbour wants to bet against the player: below his own seat.</summary>
    private static Node Offer(SideBets bets) => Ui.Surface("offer", On(22, 668, 270, 66), new Bubble(84, -17),
        Ui.Text("name", TextPlace.Mid(135, 27, 250).Inside, "", new(18, Weight.SemiBold, Palette.Outline)).As(out bets.offerer),
        Ui.Text("bet", TextPlace.Mid(135, 52, 250).Inside, "", new(19, Weight.ExtraBold, Palette.Red3)).As(out bets.offer),
        Ui.Button("accept", In(2, 80, 126, 48), "Nhận", ButtonColour.Jade, () => bets.Answer(true), size: 20),
        Ui.Button("refuse", In(142, 80, 126, 48), "Từ chối", ButtonColour.Blue, () => bets.Answer(false), size: 20)).Hidden().As(out bets.bubble);

    /// <summary>The strip below the board, with the emblem of the house.</summary>
    private sealed record Bar : Drawing
    {
        private static readonly Strip strip = new(AtBottom: true);

        public override float Margin => strip.Margin;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            strip.Paint(canvas, width, height, tools);
            canvas.Save();
            canvas.ClipRect(new(0, 3, width, height));
            for (float x = 493; x < width; x += 180)
            {
                canvas.DrumStar(x, height / 2 + 6, 74, SKColors.White, 0.07f);
            }

            canvas.Restore();
        }
    }
}
