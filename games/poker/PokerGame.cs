namespace Korval.Games.Poker;

/// <summary>Poker for up to nine players: two cards for each player, and five cards on the board that belong to all.</summary>
public static class PokerGame
{
    public static readonly CardGameInfo Info = new("poker", "Poker", "tiles/poker", "#FF8A78 #B8263A #520A26")
    {
        Scene = "Poker",
        BestHandCommand = "POKER.BAIDEP",
        Seats = 9,
        RecommendedBalanceInBets = 1,
        HasRaiseLimit = true,
        WriteTableOptions = static (request, options) =>
            CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("maxBet", $"{options.MaxBetMultiplier}"), ("password", "")),
        QuickChatTexts = ["Úp nhanh còn kịp", "Tất tay đê", "Tố to vào", "Sợ rồi à", "Mình xin", "Ngon thì zdô", "Xin chào", "Đen đừng hỏi"],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, PokerLook.MakeNode);
}
