using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>Side bets: two players bet against each other on even or odd, independently of the bets on the gates.</summary>
internal sealed class SideBets(Seating seating, IReadOnlyList<TableSeat> tableSeats) : Component
{
    private const int OfferType = 1, AcceptanceType = 2;

    /// <param name="OtherPlayerSlot">Slot of the other player, who has made the offer or receives it.</param>
    /// <param name="Units">The bet, as a multiple of the table's bet.</param>
    /// <param name="Gate">Even or odd: the gate on which the player who makes the offer bets.</param>
    private sealed record Offer(int OtherPlayerSlot, int Units, int Gate)
    {
        /// <summary>User id of the player who made the offer. If they leave, another player can get the same slot.</summary>
        public long OffererId { get; init; }
    }

    private readonly HashSet<int> unavailableSlots = []; // players who can get no more offers in this match
    private readonly SideBetPanel panel = new();
    private Node offerBubble = null!;
    private Label offererLabel = null!, offerLabel = null!, acceptLabel = null!;
    private Offer? receivedOffer;
    private int clearCount; // if it has changed since a request was sent, the reply is out of date

    /// <summary>Whether the player can bet now.</summary>
    public required Func<bool> CanBet { get; init; }

    /// <summary>Called with the slot of the other player when the player has agreed on a side bet.</summary>
    public required Action<int> BetAgreed { get; init; }

    private long TableBet => Host.Get<SessionData>().table!.Bet; // 0 while it is unknown

    protected override void OnStart() => this.Listen("SIDE_BET", OnSideBetReceived);

    // ---- controls

    /// <summary>Creates a button at the seat of each player who can get an offer.</summary>
    public IEnumerable<Node> MakeOfferButtons() =>
        Enumerable.Range(1, tableSeats.Count - 1)
            .Where(static seat => seat != TableSeat.Dealer)
            .Select(seat => tableSeats[seat].MakeOfferButton(clicked: position => OpenPanel(seat, position)));

    /// <summary>
    /// Creates the bubble below the player's own seat in which another player offers a side bet, and the panel in which the player does so.
    /// </summary>
    public Node[] MakePanels() =>
    [
        Ui.Surface("offer", OnCanvas(22, 668, 270, 66), new SpeechBubble(84, -17),
            Ui.Text("name", TextPosition.Centre(135, 27, 250).InParent, "", new(18, FontWeight.SemiBold, Palette.Outline))
                .AssignTo(out offererLabel),
            Ui.Text("bet", TextPosition.Centre(135, 52, 250).InParent, "", new(19, FontWeight.ExtraBold, Palette.Red3))
                .AssignTo(out offerLabel),
            Ui.Button("refuse", InParent(2, 80, 112, 48), "Từ chối", ButtonColour.Blue, () => ReplyToOffer(false), fontSize: 20),
            Ui.Button("accept", InParent(126, 80, 142, 48), "Cược CHẴN", ButtonColour.Jade, () => ReplyToOffer(true), fontSize: 20)
                .AssignTo(out acceptLabel))
            .Hidden()
            .AssignTo(out offerBubble),
        panel.MakeNode(SendOffer),
    ];

    // ---- the match

    /// <summary>Called when the table is cleared, for a new match or a reload. Replies to earlier requests are then ignored.</summary>
    public void OnTableCleared() => clearCount++;

    /// <summary>Called when the betting starts: all players can get offers again.</summary>
    public void StartRound()
    {
        unavailableSlots.Clear();
        panel.Close();
        HideOffer();
        UpdateOffers();
    }

    /// <summary>
    /// Shows a button at each player who can get an offer. Closes the offer panel and hides the received offer if they are out of date.
    /// </summary>
    public void UpdateOffers()
    {
        bool canOffer = CanBet() && TableBet > 0;
        for (int seat = 0; seat < tableSeats.Count; seat++)
        {
            tableSeats[seat].AcceptsOffer = canOffer && seating.FindBySeat(seat) is { } player && !unavailableSlots.Contains(player.slotId);
        }

        if (!canOffer || !IsOffererSeated)
        {
            HideOffer();
        }

        if (!canOffer || panel.Player is { slotId: var slot } && (seating.FindBySlot(slot) == null || unavailableSlots.Contains(slot)))
        {
            panel.Close();
        }
    }

    private void ShowMessage(int slot, string text)
    {
        if (seating.FindBySlot(slot) != null)
        {
            tableSeats[seating.SeatOfSlot(slot)].ShowMessage(text);
        }
    }

    // ---- offers of the player

    private void OpenPanel(int seat, Vector2 buttonPosition)
    {
        if (seating.FindBySeat(seat) is { } player)
        {
            panel.Open(player, Host.Get<SessionData>().GetAvatar(player.userId), TableBet, buttonPosition);
        }
    }

    // Offers a side bet to the player whose panel is open.
    private void SendOffer(int gate, Button pressedButton)
    {
        if (panel.Player is not { } player)
        {
            return;
        }

        int slot = player.slotId;
        SendInThisMatch(OfferType, new(slot, panel.Units, gate), pressedButton, onGranted: () =>
        {
            bool hasAlreadyAccepted = !unavailableSlots.Add(slot);
            if (!hasAlreadyAccepted)
            {
                UpdateOffers();
                ShowMessage(slot, "Đã gửi yêu cầu.");
            }
        });
    }

    // Sends a request that has no effect after the end of this match.
    private void SendInThisMatch(int type, Offer offer, Button? pressedButton, Action onGranted)
    {
        int currentClearCount = clearCount;
        OutgoingRequest request = new OutgoingRequest("SIDE_BET")
            .WriteByte(type).WriteByte(offer.OtherPlayerSlot).WriteShort(offer.Units).WriteByte(offer.Gate);
        this.SendAndWait(request, _ =>
        {
            if (IsSameMatch())
            {
                onGranted();
            }
        }, pressedControl: pressedButton, isStillWanted: IsSameMatch);

        bool IsSameMatch() => currentClearCount == clearCount;
    }

    // ---- offers from others

    private void OnSideBetReceived(IncomingMessage message)
    {
        int type = message.ReadByte();
        Offer received = new(message.ReadByte(), message.ReadShort(), message.ReadByte() == Gate.Even ? Gate.Even : Gate.Odd);
        if (seating.FindBySlot(received.OtherPlayerSlot) is not { } player)
        {
            return;
        }

        if (type != OfferType)
        {
            unavailableSlots.Add(received.OtherPlayerSlot);
            BetAgreed(received.OtherPlayerSlot);
            UpdateOffers();
            ShowMessage(received.OtherPlayerSlot, "Nhận " + FormatOffer(received, "\n"));
            return;
        }

        receivedOffer = received with { OffererId = player.userId };
        offererLabel.UsesMarkup = false;
        offererLabel.Text = AppUtil.TruncateText(player.userName, 14) + " cược biên";
        offerLabel.Text = FormatOffer(received, " ");
        acceptLabel.Text = "Cược " + Gate.NameOf(received.Gate == Gate.Even ? Gate.Odd : Gate.Even);
        TableSeat.PopIn(offerBubble);
        Host.Input.BlockPresses(offerBubble); // a click that has already begun was meant for the previous offer
        PlaySound("ready", SoundChannel.Interface);
    }

    private string FormatOffer(Offer offer, string separator) =>
        $"{Gate.NameOf(offer.Gate)}{separator}{AppUtil.FormatThousands(offer.Units * TableBet)} Gold";

    private bool IsOffererSeated => receivedOffer is { } offer && seating.FindBySlot(offer.OtherPlayerSlot)?.userId == offer.OffererId;

    /// <summary>Accepts or declines the received offer.</summary>
    public void ReplyToOffer(bool isAccepted)
    {
        Offer? offer = IsOffererSeated ? receivedOffer : null;
        HideOffer();
        if (offer == null)
        {
            return;
        }

        if (!isAccepted)
        {
            unavailableSlots.Add(offer.OtherPlayerSlot);
            UpdateOffers();
            return;
        }

        SendInThisMatch(AcceptanceType, offer, pressedButton: null, onGranted: () =>
        {
            BetAgreed(offer.OtherPlayerSlot);
            ShowMessage(offer.OtherPlayerSlot, "Cược " + FormatOffer(offer, "\n"));
            // After accepting an offer, the player can no longer make offers.
            unavailableSlots.UnionWith(seating.Players.Select(static player => player.slotId));
            UpdateOffers();
        });
    }

    private void HideOffer()
    {
        receivedOffer = null;
        offerBubble.Active = false;
    }
}
