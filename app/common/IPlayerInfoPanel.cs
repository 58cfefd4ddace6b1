namespace Korval.Common;

public interface IPlayerInfoPanel
{
    void showPlayerInfo(PlayerInfo player);
}

/// <summary>Which player the information panel describes. Its buttons depend on this.</summary>
public enum PlayerInfoMode
{
    Other,
    Removable, // the local player can remove this player from the table
    Own, // the local player
}

/// <summary>The data that the information panel shows about a player.</summary>
/// <param name="Name">The account name.</param>
/// <param name="ManBalance">The player's balance in the second currency, "man".</param>
/// <param name="IsFriend">Whether the player is a friend of the local player. Not shown.</param>
public sealed record PlayerInfo(
    string Name, long Gold, long ManBalance, long Id, bool IsFriend = false, PlayerInfoMode Mode = PlayerInfoMode.Other);
