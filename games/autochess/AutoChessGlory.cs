using Korval.MiniGames;

namespace Korval.Games.AutoChess;

/// <summary>Great wins of all players. This game keeps the time as it came and writes its flags in any case.</summary>
internal static class AutoChessGlory
{
    public static GloryLineData? Read(string line)
    {
        string[] fields = line.Split('|');
        return fields.Length < 6 ? null : new(fields[1], fields[0], fields[2], fields[3], IsBigWin: Flag(fields[5]), IsJackpot: Flag(fields[4]));
    }

    private static bool Flag(string field) => bool.TryParse(field, out bool flag) && flag;
}
