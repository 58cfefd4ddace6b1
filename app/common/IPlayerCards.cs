namespace Korval.Common;

public interface IPlayerCards
{
    void showPlayerInfo(PlayerCardInfo player);
}

/// <summary>Whose card opens, and what may be done there.</summary>
/// <param name="Name">The account's name.</param>
/// <param name="Chip">His Gold.</param>
/// <param name="Man">His second balance.</param>
/// <param name="IsFriend">He is on the own list of friends.</param>
/// <param name="Mode">"me" for the own card, "kick" where the player may send him away, else empty.</param>
public sealed record PlayerCardInfo(string Name, long Chip, long Man, long Id, bool IsFriend = false, string Mode = "");
