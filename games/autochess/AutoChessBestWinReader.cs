using Korval.MiniGames;

namespace Korval.Games.AutoChess;

/// <summary>
/// Reads big wins of all players. Unlike in other games, the time is shown exactly as the server sends it, and the flags
/// can be written "True" or "true".
/// </summary>
internal static class AutoChessBestWinReader
{
    public static BestWin? Read(string line)
    {
        string[] fields = line.Split('|');
        return fields.Length < 6 ? null : new(fields[1], fields[0], fields[2], fields[3], IsBigWin: ReadFlag(fields[5]), IsJackpot: ReadFlag(fields[4]));
    }

    private static bool ReadFlag(string field) => bool.TryParse(field, out bool flag) && flag;
}
