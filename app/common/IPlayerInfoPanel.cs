namespace Korval.Common;

public interface IPlayerInfoPanel
{
    void showPlayerInfo(PlayerCardInfo player);
}

/// <summary>The player whose information is shown, and what the local player can do there.</summary>
/// <param name="Name">The account name.</param>
/// <param name="ManBalance">The player's second balance.</param>
/// <param name="IsFriend">Whether the player is a friend of the local player.</param>
/// <param name="Mode">"me" for the local player, "kick" if the local player can remove this player from the table, otherwise empty.</param>
public sealed record PlayerCardInfo(string Name, long Gold, long ManBalance, long Id, bool IsFriend = false, string Mode = "");
