namespace Korval.AccountUi.FreeChips;

/// <summary>A network on which the player can tell his friends of the portal. The desktop has none as yet.</summary>
public interface ISocialNetwork
{
    /// <summary>The player's number there; none while he is not logged in.</summary>
    string? UserId { get; }

    /// <summary>Asks the player to log in there, and answers in either case.</summary>
    void LogIn(Action onFinished);

    /// <summary>Lets the player share a link.</summary>
    void Share(SharedLink link, Action<ShareResult> onResult);
}

public sealed record SharedLink(string Address, string Title, string Image, string Description);

/// <param name="IsShared">Neither declined nor failed.</param>
/// <param name="PostId">The number of what was published, where the network tells it.</param>
public readonly record struct ShareResult(bool IsShared, string PostId = "");
