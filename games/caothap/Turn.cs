using Korval.CardTable;

namespace Korval.Games.CaoThap;

/// <summary>The next card, and what it has brought.</summary>
/// <param name="Collected">Aces of this round.</param>
/// <param name="Shuffled">Cards that are seen before it.</param>
/// <param name="Seconds">For the next guess; 0 when there is none.</param>
internal sealed record Turn(int Card, Prizes Prizes, IReadOnlyList<int> Collected, IReadOnlyList<int> Shuffled, bool IsLost, int Seconds)
{
    public static Turn Read(IncomingMessage answer) => new(
        CardCode.Read(answer.ReadByte()),
        Prizes.Read(answer),
        answer.ReadList(static card => CardCode.Read(card.ReadInt())),
        [.. answer.ReadByteList().Select(CardCode.Read).Where(static card => card != Cards.Hidden)],
        answer.ReadBool(),
        answer.ReadInt());
}

/// <summary>A card of the round, and the guess that led to it; none for the first one.</summary>
internal sealed record Dealt(int Card, int? Guess);
