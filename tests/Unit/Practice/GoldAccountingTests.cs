/*
 * Sends 20,000 random requests to the mini games and slots and lets GoldAudit check the balances
 * after each one. One generator chooses the requests, while StreakyRandom is handed to the server
 * and produces long runs of extreme values, so that jackpots come often enough to be tested. At
 * the end the jackpot announcements prove that the rare payouts really occurred.
 */
using Korval.Net;
using Korval.Practice;
using Korval.Reels;

namespace Korval.Tests.Practice;

/// <summary>A player sends random requests to the mini games and slots, valid or not, and wins unusually often.</summary>
public sealed class GoldAccountingTests() : ServerFixture(new PracticeOptions { RandomSeed = 3, WindowGameRandom = new StreakyRandom(3) })
{
    /// <summary>Sometimes returns the lowest or the highest value many times in a row.</summary>
    private sealed class StreakyRandom(int seed) : Random(seed)
    {
        private double? repeatedValue;
        private int remainingRepeats;

        protected override double Sample()
        {
            // The counter starts at 0, so the first call picks a mode at once; a mode then serves
            // 21 calls, the one that picked it and 20 more.
            if (--remainingRepeats < 0)
            {
                // A fifth of the picks give 0 and a fifth the highest value; Sample has to stay
                // below 1, hence 1 - 1e-9. Null stands for ordinary random numbers.
                repeatedValue = base.Sample() switch { < 0.2 => 0, < 0.4 => 1 - 1e-9, _ => null };
                remainingRepeats = 20;
            }

            return repeatedValue ?? base.Sample();
        }
    }

    [Fact]
    public void Balance_and_open_bets_always_agree_with_the_player_history()
    {
        const int RequestCount = 20_000, LineBet = 1_000;
        Random random = new(4);
        TestPlayer player = new(server, "maytrang", gold: null);
        // The gold comes through the cashier and not by setting Account.Gold, so that the history
        // accounts for it too.
        server.Cashier.Credit(player.Account, PaymentKind.Gift, 1_000_000_000);
        GoldAudit audit = new();
        Action[] games =
        [
            () => player.TryRequest("MINIPOKER.START", WriteBet),
            () => player.TryRequest("KEOHOLO.START", WriteBet),
            () => player.TryRequest("GUMMY.START", WriteBet),
            () => player.TryRequest("EGGY.START", WriteBet),
            () => player.TryRequest("PIGS.START", request => WriteLines(request.WriteInt(PickAny(100, 1_000, 10_000)))),
            () => player.TryRequest("BUY_ITEM", request => request.WriteAsciiString("WOODEN_WHEEL").WriteByte(PickAny(1, 5, 10))),
            () => player.TryRequest("SPIN_LUCKY_WHEEL"),
            () => player.TryRequest("CAOTHAP.START", request => request.WriteInt(PickAny(1_000, 10_000, 50_000)).WriteByte(random.Next(3))),
            () => player.TryRequest("CAOTHAP.END_GAME"),
            () => player.TryRequest("TAIXIU.BET", request => request.WriteLong(PickAny(1_000, 70_000)).WriteByte(random.Next(2))),
            () => player.TryRequest("BAUCUA.BET", static request => request.WriteInt(60_000).WriteString("10000-20000-0-0-0-30000")),
            () => SpinSlot("69C", "DROPBALL"),
            () => SpinSlot("RIDERIR", "XBOX"),
            () => SpinSlot("EGYPT", "REDBLACK"),
        ];
        // The steps add up to 2,000 seconds, so timed rounds open and close between the requests.
        for (int i = 0; i < RequestCount; i++)
        {
            PickAny(games)();
            server.Advance(0.1);
            audit.CheckBalances(server);
        }

        // Jackpots of other players would be announced too, so the name of the winner decides; the
        // set counts each game once.
        HashSet<string> jackpots = [.. player.GetReceived("NOTIFY_ALL")
            .Select(static message => (message.ReadByte(), Winner: message.ReadString(), message.ReadString(), message.ReadString(), Game: message.ReadString()))
            .Where(message => message.Winner == player.Account.Name).Select(static message => message.Game)];
        Assert.True(jackpots.Count >= 9, $"Jackpots came only in {string.Join(", ", jackpots)}."); // the jackpot of Cao Thấp needs three aces, which even these random numbers do not ensure

        T PickAny<T>(params T[] choices) => choices[random.Next(choices.Length)];

        void WriteBet(OutgoingRequest request) => request.WriteInt(PickAny(100, 1_000, 10_000));

        // One to twenty different lines, numbered from 0, since the upper bound of Next is
        // excluded.
        OutgoingRequest WriteLines(OutgoingRequest request) => request.WriteList([.. Enumerable.Range(0, random.Next(1, 21))], static (row, line) => row.WriteByte(line));

        void SpinSlot(string slot, string bonus)
        {
            SlotSpinResult spin = SlotSpinResult.Read(player.Request(slot + ".START", request => WriteLines(request.WriteInt(LineBet)).WriteBool(random.Next(4) == 0)));
            // About half of the bonus games won are not opened, so the audit also sees unplayed
            // ones.
            if (spin.BonusSize > 0 && random.Next(2) == 0)
            {
                player.Request(bonus + ".SHOWUP", request => request.WriteInt(spin.BonusSize).WriteInt(LineBet).WriteBool(spin.IsTrial));
            }
        }
    }
}
