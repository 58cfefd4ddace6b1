namespace Korval.Common;

/// <summary>The options of a new table, apart from its bet.</summary>
/// <param name="MaxBetMultiplier">The highest bet or raise, as a multiple of the table's bet. Only some games have this limit.</param>
/// <param name="IsRequestedByPlayer">True if the player creates the table in the panel for new tables, false if the client creates the
/// table automatically because no other table has a free seat.</param>
public sealed record TableOptions(int Seats, int MaxBetMultiplier, bool IsRequestedByPlayer);

/// <summary>Describes a card game. Its screen is the table, which the player enters from the table list.</summary>
public sealed record CardGameInfo(string Id, string Name, string Picture, string TileColours) : GameInfo(Id, Name, Picture, TileColours)
{
    /// <summary>The maximum number of players at a table.</summary>
    public required int Seats { get; init; }

    /// <summary>
    /// The balance that a player should have, as a multiple of the bet. If 0, any balance is enough, and the panel for a new table suggests
    /// the lowest bet.
    /// </summary>
    public int RecommendedBalanceInBets { get; init; }

    /// <summary>Whether players can also create tables with only two seats.</summary>
    public bool HasTwoSeatTables { get; init; }

    /// <summary>Whether players can limit the raises when they create a table.</summary>
    public bool HasRaiseLimit { get; init; }

    /// <summary>
    /// Whether the table's owner is the banker, who plays against everybody else with their own Gold. The first owner is the player who
    /// creates the table.
    /// </summary>
    public bool IsOwnerBanker { get; init; }

    /// <summary>Writes the options of a new table into the request, after the bet. Each game has its own format.</summary>
    public Action<OutgoingRequest, TableOptions> WriteTableOptions { get; init; } = static (_, _) => { };

    /// <summary>Eight texts that players often send at this game's tables.</summary>
    public IReadOnlyList<string> QuickChatTexts { get; init; } = [];

    /// <summary>The text on the sign above the table, before the bet. By default the game's name in capital letters.</summary>
    public string TableSignText { get => field.Length > 0 ? field : Name.ToUpperInvariant(); init; } = "";

    /// <summary>The command that lets the server rate the player's hand. Empty if the game has no such command.</summary>
    public string BestHandCommand { get; init; } = "";

    /// <summary>Writes options as a list of names and values, the format of most games.</summary>
    public static void WriteOptionList(OutgoingRequest request, params (string Name, string Value)[] options) =>
        request.WriteList(options, static (to, option) => to.WriteAsciiString(option.Name).WriteString(option.Value));
}
