using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>Tây du ký: the large slot of the monkey king, with balls to drop.</summary>
public static class JourneyGame
{
    public const string Scene = "Fish";

    public static void Add(Host host)
    {
        Dictionary<(long Player, int Bet), FreeSpins?> kept = [];
        host.Scenes.Add(Scene, () => JourneyLook.Make(kept));
        host.Get<Bonuses>().Add(SanBauVatTDK.Key, BallsLook.Make);
        FirstGuide.Add(host);
    }
}
