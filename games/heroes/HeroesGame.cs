namespace Korval.Games.Heroes;

/// <summary>Siêu anh hùng: the large slot over the roofs of a city, with a gold mine below it.</summary>
public static class HeroesGame
{
    /// <summary>Its commands begin with it.</summary>
    public const string CommandPrefix = "RIDERIR";

    public static readonly GameInfo Info = new("chest", "Siêu anh hùng", "tiles/slot-heroes", "#B59AFF #5A48D0 #241468")
    {
        Scene = "Chest",
        HasDownloadableData = true,
        ServerKey = "dazederevuz",
        RankingKey = "slotmachine",
        RankingPosition = 2,
        GuestJackpot = 80_071_503,
        RoundPictureLayout = (2.3f, 0.2f),
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreen(Info, HeroesLook.Make);
}
