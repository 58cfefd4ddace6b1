namespace Korval.CardTable;

/// <summary>A player's cards and bets in the running match.</summary>
/// <param name="Slot">The player's seat number on the server; negative for the cards that belong to the table.</param>
/// <param name="MaxLoss">The maximum that the player can lose in the match.</param>
/// <param name="Bet">The player's whole bet in this match.</param>
/// <param name="AmountInPot">The part of the bet that is already in the pot.</param>
public sealed record PlayerMatchData(int Slot, IReadOnlyList<CardGroup> CardGroups, long MaxLoss, long Bet, long AmountInPot)
{
    /// <param name="message">The message. Its next value is the player's seat number.</param>
    /// <param name="hasBoard">Whether the list can contain the cards in the centre of the table, which have no bets.</param>
    public static PlayerMatchData Read(IncomingMessage message, bool hasBoard)
    {
        int slot = message.ReadByte();
        List<CardGroup> groups = CardGroup.ReadGroups(message, slot);
        return hasBoard && slot < 0
            ? new(slot, groups, MaxLoss: 0, Bet: 0, AmountInPot: 0)
            : new(slot, groups, MaxLoss: message.ReadInt(), Bet: message.ReadInt(), AmountInPot: message.ReadInt());
    }
}
