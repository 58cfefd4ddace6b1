namespace Korval.Games.MauBinh;

/// <summary>
/// Mậu Binh: each player arranges thirteen cards in three rows, and each row is compared with the same row of all others.
/// </summary>
public static class MauBinhGame
{
    public static readonly CardGameInfo Info = new("maubinh", "Mậu Binh", "tiles/mau-binh", "#7FA4FF #3450C0 #16205E")
    {
        Scene = "MauBinh",
        TileBadge = "new",
        BestHandCommand = "MAUBINH.BAIDEP",
        Seats = 4,
        RecommendedBalanceInBets = 9,
        WriteTableOptions = static (request, options) =>
            CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("password", ""), ("maxNumberOfSlot", $"{options.Seats}")),
        QuickChatTexts =
            ["Vãi xoài", "Cứ từ từ", "Ôi thôi chết rồi", "Mậu binh rồi", "Nhanh còn đọ bài", "Sập 3 chi", "Xin chào", "Đời quá đen"],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, MauBinhLook.MakeNode);
}
