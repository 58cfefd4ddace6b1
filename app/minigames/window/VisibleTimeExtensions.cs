namespace Korval.MiniGames;

public static class VisibleTimeExtensions
{
    /// <summary>Waits for a number of seconds, counting only the time during which the player can see the game.</summary>
    public static Wait WaitForVisibleSeconds(this Component game, double seconds) =>
        game.WaitForVisibleTime(visibleSeconds => visibleSeconds >= seconds - 1e-9);

    /// <summary>
    /// Waits until <paramref name="isOver"/> returns true. The function receives the number of seconds for which the
    /// player has been able to see the game.
    /// </summary>
    /// <param name="game">The game whose visible time is counted.</param>
    public static Wait WaitForVisibleTime(this Component game, Func<double, bool> isOver)
    {
        double visibleSeconds = 0;
        double lastTime = game.Host.Now;
        return Wait.Until(() =>
        {
            double now = game.Host.Now;
            visibleSeconds += GameWindow.IsVisible(game) ? now - lastTime : 0;
            lastTime = now;
            return isOver(visibleSeconds);
        });
    }
}
