namespace Korval.MiniGames;

public static class VisibleTimeExtensions
{
    /// <summary>Seconds that a game leaves its player: they pass while he has it before him.</summary>
    public static Wait WaitVisibleSeconds(this Component game, double seconds) => game.WaitVisibleUntil(seen => seen >= seconds - 1e-9);

    /// <param name="game">What the player has to have before him.</param>
    /// <param name="isOver">Whether these seconds are enough, or something else ends the wait.</param>
    public static Wait WaitVisibleUntil(this Component game, Func<double, bool> isOver)
    {
        double seen = 0, before = game.Host.Now;
        return Wait.Until(() =>
        {
            double now = game.Host.Now;
            seen += GameWindow.IsVisible(game) ? now - before : 0;
            before = now;
            return isOver(seen);
        });
    }
}
