namespace Korval.CardTable.List;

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
