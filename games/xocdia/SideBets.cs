using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>Bets between two players, beside those on the gates.</summary>
internal sealed class SideBets(XocDiaControler table, Seating seating) : Component
{
    private const int Offered = 1, Accepted = 2;

    /// <param name="Slot">Who has made it, or whom it is made.</param>
    private sealed record Offer(int Slot, int Units, int Gate)
    {
        /// <summary>The one who made it: it is not that of whoever sits there next.</summary>
        public long Maker { get; init; }
    }

    private readonly HashSet<int> asked = []; // by slots: one offer to each, in each match
    private Offer? offered;

    /// <summary>The player and another one have agreed on a bet in this match.</summary>
    public bool HasOwn { get; set; }

    // Filled in by the look. By seats: nobody asks himself or the dealer.
    public readonly Node?[] ask = new Node?[seating.Count], notes = new Node?[seating.Count];
    public SideBetPanel panel = null!;
    public Node bubble = null!;
    public Label offerer = null!, offer = null!;

    protected override void OnStart() => this.Listen("SIDE_BET", Hear);

    // ---- the player asks

    /// <summary>A new round of bets: everybody can be asked again.</summary>
    public void Begin()
    {
        asked.Clear();
        panel.Close();
        HideOffer();
        Show();
    }

    /// <summary>Who can be asked now; what has become idle goes.</summary>
    public void Show()
    {
        bool open = table is { MayBet: true, BaseBet: > 0 };
        for (int seat = 0; seat < ask.Length; seat++)
        {
            ask[seat]?.Active = open && seating.AtSeat(seat) is { } player && !asked.Contains(player.slotId);
        }

        if (!open || !IsMakerThere)
        {
            HideOffer();
        }

        if (!open || panel.Player is { slotId: var slot } && (seating.InSlot(slot) == null || asked.Contains(slot)))
        {
            panel.Close();
        }
    }

    private bool IsMakerThere => offered is { } offer && seating.InSlot(offer.Slot)?.userId == offer.Maker;

    public void Open(int seat)
    {
        if (seating.AtSeat(seat) is { } player)
        {
            panel.Open(player, Host.Get<SessionData>().FaceOf(player.userId), table.BaseBet, ask[seat]!.CanvasPosition);
        }
    }

    /// <summary>Offers it to whom the panel is open for.</summary>
    public void Send(int gate, Button pressed)
    {
        if (panel.Player is not { } player)
        {
            return;
        }

        (int slot, int match) = (player.slotId, table.Match);
        this.Ask(Request(Offered, new(slot, panel.Units, gate)), _ =>
        {
            if (match == table.Match && asked.Add(slot)) // he may have accepted already
            {
                Show();
                ShowNote(slot, "Đã gửi yêu cầu.");
            }
        }, pressed: pressed, wanted: () => match == table.Match);
    }

    private static OutgoingRequest Request(int type, Offer offer) =>
        new OutgoingRequest("SIDE_BET").WriteByte(type).WriteByte(offer.Slot).WriteShort(offer.Units).WriteByte(offer.Gate);

    // ---- the player is asked

    private void Hear(IncomingMessage message)
    {
        int type = message.ReadByte();
        Offer heard = new(message.ReadByte(), message.ReadShort(), message.ReadByte() == Gate.Even ? Gate.Even : Gate.Odd);
        if (seating.InSlot(heard.Slot) is not { } player)
        {
            return;
        }

        if (type != Offered)
        {
            asked.Add(heard.Slot);
            Agree(heard.Slot);
            Show();
            ShowNote(heard.Slot, "Nhận " + Described(heard, "\n"));
            return;
        }

        offered = heard with { Maker = player.userId };
        (offerer.Tags, offerer.Text) = (false, AppUtil.TruncateText(player.userName, 14) + " cược biên");
        offer.Text = Described(heard, " ");
        PopIn(bubble);
        Host.Input.HoldOff(bubble); // a press that is on its way was meant for the offer before
        PlaySound("ready", SoundChannel.Interface);
    }

    private string Described(Offer offer, string between) =>
        $"{Gate.NameOf(offer.Gate)}{between}{AppUtil.FormatThousands(offer.Units * table.BaseBet)} Gold";

    /// <summary>The player takes the offer that he has got, or does not want it.</summary>
    public void Answer(bool accept)
    {
        Offer? answered = IsMakerThere ? offered : null;
        HideOffer();
        if (answered == null)
        {
            return;
        }

        if (!accept)
        {
            asked.Add(answered.Slot);
            Show();
            return;
        }

        int match = table.Match;
        this.Ask(Request(Accepted, answered), _ =>
        {
            if (match == table.Match)
            {
                Agree(answered.Slot);
                ShowNote(answered.Slot, "Cược " + Described(answered, "\n"));
                asked.UnionWith(seating.Players.Select(static player => player.slotId)); // one is enough
                Show();
            }
        }, wanted: () => match == table.Match);
    }

    private void Agree(int other)
    {
        table.TakePart(other);
        table.TakePart(seating.MySlot);
        HasOwn = true;
    }

    private void HideOffer()
    {
        offered = null;
        bubble.Active = false;
    }

    // ---- notes at the seats of the others

    private void ShowNote(int slot, string text)
    {
        if (seating.InSlot(slot) != null && notes[seating.SeatOfSlot(slot)] is { } note)
        {
            note.SetText(text);
            PopIn(note);
        }
    }

    private static void PopIn(Node bubble)
    {
        bubble.Active = true;
        bubble.Scale = new(0.8f);
        bubble.ScaleTo(1, Motion.ToastIn).With(Ease.PopOut);
    }

    public void HideNotes()
    {
        for (int seat = 0; seat < notes.Length; seat++)
        {
            HideNote(seat);
        }
    }

    public void HideNote(int seat) => notes[seat]?.Active = false;
}
