using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>A gate that the dealer sells.</summary>
/// <param name="Gate">Even or odd.</param>
/// <param name="BuyerSlot">Slot of the player who has bought the gate and pays its winners; null if nobody has bought it yet.</param>
internal sealed record GateOffer(int Gate, int? BuyerSlot = null);

/// <summary>
/// The sale of a gate. The dealer can sell even or odd. At this gate, the buyer then gets the lost bets and pays the winners instead of the
/// dealer.
/// </summary>
internal sealed class GateSale(Seating seating, TableSeat[] tableSeats)
{
    private readonly Button[] sellButtons = new Button[3];
    private Label priceLabel = null!;

    /// <summary>The gate on sale; null if the dealer has not sold any.</summary>
    public GateOffer? Offer { get; private set; }

    // ---- controls

    /// <param name="buy">Called with the pressed button.</param>
    /// <param name="sell">Called with the gate that the dealer wants to sell, or -1 for none.</param>
    public Node[] MakeButtons(Action<Button> buy, Action<int> sell)
    {
        // The button lies away from the bet buttons, so that a late click on one of them does not buy a gate.
        Node buyNode = Ui.Button("buyGate", OnCanvas(852, 875, 190, 60), "Mua cửa").AssignTo(out Button buyButton);
        buyButton.Clicked = () => buy(buyButton);
        return
        [
            ShowToBuyers(buyNode),
            ShowToBuyers(Ui.Text("price", TextPosition.Left(1066, 912, 610), "", TextStyles.Secondary).AssignTo(out priceLabel)),
            MakeSellButton(0, "sellEven", OnCanvas(449, 872, 280, 66), "Bán chẵn", ButtonColour.Red, 27, () => sell(Gate.Even)),
            MakeSellButton(1, "sellOdd", OnCanvas(976, 872, 280, 66), "Bán lẻ", ButtonColour.Blue, 27, () => sell(Gate.Odd)),
            MakeSellButton(2, "sellNone", OnCanvas(1470, 875, 190, 60), "Không bán", ButtonColour.Blue, 24, () => sell(-1)),
        ];
    }

    private Node ShowToBuyers(Node node) =>
        node.With(new VisibleInStates("buyGate") { Condition = () => !seating.IsOwner && Offer is { BuyerSlot: null } }).Hidden();

    private Node MakeSellButton(int index, string name, Box box, string text, ButtonColour colour, float fontSize, Action clicked) =>
        Ui.Button(name, box, text, colour, clicked, fontSize: fontSize)
            .With(new VisibleInStates { Condition = () => seating.IsOwner })
            .Hidden()
            .AssignTo(out sellButtons[index]);

    /// <summary>Enables or disables the dealer's buttons. They stay disabled after a sale.</summary>
    public void AllowSelling(bool isAllowed) => Array.ForEach(sellButtons, button => button.Usable = isAllowed && Offer == null);

    // ---- the sale

    /// <param name="otherPlayersBets">The Gold that the buyer can win or lose.</param>
    public void Begin(int gate, long otherPlayersBets)
    {
        Offer = new(gate);
        priceLabel.Text = $"Giữ cửa <color=gold>{Gate.NameOf(gate)}</color> thay nhà cái: "
            + $"ăn hoặc đền <color=gold>{AppUtil.FormatThousands(otherPlayersBets)} Gold</color>";
        AllowSelling(false);
    }

    public void SetBuyer(int slot)
    {
        Offer = Offer! with { BuyerSlot = slot };
        MarkBuyer();
    }

    /// <summary>Marks the seat of the buyer, if there is one.</summary>
    public void MarkBuyer()
    {
        int? buyerSeat = Offer?.BuyerSlot is { } buyer && seating.FindBySlot(buyer) != null ? seating.SeatOfSlot(buyer) : null;
        for (int seat = 0; seat < tableSeats.Length; seat++)
        {
            if (seat == buyerSeat)
            {
                tableSeats[seat].ShowBoughtGate(Offer!.Gate);
            }
            else
            {
                tableSeats[seat].HideBoughtGate();
            }
        }
    }

    /// <summary>Called at the end of a match. The tag with the name of the bought gate stays until the next match.</summary>
    public void End()
    {
        Offer = null;
        Array.ForEach(tableSeats, static seat => seat.HideBuyerMark());
    }

    public void Clear()
    {
        Offer = null;
        MarkBuyer();
    }
}
