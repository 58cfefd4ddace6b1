namespace Korval.Games.XiTo;

/// <summary>Xì Tố: up to five players get one face-down and four face-up cards, with a betting round after each face-up card.</summary>
public static class XiToGame
{
    public static readonly CardGameInfo Info = new("xito", "Xì Tố", "tiles/xi-to", "#C48BFF #6A36B8 #2C1260")
    {
        Scene = "XiTo",
        BestHandCommand = "XITO.BAIDEP",
        Seats = 5,
        RecommendedBalanceInBets = 1,
        HasRaiseLimit = true,
        WriteTableOptions = static (request, options) =>
            CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("maxBet", $"{options.MaxBetMultiplier}"), ("password", "")),
        QuickChatTexts = ["Úp nhanh còn kịp", "Tất tay đê", "Tố to vào", "Sợ rồi à", "Mình xin", "Ngon thì zô", "Xin chào", "Đen đừng hỏi"],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, XiToLook.MakeNode);
}
