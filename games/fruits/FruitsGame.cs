using Korval.MiniGames;

namespace Korval.Games.Fruits;

/// <summary>The fruit slot: fruits in boxing gloves, and a battle on every line.</summary>
public static class FruitsGame
{
    public static readonly GameInfo Info = new("hoaqua", "Hoa quả", "launcher/game-fruits", "#A4E084 #46984E #184832")
    {
        LongName = "Đại chiến hoa quả",
        RankingKey = "xengfull",
        RankingPosition = 8,
        GuestJackpot = 93_067_324,
    };

    /// <param name="host">Of the client.</param>
    /// <param name="pictures">For fruits that the server calls by names of its own.</param>
    public static void Add(Host host, IReadOnlyDictionary<string, string>? pictures = null)
    {
        FruitPictures found = new(pictures);
        host.AddGame(Info, () => FruitsLook.Make(found));
    }
}
