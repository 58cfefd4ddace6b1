using Korval.CardTable;

namespace Korval.Games.CaoThap;

internal static class CardCode
{
    /// <summary>This game counts the suits from hearts to spades, all others the other way round. What is no card has no face.</summary>
    public static int FromServerCode(int card) => card is >= 0 and < Cards.Count ? (3 - card / 13) * 13 + card % 13 : Cards.FaceDownCard;
}
