using Korval.Games.TienLen.Board;

namespace Korval.Games.TienLen;

/// <summary>Tiến Lên Miền Nam: four players, thirteen cards each, and whoever is rid of his first wins.</summary>
public static class TienLenGame
{
    public static readonly CardGameInfo Info = new("tlmn", "Tiến Lên", "tiles/tien-len", "#45D3A4 #128068 #07403F")
    {
        Scene = "TLMN",
        Key = "1",
        LongName = "Tiến Lên Miền Nam",
        Sign = "TLMN",
        BestHand = "TLMN.BAIDEP",
        Seats = 4,
        Reserve = 8,
        HasTwoSizes = true,
        WriteWish = static (request, wish) => CardGameInfo.Write(request, ("formattedName", ""), ("password", ""), ("maxNumberOfSlot", $"{wish.Seats}")),
        QuickWords = ["Xin chào", "Đánh nhanh đê", "Cứ từ từ", "Vãi xoài", "Có hàng nè", "Tha cho em", "Chạy đâu", "Tưởng thế nào"],
    };

    /// <param name="secondBoard">The other of the two boards at which it can be played.</param>
    public static void Add(Host host, bool secondBoard = false) =>
        host.Get<GameRegistry>().AddTable(Info, secondBoard ? BoardLook.Make : TienLenLook.Make);
}
