using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>Side bets: two players bet against each other on even or odd, independently of the bets on the gates.</summary>
internal sealed class SideBets(XocDiaControler table, Seating seating) : Component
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
    private Offer? receivedOffer;

    /// <summary>Whether the player has agreed on a side bet in this match.</summary>
    public bool HasBet { get; set; }

    // Assigned by XocDiaLook. The arrays are indexed by seat; the player's own seat and the dealer's have no offer button.
    public readonly Node?[] offerButtons = new Node?[seating.Count], messageBubbles = new Node?[seating.Count];
    public SideBetPanel panel = null!;
    public Node offerBubble = null!;
    public Label offererLabel = null!, offerLabel = null!;

    protected override void OnStart() => this.Listen("SIDE_BET", OnSideBetReceived);

    // ---- offers of the player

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
        bool canOffer = table is { CanBet: true, BaseBet: > 0 };
        for (int seat = 0; seat < offerButtons.Length; seat++)
        {
            offerButtons[seat]?.Active = canOffer && seating.FindBySeat(seat) is { } player && !unavailableSlots.Contains(player.slotId);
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

    private bool IsOffererSeated => receivedOffer is { } offer && seating.FindBySlot(offer.OtherPlayerSlot)?.userId == offer.OffererId;

    public void OpenPanel(int seat)
    {
        if (seating.FindBySeat(seat) is { } player)
        {
            panel.Open(player, Host.Get<SessionData>().GetAvatar(player.userId), table.BaseBet, offerButtons[seat]!.CanvasPosition);
        }
    }

    /// <summary>Offers a side bet to the player whose panel the local player has opened.</summary>
    public void SendOffer(int gate, Button pressedButton)
    {
        if (panel.Player is not { } player)
        {
            return;
        }

        int slot = player.slotId;
        int clearCount = table.TableClearCount;
        this.SendAndWait(CreateRequest(OfferType, new(slot, panel.Units, gate)), _ =>
        {
            // Add returns false if the other player has already accepted the offer.
            if (clearCount == table.TableClearCount && unavailableSlots.Add(slot))
            {
                UpdateOffers();
                ShowSeatMessage(slot, "Đã gửi yêu cầu.");
            }
        }, pressedControl: pressedButton, isStillWanted: () => clearCount == table.TableClearCount);
    }

    private static OutgoingRequest CreateRequest(int type, Offer offer) =>
        new OutgoingRequest("SIDE_BET").WriteByte(type).WriteByte(offer.OtherPlayerSlot).WriteShort(offer.Units).WriteByte(offer.Gate);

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
            OnBetAgreed(received.OtherPlayerSlot);
            UpdateOffers();
            ShowSeatMessage(received.OtherPlayerSlot, "Nhận " + FormatOffer(received, "\n"));
            return;
        }

        receivedOffer = received with { OffererId = player.userId };
        offererLabel.UsesMarkup = false;
        offererLabel.Text = AppUtil.TruncateText(player.userName, 14) + " cược biên";
        offerLabel.Text = FormatOffer(received, " ");
        PopIn(offerBubble);
        Host.Input.BlockPresses(offerBubble); // a click that has already begun was meant for the previous offer
        PlaySound("ready", SoundChannel.Interface);
    }

    private string FormatOffer(Offer offer, string separator) =>
        $"{Gate.NameOf(offer.Gate)}{separator}{AppUtil.FormatThousands(offer.Units * table.BaseBet)} Gold";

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

        int clearCount = table.TableClearCount;
        this.SendAndWait(CreateRequest(AcceptanceType, offer), _ =>
        {
            if (clearCount == table.TableClearCount)
            {
                OnBetAgreed(offer.OtherPlayerSlot);
                ShowSeatMessage(offer.OtherPlayerSlot, "Cược " + FormatOffer(offer, "\n"));
                // After accepting an offer, the player can no longer make offers.
                unavailableSlots.UnionWith(seating.Players.Select(static player => player.slotId));
                UpdateOffers();
            }
        }, isStillWanted: () => clearCount == table.TableClearCount);
    }

    private void OnBetAgreed(int otherPlayerSlot)
    {
        table.AddParticipant(otherPlayerSlot);
        table.AddParticipant(seating.MySlot);
        HasBet = true;
    }

    private void HideOffer()
    {
        receivedOffer = null;
        offerBubble.Active = false;
    }

    // ---- messages at the seats

    private void ShowSeatMessage(int slot, string text)
    {
        if (seating.FindBySlot(slot) != null && messageBubbles[seating.SeatOfSlot(slot)] is { } bubble)
        {
            bubble.SetText(text);
            PopIn(bubble);
        }
    }

    private static void PopIn(Node bubble)
    {
        bubble.Active = true;
        bubble.Scale = new(0.8f);
        bubble.ScaleTo(1, AnimationSeconds.ToastFadeIn).With(Ease.PopOut);
    }

    public void HideSeatMessages()
    {
        for (int seat = 0; seat < messageBubbles.Length; seat++)
        {
            HideSeatMessage(seat);
        }
    }

    public void HideSeatMessage(int seat) => messageBubbles[seat]?.Active = false;
}
