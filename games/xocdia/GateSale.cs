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
internal sealed class GateSale(Seating seating, TableSeat[] tableSeats) : Component
{
    private const int NoGate = -1; // in requests
    private readonly Button[] sellButtons = new Button[3];
    private Label priceLabel = null!;

    /// <summary>Whether the table is in the phase in which the dealer can sell a gate.</summary>
    public required Func<bool> IsSellingPhase { get; init; }

    /// <summary>The gate on sale; null if the dealer has not sold any.</summary>
    public GateOffer? Offer { get; private set; }

    // ---- controls

    public Node[] MakeButtons()
    {
        // The button lies away from the bet buttons, so that a late click on one of them does not buy a gate.
        Node buyNode = Ui.Button("buyGate", OnCanvas(852, 875, 190, 60), "Mua cửa").AssignTo(out Button buyButton);
        buyButton.Clicked = () => Buy(buyButton);
        return
        [
            ShowToBuyers(buyNode),
            ShowToBuyers(Ui.Text("price", TextPosition.Left(1066, 912, 610), "", TextStyles.Secondary).AssignTo(out priceLabel)),
            MakeSellButton(0, "sellEven", OnCanvas(449, 872, 280, 66), "Bán chẵn", ButtonColour.Red, 27, Gate.Even),
            MakeSellButton(1, "sellOdd", OnCanvas(976, 872, 280, 66), "Bán lẻ", ButtonColour.Blue, 27, Gate.Odd),
            MakeSellButton(2, "sellNone", OnCanvas(1470, 875, 190, 60), "Không bán", ButtonColour.Blue, 24, gate: null),
        ];
    }

    private Node ShowToBuyers(Node node) =>
        node.With(new VisibleInStates("buyGate") { Condition = () => !seating.IsOwner && Offer is { BuyerSlot: null } }).Hidden();

    private Node MakeSellButton(int index, string name, Box box, string text, ButtonColour colour, float fontSize, int? gate) =>
        Ui.Button(name, box, text, colour, () => Sell(gate), fontSize: fontSize)
            .With(new VisibleInStates { Condition = () => seating.IsOwner })
            .Hidden()
            .AssignTo(out sellButtons[index]);

    /// <summary>Enables the dealer's buttons if they can sell a gate now.</summary>
    public void UpdateSellButtons() => Array.ForEach(sellButtons, button => button.Usable = IsSellingPhase() && Offer == null);

    // ---- requests of the player

    /// <summary>Offers even or odd to the other players. If the gate is null, the dealer sells none.</summary>
    public void Sell(int? gate)
    {
        Array.ForEach(sellButtons, static button => button.Usable = false);
        this.SendAndWait(new OutgoingRequest("SELL_GATE").WriteByte(gate ?? NoGate), onRefused: UpdateSellButtons);
    }

    private void Buy(Button pressedButton) =>
        this.SendAndWait(new OutgoingRequest("BUY_GATE").WriteByte(Offer?.Gate ?? NoGate), pressedControl: pressedButton);

    // ---- decisions of the server

    /// <param name="otherPlayersBets">The Gold that the buyer can win or lose.</param>
    public void Begin(int gate, long otherPlayersBets)
    {
        Offer = new(gate);
        priceLabel.Text = $"Giữ cửa <color=gold>{Gate.NameOf(gate)}</color> thay nhà cái: "
            + $"ăn hoặc đền <color=gold>{AppUtil.FormatThousands(otherPlayersBets)} Gold</color>";
        UpdateSellButtons();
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
