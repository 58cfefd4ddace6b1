namespace Korval.Games.XocDia;

/// <summary>Xóc Đĩa: a dealer shakes four coins under a bowl, and up to six other players bet on how many are red.</summary>
public static class XocDiaGame
{
    public static readonly CardGameInfo Info = new("xocdia", "Xóc Đĩa", "tiles/xoc-dia", "#FF9AB0 #C03A6A #561040")
    {
        Scene = "XocDia",
        Seats = 7,
        RecommendedBalanceInBets = 100,
        IsOwnerBanker = true,
        // The server expects a count of 1 here, although two empty options follow.
        WriteTableOptions = static (request, _) =>
            request.WriteByte(1).WriteAsciiString("").WriteString("").WriteAsciiString("").WriteString(""),
        QuickChatTexts =
        [
            "Chẵn nè!", "Xin lỗi đời quá đen", "Mua nhanh nào", "Hôm nay hên quá",
            "Lẻ lẻ lẻ...", "Đỏ quá đi :v", "Yếu đừng ra gió", "Chia buồn với các chú",
        ],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, XocDiaLook.MakeNode);
}
