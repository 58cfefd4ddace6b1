using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The closed cards open, and the best hand takes the pot.</summary>
internal sealed partial class XiToController
{
    private readonly List<ShownHand> shown = [];
    private Routine? revealing;
    private int stillClosed; // of those that have been told

    private sealed record ShownHand(int Slot, IReadOnlyList<int> Cards, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        const double Together = 0.05;
        ShownHand hand = new(message.ReadByte(), message.ReadByteList(), message.ReadString());
        shown.RemoveAll(earlier => earlier.Slot == hand.Slot); // it can be told before its last card has come
        shown.Add(hand);
        if (++stillClosed == 1)
        {
            updatePot();
            Queue.Add(() => Queue.Hold(Together)); // the hands come one by one
            Queue.Add(ShowHands);
        }
    }

    // Seat after seat round the table, the own one last.
    private void ShowHands()
    {
        const double Apart = 0.25, Read = 0.6;
        ShownHand[] hands = [.. shown.TakeLast(stillClosed).Where(hand => HasBegun(hand.Slot)).OrderBy(hand => (Seating.SeatOfSlot(hand.Slot) + Seating.Count - 1) % Seating.Count)];
        stillClosed = 0;
        revealing = UntilDestroyed.Run(Reveal());
        Queue.Hold(hands.Length * Apart + Read);

        IEnumerator<Wait> Reveal()
        {
            foreach (ShownHand hand in hands)
            {
                PlaySound("card_start", SoundChannel.Interface);
                RowOf(hand.Slot).Reveal(hand.Cards, rises: true);
                if (hand.Name.Length > 0)
                {
                    NameOf(hand.Slot).Show(hand.Name, TagColour.Soft);
                }

                yield return Apart;
            }
        }
    }

    protected override void WinnersKnown(IReadOnlyList<int> slots)
    {
        ShownHand[] winners = [.. shown.Where(hand => slots.Contains(hand.Slot))];
        if (winners.Length == 0)
        {
            base.WinnersKnown(slots); // all others have folded
            return;
        }

        ShowMoment(853, 800, clear: 160, dark: 900, strength: 0.68f, raysStrength: 0.08f);
        ShadeAll();
        ShowBest(winners[0].Slot, winners[0].Name, NamingCards(winners[0].Cards), RowOf(winners[0].Slot));
        foreach (ShownHand other in winners.Skip(1))
        {
            RowOf(other.Slot).Light(NamingCards(other.Cards), apart: 0.25);
        }

        foreach (ShownHand winner in winners.Where(static winner => winner.Name.Length > 0))
        {
            NameOf(winner.Slot).Show(winner.Name, TagColour.Gold);
        }
    }
}
