namespace Korval.Games.CaoThap;

/// <summary>The bets, the jackpot of the one that was asked for, and the player's round.</summary>
internal sealed record CaoThapInfo(IReadOnlyList<int> Bets, int Jackpot, RunningRound? Round)
{
    public static CaoThapInfo Read(IncomingMessage answer)
    {
        CaoThapInfo bets = ReadBets(answer);
        return answer.ReadBool() ? bets with { Round = ReadRound(answer) } : bets;
    }

    /// <summary>Without the round: where another bet was chosen the answer may end before that.</summary>
    public static CaoThapInfo ReadBets(IncomingMessage answer)
    {
        List<int> bets = answer.ReadList(static bet => bet.ReadInt());
        return new([.. bets.Take(CaoThapLook.MaxBets)], answer.ReadInt(), null);
    }

    private static RunningRound ReadRound(IncomingMessage answer)
    {
        int card = CardCode.FromServerCode(answer.ReadByte());
        Prizes prizes = Prizes.Read(answer);
        answer.ReadByte();
        return new(card, prizes, answer.ReadInt(), answer.ReadInt());
    }
}

/// <summary>A round that has been running since before the window opened.</summary>
internal sealed record RunningRound(int Card, Prizes Prizes, int Bet, int RemainingSeconds);

/// <summary>The prize so far, and what it grows to with a right guess.</summary>
internal sealed record Prizes(int Current, int ForHigher, int ForLower)
{
    public static Prizes Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadInt(), answer.ReadInt());
}
