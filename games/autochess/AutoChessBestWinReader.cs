using Korval.MiniGames;

namespace Korval.Games.AutoChess;

/// <summary>Great wins of all players. This game keeps the time as it came and writes its flags in any case.</summary>
internal static class AutoChessBestWinReader
{
    public static BestWin? Read(string line)
    {
        string[] fields = line.Split('|');
        return fields.Length < 6 ? null : new(fields[1], fields[0], fields[2], fields[3], IsBigWin: ReadFlag(fields[5]), IsJackpot: ReadFlag(fields[4]));
    }

    private static bool ReadFlag(string field) => bool.TryParse(field, out bool flag) && flag;
}
