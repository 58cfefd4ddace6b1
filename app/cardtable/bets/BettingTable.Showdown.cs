using System.Numerics;

namespace Korval.CardTable;

/// <summary>The best hand, the pot and its winners.</summary>
public abstract partial class BettingTable
{
    /// <summary>The grade of those who share a pot.</summary>
    protected const int DrawGrade = 10;

    private readonly List<PotShare> potShares = []; // of the pots that have been divided just now
    private long dividedAmount;
    private Routine? celebrationRoutine, divideRoutine;

    /// <summary>Where the player's own win lies, from the lower left corner upwards.</summary>
    protected virtual Vector2 OwnWinPosition => new(390, 160);

    /// <summary>Where another player's win comes to lie, and how large.</summary>
    protected virtual (Vector2 Position, float Scale) GetWinPosition(int slot) => (BetOf(slot).Centre, 1);

    private sealed record PotShare(int Slot, long Amount);

    /// <summary>It gets dark round those who count, and rays turn on the felt. The places are those of <see cref="Spotlight"/>.</summary>
    protected void ShowSpotlight(float x, float y, float clearRadius, float darkRadius, float strength, float raysAlpha)
    {
        spotlight.Show(x, y, clearRadius, darkRadius, strength);
        rays.FadeTo(raysAlpha, 0.4);
        rays.RotateBy(-360, 60).With(Ease.Linear);
    }

    /// <summary>The cards that win light up one after the other, then their name drops in. What comes next waits for it.</summary>
    /// <param name="slot">Whose hand it is.</param>
    /// <param name="name">Of the hand; none for an empty one.</param>
    /// <param name="bestCards">The cards that count.</param>
    /// <param name="rows">Where they lie, in the order in which they light up.</param>
    protected void ShowBestHand(int slot, string name, IReadOnlyCollection<int> bestCards, params ReadOnlySpan<CardRow> rows)
    {
        const double Apart = 0.25, Named = 1.2, Read = 0.5;
        int lit = 0;
        foreach (CardRow row in rows)
        {
            row.Light(bestCards, lit * Apart, Apart);
            lit += row.Codes.Count(bestCards.Contains);
        }

        Queue.Delay(Named + Read);
        celebrationRoutine?.Stop();
        celebrationRoutine = UntilDestroyed.Run(Celebrate(lit));

        IEnumerator<Wait> Celebrate(int cards)
        {
            for (int i = 1; i <= Math.Min(5, cards); i++)
            {
                PlaySound("win_line_" + i, gain: slot == MySlot ? 1 : OtherPlayersVolume);
                yield return Apart;
            }

            yield return Math.Max(0, Named - cards * Apart);
            if (name.Length > 0)
            {
                ribbon.Show(name);
            }
        }
    }

    // Each pot has a message of its own, and the hands may be told after them: what belongs together is shown as one.
    private void onDivideChip(IncomingMessage message)
    {
        const double Together = 0.05;
        List<PotShare> told = message.ReadList(static row =>
        {
            int slot = row.ReadByte();
            row.ReadInt(); // his whole bet
            return new PotShare(slot, row.ReadInt());
        });
        long sum = message.ReadInt();
        told.RemoveAll(share => share.Amount <= 0 || SeatOf(share.Slot) == null);
        if (told.Count == 0)
        {
            return;
        }

        potShares.AddRange(told);
        dividedAmount += sum;
        if (divideRoutine is null or { Done: true })
        {
            divideRoutine = UntilDestroyed.After(Together, DividePot);
        }
    }

    private void DividePot()
    {
        PotShare[] winners = [.. potShares.GroupBy(static share => share.Slot, static share => share.Amount).Select(static taken => new PotShare(taken.Key, taken.Sum()))];
        long whole = dividedAmount;
        ClearPotShares();
        updatePot();
        Queue.Add(() => OnWinnersKnown([.. winners.Select(static winner => winner.Slot)]));
        Queue.Add(() => flyPotToWinner(winners, whole));
    }

    private void ClearPotShares()
    {
        divideRoutine?.Stop();
        potShares.Clear();
        dividedAmount = 0;
    }

    /// <summary>The pot is about to go to these. Without a great moment it rests a little before.</summary>
    protected virtual void OnWinnersKnown(IReadOnlyList<int> slots) => Queue.Delay(0.5);

    // One gets the whole heap. Of several each takes what he has been given: the house may keep a part of it.
    private void flyPotToWinner(PotShare[] winners, long totalAmount)
    {
        const double Lands = 0.55;
        pot.Show(totalAmount);
        foreach ((int slot, long taken) in winners)
        {
            bool isOwn = slot == MySlot;
            (Vector2 place, float scale) = isOwn ? (OwnWinPosition, 1) : GetWinPosition(slot);
            pot.PayWinner(winners.Length == 1 ? totalAmount : taken, place, avoidOwnCards: isOwn, scale);
            SeatOf(slot)!.DelayBalance(Lands);
        }

        pot.Show(0);
        Queue.Delay(Lands);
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

    /// <summary>Only some count now; without any named all do, and so does the seat of who has gone meanwhile.</summary>
    protected void HighlightSeats(IEnumerable<int>? slots = null)
    {
        foreach (Seat seat in Seats)
        {
            seat.IsShaded = slots != null && seat.Player is { } player && !slots.Contains(player.slotId);
        }
    }

    protected override (string, TagColour) GetResultStatus(MatchResult result) => result.Grade switch
    {
        1 => ("Thắng", TagColour.Gold),
        DrawGrade => ("Hòa", TagColour.Soft),
        _ => ("Thua", TagColour.Red),
    };

    // Half a pot is neither won nor lost.
    protected override string GetResultSound(MatchResult result) => result.Grade == DrawGrade ? "" : base.GetResultSound(result);
}
