using Korval.Net;
using Korval.Practice;

namespace Korval.Kit;

/// <summary>
/// Counts every coin. What a player owns and has staked is what he began with and what his history says since, also after
/// the server has been killed; what one wins at a table the others lose; and no pot is emptied twice.
/// </summary>
public sealed class Books
{
    private readonly Dictionary<string, (long LastPlay, long Gold)> players = [];
    private string? unevenMatch;

    /// <summary>How many finished plays have been counted.</summary>
    public int Plays { get; private set; }

    public void Check(PracticeServer server)
    {
        if (unevenMatch != null)
        {
            throw new InvalidOperationException(unevenMatch);
        }

        foreach (Account player in server.Accounts.All)
        {
            (long last, long gold) = players.GetValueOrDefault(player.Name, (0, Accounts.InitialGold));
            foreach (History.Play play in server.History.GetPlays(player).Where(play => play.Number > last))
            {
                (last, gold) = (play.Number, gold + play.Change);
                Plays++;
            }

            players[player.Name] = (last, gold);
            long staked = server.OpenStakes.Sum(stake => stake(player) ?? 0) - server.OpenLedgers.Sum(match => match[player]);
            if (player.Gold + staked != gold)
            {
                throw new InvalidOperationException($"{player.Name} owns {player.Gold} Gold and has staked {staked}; by his history it should be {gold}.");
            }
        }
    }

    /// <summary>A frame as the server sends it.</summary>
    public void Read(PracticeServer server, byte[] frame)
    {
        IncomingMessage message = new(frame);
        if (server.Commands.GetName(message.CommandNumber) == "GAMEOVER")
        {
            long[] changes = [.. message.ReadList(static row => (row.ReadByte(), row.ReadByte(), Gold: row.ReadLong()).Gold)];
            unevenMatch ??= changes.Sum() == 0 ? null : $"A match has brought {string.Join(", ", changes)}.";
        }
    }

    /// <summary>Holds the pots of a server that was killed against those with which the next one goes on.</summary>
    public static void Compare(PracticeServer killed, PracticeServer next)
    {
        foreach ((string pot, long before) in killed.Jackpots.All)
        {
            long now = next.Jackpots.All[pot];
            if (now > before || now < 0.98 * before) // it grows a little between two saves
            {
                throw new InvalidOperationException($"With a killed server the pot '{pot}' has gone from {before} to {now}.");
            }
        }
    }
}
