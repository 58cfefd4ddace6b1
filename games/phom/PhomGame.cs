namespace Korval.Games.Phom;

/// <summary>
/// Phỏm: four players get nine cards each and collect melds. Instead of drawing a card, a player can "eat" the previous
/// player's discard. The player with the fewest points outside of melds wins.
/// </summary>
public static class PhomGame
{
    public static readonly CardGameInfo Info = new("phom", "Phỏm", "tiles/phom", "#FFD06A #E0862A #7A2E14")
    {
        Scene = "Phom",
        ServerKey = "0",
        BestHandCommand = "PHOM.BAIDEP",
        Seats = 4,
        RecommendedBalanceInBets = 3,
        WriteTableOptions = static (request, options) =>
            CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("password", ""), ("maxNumberOfSlot", $"{options.Seats}")),
        QuickChatTexts = ["Ù này", "Xin cây chốt", "Ăn đê...", "Cứ từ từ", "Mình xin", "Cho thì ăn", "Xin chào", "Đánh nhanh đê"],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, PhomLook.MakeNode);
}
