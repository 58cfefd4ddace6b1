namespace Korval.Common.Slots;

/// <summary>A row of a slot game's lists.</summary>
public abstract record LineData;

/// <summary>A big win or a jackpot of some player.</summary>
public sealed record GloryLineData(string Account, string TimeStamp, string BetLevel, string WinAmount, bool IsBigWin, bool IsJackpot) : LineData
{
    /// <summary>Reads "time|account|bet|win|jackpot|big win"; none when fields are missing.</summary>
    public static GloryLineData? Read(string line)
    {
        string[] fields = line.Split('|');
        if (fields.Length < 6)
        {
            return null;
        }

        string[] time = fields[0].Split('-');
        return new(fields[1], time.Length == 2 ? $"{time[0]} {time[1]}" : fields[0], fields[2], fields[3], IsBigWin: fields[5] == "true", IsJackpot: fields[4] == "true");
    }

    /// <summary>The same without wins that are neither a jackpot nor a big win: most games list them nowhere.</summary>
    public static GloryLineData? ReadGreat(string line) => Read(line) is { } win && (win.IsJackpot || win.IsBigWin) ? win : null;

    /// <summary>The 3x3 slot keeps the time as it came and writes its flags in any case.</summary>
    public static GloryLineData? ReadBxb(string line)
    {
        string[] fields = line.Split('|');
        return fields.Length < 6 ? null : new(fields[1], fields[0], fields[2], fields[3], IsBigWin: Flag(fields[5]), IsJackpot: Flag(fields[4]));
    }

    private static bool Flag(string field) => bool.TryParse(field, out bool flag) && flag;
}

/// <summary>A turn that the player has played.</summary>
public sealed record HistoryLineData(string TurnId, string TimeStamp, string BetLevel, string AmountChange, string Balance) : LineData
{
    public static HistoryLineData Read(IncomingMessage message)
    {
        string turn = message.ReadLong().ToString();
        string time = message.ReadString();
        message.ReadString(); // the game's name, which the row does not show
        return new(turn, time, message.ReadString(), message.ReadString(), message.ReadString());
    }
}

/// <summary>A turn of the 3x3 slot.</summary>
public sealed record BxbHistoryLineData(string TurnId, string TimeStamp, string Room, string Win, string BigWin) : LineData
{
    public static BxbHistoryLineData Read(IncomingMessage message) =>
        new(message.ReadInt().ToString(), message.ReadString(), message.ReadString(), message.ReadString(), message.ReadString());
}

/// <summary>What so many of a symbol bring; symbols count from 1.</summary>
public sealed record BxbGuideLineData(int SymbolId, int SymbolCount, string Award) : LineData;
