using Korval.MiniGames;

namespace Korval.Games.Bxb;

/// <summary>A turn that the player has played.</summary>
internal sealed record BxbHistoryLineData(string TurnId, string TimeStamp, string Room, string Win, string BigWin)
{
    public static BxbHistoryLineData Read(IncomingMessage message) =>
        new(message.ReadInt().ToString(), message.ReadString(), message.ReadString(), message.ReadString(), message.ReadString());
}

/// <summary>What so many of a symbol bring; symbols count from 1.</summary>
internal sealed record BxbGuideLineData(int SymbolId, int SymbolCount, string Award);

/// <summary>Great wins of all players. This game keeps the time as it came and writes its flags in any case.</summary>
internal static class BxbGlory
{
    public static GloryLineData? Read(string line)
    {
        string[] fields = line.Split('|');
        return fields.Length < 6 ? null : new(fields[1], fields[0], fields[2], fields[3], IsBigWin: Flag(fields[5]), IsJackpot: Flag(fields[4]));
    }

    private static bool Flag(string field) => bool.TryParse(field, out bool flag) && flag;
}
