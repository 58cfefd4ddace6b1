namespace Korval.Games.CaoThap;

/// <summary>What a round has paid.</summary>
internal sealed record Outcome(int Won, bool IsJackpot, long Round, bool IsBig)
{
    /// <summary>In bytes. A refusal has others.</summary>
    public const int Length = 14;

    public static Outcome Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadBool(), answer.ReadLong(), answer.ReadBool());
}
