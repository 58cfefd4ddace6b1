namespace Korval.Games.Phom;

/// <summary>Phỏm: four players, nine cards each, and whoever is left with the fewest points wins.</summary>
public static class PhomGame
{
    public static readonly CardGameInfo Info = new("phom", "Phỏm", "tiles/phom", "#FFD06A #E0862A #7A2E14")
    {
        Scene = "Phom",
        Key = "0",
        BestHand = "PHOM.BAIDEP",
        Seats = 4,
        Reserve = 3,
        WriteWish = static (request, wish) => CardGameInfo.Write(request, ("formattedName", ""), ("password", ""), ("maxNumberOfSlot", $"{wish.Seats}")),
        QuickWords = ["Ù này", "Xin cây chốt", "Ăn đê...", "Cứ từ từ", "Mình xin", "Cho thì ăn", "Xin chào", "Đánh nhanh đê"],
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddTable(Info, PhomLook.Make);
}
