namespace Korval.Practice;

/// <summary>Describes a card game of the portal. Each table class has a static field with this record.</summary>
/// <param name="Code">The game's identifier in messages and paths.</param>
/// <param name="Name">The name that players see.</param>
/// <param name="MaxSeats">The highest number of players at one table.</param>
/// <param name="MinBalanceInBets">
/// The balance that a player needs to sit down, as a multiple of the bet; 0 if people only watch the game.
/// </param>
/// <param name="CreateTable">Creates a table for this game.</param>
public sealed record CardGame(string Code, string Name, int MaxSeats, int MinBalanceInBets, Func<TableSettings, CardTable> CreateTable)
{
    /// <summary>The states that only this game has. Their ids begin at 2; ids 0 and 1 are the same in all games.</summary>
    public required IReadOnlyList<TableState> States { get; init; }

    /// <summary>The state in which a match begins. Only the clients of some games use it.</summary>
    public TableState FirstState { get; init; } = TableState.Waiting;

    public int MinPlayers { get; init; } = 2;

    /// <summary>The Gold that a player typically risks in a match, as a multiple of the bet. Bots bring Gold in proportion to it.</summary>
    public int UsualStakeInBets { get; init; } = 1;

    /// <summary>The time between the results and the next countdown. Clients clear the table five seconds after the results.</summary>
    public double PauseSeconds { get; init; } = 5.5;

    /// <summary>The length of the turn of a player who is idle or absent.</summary>
    public double IdleTurnSeconds { get; init; } = 5;

    /// <summary>
    /// Whether turn messages contain only the remaining time. Otherwise they contain the full length of the turn and the elapsed
    /// time.
    /// </summary>
    public bool SendsRemainingTime { get; init; }

    /// <summary>The <see cref="TableSettings.Rules"/> of tables that the server opens by itself.</summary>
    public IReadOnlyDictionary<string, string> DefaultRules { get; init; } = new Dictionary<string, string>();

    /// <summary>The number of bet levels in a room.</summary>
    public const int BetLevelsPerRoom = 4;

    public static IReadOnlyList<int> Bets { get; } =
    [
        100, 500, 1_000, 5_000,
        10_000, 20_000, 50_000, 100_000,
        200_000, 500_000, 1_000_000, 5_000_000,
    ];

    public static IReadOnlyList<string> RoomNames { get; } = ["Vườn Sen", "Bến Thuyền", "Lầu Rồng"];

    /// <param name="gold">The player's Gold that is not reserved for a match.</param>
    public bool IsEnoughGold(long gold, int bet) => gold >= (long)bet * MinBalanceInBets;
}

/// <summary>The settings of a new table.</summary>
/// <param name="Id">The table's number, which is also the last part of its path.</param>
/// <param name="Rules">The rules that the creator selected, by name: "maxNumberOfSlot", "maxBet", "password".</param>
public sealed record TableSettings(PracticeServer Server, CardGame Game, int Id, int BetIndex, IReadOnlyDictionary<string, string> Rules)
{
    /// <summary>The player who created the table; null if the server opened it by itself.</summary>
    public Account? Creator { get; init; }

    public int Bet => CardGame.Bets[BetIndex];
    public int RoomIndex => BetIndex / CardGame.BetLevelsPerRoom;
    public string GamePath => $"Lobby.{Game.Code}";
    public string TablePath => $"{GamePath}.{RoomIndex}.{Id}";
    public string Password => Rules.GetValueOrDefault("password", "");

    /// <summary>Returns a rule that is a number, or the fallback if the rule is missing or its value is not allowed.</summary>
    public int GetNumber(string name, int fallback, params ReadOnlySpan<int> allowed) =>
        int.TryParse(Rules.GetValueOrDefault(name), out int number) && allowed.Contains(number) ? number : fallback;
}
