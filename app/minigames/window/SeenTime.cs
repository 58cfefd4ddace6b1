namespace Korval.MiniGames;

public static class SeenTime
{
    /// <summary>Seconds that a game leaves its player: they pass while he has it before him.</summary>
    public static Wait SecondsOf(this Component game, double seconds) => game.UntilSeen(seen => seen >= seconds - 1e-9);

    /// <param name="game">What the player has to have before him.</param>
    /// <param name="isOver">Whether these seconds are enough, or something else ends the wait.</param>
    public static Wait UntilSeen(this Component game, Func<double, bool> isOver)
    {
        double seen = 0, before = game.Host.Now;
        return Wait.Until(() =>
        {
            double now = game.Host.Now;
            seen += GameWindow.IsSeen(game) ? now - before : 0;
            before = now;
            return isOver(seen);
        });
    }
}
