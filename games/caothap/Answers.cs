using Korval.CardTable;

namespace Korval.Games.CaoThap;

/// <summary>A card of the round, and the guess that led to it; none for the first one.</summary>
internal sealed record Dealt(int Card, int? Guess);

/// <summary>A round that has been running since before the window opened.</summary>
internal sealed record RunningRound(int Card, Prizes Prizes, int Bet, int Seconds);

/// <summary>The prize so far, and what it grows to with a right guess.</summary>
internal sealed record Prizes(int Now, int Higher, int Lower)
{
    public static Prizes Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadInt(), answer.ReadInt());
}

/// <summary>The bets, the jackpot of the one that was asked for, and the player's round.</summary>
internal sealed record CaoThapInfo(IReadOnlyList<int> Bets, int Pot, RunningRound? Round)
{
    public static CaoThapInfo Read(IncomingMessage answer)
    {
        List<int> bets = answer.ReadList(answer.ReadByte(), static bet => bet.ReadInt());
        int pot = answer.ReadInt();
        return new([.. bets.Take(CaoThapLook.Bets)], pot, answer.ReadBool() ? ReadRound(answer) : null);
    }

    private static RunningRound ReadRound(IncomingMessage answer)
    {
        int card = CardCode.Read(answer.ReadByte());
        Prizes prizes = Prizes.Read(answer);
        answer.ReadByte();
        return new(card, prizes, answer.ReadInt(), answer.ReadInt());
    }
}

/// <summary>The next card, and what it has brought.</summary>
/// <param name="Collected">Aces of this round.</param>
/// <param name="Shuffled">Cards that are seen before it.</param>
/// <param name="Seconds">For the next guess; 0 when there is none.</param>
internal sealed record Turn(int Card, Prizes Prizes, IReadOnlyList<int> Collected, IReadOnlyList<int> Shuffled, bool IsLost, int Seconds)
{
    public static Turn Read(IncomingMessage answer) => new(
        CardCode.Read(answer.ReadByte()),
        Prizes.Read(answer),
        answer.ReadList(answer.ReadByte(), static card => CardCode.Read(card.ReadInt())),
        [.. answer.ReadByteList().Select(CardCode.Read).Where(static card => card != Cards.Hidden)],
        answer.ReadBool(),
        answer.ReadInt());
}

/// <summary>What a round has paid.</summary>
internal sealed record Outcome(int Won, bool IsJackpot, long Round, bool IsBig)
{
    public static Outcome Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadBool(), answer.ReadLong(), answer.ReadBool());
}

internal static class CardCode
{
    /// <summary>This game counts the suits from hearts to spades, all others the other way round. What is no card has no face.</summary>
    public static int Read(int card) => card is >= 0 and < Cards.Count ? (3 - card / 13) * 13 + card % 13 : Cards.Hidden;
}
