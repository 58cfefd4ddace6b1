using System.Numerics;

namespace Korval.CardTable;

/// <summary>The showdown: highlights the best hand and divides the pot among the winners.</summary>
public abstract partial class BettingTable
{
    /// <summary>The <see cref="MatchResult.Grade"/> of players who share the pot.</summary>
    protected const int TieGrade = 10;

    private readonly List<PotShare> potShares = []; // the shares of the pots that have just been divided
    private long dividedPotAmount;
    private Routine? celebrationRoutine, dividePotRoutine;

    /// <summary>The position to which the local player's prize flies, counted from the lower left corner of the canvas.</summary>
    protected virtual Vector2 OwnPrizePosition => new(390, 160);

    /// <summary>Returns the position to which another player's prize flies, and the scale of its chips there.</summary>
    protected virtual (Vector2 Position, float Scale) GetPrizePosition(int slot) => (BetOf(slot).Centre, 1);

    private sealed record PotShare(int Slot, long Amount);

    /// <summary>
    /// Darkens the table except for a circle, and shows turning rays. See <see cref="Spotlight.Show"/> for the parameters.
    /// </summary>
    protected void ShowSpotlight(float x, float y, float clearRadius, float darkRadius, float darkness, float raysAlpha)
    {
        spotlight.Show(x, y, clearRadius, darkRadius, darkness);
        rays.FadeTo(raysAlpha, 0.4);
        rays.RotateBy(-360, 60).With(Ease.Linear);
    }

    /// <summary>
    /// Highlights the winning cards one after the other, then shows the name of the hand. The next step of the queue waits until
    /// players have had time to read the name.
    /// </summary>
    /// <param name="slot">The seat number of the player with this hand.</param>
    /// <param name="name">The name of the hand; empty to show none.</param>
    /// <param name="bestCards">The codes of the cards that form the hand.</param>
    /// <param name="rows">The rows that contain these cards, in the order in which they light up.</param>
    protected void ShowBestHand(int slot, string name, IReadOnlyCollection<int> bestCards, params ReadOnlySpan<CardRow> rows)
    {
        const double CardIntervalSeconds = 0.25, NameDelaySeconds = 1.2, ReadingSeconds = 0.5;
        int litCount = 0;
        foreach (CardRow row in rows)
        {
            row.Highlight(bestCards, litCount * CardIntervalSeconds, CardIntervalSeconds);
            litCount += row.Codes.Count(bestCards.Contains);
        }

        Queue.Delay(NameDelaySeconds + ReadingSeconds);
        celebrationRoutine?.Stop();
        celebrationRoutine = UntilDestroyed.Run(Celebrate(litCount));

        IEnumerator<Wait> Celebrate(int cardCount)
        {
            for (int i = 1; i <= Math.Min(5, cardCount); i++)
            {
                PlaySound("win_line_" + i, gain: slot == MySlot ? 1 : OtherPlayersVolume);
                yield return CardIntervalSeconds;
            }

            yield return Math.Max(0, NameDelaySeconds - cardCount * CardIntervalSeconds);
            if (name.Length > 0)
            {
                ribbon.Show(name);
            }
        }
    }

    // The server can divide the pot in several messages. Their amounts are added up for a moment and then paid out together.
    private void onDivideChip(IncomingMessage message)
    {
        const double OtherPotsSeconds = 0.05;
        List<PotShare> shares = message.ReadList(static row =>
        {
            int slot = row.ReadByte();
            row.ReadInt(); // the player's whole bet
            return new PotShare(slot, row.ReadInt());
        });
        long total = message.ReadInt();
        shares.RemoveAll(share => share.Amount <= 0 || SeatOf(share.Slot) == null);
        if (shares.Count == 0)
        {
            return;
        }

        potShares.AddRange(shares);
        dividedPotAmount += total;
        if (dividePotRoutine is null or { Done: true })
        {
            dividePotRoutine = UntilDestroyed.After(OtherPotsSeconds, DividePot);
        }
    }

    private void DividePot()
    {
        PotShare[] winners =
        [
            .. potShares.GroupBy(static share => share.Slot, static share => share.Amount)
                .Select(static shares => new PotShare(shares.Key, shares.Sum())),
        ];
        long totalAmount = dividedPotAmount;
        ClearPotShares();
        updatePot();
        Queue.Add(() => OnWinnersKnown([.. winners.Select(static winner => winner.Slot)]));
        Queue.Add(() => flyPotToWinner(winners, totalAmount));
    }

    private void ClearPotShares()
    {
        dividePotRoutine?.Stop();
        potShares.Clear();
        dividedPotAmount = 0;
    }

    /// <summary>Called before the pot goes to the winners. By default the pot stays where it is for a moment.</summary>
    protected virtual void OnWinnersKnown(IReadOnlyList<int> slots) => Queue.Delay(0.5);

    // A single winner gets the whole pot. Several winners get the shares from the server, which can add up to less than the pot.
    private void flyPotToWinner(PotShare[] winners, long totalAmount)
    {
        const double LandSeconds = 0.55;
        pot.Show(totalAmount);
        foreach ((int slot, long amount) in winners)
        {
            bool isOwn = slot == MySlot;
            (Vector2 position, float scale) = isOwn ? (OwnPrizePosition, 1) : GetPrizePosition(slot);
            pot.PayWinner(winners.Length == 1 ? totalAmount : amount, position, avoidOwnCards: isOwn, scale);
            SeatOf(slot)!.DelayBalance(LandSeconds);
        }

        pot.Show(0);
        Queue.Delay(LandSeconds);
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        AddResults(results, () =>
        {
            HighlightSeats();
            EndMatch(results);
        });
    }

    /// <summary>
    /// Darkens the seats of all players except those with the given seat numbers. Without seat numbers, no seat is darkened.
    /// </summary>
    protected void HighlightSeats(IEnumerable<int>? slots = null)
    {
        foreach (Seat seat in Seats)
        {
            seat.IsShaded = slots != null && seat.Player is { } player && !slots.Contains(player.slotId);
        }
    }

    protected override ResultLook GetResultLook(MatchResult result) => result.Grade switch
    {
        1 => base.GetResultLook(result) with { Status = "Thắng", Colour = TagColour.Gold },
        TieGrade => new("Hòa", TagColour.Soft, Sound: ""), // sharing a pot is neither a win nor a loss
        _ => base.GetResultLook(result) with { Status = "Thua", Colour = TagColour.Red },
    };
}
