namespace Korval.Common;

/// <summary>What is asked of a new table besides its bet.</summary>
/// <param name="BetLimitInBets">Of a hand, in bets; only some games have one.</param>
/// <param name="IsRequestedByPlayer">By the player in the panel, not by the client because no table had a free seat.</param>
public sealed record TableOptions(int Seats, int BetLimitInBets, bool IsRequestedByPlayer);

/// <summary>A card game: its screen is its table, and a list of tables leads there.</summary>
public sealed record CardGameInfo(string Id, string Name, string Picture, string Colours) : GameInfo(Id, Name, Picture, Colours)
{
    /// <summary>The most players at one table.</summary>
    public required int Seats { get; init; }

    /// <summary>A player's Gold should be more than so many bets; without it the lowest bet suits everyone.</summary>
    public int SuitableBalanceInBets { get; init; }

    /// <summary>Its tables have four seats or two.</summary>
    public bool HasTwoSeatTables { get; init; }

    /// <summary>Its tables limit the bets of a hand.</summary>
    public bool HasRaiseLimit { get; init; }

    /// <summary>Writes what the server wants to be told of a new table behind its bet: in each game something else.</summary>
    public Action<OutgoingRequest, TableOptions> WriteTableOptions { get; init; } = static (_, _) => { };

    /// <summary>What players say most at its tables: eight texts.</summary>
    public IReadOnlyList<string> QuickChatTexts { get; init; } = [];

    /// <summary>Stands before the bet on the sign over the table.</summary>
    public string TableSignText { get => field.Length > 0 ? field : Name.ToUpperInvariant(); init; } = "";

    /// <summary>The command that names a player's best hand; empty for a game that has none.</summary>
    public string BestHandCommand { get; init; } = "";

    /// <summary>Wishes as most games write them: a list of names and values.</summary>
    public static void WriteOptionList(OutgoingRequest request, params (string Name, string Value)[] options) =>
        request.WriteList(options, static (to, wish) => to.WriteAsciiString(wish.Name).WriteString(wish.Value));
}
