namespace Korval.Reels;

/// <summary>What a bonus game gets from the slot whose spin has won it.</summary>
/// <param name="Bet">The bet on each line.</param>
/// <param name="BonusCount">How much the spin has won. Depending on the game, a multiplier of the bet or a number of balls.</param>
/// <param name="IsTrial">Whether the spin was played in trial mode: the bonus pays nothing either.</param>
public sealed record BonusRound(int Bet, int BonusCount, bool IsTrial)
{
    /// <summary>The Gold won in the bonus game so far. The bonus game updates this value.</summary>
    public long WinAmount { get; set; }
}

/// <summary>The bonus games that slots can start, by key. Each bonus game registers itself and refers to no slot.</summary>
public sealed class BonusGameRegistry
{
    private readonly Dictionary<string, Func<BonusRound, Node>> games = [];

    /// <param name="key">The name that the server uses for the game.</param>
    /// <param name="makeGame">Creates the game's node. The game is over when this node becomes inactive.</param>
    public void Add(string key, Func<BonusRound, Node> makeGame) => games[key] = makeGame;

    /// <summary>Plays a bonus game in front of a slot. The routine ends when the bonus game is over.</summary>
    /// <param name="screen">The slot's screen, to which the game is added as the last child.</param>
    /// <param name="key">The key of the game. If no game has this key, nothing is played.</param>
    /// <param name="round">What the spin has won.</param>
    public IEnumerator<Wait> Play(Node screen, string key, BonusRound round)
    {
        if (!games.TryGetValue(key, out Func<BonusRound, Node>? makeGame))
        {
            yield break;
        }

        yield return Wait.Until(() => screen.Host.Panes.IsVisible(screen)); // another screen or window may cover the slot
        Node game = makeGame(round);
        screen.Add(game);
        game.Active = true;
        try
        {
            yield return Wait.Until(() => !game.Active);
        }
        finally
        {
            game.Destroy();
        }
    }
}
