namespace Korval.CardTable;

/// <summary>The whole table, up to the cards and bets that each game lays out in its own way.</summary>
public sealed record TableSnapshot
{
    public required Dictionary<int, TableState> States { get; init; }

    /// <summary>The state in which each match begins.</summary>
    public required int FirstStateId { get; init; }

    /// <summary>The own place; below 0 the player only watches.</summary>
    public required int MySlot { get; init; }
    public required bool IsPlaying { get; init; }
    public required IReadOnlyList<SeatPlayer> Players { get; init; }
    public required Turn Turn { get; init; }
    public required int CurrentStateId { get; init; }

    public static OutgoingRequest Request => new OutgoingRequest("GET_TABLE_DATA_EX").WriteAsciiString("");

    public static TableSnapshot Read(IncomingMessage message)
    {
        TableSnapshot snapshot = new()
        {
            States = TableState.ReadAll(message),
            FirstStateId = message.ReadByte(),
            MySlot = message.ReadByte(),
            IsPlaying = message.ReadBool(),
            Players = message.ReadList(SeatPlayer.Read),
            Turn = Turn.Read(message),
            CurrentStateId = message.ReadByte(),
        };
        SkipPoints(message);
        return snapshot;
    }

    /// <summary>Points of single slots, which no table shows. A new match brings them too.</summary>
    public static void SkipPoints(IncomingMessage message) => message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
}

/// <summary>Cards that lie in one place: a hand, a meld, a band.</summary>
/// <param name="Slot">Whose they are; -1 the table's.</param>
/// <param name="Kind">What the game makes of them; 1 is mostly the hand.</param>
/// <param name="Cards">Which; none when they are hidden from this player.</param>
public sealed record CardGroup(int Slot, int Kind, int Count, IReadOnlyList<int>? Cards)
{
    /// <param name="message">From the number of blocks on.</param>
    /// <param name="playing">Between two matches there is nothing to tell, and the message can end before it.</param>
    public static IReadOnlyList<CardGroup> ReadBoard(IncomingMessage message, bool playing = true)
    {
        List<CardGroup> board = [];
        for (int blocks = playing || message.RemainingBytes > 0 ? message.ReadByte() : 0; blocks > 0; blocks--)
        {
            board.AddRange(ReadGroups(message, message.ReadByte()));
        }

        return board;
    }

    /// <summary>All that lies at one slot, for games that tell more of it afterwards.</summary>
    public static List<CardGroup> ReadGroups(IncomingMessage message, int slot) => message.ReadList(row => ReadGroup(row, slot));

    // Below zero the cards themselves follow.
    private static CardGroup ReadGroup(IncomingMessage message, int slot)
    {
        int kind = message.ReadByte(), count = message.ReadByte();
        IReadOnlyList<int>? cards = count < 0 ? message.ReadByteList() : null;
        message.AddToCardCount(Math.Max(0, count)); // the closed ones
        return new(slot, kind, cards?.Count ?? count, cards);
    }
}
