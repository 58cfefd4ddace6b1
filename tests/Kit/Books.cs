using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// Checks that no Gold is created or lost. A player's Gold and pending bets must match the play history, even after the
/// server has crashed. The results of a match must add up to 0, and a jackpot that has been won must not come back.
/// </summary>
public sealed class Books
{
    private readonly Dictionary<string, (long LastPlayNumber, long Gold)> expectedGoldByPlayer = [];
    private string? unbalancedMatch;

    /// <summary>Number of plays that have been checked.</summary>
    public int PlayCount { get; private set; }

    public void Check(PracticeServer server)
    {
        if (unbalancedMatch != null)
        {
            throw new InvalidOperationException(unbalancedMatch);
        }

        foreach (Account player in server.Accounts.All)
        {
            (long lastPlay, long expectedGold) = expectedGoldByPlayer.GetValueOrDefault(player.Name, (0, Accounts.InitialGold));
            foreach (History.Play play in server.History.GetPlays(player).Where(play => play.Number > lastPlay))
            {
                (lastPlay, expectedGold) = (play.Number, expectedGold + play.Change);
                PlayCount++;
            }

            expectedGoldByPlayer[player.Name] = (lastPlay, expectedGold);
            long stakedGold = server.OpenStakes.Sum(stake => stake(player) ?? 0) - server.OpenLedgers.Sum(match => match[player]);
            if (player.Gold + stakedGold != expectedGold)
            {
                throw new InvalidOperationException($"{player.Name} owns {player.Gold} Gold and has staked {stakedGold}; by his history it should be {expectedGold}.");
            }
        }
    }

    /// <summary>
    /// Must be called with each frame that the server sends. If the results of a match do not add up to 0, the next call of
    /// <see cref="Check"/> throws.
    /// </summary>
    public void CheckMatchResult(PracticeServer server, byte[] frame)
    {
        IncomingMessage message = new(frame);
        if (server.Commands.GetName(message.CommandNumber) == "GAMEOVER")
        {
            long[] changes = [.. message.ReadList(static row => (row.ReadByte(), row.ReadByte(), Gold: row.ReadLong()).Gold)];
            unbalancedMatch ??= changes.Sum() == 0 ? null : $"A match has brought {string.Join(", ", changes)}.";
        }
    }

    /// <summary>Compares the jackpots of a crashed server with those that the restarted server has loaded.</summary>
    public static void CompareJackpots(PracticeServer stoppedServer, PracticeServer restartedServer)
    {
        foreach ((string jackpot, long amountBefore) in stoppedServer.Jackpots.All)
        {
            long amountNow = restartedServer.Jackpots.All[jackpot];
            if (amountNow > amountBefore || amountNow < 0.98 * amountBefore) // the jackpot can have grown a little since it was last saved
            {
                throw new InvalidOperationException($"With a killed server the pot '{jackpot}' has gone from {amountBefore} to {amountNow}.");
            }
        }
    }
}
