/*
 * Lets the player offer a side bet to somebody at another seat and answer the offers that come in.
 * An ask button opens the panel for its seat, sendSideBet sends the choice, and onSideBet shows an
 * incoming offer in a bubble until acceptSideBet answers it. ShowSideBets works out from the state
 * of the table and from asked who can still be asked, so it must run after each change to that
 * set.
 */
using Korval.CardTable;

namespace Korval.Games.XocDia;

/// <summary>Bets between two players, beside those on the gates.</summary>
public sealed partial class XocDiaControler
{
    /// <param name="Slot">Who has made it.</param>
    private sealed record SideBetOffer(int Slot, int Units, int Gate);

    private readonly HashSet<int> asked = []; // by slots: one offer to each, in each match
    private SideBetPanel sideBet = null!;
    /// <summary>
    /// The offer in the bubble, or null if none waits for an answer.
    /// </summary>
    private SideBetOffer? pendingSideBet;

    private void SetUpSideBets()
    {
        sideBet = Node.Get<SideBetPanel>("side bet");
        sideBet.Chosen = sendSideBet;
        for (int i = 1; i < Seats.Count; i++)
        {
            // The loop has a single variable for all handlers. Without this copy, each button
            // would open the seat with the final value of i.
            int seat = i;
            if (seat != DealerSeat)
            {
                Press("ask" + seat, () => OpenSideBet(seat));
            }
        }

        Press("accept", () => acceptSideBet(true));
        Press("refuse", () => acceptSideBet(false));
    }

    /// <param name="begins">A new round of bets: everybody can be asked again.</param>
    private void ShowSideBets(bool begins = false)
    {
        if (begins)
        {
            asked.Clear();
        }

        // Without a base bet, the amount of a side bet would be 0.
        bool open = CurrentState?.name == "bet" && !IsDealer && !Seating.Watching && baseBet > 0;
        for (int seat = 1; seat < Seats.Count; seat++)
        {
            if (seat != DealerSeat)
            {
                Node.Find("ask" + seat)!.Active = open && Seating.AtSeat(seat) is { } player && !asked.Contains(player.slotId);
            }
        }

        if (!open || begins)
        {
            sideBet.Close();
            // Drops a waiting offer without an answer to the server.
            HideOffer();
        }
        else if (sideBet.Player is { } player && (Seating.InSlot(player.slotId) == null || asked.Contains(player.slotId)))
        {
            sideBet.Close();
        }
    }

    private void OpenSideBet(int seat)
    {
        if (Seating.AtSeat(seat) is { } player)
        {
            sideBet.Open(player, Session.FaceOf(player.userId), baseBet, Node.Find("ask" + seat)!.CanvasPosition);
        }
    }

    private void sendSideBet(int gate)
    {
        if (sideBet.Player is not { } player)
        {
            return;
        }

        // Kept for the reply, because the panel may be closed or show another player by then.
        int slot = player.slotId;
        Button pressed = sideBet.Node.Get<Button>(gate == Gate.Even ? "even" : "odd");
        // Here the slot is that of the player who is asked; in a received offer, it is that of the
        // player who asks. The slot joins asked only when the server agrees, so a refused request
        // can be repeated.
        this.Ask(SideBet(1, new(slot, sideBet.Units, gate)), _ =>
        {
            asked.Add(slot);
            ShowSideBets();
            ShowNote(slot, "Đã gửi yêu cầu.");
        }, pressed: pressed);
    }

    /// <summary>
    /// Type 1 makes an offer and type 2 accepts one.
    /// </summary>
    private static OutgoingRequest SideBet(int type, SideBetOffer offer) =>
        new OutgoingRequest("SIDE_BET").WriteByte(type).WriteByte(offer.Slot).WriteShort(offer.Units).WriteByte(offer.Gate);

    private void onSideBet(IncomingMessage message)
    {
        int type = message.ReadByte();
        // Arguments are evaluated from left to right, so the reads follow the message: slot,
        // units, gate. Any gate but even counts as odd.
        SideBetOffer offer = new(message.ReadByte(), message.ReadShort(), message.ReadByte() == Gate.Even ? Gate.Even : Gate.Odd);
        if (Seating.InSlot(offer.Slot) is not { } player)
        {
            return;
        }

        if (type != 1)
        {
            ShowNote(offer.Slot, "Nhận " + Described(offer, "\n"));
            return;
        }

        // A newer offer replaces the one that is still waiting.
        pendingSideBet = offer;
        Node bubble = Node.Find("offer")!;
        Label name = bubble.Get<Label>("name");
        (name.Tags, name.Text) = (false, AppUtil.TruncateText(player.userName, 14) + " cược biên");
        bubble.Get<Label>("bet").Text = Described(offer, " ");
        bubble.Active = true;
        bubble.Scale = new(0.8f);
        bubble.ScaleTo(1, Motion.ToastIn).With(Ease.PopOut);
        Host.Sounds.Play("ready", SoundChannel.Interface);
    }

    /// <summary>
    /// 5 units at a base bet of 1,000 give 5,000 Gold.
    /// </summary>
    private string Described(SideBetOffer offer, string between) =>
        $"{NameOf(offer.Gate)}{between}{AppUtil.FormatThousands(offer.Units * baseBet)} Gold";

    /// <summary>The player takes the offer that he has got, or does not want it.</summary>
    public void acceptSideBet(bool accept)
    {
        // Must be read before HideOffer, which clears it. It is null if the offer has gone in the
        // meantime.
        SideBetOffer? offer = pendingSideBet;
        HideOffer();
        if (offer == null)
        {
            return;
        }

        if (!accept)
        {
            // The server is not told of a refusal. The player can then no longer ask this opponent
            // in this round either.
            asked.Add(offer.Slot);
            ShowSideBets();
            return;
        }

        this.Ask(SideBet(2, offer), _ =>
        {
            ShowNote(offer.Slot, "Cược " + Described(offer, "\n"));
            asked.UnionWith(Seating.Players.Select(static player => player.slotId)); // one is enough
            ShowSideBets();
        });
    }

    private void HideOffer()
    {
        pendingSideBet = null;
        Node.Find("offer")!.Active = false;
    }

    // ---- notes at the seats of the others

    private void ShowNote(int slot, string text)
    {
        // The player's own seat has no note, and a slot that nobody holds has no seat to show one
        // at.
        if (slot != MySlot && Seating.InSlot(slot) != null)
        {
            Node note = Node.Find("note" + Seating.SeatOfSlot(slot))!;
            note.Get<Label>("text").Text = text;
            note.Active = true;
            note.Scale = new(0.8f);
            note.ScaleTo(1, Motion.ToastIn).With(Ease.PopOut);
        }
    }

    private void HideNotes()
    {
        for (int seat = 1; seat < Seats.Count; seat++)
        {
            Node.Find("note" + seat)!.Active = false;
        }
    }
}
