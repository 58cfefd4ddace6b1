namespace Korval.MiniGames;

/// <summary>An entry in a game's list of jackpots and big wins of all players.</summary>
public sealed record BestWin(string Account, string TimeStamp, string BetLevel, string WinAmount, bool IsBigWin, bool IsJackpot)
{
    /// <summary>Parses "time|account|bet|win|jackpot|big win". Returns null if fields are missing.</summary>
    public static BestWin? Read(string row)
    {
        string[] fields = row.Split('|');
        if (fields.Length < 6)
        {
            return null;
        }

        string[] time = fields[0].Split('-');
        bool hasHyphenBeforeTime = time.Length == 2 && !time[1].Contains(' '); // true for "12/05-20:15", false for "12-05 20:15"
        string timeStamp = hasHyphenBeforeTime ? $"{time[0]} {time[1]}" : fields[0];
        return new(fields[1], timeStamp, fields[2], fields[3], IsBigWin: fields[5] == "true", IsJackpot: fields[4] == "true");
    }

    /// <summary>Like <see cref="Read"/>, but also returns null for a win that is neither a jackpot nor a big win.</summary>
    public static BestWin? ReadJackpotOrBigWin(string row) => Read(row) is { } win && (win.IsJackpot || win.IsBigWin) ? win : null;
}
