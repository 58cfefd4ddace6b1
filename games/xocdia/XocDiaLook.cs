using Korval.CardTable;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

internal static class XocDiaLook
{
    private const float SeatRadius = 44;

    // Centres of the avatars: first the player's own seat, then clockwise round the board. The dealer sits at the top centre.
    private static readonly (float X, float Y)[] seats =
        [(105, 546), (105, 370), (438, 112), (853, 112), (1268, 112), (1601, 370), (1601, 546)];

    private static readonly TextStyle messageStyle = new(18, FontWeight.Bold, Palette.Outline);

    private static bool IsTopSeat(int seat) => seat is 2 or 3 or 4;

    /// <summary>
    /// Whether the seat is the upper one of the two seats at the left or right edge. It has no room below its name plate.
    /// </summary>
    private static bool IsUpperSideSeat(int seat) => seat is 1 or 5;

    public static Node MakeNode()
    {
        XocDiaControler table = new();
        return TableLook.MakeNode(table, new()
        {
            Seats =
            [
                .. seats.Select(static (seat, i) => SeatLayout.CreateSmall(seat.X, seat.Y) with
                {
                    HasTagAtSide = true,
                    ChatBubbleOffsetY = i == 0 || IsTopSeat(i) ? null : 22,
                }),
            ],
            Cards =
            [
                new Node("tint", FillParent, new ColourFill(SKColor.Parse("#6B0A0620"))),
                PastResults.MakeNode().AssignTo(out table.history),
                Ui.Picture("board", OnCanvas(315, 474, 1075, 361), "xocdia/board", null, false,
                [
                    .. Enumerable.Range(0, Gate.Count).Select(gate =>
                        Gate.MakeNode(gate, () => table.bets.PlaceChip(gate)).AssignTo(out table.gates[gate])),
                ]),
                Spotlight.MakeNode("weighing").AssignTo(out table.weighingSpotlight),
                WeighingScale.MakeNode().AssignTo(out table.scale),
                Ui.Surface("bar", OnCanvas(0, 850, 1706, 110), new BottomBarDrawing()),
                Ui.Balance("purse", OnCanvas(52, 880, 268, 50), style: TextStyles.Balance.WithSize(28))
                    .AssignTo(out table.balance.Counter)
                    .With(table.balance),
                .. Enumerable.Range(1, 6).Where(static seat => seat != 3).Select(seat => MakeOfferButton(table.sideBets, seat)),
            ],
            ShadeTop = 960,
            WatchingTextPosition = TextPosition.Centre(853, 912),
            Buttons =
            [
                MakeChipButtons(table),
                MakeActionButton("rebet", 1058, "Đặt lại", table.bets.RepeatLastBets).AssignTo(out table.bets.repeatButton),
                MakeActionButton("betx2", 1264, "Gấp đôi", table.bets.DoubleBets).AssignTo(out table.bets.doubleButton),
                MakeActionButton("unbet", 1470, "Hủy cược", table.bets.WithdrawBets).AssignTo(out table.bets.withdrawButton),
                // The button lies away from the bet buttons, so that a late click on one of them does not buy a gate.
                Ui.Button("buyGate", OnCanvas(852, 875, 190, 60), "Mua cửa", clicked: table.doBuyGate)
                    .With(new VisibleInStates("buyGate") { Condition = () => table.CanBuyGate })
                    .Hidden()
                    .AssignTo(out table.buyButton),
                Ui.Text("price", TextPosition.Left(1066, 912, 610), "", TextStyles.Secondary)
                    .With(new VisibleInStates("buyGate") { Condition = () => table.CanBuyGate })
                    .Hidden()
                    .AssignTo(out table.priceLabel),
                Ui.Button("sellEven", OnCanvas(449, 872, 280, 66), "Bán chẵn", ButtonColour.Red,
                    () => table.doSellGate(Gate.Even), fontSize: 27)
                    .With(new VisibleInStates { Condition = () => table.IsDealer })
                    .Hidden()
                    .AssignTo(out table.sellButtons[0]),
                Ui.Button("sellOdd", OnCanvas(976, 872, 280, 66), "Bán lẻ", ButtonColour.Blue,
                    () => table.doSellGate(Gate.Odd), fontSize: 27)
                    .With(new VisibleInStates { Condition = () => table.IsDealer })
                    .Hidden()
                    .AssignTo(out table.sellButtons[1]),
                Ui.Button("sellNone", OnCanvas(1470, 875, 190, 60), "Không bán", ButtonColour.Blue, () => table.doSellGate(-1))
                    .With(new VisibleInStates { Condition = () => table.IsDealer })
                    .Hidden()
                    .AssignTo(out table.sellButtons[2]),
                Ui.Button("prepare", OnCanvas(758, 875, 190, 60), "Xóc thử", ButtonColour.Blue, () => table.dish.ShakeBriefly())
                    .With(new VisibleInStates { Condition = () => table.CanShakeDishBriefly })
                    .Hidden(),
            ],
            Panels =
            [
                .. Enumerable.Range(0, 7).SelectMany(seat => MakeBuyerMarks(table, seat)),
                .. Enumerable.Range(1, 6).Select(seat => MakeMessageBubble(seat).AssignTo(out table.sideBets.messageBubbles[seat]!)),
                MakeOfferBubble(table.sideBets),
                SideBetPanel.MakeNode(table.sideBets.SendOffer).AssignTo(out table.sideBets.panel),
                Dish.MakeNode().AssignTo(out table.dish),
                StatusLine.MakeNode().AssignTo(out table.status),
                new Node("flying chips", FillParent, new FlyingChipLayer().AssignTo(out table.flyingChips)) { AcceptsPointer = false },
                // The results lie above the flying chips, which would otherwise cover them.
                .. Enumerable.Range(0, 7).Select(seat => MakeResultLabel(seat).AssignTo(out table.resultLabels[seat])),
            ],
            HelpWindow = XocDiaRules.MakeNode(),
        }).With(table.bets, table.sideBets);

        Node MakeActionButton(string name, float left, string text, Action clicked) =>
            Ui.Button(name, OnCanvas(left, 875, 190, 60), text, ButtonColour.Blue, clicked)
                .With(new VisibleInStates("bet") { Condition = () => !table.IsDealer })
                .Hidden();
    }

    private static Node MakeChipButtons(XocDiaControler table)
    {
        Node buttons = Ui.Group("chips to bet", OnCanvas(380, 856, 430, 104),
            new ToggleGroup(),
            new VisibleInStates("bet") { Condition = () => !table.IsDealer })
            .Hidden();
        for (int i = 0; i < OwnBets.ChipValuesInUnits.Length; i++)
        {
            int chipIndex = i;
            buttons.Add(ChipButton.MakeNode("chip" + i, 44 + i * 112, 40, OwnBets.ChipValuesInUnits[i], isSelected =>
            {
                if (isSelected)
                {
                    table.bets.SelectChip(chipIndex);
                }
            }).AssignTo(out table.bets.chipButtons[i]));
        }

        return buttons.WithClickSound("sl7_click");
    }

    // ---- parts at the seats

    private static Node MakeOfferButton(SideBets bets, int seat)
    {
        float x = seats[seat].X + (seat < 5 ? 77 : -77);
        return Ui.RoundButton("ask" + seat, AroundPointOnCanvas(x, seats[seat].Y, 21), "swap", clicked: () => bets.OpenPanel(seat))
            .Hidden()
            .AssignTo(out bets.offerButtons[seat]!);
    }

    private static Node[] MakeBuyerMarks(XocDiaControler table, int seat)
    {
        (float x, float y) = seats[seat];
        (float tagX, float tagY) = seat switch
        {
            _ when IsTopSeat(seat) => (x - 146, y),
            _ when IsUpperSideSeat(seat) => (x, y - 68),
            _ => (x, y + 122),
        };
        return
        [
            Ui.Picture("buyer" + seat, AroundPointOnCanvas(x + (seat < 5 ? -52 : 52), y, 25), "xocdia/gate-buyer")
                .Hidden()
                .AssignTo(out table.buyerMarks[seat]),
            TextTag.MakeNode("bought" + seat, tagX, tagY, 36, 18, 0).AssignTo(out table.boughtGateTags[seat]),
        ];
    }

    // The label lies across the avatar. It is not part of the seat, because the bowl and the flying chips would cover it there.
    private static Node MakeResultLabel(int seat)
    {
        (float x, float y) = seats[seat];
        return Ui.Text("earned" + seat, TextPosition.Centre(x, y + 10, 112), "", TextStyles.Money).Hidden();
    }

    private static Node MakeMessageBubble(int seat)
    {
        const float Width = 170, Height = 62, Gap = 26, Tail = 17;
        (float x, float y) = seats[seat];
        float topBelowSeat = y + SeatRadius + 52 + Gap;
        (float left, float top, SpeechBubble bubble) = seat switch
        {
            2 => (x + 110, topBelowSeat - 88, new SpeechBubble(-Tail, 16)), // the past results are shown below this seat
            _ when IsUpperSideSeat(seat) => (x - Width / 2, y - SeatRadius - Gap - Height, new(Width / 2, Height + Tail)),
            _ => (x - Width / 2, topBelowSeat, new(Width / 2, -Tail)),
        };
        return Ui.Surface("note" + seat, OnCanvas(left, top, Width, Height), bubble,
            new Node("text", InParent(8, 0, Width - 16, Height), new Label("", messageStyle) { Wrap = true }))
            .Hidden();
    }

    /// <summary>The bubble below the player's own seat in which another player offers a side bet.</summary>
    private static Node MakeOfferBubble(SideBets bets) => Ui.Surface("offer", OnCanvas(22, 668, 270, 66), new SpeechBubble(84, -17),
        Ui.Text("name", TextPosition.Centre(135, 27, 250).InParent, "", new(18, FontWeight.SemiBold, Palette.Outline))
            .AssignTo(out bets.offererLabel),
        Ui.Text("bet", TextPosition.Centre(135, 52, 250).InParent, "", new(19, FontWeight.ExtraBold, Palette.Red3))
            .AssignTo(out bets.offerLabel),
        Ui.Button("accept", InParent(2, 80, 126, 48), "Nhận", ButtonColour.Jade, () => bets.ReplyToOffer(true), fontSize: 20),
        Ui.Button("refuse", InParent(142, 80, 126, 48), "Từ chối", ButtonColour.Blue, () => bets.ReplyToOffer(false), fontSize: 20))
        .Hidden()
        .AssignTo(out bets.offerBubble);

    /// <summary>Draws the bar at the bottom of the screen, with Korval's emblem as a pattern.</summary>
    private sealed record BottomBarDrawing : Drawing
    {
        private static readonly ScreenBar screenBar = new(IsAtBottom: true);

        public override float Margin => screenBar.Margin;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            screenBar.Paint(canvas, width, height, tools);
            canvas.Save();
            canvas.ClipRect(new(0, 3, width, height));
            for (float x = 493; x < width; x += 180)
            {
                canvas.DrawStarEmblem(x, height / 2 + 6, 74, SKColors.White, 0.07f);
            }

            canvas.Restore();
        }
    }
}
