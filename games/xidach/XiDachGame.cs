namespace Korval.Games.XiDach;

/// <summary>Xì Dách: up to five players bet against a dealer. The hand that is nearer to 21, but not above it, wins.</summary>
public static class XiDachGame
{
    public static readonly CardGameInfo Info = new("xidach", "Xì Dách", "tiles/xi-dzach", "#5FD9C9 #14808A #0A3A50")
    {
        Scene = "XiDach",
        ServerKey = "blackjack",
        TableSignText = "XÌ DÁCH",
        Seats = 6,
        RecommendedBalanceInBets = 3,
        IsOwnerBanker = true,
        WriteTableOptions = static (request, _) => CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("password", "")),
        QuickChatTexts =
            ["Còn non lắm", "Lại có tiền", "Vãi xoài", "Quắc mất rồi", "Bốc nhanh đê", "Đời quá đen", "Xin chào", "Đủ 21, hốt tiền rồi"],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, XiDachLook.MakeNode);
}
