using Korval.MiniGames;

namespace Korval.Games.AutoChess;

/// <summary>
/// Reads an entry of the list of best wins. Unlike other games, Auto Chess shows the time exactly as the server sends it, and
/// its server can write a bool as "True" or "true".
/// </summary>
internal static class AutoChessBestWinReader
{
    public static BestWin? Read(string entry)
    {
        string[] fields = entry.Split('|');
        if (fields.Length < 6)
        {
            return null;
        }

        return new(fields[1], fields[0], fields[2], fields[3], IsBigWin: ReadFlag(fields[5]), IsJackpot: ReadFlag(fields[4]));
    }

    private static bool ReadFlag(string field) => bool.TryParse(field, out bool flag) && flag;
}
