using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>Tây du ký: the large slot of the monkey king, with balls to drop.</summary>
public static class JourneyGame
{
    /// <summary>Its commands begin with it.</summary>
    public const string Command = "69C";

    public static readonly GameInfo Info = new("fish", "Tây du ký", "tiles/slot-journey", "#FFB35A #D8472E #6A1238")
    {
        Scene = "Fish",
        HasData = true,
        Key = "rozorez",
        RankingKey = "slotmachine2",
        RankingPlace = 1,
        GuestJackpot = 117_320_110,
        Flag = "hot",
        TallPicture = "tiles/slot-journey-tall",
        Round = (2.5f, 0.05f),
    };

    public static void Add(Host host)
    {
        KeptSpins kept = host.TryGet<KeptSpins>() ?? host.Add(new KeptSpins());
        host.Get<GameRegistry>().AddScreen(Info, () => JourneyLook.Make(kept));
        host.Get<Bonuses>().Add(SanBauVatTDK.Key, BallsLook.Make);
        FirstGuide.Add(host);
    }
}
