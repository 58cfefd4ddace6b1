namespace Korval.Games.CaoThap;

/// <summary>The available bets, the jackpot of the requested bet, and the player's running round. The round is null if there is none.</summary>
internal sealed record CaoThapInfo(IReadOnlyList<int> Bets, int Jackpot, RunningRound? Round)
{
    public const int MaxBets = 4;

    public static CaoThapInfo Read(IncomingMessage reply)
    {
        CaoThapInfo info = ReadBets(reply);
        return reply.ReadBool() ? info with { Round = ReadRound(reply) } : info;
    }

    /// <summary>Reads only the bets and the jackpot, because replies for some bets do not contain the part about the round.</summary>
    public static CaoThapInfo ReadBets(IncomingMessage reply)
    {
        List<int> bets = reply.ReadList(static bet => bet.ReadInt());
        return new([.. bets.Take(MaxBets)], reply.ReadInt(), null);
    }

    private static RunningRound ReadRound(IncomingMessage reply)
    {
        int card = CardCode.FromServerCode(reply.ReadByte());
        GuessPrizes prizes = GuessPrizes.Read(reply);
        reply.ReadByte();
        return new(card, prizes, reply.ReadInt(), reply.ReadInt());
    }
}

/// <summary>The player's running round, for example one that started before the window was opened.</summary>
internal sealed record RunningRound(int Card, GuessPrizes Prizes, int Bet, int RemainingSeconds);

/// <summary>The current prize, and the prizes after a right guess.</summary>
internal sealed record GuessPrizes(int Current, int PrizeIfHigher, int PrizeIfLower)
{
    public static readonly GuessPrizes None = new(0, 0, 0);

    /// <summary>Whether a card can fulfil the guess. After an ace, for example, no card is higher, and only the other guess has a prize.</summary>
    public bool IsPossible(Choice guess)
    {
        (int guessPrize, int otherPrize) = guess == Choice.Higher ? (PrizeIfHigher, PrizeIfLower) : (PrizeIfLower, PrizeIfHigher);
        return guessPrize > 0 || otherPrize <= 0;
    }

    public static GuessPrizes Read(IncomingMessage reply) => new(reply.ReadInt(), reply.ReadInt(), reply.ReadInt());
}
