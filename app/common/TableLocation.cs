namespace Korval.Common;

/// <summary>The card game that the player has entered, and the table at which they sit or last sat.</summary>
public sealed record TableLocation(CardGameInfo Game)
{
    /// <summary>
    /// The number of places that the client enters on the server to get from the lobby to the list of bets: the game,
    /// then one of its rooms.
    /// </summary>
    public const int ServerPlacesToEnterFromLobby = 2;

    /// <summary>The number of places that the client still has to enter on the server before it can list the bets.</summary>
    public int ServerPlacesToEnter { get; init; } = ServerPlacesToEnterFromLobby;

    /// <summary>The number of the room. Each room contains the tables of several bets.</summary>
    public int Room { get; init; }

    /// <summary>The number of the table, in the server's format.</summary>
    public string Number { get; init; } = "";
    public long Bet { get; init; }

    /// <summary>The index of the bet in the server's list of bets.</summary>
    public int BetIndex { get; init; }

    /// <summary>
    /// The number of seats at this table. The player who created the table can have selected fewer seats than the game allows.
    /// </summary>
    public int Seats { get; init; } = Game.Seats;

    /// <summary>The highest bet or raise, as a multiple of the table's bet. 0 if the table has no limit.</summary>
    public int MaxBetMultiplier { get; init; }

    /// <summary>How the player came to the table: 1 from the table list, 0 if they created the table.</summary>
    public int ClientMode { get; init; }

    /// <summary>Whether the player left the table because they had too little Gold.</summary>
    public bool HasLeftForLackOfGold { get; init; }

    /// <summary>The message that the table list shows after the player has left the table. Otherwise empty.</summary>
    public string LeavingMessage { get; init; } = "";

    public string ServerPath => $"Lobby.{Game.ServerKey}.{Room}.{Number}";
}
