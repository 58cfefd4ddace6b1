using Korval.Net;

namespace Korval.Practice;

/// <summary>The parts of messages that are the same for all card games.</summary>
internal static class TableMessages
{
    /// <summary>Values that stand for a seat number in a turn message.</summary>
    public const int AllPlayersSlot = -1, CountdownSlot = -2;

    // Fields that clients expect but do not use.
    private const int UnusedByte = 0;
    private const long UnusedAmount = 0;
    private const string UnusedText = "";

    extension(OutgoingRequest message)
    {
        /// <summary>Writes which player has a seat. The name is empty if the seat is free.</summary>
        public void WriteSeat(int slot, Seat? seat, Seat? owner) => message
            .WriteAsciiString(seat?.Player.Name ?? "").WriteByte(slot)
            .WriteLong(seat?.Gold ?? 0).WriteLong(UnusedAmount).WriteByte(UnusedByte)
            .WriteShort(seat?.Player.Avatar ?? 0).WriteAsciiString(UnusedText).WriteByte(UnusedByte)
            .WriteBool(seat != null && seat == owner).WriteLong(seat?.Player.Id ?? 0).WriteLong(seat?.Player.Man ?? 0);

        /// <summary>Writes a player for a client that opens the table. The fields are those of a seat, but in another order.</summary>
        public void WritePlayer(Seat seat, Seat? owner) => message
            .WriteByte(seat.Slot).WriteLong(seat.Player.Id).WriteAsciiString(seat.Player.Name)
            .WriteShort(seat.Player.Avatar).WriteAsciiString(UnusedText).WriteByte(UnusedByte)
            .WriteLong(seat.Gold).WriteLong(seat.Player.Man).WriteLong(UnusedAmount).WriteByte(UnusedByte)
            .WriteBool(seat == owner);

        /// <summary>Writes an empty list of the players' points, which no game uses.</summary>
        public OutgoingRequest WriteNoPoints() => message.WriteByte(0);

        /// <param name="slot">The seat number of the player who is to act, <see cref="AllPlayersSlot"/> or <see cref="CountdownSlot"/>.</param>
        public void WriteTurn(int slot, int seconds, int elapsedSeconds = 0) =>
            message.WriteByte(slot).WriteShort(seconds).WriteShort(elapsedSeconds);

        /// <summary>
        /// Writes that cards move from one card group to another. A player's hand and their discards, for example, are card groups. Each game
        /// numbers its own.
        /// </summary>
        /// <param name="index">The position of the cards in the new group.</param>
        public OutgoingRequest WriteMove(
            int[] cards, int fromSlot, int fromCardGroup = 0, int toSlot = 0, int toCardGroup = 0, int index = 0) => message
            .WriteByteList(cards).WriteByte(fromSlot).WriteByte(fromCardGroup).WriteByte(toSlot).WriteByte(toCardGroup).WriteByte(index);
    }
}
