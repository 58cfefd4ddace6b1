namespace Korval.Reels;

/// <summary>All that a bonus game knows of the slot that has awarded it.</summary>
/// <param name="Bet">For each line.</param>
/// <param name="BonusCount">What the spin has won: the bonus is worth so many times the bet.</param>
/// <param name="IsTrial">Nothing is paid.</param>
public sealed record BonusRound(int Bet, int BonusCount, bool IsTrial)
{
    /// <summary>What the player has found up to now; the game keeps it up to date.</summary>
    public long WinAmount { get; set; }
}

/// <summary>The games that slots award, by their keys. Each adds itself with one line and knows no slot.</summary>
public sealed class BonusGameRegistry
{
    private readonly Dictionary<string, Func<BonusRound, Node>> games = [];

    /// <param name="key">The name that the server knows it by.</param>
    /// <param name="makeGame">A fresh game. It is over when it hides its node.</param>
    public void Add(string key, Func<BonusRound, Node> makeGame) => games[key] = makeGame;

    /// <summary>Plays one over a slot, and ends when the slot has its controls back.</summary>
    /// <param name="slot">Its screen; the game is its last child meanwhile.</param>
    /// <param name="key">One that has not been added is passed over.</param>
    /// <param name="round">What the spin has won.</param>
    public IEnumerator<Wait> Play(Node slot, string key, BonusRound round)
    {
        if (!games.TryGetValue(key, out Func<BonusRound, Node>? make))
        {
            yield break;
        }

        yield return Wait.Until(() => slot.Host.Panes.IsVisible(slot)); // he may be somewhere else by now
        Node game = make(round);
        slot.Add(game);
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
