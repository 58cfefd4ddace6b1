namespace Korval.Common;

/// <summary>
/// All that the portal has to know of a game. The game says it once, in its own folder, and hands it to the
/// <see cref="GameRegistry"/>, where lobby, table list, chat, ranking, jackpots and downloads find it.
/// </summary>
/// <param name="Id">What this client calls it: its tile, and its data.</param>
/// <param name="Name">As players know it.</param>
/// <param name="Picture">On its tile; those from "launcher/" are round.</param>
/// <param name="Colours">The tile's body, from top to bottom.</param>
public record GameInfo(string Id, string Name, string Picture, string Colours)
{
    /// <summary>What the server calls it: in requests, jackpots and histories; for a card game, the zone of its tables.</summary>
    public string Key { get => field.Length > 0 ? field : Id; init; } = "";

    /// <summary>What the server calls it where it names the best players; empty for a game without such a list.</summary>
    public string RankingKey { get; init; } = "";

    /// <summary>Its place among the games with such a list; without one it comes last.</summary>
    public int RankingPlace { get; init; } = int.MaxValue;

    /// <summary>Of all these lists its own is shown first.</summary>
    public bool OpensRanking { get; init; }

    /// <summary>Its place among the games that the player's history offers from the start; 0 for those that come when he has played them.</summary>
    public int HistoryPlace { get; init; }

    /// <summary>Where there is more room than on a tile.</summary>
    public string LongName { get => field.Length > 0 ? field : Name; init; } = "";

    /// <summary>The screen on which it is played; empty for a game in a window.</summary>
    public string Scene { get; init; } = "";

    /// <summary>Its screen has data that is fetched before it opens for the first time.</summary>
    public bool HasData { get; init; }

    /// <summary>What a guest sees at first as its jackpot; 0 for a game whose tile shows none.</summary>
    public long GuestJackpot { get; init; }

    /// <summary>"hot" or "new".</summary>
    public string Flag { get; init; } = "";

    /// <summary>On the one large tile; empty for a game that has no such picture.</summary>
    public string TallPicture { get; init; } = "";

    /// <summary>Its picture when it is cut round: how wide (1 is the radius), and how far below the middle.</summary>
    public (float Width, float Lower) Round { get; init; }

    /// <summary>The portal's favourite: its window opens by itself after the login.</summary>
    public bool GreetsPlayers { get; init; }
}

/// <summary>What is asked of a new table besides its bet.</summary>
/// <param name="Maximum">Of a hand, in bets; only some games have one.</param>
/// <param name="Chosen">By the player in the panel, not by the client because no table had a free seat.</param>
public sealed record TableWish(int Seats, int Maximum, bool Chosen);

/// <summary>A card game: its screen is its table, and a list of tables leads there.</summary>
public sealed record CardGameInfo(string Id, string Name, string Picture, string Colours) : GameInfo(Id, Name, Picture, Colours)
{
    /// <summary>The most players at one table.</summary>
    public required int Seats { get; init; }

    /// <summary>A player's Gold should be more than so many bets; without it the lowest bet suits everyone.</summary>
    public int Reserve { get; init; }

    /// <summary>Its tables have four seats or two.</summary>
    public bool HasTwoSizes { get; init; }

    /// <summary>Its tables limit the bets of a hand.</summary>
    public bool HasMaximum { get; init; }

    /// <summary>Writes what the server wants to be told of a new table behind its bet: in each game something else.</summary>
    public Action<OutgoingRequest, TableWish> WriteWish { get; init; } = static (_, _) => { };

    /// <summary>What players say most at its tables: eight texts.</summary>
    public IReadOnlyList<string> QuickWords { get; init; } = [];

    /// <summary>Stands before the bet on the sign over the table.</summary>
    public string Sign { get => field.Length > 0 ? field : Name.ToUpperInvariant(); init; } = "";

    /// <summary>The command that names a player's best hand; empty for a game that has none.</summary>
    public string BestHand { get; init; } = "";

    /// <summary>Wishes as most games write them: a list of names and values.</summary>
    public static void Write(OutgoingRequest request, params (string Name, string Value)[] wishes) =>
        request.WriteList(wishes, static (to, wish) => to.WriteAsciiString(wish.Name).WriteString(wish.Value));
}
