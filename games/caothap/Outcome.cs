namespace Korval.Games.CaoThap;

/// <summary>What a round has paid.</summary>
internal sealed record Outcome(int Won, bool IsJackpot, long Round, bool IsBig)
{
    public static Outcome Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadBool(), answer.ReadLong(), answer.ReadBool());
}
