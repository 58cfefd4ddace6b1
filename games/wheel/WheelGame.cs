using Korval.MiniGames;

namespace Korval.Games.Wheel;

/// <summary>The lucky wheel with twelve prizes. Players get a few free spins every day.</summary>
public static class WheelGame
{
    public static readonly GameInfo Info = new("vongquay", "Vòng quay", "launcher/game-wheel", "#74DCEC #2478BC #12306C")
    {
        RankingKey = "vongquay",
        RankingMenuPosition = 10,
    };

    public static void Add(Host host)
    {
        host.AddGame(Info, LuckyWheelControl.MakeNode);
        host.Get<ScreenOpener>().Add(Door.LuckyWheel, () => host.Get<GameRegistry>().OpenWindow(Info.Id));
    }
}
