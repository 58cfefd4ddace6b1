namespace Korval.Common;

/// <summary>Shows web pages that belong to the player's account.</summary>
public interface IWebPages
{
    /// <summary>Opens a page on which the player verifies their account.</summary>
    /// <param name="recovery">True for a page on which the player recovers a lost password.</param>
    void openWebview(string address, bool recovery = false);

    /// <summary>Closes the open page. Called when the player has finished the verification.</summary>
    void closeWebview();
}
