namespace Korval.Reels;

/// <summary>The data that a slot passes to a bonus game.</summary>
/// <param name="Bet">The bet on each line.</param>
/// <param name="BonusSize">The size of the bonus: a multiplier of the bet or a number of balls, depending on the bonus game.</param>
/// <param name="IsTrial">Whether the spin was played in trial mode. If so, the bonus game pays nothing.</param>
public sealed record BonusRound(int Bet, int BonusSize, bool IsTrial)
{
    /// <summary>The Gold won in the bonus game so far. The bonus game updates this value.</summary>
    public long WinAmount { get; set; }
}

/// <summary>
/// The bonus games that slots can start, by key. Bonus games register themselves, so slots do not refer to them directly.
/// </summary>
public sealed class BonusGameRegistry
{
    private readonly Dictionary<string, Func<BonusRound, Node>> games = [];

    /// <param name="key">The name that the server uses for the game.</param>
    /// <param name="makeGame">Creates the game's node. The game is over when this node becomes inactive.</param>
    public void Add(string key, Func<BonusRound, Node> makeGame) => games[key] = makeGame;

    /// <summary>Plays a bonus game in front of a slot. The routine ends when the bonus game is over.</summary>
    /// <param name="screen">The slot's screen, to which the game is added as the last child.</param>
    /// <param name="key">The key of the game. If no game has this key, nothing is played.</param>
    /// <param name="round">The data for the bonus game, which stores its win amount in this object.</param>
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
