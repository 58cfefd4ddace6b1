using Korval.MiniGames;

namespace Korval.Games.Fruits;

/// <summary>Hoa quả: a slot machine with fruits in boxing gloves.</summary>
public static class FruitsGame
{
    public static readonly GameInfo Info = new("hoaqua", "Hoa quả", "launcher/game-fruits", "#A4E084 #46984E #184832")
    {
        LongName = "Đại chiến hoa quả",
        RankingKey = "xengfull",
        RankingMenuPosition = 8,
        GuestJackpot = 93_067_324,
    };

    /// <param name="pictures">The picture names for fruits whose names on the server differ from their picture names.</param>
    public static void Add(Host host, IReadOnlyDictionary<string, string>? pictures)
    {
        FruitPictures fruitPictures = new(pictures);
        host.AddGame(Info, () => SlotZombie.MakeNode(fruitPictures));
    }
}
