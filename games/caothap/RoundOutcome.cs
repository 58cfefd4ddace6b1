namespace Korval.Games.CaoThap;

/// <summary>The result of a finished round.</summary>
internal sealed record RoundOutcome(int WinAmount, bool IsJackpot, long RoundNumber, bool IsBigWin)
{
    /// <summary>The size of the message in bytes. A refusal has the same command but another size.</summary>
    public const int ByteCount = 14;

    public static RoundOutcome Read(IncomingMessage reply) => new(reply.ReadInt(), reply.ReadBool(), reply.ReadLong(), reply.ReadBool());
}
