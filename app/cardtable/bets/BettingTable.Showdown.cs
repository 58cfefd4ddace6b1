using System.Numerics;

namespace Korval.CardTable;

/// <summary>The best hand, the pot and its winners.</summary>
public abstract partial class BettingTable
{
    /// <summary>The grade of those who share a pot.</summary>
    protected const int Shared = 10;

    private readonly List<Share> shares = []; // of the pots that have been divided just now
    private long divided;
    private Routine? celebrating, dividing;

    /// <summary>Where the player's own win lies, from the lower left corner upwards.</summary>
    protected virtual Vector2 OwnWin => new(390, 160);

    /// <summary>Where another player's win comes to lie, and how large.</summary>
    protected virtual (Vector2 Place, float Scale) WinOf(int slot) => (BetOf(slot).Middle, 1);

    private sealed record Share(int Slot, long Taken);

    /// <summary>It gets dark round those who count, and rays turn on the felt. The places are those of <see cref="MomentLight"/>.</summary>
    protected void ShowMoment(float x, float y, float clear, float dark, float strength, float raysStrength)
    {
        light.Show(x, y, clear, dark, strength);
        rays.FadeTo(raysStrength, 0.4);
        rays.RotateBy(-360, 60).With(Ease.Linear);
    }

    /// <summary>The cards that win light up one after the other, then their name drops in. What comes next waits for it.</summary>
    /// <param name="slot">Whose hand it is.</param>
    /// <param name="name">Of the hand; none for an empty one.</param>
    /// <param name="best">The cards that count.</param>
    /// <param name="rows">Where they lie, in the order in which they light up.</param>
    protected void ShowBest(int slot, string name, IReadOnlyCollection<int> best, params ReadOnlySpan<CardRow> rows)
    {
        const double Apart = 0.25, Named = 1.2, Read = 0.5;
        int lit = 0;
        foreach (CardRow row in rows)
        {
            row.Light(best, lit * Apart, Apart);
            lit += row.Codes.Count(best.Contains);
        }

        Queue.Hold(Named + Read);
        celebrating?.Stop();
        celebrating = UntilDestroyed.Run(Ring(lit));

        IEnumerator<Wait> Ring(int cards)
        {
            for (int i = 1; i <= Math.Min(5, cards); i++)
            {
                PlaySound("win_line_" + i, gain: slot == MySlot ? 1 : OfOthers);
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
        List<Share> told = message.ReadList(static row =>
        {
            int slot = row.ReadByte();
            row.ReadInt(); // his whole bet
            return new Share(slot, row.ReadInt());
        });
        long sum = message.ReadInt();
        told.RemoveAll(share => share.Taken <= 0 || SeatOf(share.Slot) == null);
        if (told.Count == 0)
        {
            return;
        }

        shares.AddRange(told);
        divided += sum;
        if (dividing is null or { Done: true })
        {
            dividing = UntilDestroyed.After(Together, Divide);
        }
    }

    private void Divide()
    {
        Share[] winners = [.. shares.GroupBy(static share => share.Slot, static share => share.Taken).Select(static taken => new Share(taken.Key, taken.Sum()))];
        long whole = divided;
        ForgetShares();
        updatePot();
        Queue.Add(() => WinnersKnown([.. winners.Select(static winner => winner.Slot)]));
        Queue.Add(() => flyPotToWinner(winners, whole));
    }

    private void ForgetShares()
    {
        dividing?.Stop();
        shares.Clear();
        divided = 0;
    }

    /// <summary>The pot is about to go to these. Without a great moment it rests a little before.</summary>
    protected virtual void WinnersKnown(IReadOnlyList<int> slots) => Queue.Hold(0.5);

    // One gets the whole heap. Of several each takes what he has been given: the house may keep a part of it.
    private void flyPotToWinner(Share[] winners, long whole)
    {
        const double Lands = 0.55;
        pot.Show(whole);
        foreach ((int slot, long taken) in winners)
        {
            bool isOwn = slot == MySlot;
            (Vector2 place, float scale) = isOwn ? (OwnWin, 1) : WinOf(slot);
            pot.Pay(winners.Length == 1 ? whole : taken, place, roundCards: isOwn, scale);
            SeatOf(slot)!.AwaitCoins(Lands);
        }

        pot.Show(0);
        Queue.Hold(Lands);
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        AddResults(results, () =>
        {
            LightSeats();
            EndMatch(results);
        });
    }

    /// <summary>Only some count now; without any named all do, and so does the seat of who has gone meanwhile.</summary>
    protected void LightSeats(IEnumerable<int>? slots = null)
    {
        foreach (Seat seat in Seats)
        {
            seat.InShadow = slots != null && seat.Player is { } player && !slots.Contains(player.slotId);
        }
    }

    protected override (string, TagColour) WordFor(MatchResult result) => result.Grade switch
    {
        1 => ("Thắng", TagColour.Gold),
        Shared => ("Hòa", TagColour.Soft),
        _ => ("Thua", TagColour.Red),
    };

    // Half a pot is neither won nor lost.
    protected override string SoundOf(MatchResult result) => result.Grade == Shared ? "" : base.SoundOf(result);
}
