namespace Korval.Games.CaoThap;

/// <summary>The bets on offer, the jackpot of the requested bet, and the player's running round; null if there is none.</summary>
internal sealed record CaoThapInfo(IReadOnlyList<int> Bets, int Jackpot, RunningRound? Round)
{
    public static CaoThapInfo Read(IncomingMessage reply)
    {
        CaoThapInfo info = ReadBets(reply);
        return reply.ReadBool() ? info with { Round = ReadRound(reply) } : info;
    }

    /// <summary>Reads the reply without the round, because the reply for a bet that the player has selected may end before it.</summary>
    public static CaoThapInfo ReadBets(IncomingMessage reply)
    {
        List<int> bets = reply.ReadList(static bet => bet.ReadInt());
        return new([.. bets.Take(CaoThapLook.MaxBets)], reply.ReadInt(), null);
    }

    private static RunningRound ReadRound(IncomingMessage reply)
    {
        int card = CardCode.FromServerCode(reply.ReadByte());
        Prizes prizes = Prizes.Read(reply);
        reply.ReadByte();
        return new(card, prizes, reply.ReadInt(), reply.ReadInt());
    }
}

/// <summary>The player's running round, for example one that started before the window was opened.</summary>
internal sealed record RunningRound(int Card, Prizes Prizes, int Bet, int RemainingSeconds);

/// <summary>The current prize, and the prizes after a right guess.</summary>
internal sealed record Prizes(int Current, int ForHigher, int ForLower)
{
    public static Prizes Read(IncomingMessage reply) => new(reply.ReadInt(), reply.ReadInt(), reply.ReadInt());
}
