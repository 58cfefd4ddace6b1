namespace Korval.Common;

public interface IBanners
{
    /// <summary>Shows a banner about a player's jackpot, over any screen. The next banner replaces it.</summary>
    void showNotifyAll(string player, string game, string bet, string prize);

    /// <summary>Shows no banners until the lifetime ends. Called by panels that a banner would cover.</summary>
    void Suppress(Lifetime lifetime);
}
