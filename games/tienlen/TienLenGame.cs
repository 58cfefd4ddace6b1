using Korval.Games.TienLen.Board;

namespace Korval.Games.TienLen;

/// <summary>Tiến Lên Miền Nam: four players get thirteen cards each, and the first to play all of them wins.</summary>
public static class TienLenGame
{
    public static readonly CardGameInfo Info = new("tlmn", "Tiến Lên", "tiles/tien-len", "#45D3A4 #128068 #07403F")
    {
        Scene = "TLMN",
        ServerKey = "1",
        LongName = "Tiến Lên Miền Nam",
        TableSignText = "TLMN",
        BestHandCommand = "TLMN.BAIDEP",
        Seats = 4,
        RecommendedBalanceInBets = 8,
        HasTwoSeatTables = true,
        WriteTableOptions = static (request, options) =>
            CardGameInfo.WriteOptionList(request, ("formattedName", ""), ("password", ""), ("maxNumberOfSlot", $"{options.Seats}")),
        QuickChatTexts = ["Xin chào", "Đánh nhanh đê", "Cứ từ từ", "Vãi xoài", "Có hàng nè", "Tha cho em", "Chạy đâu", "Tưởng thế nào"],
    };

    /// <param name="usesSecondBoard">Whether to use the second of the two table designs, which also lets players sort their hand.</param>
    public static void Add(Host host, bool usesSecondBoard = false) =>
        host.Get<GameRegistry>().AddScreenGame(Info, usesSecondBoard ? BoardLook.MakeNode : TienLenLook.MakeNode);
}
