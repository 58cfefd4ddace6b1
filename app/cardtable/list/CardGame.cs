using Korval.Net;

namespace Korval.CardTable.List;

/// <summary>A bet that the server offers. Four of them share a zone.</summary>
internal sealed record BetLevel(int Index, long Amount, bool IsOpen)
{
    public const int InZone = 4;

    public int Zone => Index / InZone;
}

/// <summary>What finding and creating a table depends on, for each card game.</summary>
/// <param name="Key">Its name among the games that are there.</param>
/// <param name="Seats">The most players at one table.</param>
/// <param name="Reserve">A player's Gold should be more than so many bets; without it the lowest bet suits everyone.</param>
internal sealed record CardGame(string Key, int Seats, int Reserve)
{
    private static readonly Dictionary<string, CardGame> byZone = new()
    {
        ["0"] = new("phom", 4, 3),
        ["1"] = new("tlmn", 4, 8) { HasTwoSizes = true },
        ["xocdia"] = new("xocdia", 7, 100),
        ["maubinh"] = new("maubinh", 4, 9),
        ["xito"] = new("xito", 5, 1) { HasMaximum = true },
        ["blackjack"] = new("xidach", 6, 3),
        ["chan"] = new("chan", 4, 0),
        ["poker"] = new("poker", 9, 1) { HasMaximum = true },
    };

    /// <summary>Its tables have four seats or two.</summary>
    public bool HasTwoSizes { get; private init; }

    /// <summary>Its tables limit the bets of a hand.</summary>
    public bool HasMaximum { get; private init; }

    /// <summary>The game of a zone code; none for a code that no card game has.</summary>
    public static CardGame? Of(string zoneCode) => byZone.GetValueOrDefault(zoneCode);

    /// <summary>The highest bet that suits so much Gold, or else the lowest.</summary>
    public int SuitingLevel(long gold, IReadOnlyList<BetLevel> levels)
    {
        long limit = Reserve == 0 ? 0 : gold / Reserve;
        int level = levels.Count - 1;
        while (level > 0 && levels[level].Amount >= limit)
        {
            level--;
        }

        return level;
    }
}

/// <summary>The request for a new table. Each game has its own list of wishes, and the server counts on it.</summary>
internal static class CreateRule
{
    /// <summary>As the player has chosen in the create panel.</summary>
    public static OutgoingRequest Chosen(string zoneCode, int level, int seats, int maximum) =>
        Make(zoneCode, level, zoneCode == "chan" ? [] : Wishes(zoneCode, seats, maximum));

    /// <summary>Since no table had a free seat.</summary>
    public static OutgoingRequest Quick(string zoneCode, int level, int maximum) =>
        Make(zoneCode, level, Wishes(zoneCode, seats: 4, maximum));

    private static (string Name, string Value)[] Wishes(string zoneCode, int seats, int maximum) => zoneCode switch
    {
        "0" or "maubinh" => [("formattedName", ""), ("password", ""), ("maxNumberOfSlot", "4")],
        "1" => [("formattedName", ""), ("password", ""), ("maxNumberOfSlot", $"{seats}")],
        "xito" or "poker" => [("formattedName", ""), ("maxBet", $"{maximum}"), ("password", "")],
        "blackjack" => [("formattedName", ""), ("password", "")],
        "chan" => [("formattedName", ""), ("password", ""), ("pigType", "1"), ("restriction", "0")],
        _ => [],
    };

    private static OutgoingRequest Make(string zoneCode, int level, (string Name, string Value)[] wishes)
    {
        OutgoingRequest request = new OutgoingRequest("CREATE_RULE").WriteByte(level);
        if (zoneCode == "xocdia")
        {
            // Announces one wish and holds two empty ones.
            return request.WriteByte(1).WriteAsciiString("").WriteString("").WriteAsciiString("").WriteString("");
        }

        return wishes.Length == 0 ? request : request.WriteList(wishes, static (to, wish) => to.WriteAsciiString(wish.Name).WriteString(wish.Value));
    }
}
