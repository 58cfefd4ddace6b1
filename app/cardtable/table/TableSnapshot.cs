namespace Korval.CardTable;

/// <summary>The part of a table's data that is the same for all games. Cards and bets follow; each game reads them itself.</summary>
public sealed record TableSnapshot
{
    public required Dictionary<int, TableState> States { get; init; }

    /// <summary>The id of the state in which each match begins.</summary>
    public required int FirstStateId { get; init; }

    /// <summary>The local player's seat number on the server; negative if they only watch.</summary>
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

    /// <summary>Skips the players' points, which no game uses. They are part of the table's data and of the start of a match.</summary>
    public static void SkipPoints(IncomingMessage message) => message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
}

/// <summary>Cards that lie together, such as a hand or a meld.</summary>
/// <param name="Slot">The seat number of the player to whom the cards belong; -1 if they belong to the table.</param>
/// <param name="Kind">The kind of the group. Each game has its own numbers; 1 is usually the hand.</param>
/// <param name="Cards">The codes of the cards; null if they are hidden from the local player.</param>
public sealed record CardGroup(int Slot, int Kind, int Count, IReadOnlyList<int>? Cards)
{
    /// <param name="message">
    /// The message. Its next value is the number of blocks; each block contains the cards of one player or of the table.
    /// </param>
    /// <param name="isMatchRunning">Whether a match is running. Between two matches the message may contain no cards at all.</param>
    public static IReadOnlyList<CardGroup> ReadBoard(IncomingMessage message, bool isMatchRunning = true)
    {
        List<CardGroup> board = [];
        for (int blockCount = isMatchRunning || message.RemainingBytes > 0 ? message.ReadByte() : 0; blockCount > 0; blockCount--)
        {
            board.AddRange(ReadGroups(message, message.ReadByte()));
        }

        return board;
    }

    /// <summary>Reads the cards of one player or of the table, for games that send further data after each player's cards.</summary>
    public static List<CardGroup> ReadGroups(IncomingMessage message, int slot) => message.ReadList(row => ReadGroup(row, slot));

    /// <summary>Adds face-down hands of the same size for the other players, because the server may leave out hidden hands.</summary>
    public static IReadOnlyList<CardGroup> AddHiddenHands(IReadOnlyList<CardGroup> board, Seating seating, int cardCount)
    {
        const int HandKind = 1;
        if (board.Any(group => group.Kind == HandKind && group.Slot >= 0 && group.Slot != seating.MySlot))
        {
            return board;
        }

        IEnumerable<SeatPlayer> otherPlayers = seating.Players.Where(player => player.slotId != seating.MySlot);
        return [.. board, .. otherPlayers.Select(player => new CardGroup(player.slotId, HandKind, cardCount, null))];
    }

    // A negative count means that the codes of the cards follow.
    private static CardGroup ReadGroup(IncomingMessage message, int slot)
    {
        int kind = message.ReadByte();
        int count = message.ReadByte();
        IReadOnlyList<int>? cards = count < 0 ? message.ReadByteList() : null;
        message.AddToCardCount(Math.Max(0, count)); // prevents an invalid message from adding too many face-down cards
        return new(slot, kind, cards?.Count ?? count, cards);
    }
}
