namespace Korval.Practice;

/// <summary>A card game of the portal: the code of its zone and what a seat there asks for. Its table says it once.</summary>
/// <param name="Code">The name of its zone on the wire.</param>
/// <param name="Name">As players know it.</param>
/// <param name="MaxSeats">The most that can play at one table.</param>
/// <param name="MinBalanceInBets">How many bets a player must hold to sit down; 0 where people stake nothing.</param>
/// <param name="CreateTable">Opens a table.</param>
public sealed record CardGame(string Code, string Name, int MaxSeats, int MinBalanceInBets, Func<TableSettings, CardTable> CreateTable)
{
    /// <summary>What holds at the tables that the house opens, as <see cref="TableSettings.Rules"/>.</summary>
    public IReadOnlyDictionary<string, string> DefaultRules { get; init; } = new Dictionary<string, string>();

    /// <summary>Levels of one room.</summary>
    public const int BetsPerRoom = 4;

    public static IReadOnlyList<int> Bets { get; } = [100, 500, 1_000, 5_000, 10_000, 20_000, 50_000, 100_000, 200_000, 500_000, 1_000_000, 5_000_000];
    public static IReadOnlyList<string> RoomNames { get; } = ["Vườn Sen", "Bến Thuyền", "Lầu Rồng"];

    /// <param name="gold">What the player has free.</param>
    public bool IsEnoughGold(long gold, int bet) => gold >= (long)bet * MinBalanceInBets;
}

/// <summary>What a new table shall be like.</summary>
/// <param name="Id">Its number, by which it is entered.</param>
/// <param name="Rules">What its founder chose, by name: "maxNumberOfSlot", "maxBet", "password".</param>
public sealed record TableSettings(PracticeServer Server, CardGame Game, int Id, int BetIndex, IReadOnlyDictionary<string, string> Rules)
{
    /// <summary>Who has asked for the table; none where the house has opened it.</summary>
    public Account? Creator { get; init; }

    public int Bet => CardGame.Bets[BetIndex];
    public int RoomIndex => BetIndex / CardGame.BetsPerRoom;
    public string GamePath => $"Lobby.{Game.Code}";
    public string Path => $"{GamePath}.{RoomIndex}.{Id}";
    public string Password => Rules.GetValueOrDefault("password", "");

    /// <summary>A number among the rules, or the fallback when it is missing or none of those allowed.</summary>
    public int GetNumber(string name, int fallback, params ReadOnlySpan<int> allowed) =>
        int.TryParse(Rules.GetValueOrDefault(name), out int number) && allowed.Contains(number) ? number : fallback;
}
