namespace Korval.AccountUi.FreeChips;

/// <summary>A social network on which players can share a link to the portal. The desktop client does not support any network yet.</summary>
public interface ISocialNetwork
{
    /// <summary>The player's id in the network; null while they are not logged in there.</summary>
    string? UserId { get; }

    /// <summary>Asks the player to log in to the network, then calls back, even if they have declined.</summary>
    void LogIn(Action onFinished);

    void ShareLink(SharedLink link, Action<LinkSharingResult> onResult);
}

public sealed record SharedLink(string Address, string Title, string ImageAddress, string Description);

/// <param name="IsShared">False if the player has declined or an error has occurred.</param>
/// <param name="PostId">The id of the published post, if the network provides it.</param>
public readonly record struct LinkSharingResult(bool IsShared, string PostId = "");
