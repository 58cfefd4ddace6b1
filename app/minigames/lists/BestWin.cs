namespace Korval.MiniGames;

/// <summary>A big win or a jackpot of some player.</summary>
public sealed record BestWin(string Account, string TimeStamp, string BetLevel, string WinAmount, bool IsBigWin, bool IsJackpot)
{
    /// <summary>Reads "time|account|bet|win|jackpot|big win"; none when fields are missing.</summary>
    public static BestWin? Read(string line)
    {
        string[] fields = line.Split('|');
        if (fields.Length < 6)
        {
            return null;
        }

        string[] time = fields[0].Split('-');
        bool isDayAndClock = time.Length == 2 && !time[1].Contains(' '); // "12/05-20:15", not "12-05 20:15"
        return new(fields[1], isDayAndClock ? $"{time[0]} {time[1]}" : fields[0], fields[2], fields[3], IsBigWin: fields[5] == "true", IsJackpot: fields[4] == "true");
    }

    /// <summary>The same without wins that are neither a jackpot nor a big win: most games list them nowhere.</summary>
    public static BestWin? ReadJackpotOrBigWin(string line) => Read(line) is { } win && (win.IsJackpot || win.IsBigWin) ? win : null;
}
