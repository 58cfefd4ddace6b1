using Korval.Common;
using Korval.Engine;
using Korval.Games;

namespace Korval.Kit;

/// <summary>All games of the client with nothing in them, for tests of the screens that lead there.</summary>
public static class BlankGames
{
    /// <summary>What each game says of itself.</summary>
    public static IReadOnlyList<GameInfo> All { get; } =
        [.. typeof(KorvalClient).Assembly.GetTypes().Select(static type => type.GetField("Info")?.GetValue(null)).OfType<GameInfo>()];

    /// <summary>The card game of a zone.</summary>
    public static CardGameInfo Of(string zone) => All.OfType<CardGameInfo>().Single(game => game.ServerKey == zone);

    public static void Add(Host host)
    {
        GameRegistry games = host.Get<GameRegistry>();
        foreach (GameInfo game in All)
        {
            if (game.Scene.Length > 0)
            {
                games.AddScreen(game, () => new(game.Id, Box.FillParent));
            }
            else
            {
                games.AddWindow(game, static () => { });
            }
        }
    }
}
