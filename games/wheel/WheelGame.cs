using Korval.MiniGames;

namespace Korval.Games.Wheel;

/// <summary>The lucky wheel: twelve prizes, a few turns a day for nothing.</summary>
public static class WheelGame
{
    public static readonly GameInfo Info = new("vongquay", "Vòng quay", "launcher/game-wheel", "#74DCEC #2478BC #12306C")
    {
        RankingKey = "vongquay",
        RankingPosition = 10,
    };

    public static void Add(Host host)
    {
        host.AddGame(Info, WheelLook.Make);
        host.Get<ScreenOpener>().Add(Door.LuckyWheel, () => host.Get<GameRegistry>().OpenWindow(Info.Id));
    }
}
