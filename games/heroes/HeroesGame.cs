namespace Korval.Games.Heroes;

/// <summary>Siêu anh hùng: a large slot with superheroes above the roofs of a city.</summary>
public static class HeroesGame
{
    /// <summary>The first part of the names of the game's server commands.</summary>
    public const string CommandPrefix = "RIDERIR";

    public static readonly GameInfo Info = new("chest", "Siêu anh hùng", "tiles/slot-heroes", "#B59AFF #5A48D0 #241468")
    {
        Scene = "Chest",
        HasDownloadableData = true,
        ServerKey = "dazederevuz",
        RankingKey = "slotmachine",
        RankingMenuPosition = 2,
        GuestJackpot = 80_071_503,
        RoundPictureLayout = (2.3f, 0.2f),
    };

    public static void Add(Host host) => host.Get<GameRegistry>().AddScreenGame(Info, HeroesLook.MakeNode);
}
