using Korval.CardTable;

namespace Korval.Games.CaoThap;

internal static class CardCode
{
    /// <summary>
    /// Converts a card code of this game to the code that all other games use. This game orders the suits from hearts to spades,
    /// the other games from spades to hearts. An invalid code becomes a face-down card.
    /// </summary>
    public static int FromServerCode(int card) => card is >= 0 and < Cards.Count ? (3 - card / 13) * 13 + card % 13 : Cards.FaceDownCard;
}
