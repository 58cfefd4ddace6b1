namespace Korval.Games.CaoThap;

/// <summary>What a round has paid.</summary>
internal sealed record RoundOutcome(int WinAmount, bool IsJackpot, long RoundNumber, bool IsBigWin)
{
    /// <summary>In bytes. A refusal has others.</summary>
    public const int ByteCount = 14;

    public static RoundOutcome Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadBool(), answer.ReadLong(), answer.ReadBool());
}
