using Korval.CardTable;

namespace Korval.Games.CaoThap;

/// <summary>The next card, and what it has brought.</summary>
/// <param name="CollectedAces">Aces of this round.</param>
/// <param name="ShuffledCards">Cards that are seen before it.</param>
/// <param name="GuessSeconds">For the next guess; 0 when there is none.</param>
internal sealed record TurnResult(int Card, Prizes Prizes, IReadOnlyList<int> CollectedAces, IReadOnlyList<int> ShuffledCards, bool IsLost, int GuessSeconds)
{
    public static TurnResult Read(IncomingMessage answer) => new(
        CardCode.FromServerCode(answer.ReadByte()),
        Prizes.Read(answer),
        answer.ReadList(static card => CardCode.FromServerCode(card.ReadInt())),
        [.. answer.ReadByteList().Select(CardCode.FromServerCode).Where(static card => card != Cards.FaceDownCard)],
        answer.ReadBool(),
        answer.ReadInt());
}

/// <summary>A card of the round, and the guess that led to it; none for the first one.</summary>
internal sealed record DealtCard(int Card, int? Guess);
