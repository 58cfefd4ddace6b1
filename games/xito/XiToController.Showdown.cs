using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The showdown: players reveal their face-down cards, and the best hand wins the pot.</summary>
internal sealed partial class XiToController
{
    private readonly List<RevealedHand> receivedHands = [];
    private Routine? revealRoutine;
    private int unrevealedHandCount; // counts the hands at the end of receivedHands that are not shown yet

    private sealed record RevealedHand(int Slot, IReadOnlyList<int> Cards, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        const double CollectSeconds = 0.05;
        RevealedHand hand = new(message.ReadByte(), message.ReadByteList(), message.ReadString());
        receivedHands.RemoveAll(other => other.Slot == hand.Slot); // the server may have sent the same hand earlier, before it was complete
        receivedHands.Add(hand);
        if (++unrevealedHandCount == 1)
        {
            updatePot();
            Queue.Add(() => Queue.Delay(CollectSeconds)); // waits for the other hands, which arrive in separate messages
            Queue.Add(ShowHands);
        }
    }

    // Reveals the hands one after another around the table. The local player's hand comes last.
    private void ShowHands()
    {
        const double IntervalSeconds = 0.25, ReadingSeconds = 0.6;
        RevealedHand[] hands =
        [
            .. receivedHands.TakeLast(unrevealedHandCount)
                .Where(hand => TakesPartInMatch(hand.Slot))
                .OrderBy(hand => (Seating.SeatOfSlot(hand.Slot) + Seating.Count - 1) % Seating.Count),
        ];
        unrevealedHandCount = 0;
        revealRoutine = UntilDestroyed.Run(RevealHands());
        Queue.Delay(hands.Length * IntervalSeconds + ReadingSeconds);

        IEnumerator<Wait> RevealHands()
        {
            foreach (RevealedHand hand in hands)
            {
                PlaySound("card_start", SoundChannel.Interface);
                RowOf(hand.Slot).Reveal(hand.Cards, raisesRevealedCard: true);
                if (hand.Name.Length > 0)
                {
                    HandNameTagOf(hand.Slot).Show(hand.Name, TagColour.Soft);
                }

                yield return IntervalSeconds;
            }
        }
    }

    protected override void OnWinnersKnown(IReadOnlyList<int> slots)
    {
        RevealedHand[] winners = [.. receivedHands.Where(hand => slots.Contains(hand.Slot))];
        if (winners.Length == 0)
        {
            base.OnWinnersKnown(slots); // no hands are shown because all other players have folded
            return;
        }

        showdown.ShowSpotlight(853, 800, clearRadius: 160, darkRadius: 900, darkness: 0.68f);
        showdown.ShowRays(0.08f);
        ShadeAllCards();
        ShowBestHand(winners[0].Slot, winners[0].Name, FindCombinationCards(winners[0].Cards), RowOf(winners[0].Slot));
        foreach (RevealedHand otherWinner in winners.Skip(1))
        {
            RowOf(otherWinner.Slot).Highlight(FindCombinationCards(otherWinner.Cards), intervalSeconds: 0.25);
        }

        foreach (RevealedHand winner in winners.Where(static winner => winner.Name.Length > 0))
        {
            HandNameTagOf(winner.Slot).Show(winner.Name, TagColour.Gold);
        }
    }
}
