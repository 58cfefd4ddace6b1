namespace Korval.Common;

public interface IPlayerInfoPanel
{
    void showPlayerInfo(PlayerCardInfo player);
}

/// <summary>Whose card opens, and what may be done there.</summary>
/// <param name="Name">The account's name.</param>
/// <param name="Gold">His Gold.</param>
/// <param name="ManBalance">His second balance.</param>
/// <param name="IsFriend">He is on the own list of friends.</param>
/// <param name="Mode">"me" for the own card, "kick" where the player may send him away, else empty.</param>
public sealed record PlayerCardInfo(string Name, long Gold, long ManBalance, long Id, bool IsFriend = false, string Mode = "");
