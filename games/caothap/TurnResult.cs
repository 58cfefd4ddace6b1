using Korval.CardTable;

namespace Korval.Games.CaoThap;

/// <summary>The server's reply to a guess or to the start of a round: the dealt card and the new state of the round.</summary>
/// <param name="CollectedAces">All aces that have been dealt in this round.</param>
/// <param name="ShuffleAnimationCards">Cards that flash by before the dealt card appears.</param>
/// <param name="SecondsForNextGuess">The time for the next guess; 0 if no further guess is possible.</param>
internal sealed record TurnResult(
    int Card,
    GuessPrizes Prizes,
    IReadOnlyList<int> CollectedAces,
    IReadOnlyList<int> ShuffleAnimationCards,
    bool IsRoundLost,
    int SecondsForNextGuess)
{
    public bool CanGuessAgain => !IsRoundLost && SecondsForNextGuess > 0;

    public static TurnResult Read(IncomingMessage reply) => new(
        CardCode.FromServerCode(reply.ReadByte()),
        GuessPrizes.Read(reply),
        reply.ReadList(static card => CardCode.FromServerCode(card.ReadInt())),
        [.. reply.ReadByteList().Select(CardCode.FromServerCode).Where(static card => card != Cards.FaceDownCard)],
        reply.ReadBool(),
        reply.ReadInt());
}
