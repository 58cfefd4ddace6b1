namespace Korval.MiniGames;

public static class SeenTime
{
    /// <summary>Seconds that a game leaves its player: they pass while he has it before him.</summary>
    public static Wait SecondsOf(this Component game, double seconds)
    {
        double left = seconds, before = game.Host.Now;
        return Wait.Until(() =>
        {
            double now = game.Host.Now;
            left -= GameWindow.IsSeen(game) ? now - before : 0;
            before = now;
            return left <= 1e-9;
        });
    }
}
