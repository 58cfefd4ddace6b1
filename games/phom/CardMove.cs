namespace Korval.Games.Phom;

/// <summary>Where a player's cards lie. The values are those of the messages.</summary>
internal enum CardArea { Hand = 1, Melds = 2, Discards = 4 }

/// <summary>Cards that move from one area to another.</summary>
/// <param name="Cards">The codes of the cards. Can be empty if the local player must not see them.</param>
/// <param name="FromSlot">The seat number of the player who gives the cards; -1 for the deck.</param>
/// <param name="Index">The position of a drawn card in the hand; negative for the end.</param>
internal sealed record CardMove(IReadOnlyList<int> Cards, int FromSlot, CardArea From, int ToSlot, CardArea To, int Index)
{
    public static CardMove Read(IncomingMessage message) => new(
        Cards: message.ReadByteList(),
        FromSlot: message.ReadByte(),
        From: (CardArea)message.ReadByte(),
        ToSlot: message.ReadByte(),
        To: (CardArea)message.ReadByte(),
        Index: message.ReadByte());
}
