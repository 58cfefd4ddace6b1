using Korval.CardTable;

namespace Korval.Games.CaoThap;

internal static class CardCode
{
    /// <summary>
    /// Converts a card number of this game's server to the one used everywhere else. This game counts the suits from hearts to
    /// spades, all other games from spades to hearts. An invalid number becomes a face-down card.
    /// </summary>
    public static int FromServerCode(int card) => card is >= 0 and < Cards.Count ? (3 - card / 13) * 13 + card % 13 : Cards.FaceDownCard;
}
