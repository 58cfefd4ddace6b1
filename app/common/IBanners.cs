namespace Korval.Common;

public interface IBanners
{
    /// <summary>Tells of a jackpot on a banner over any screen; a newer one takes its place.</summary>
    void showNotifyAll(string player, string game, string bet, string prize);

    /// <summary>No banner appears until the lifetime ends: something wants to be read in peace.</summary>
    void Suppress(Lifetime until);
}
