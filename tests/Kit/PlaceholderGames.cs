using Korval.Common;
using Korval.Engine;
using Korval.Games;

namespace Korval.Kit;

/// <summary>Registers all games, with empty screens and without windows. Used in tests of the screens from which games are opened.</summary>
public static class PlaceholderGames
{
    /// <summary>The descriptions of all games, found by reflection.</summary>
    public static IReadOnlyList<GameInfo> AllGames { get; } =
        [.. typeof(KorvalClient).Assembly.GetTypes().Select(static type => type.GetField("Info")?.GetValue(null)).OfType<GameInfo>()];

    /// <summary>Returns the card game that has this key on the server.</summary>
    public static CardGameInfo GetCardGame(string serverKey) => AllGames.OfType<CardGameInfo>().Single(game => game.ServerKey == serverKey);

    public static void AddAll(Host host)
    {
        GameRegistry games = host.Get<GameRegistry>();
        foreach (GameInfo game in AllGames)
        {
            if (game.Scene.Length > 0)
            {
                games.AddScreenGame(game, () => new(game.Id, Box.FillParent));
            }
            else
            {
                games.AddWindowGame(game, static () => { });
            }
        }
    }
}
