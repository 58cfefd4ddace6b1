using Korval.Common;
using Korval.Engine;
using Korval.Games;

namespace Korval.Kit;

/// <summary>Registers an empty screen or window for each game. Used in tests of the screens from which games are opened.</summary>
public static class BlankGames
{
    /// <summary>The descriptions of all games, found by reflection.</summary>
    public static IReadOnlyList<GameInfo> All { get; } =
        [.. typeof(KorvalClient).Assembly.GetTypes().Select(static type => type.GetField("Info")?.GetValue(null)).OfType<GameInfo>()];

    /// <summary>Returns the card game that has this key on the server.</summary>
    public static CardGameInfo Of(string serverKey) => All.OfType<CardGameInfo>().Single(game => game.ServerKey == serverKey);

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
