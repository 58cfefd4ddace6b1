using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The closed cards open, and the best hand takes the pot.</summary>
public sealed partial class XiToController
{
    private readonly List<ShownHand> shown = [];
    private Routine? revealing;
    private int stillClosed; // of those that have been told

    private sealed record ShownHand(int Slot, IReadOnlyList<int> Cards, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        const double Together = 0.05;
        shown.Add(new(message.ReadByte(), message.ReadByteList(), message.ReadString()));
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
        ShownHand[] hands = [.. shown.TakeLast(stillClosed).Where(hand => SeatOf(hand.Slot) != null).OrderBy(hand => (Seating.SeatOfSlot(hand.Slot) + rows.Length - 1) % rows.Length)];
        stillClosed = 0;
        revealing = UntilDestroyed.Run(Reveal());
        Queue.Hold(hands.Length * Apart + Read);

        IEnumerator<Wait> Reveal()
        {
            foreach (ShownHand hand in hands)
            {
                int seat = Seating.SeatOfSlot(hand.Slot);
                Host.Sounds.Play("card_start", SoundChannel.Interface);
                rows[seat].Reveal(hand.Cards, rises: true);
                if (hand.Name.Length > 0)
                {
                    names[seat].Show(hand.Name, seat == 0 ? TagColour.Cream : TagColour.Soft);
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

        Light.Show(853, 800, 160, 900, 0.68f);
        Node.Find("felt rays")!.FadeTo(0.24f, 0.4);
        foreach (CardRow row in (CardRow[])[.. rows, folded])
        {
            row.Unlight(shaded: true);
        }

        ShowBest(winners[0].Name, winners[0].Cards, RowOf(winners[0]));
        foreach (ShownHand other in winners.Skip(1))
        {
            RowOf(other).Light(other.Cards, apart: 0.25);
        }

        foreach (ShownHand winner in winners.Where(static winner => winner.Name.Length > 0))
        {
            names[Seating.SeatOfSlot(winner.Slot)].Show(winner.Name, TagColour.Gold);
        }

        CardRow RowOf(ShownHand hand) => rows[Seating.SeatOfSlot(hand.Slot)];
    }
}
