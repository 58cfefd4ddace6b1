using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>Bets between two players, beside those on the gates.</summary>
internal sealed class SideBets(XocDiaControler table, Seating seating) : Component
{
    private const int OfferType = 1, AcceptanceType = 2;

    /// <param name="Slot">Who has made it, or whom it is made.</param>
    private sealed record Offer(int Slot, int Units, int Gate)
    {
        /// <summary>The one who made it: it is not that of whoever sits there next.</summary>
        public long MakerId { get; init; }
    }

    private readonly HashSet<int> unavailableSlots = []; // by slots: one offer to each, in each match
    private Offer? receivedOffer;

    /// <summary>The player and another one have agreed on a bet in this match.</summary>
    public bool HasBet { get; set; }

    // Filled in by the look. By seats: nobody asks himself or the dealer.
    public readonly Node?[] offerButtons = new Node?[seating.Count], noteBubbles = new Node?[seating.Count];
    public SideBetPanel panel = null!;
    public Node offerBubble = null!;
    public Label offererLabel = null!, offerLabel = null!;

    protected override void OnStart() => this.Listen("SIDE_BET", OnSideBetReceived);

    // ---- the player asks

    /// <summary>A new round of bets: everybody can be asked again.</summary>
    public void StartRound()
    {
        unavailableSlots.Clear();
        panel.Close();
        HideOffer();
        Show();
    }

    /// <summary>Who can be asked now; what has become idle goes.</summary>
    public void Show()
    {
        bool open = table is { CanBet: true, BaseBet: > 0 };
        for (int seat = 0; seat < offerButtons.Length; seat++)
        {
            offerButtons[seat]?.Active = open && seating.FindBySeat(seat) is { } player && !unavailableSlots.Contains(player.slotId);
        }

        if (!open || !IsMakerSeated)
        {
            HideOffer();
        }

        if (!open || panel.Player is { slotId: var slot } && (seating.FindBySlot(slot) == null || unavailableSlots.Contains(slot)))
        {
            panel.Close();
        }
    }

    private bool IsMakerSeated => receivedOffer is { } offer && seating.FindBySlot(offer.Slot)?.userId == offer.MakerId;

    public void OpenPanel(int seat)
    {
        if (seating.FindBySeat(seat) is { } player)
        {
            panel.Open(player, Host.Get<SessionData>().GetAvatar(player.userId), table.BaseBet, offerButtons[seat]!.CanvasPosition);
        }
    }

    /// <summary>Offers it to whom the panel is open for.</summary>
    public void Send(int gate, Button pressed)
    {
        if (panel.Player is not { } player)
        {
            return;
        }

        (int slot, int match) = (player.slotId, table.ClearCount);
        this.SendAndWait(CreateRequest(OfferType, new(slot, panel.Units, gate)), _ =>
        {
            if (match == table.ClearCount && unavailableSlots.Add(slot)) // he may have accepted already
            {
                Show();
                ShowNote(slot, "Đã gửi yêu cầu.");
            }
        }, pressed: pressed, isStillWanted: () => match == table.ClearCount);
    }

    private static OutgoingRequest CreateRequest(int type, Offer offer) =>
        new OutgoingRequest("SIDE_BET").WriteByte(type).WriteByte(offer.Slot).WriteShort(offer.Units).WriteByte(offer.Gate);

    // ---- the player is asked

    private void OnSideBetReceived(IncomingMessage message)
    {
        int type = message.ReadByte();
        Offer heard = new(message.ReadByte(), message.ReadShort(), message.ReadByte() == Gate.Even ? Gate.Even : Gate.Odd);
        if (seating.FindBySlot(heard.Slot) is not { } player)
        {
            return;
        }

        if (type != OfferType)
        {
            unavailableSlots.Add(heard.Slot);
            OnBetAgreed(heard.Slot);
            Show();
            ShowNote(heard.Slot, "Nhận " + Describe(heard, "\n"));
            return;
        }

        receivedOffer = heard with { MakerId = player.userId };
        (offererLabel.UsesMarkup, offererLabel.Text) = (false, AppUtil.TruncateText(player.userName, 14) + " cược biên");
        offerLabel.Text = Describe(heard, " ");
        PopIn(offerBubble);
        Host.Input.BlockPresses(offerBubble); // a press that is on its way was meant for the offer before
        PlaySound("ready", SoundChannel.Interface);
    }

    private string Describe(Offer offer, string separator) =>
        $"{Gate.NameOf(offer.Gate)}{separator}{AppUtil.FormatThousands(offer.Units * table.BaseBet)} Gold";

    /// <summary>The player takes the offer that he has got, or does not want it.</summary>
    public void ReplyToOffer(bool isAccepted)
    {
        Offer? answered = IsMakerSeated ? receivedOffer : null;
        HideOffer();
        if (answered == null)
        {
            return;
        }

        if (!isAccepted)
        {
            unavailableSlots.Add(answered.Slot);
            Show();
            return;
        }

        int match = table.ClearCount;
        this.SendAndWait(CreateRequest(AcceptanceType, answered), _ =>
        {
            if (match == table.ClearCount)
            {
                OnBetAgreed(answered.Slot);
                ShowNote(answered.Slot, "Cược " + Describe(answered, "\n"));
                unavailableSlots.UnionWith(seating.Players.Select(static player => player.slotId)); // one is enough
                Show();
            }
        }, isStillWanted: () => match == table.ClearCount);
    }

    private void OnBetAgreed(int otherSlot)
    {
        table.JoinMatch(otherSlot);
        table.JoinMatch(seating.MySlot);
        HasBet = true;
    }

    private void HideOffer()
    {
        receivedOffer = null;
        offerBubble.Active = false;
    }

    // ---- notes at the seats of the others

    private void ShowNote(int slot, string text)
    {
        if (seating.FindBySlot(slot) != null && noteBubbles[seating.SeatOfSlot(slot)] is { } note)
        {
            note.SetText(text);
            PopIn(note);
        }
    }

    private static void PopIn(Node bubble)
    {
        bubble.Active = true;
        bubble.Scale = new(0.8f);
        bubble.ScaleTo(1, AnimationSeconds.ToastIn).With(Ease.PopOut);
    }

    public void HideNotes()
    {
        for (int seat = 0; seat < noteBubbles.Length; seat++)
        {
            HideNote(seat);
        }
    }

    public void HideNote(int seat) => noteBubbles[seat]?.Active = false;
}
