using Korval.CardTable;
using Korval.Common;
using Korval.Engine;
using Korval.Net;

namespace Korval.Games.TienLen;

/// <summary>Cards that are played: asked for by this player, and shown when the server says so.</summary>
public sealed partial class TLMNControler
{
    /// <summary>"fire" plays the chosen cards, "pass" gives the turn away, "unselect" puts them back.</summary>
    public void stateBtnsAction(string action)
    {
        switch (action)
        {
            case "unselect":
                hand.Unselect();
                break;
            case "pass":
                Ask("pass", new("PASS_TURN"));
                break;
            case "fire" when hand.Chosen is not { Count: > 0 }:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "fire":
                OutgoingRequest request = new("FIRE_CARD");
                Ask("fire", CurrentState?.flag == 1 ? request.WriteByte(hand.Chosen[0]) : request.WriteByteList(hand.Chosen));
                break;
        }
    }

    // Pressed twice, sent once: the button waits for its answer.
    private void Ask(string button, OutgoingRequest request)
    {
        Button asked = Node.Get<Button>(button);
        asked.Waiting = true;
        this.Send(request, _ => asked.Waiting = false, lost: () => asked.Waiting = false, waitMode: 0);
    }

    protected override void StateEntered(TableState state)
    {
        Node.Get<Button>("fire").Waiting = Node.Get<Button>("pass").Waiting = false;
        if (state.name == "turn")
        {
            Host.Sounds.Play("set_turn", SoundChannel.Interface);
        }
    }

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        int slot = message.ReadByte();
        Host.Sounds.Play("card_drop", SoundChannel.Interface);
        if (slot == MySlot && !Seating.Watching)
        {
            hand.Change(() => plays.Play(cards, hand.Take(cards), turnOver: false));
        }
        else if (PileOf(slot) is { } pile)
        {
            plays.Play(cards, [.. cards.Select(_ => (CardPlace?)pile.Place)], turnOver: true);
            cardCounts[slot] = Math.Max(0, cardCounts[slot] - cards.Count);
            ShowPile(slot);
        }
    }

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        if (slot == MySlot && !Seating.Watching)
        {
            hand.Change(() =>
            {
                CardPlace?[] places = hand.Take(cards);
                ownRevealed.Show(0, cards, i => places[i], turnOver: false);
            });
        }
        else if (PileOf(slot) is { } pile)
        {
            int seat = Seating.SeatOfSlot(slot);
            (seat == 0 ? ownRevealed : revealed).Show(seat, cards, _ => pile.Place, turnOver: true);
            cardCounts[slot] = 0;
            ShowPile(slot);
        }
    }
}
