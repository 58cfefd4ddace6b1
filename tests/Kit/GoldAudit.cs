using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// Checks that no Gold is created or lost. Each player's Gold and pending bets must match the play history, even after the server
/// has crashed. The results of a match must add up to 0. A jackpot that has been won must not reappear when the server restarts.
/// </summary>
public sealed class GoldAudit
{
    private readonly Dictionary<string, (long LastCheckedPlayNumber, long ExpectedGold)> checkedGoldByPlayer = [];
    private string? unbalancedMatchError;

    /// <summary>Number of entries of the play history that have been checked.</summary>
    public int CheckedHistoryEntryCount { get; private set; }

    public void CheckBalances(PracticeServer server)
    {
        if (unbalancedMatchError != null)
        {
            throw new InvalidOperationException(unbalancedMatchError);
        }

        foreach (Account player in server.Accounts.All)
        {
            (long lastPlay, long expectedGold) = checkedGoldByPlayer.GetValueOrDefault(player.Name, (0, Accounts.InitialGold));
            foreach (History.Play play in server.History.GetEntries(player).Where(play => play.Number > lastPlay))
            {
                (lastPlay, expectedGold) = (play.Number, expectedGold + play.Change);
                CheckedHistoryEntryCount++;
            }

            checkedGoldByPlayer[player.Name] = (lastPlay, expectedGold);
            long stakedGold = server.Cashier.UnsettledStakeLookups.Sum(getStake => getStake(player) ?? 0) - server.Cashier.GetUnsettledChange(player);
            if (player.Gold + stakedGold != expectedGold)
            {
                throw new InvalidOperationException(
                    $"{player.Name} has {player.Gold} Gold and pending bets of {stakedGold} Gold. According to the play history, the sum should be {expectedGold}.");
            }
        }
    }

    /// <summary>
    /// Checks the results if the frame ends a match. Must be called with each frame from the server. If the results do not add up
    /// to 0, the next call of <see cref="CheckBalances"/> throws.
    /// </summary>
    public void CheckMatchResult(PracticeServer server, byte[] frame)
    {
        IncomingMessage message = new(frame);
        if (server.Commands.GetName(message.CommandNumber) == "GAMEOVER")
        {
            long[] changes = [.. message.ReadList(static row => (row.ReadByte(), row.ReadByte(), Gold: row.ReadLong()).Gold)];
            unbalancedMatchError ??= changes.Sum() == 0 ? null : $"The results of a match do not add up to 0: {string.Join(", ", changes)}.";
        }
    }

    /// <summary>Throws if the jackpots of a restarted server differ from those of the stopped server. They can be up to 2 % lower.</summary>
    public static void CompareJackpots(PracticeServer stoppedServer, PracticeServer restartedServer)
    {
        foreach ((string jackpot, long amountBefore) in stoppedServer.Jackpots.CurrentAmounts)
        {
            long amountNow = restartedServer.Jackpots.CurrentAmounts[jackpot];
            if (amountNow > amountBefore || amountNow < 0.98 * amountBefore) // the jackpot can have grown a little since it was last saved
            {
                throw new InvalidOperationException($"While the server restarted, the jackpot '{jackpot}' changed from {amountBefore} to {amountNow}.");
            }
        }
    }
}
