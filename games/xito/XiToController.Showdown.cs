using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The closed cards open, and the best hand takes the pot.</summary>
internal sealed partial class XiToController
{
    private readonly List<ShownHand> receivedHands = [];
    private Routine? revealRoutine;
    private int unrevealedHandCount; // of those that have been told

    private sealed record ShownHand(int Slot, IReadOnlyList<int> Cards, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        const double Together = 0.05;
        ShownHand hand = new(message.ReadByte(), message.ReadByteList(), message.ReadString());
        receivedHands.RemoveAll(earlier => earlier.Slot == hand.Slot); // it can be told before its last card has come
        receivedHands.Add(hand);
        if (++unrevealedHandCount == 1)
        {
            updatePot();
            Queue.Add(() => Queue.Delay(Together)); // the hands come one by one
            Queue.Add(ShowHands);
        }
    }

    // Seat after seat round the table, the own one last.
    private void ShowHands()
    {
        const double Apart = 0.25, Read = 0.6;
        ShownHand[] hands = [.. receivedHands.TakeLast(unrevealedHandCount).Where(hand => TakesPartInMatch(hand.Slot)).OrderBy(hand => (Seating.SeatOfSlot(hand.Slot) + Seating.Count - 1) % Seating.Count)];
        unrevealedHandCount = 0;
        revealRoutine = UntilDestroyed.Run(RevealHands());
        Queue.Delay(hands.Length * Apart + Read);

        IEnumerator<Wait> RevealHands()
        {
            foreach (ShownHand hand in hands)
            {
                PlaySound("card_start", SoundChannel.Interface);
                RowOf(hand.Slot).Reveal(hand.Cards, raiseRevealed: true);
                if (hand.Name.Length > 0)
                {
                    HandNameOf(hand.Slot).Show(hand.Name, TagColour.Soft);
                }

                yield return Apart;
            }
        }
    }

    protected override void OnWinnersKnown(IReadOnlyList<int> slots)
    {
        ShownHand[] winners = [.. receivedHands.Where(hand => slots.Contains(hand.Slot))];
        if (winners.Length == 0)
        {
            base.OnWinnersKnown(slots); // all others have folded
            return;
        }

        ShowSpotlight(853, 800, clearRadius: 160, darkRadius: 900, strength: 0.68f, raysAlpha: 0.08f);
        ShadeAllCards();
        ShowBestHand(winners[0].Slot, winners[0].Name, FindHandNameCards(winners[0].Cards), RowOf(winners[0].Slot));
        foreach (ShownHand other in winners.Skip(1))
        {
            RowOf(other.Slot).Light(FindHandNameCards(other.Cards), intervalSeconds: 0.25);
        }

        foreach (ShownHand winner in winners.Where(static winner => winner.Name.Length > 0))
        {
            HandNameOf(winner.Slot).Show(winner.Name, TagColour.Gold);
        }
    }
}
