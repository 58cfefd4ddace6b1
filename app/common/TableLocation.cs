namespace Korval.Common;

/// <summary>The card game that the player has entered, and the table at which he sits there, or has just sat.</summary>
public sealed record TableLocation(CardGameInfo Game)
{
    public const int PlacesFromLobby = 2;

    /// <summary>How many places of the server lie between him and the bets of this game: first the game itself, then one of its rooms.</summary>
    public int PlacesToEnter { get; init; } = PlacesFromLobby;

    /// <summary>A room has the tables of some bets.</summary>
    public int Room { get; init; }

    /// <summary>Of the table, as the server writes it.</summary>
    public string Number { get; init; } = "";
    public long Bet { get; init; }

    /// <summary>The bet's place among all that the server offers.</summary>
    public int BetIndex { get; init; }

    /// <summary>How many can sit at this table: its founder can have chosen fewer than the game has.</summary>
    public int Seats { get; init; } = Game.Seats;

    /// <summary>The most that one may raise, in bets; 0 at a table without such a rule.</summary>
    public int BetLimitInBets { get; init; }

    /// <summary>How he has entered the table: 1 through the list. Who has founded it is there without entering: 0.</summary>
    public int ClientMode { get; init; }

    /// <summary>He has left because his Gold was not enough.</summary>
    public bool LeftForLackOfGold { get; init; }

    /// <summary>What the server has said when it removed him from the table; else empty.</summary>
    public string LeavingMessage { get; init; } = "";

    public string Path => $"Lobby.{Game.ServerKey}.{Room}.{Number}";
}
