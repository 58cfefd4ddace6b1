namespace Korval.Common;

/// <summary>Shows web pages that belong to the player's account.</summary>
public interface IWebPages
{
    /// <summary>Opens a page for a captcha or a verification.</summary>
    /// <param name="recovery">True for a page on which the player recovers a lost password.</param>
    void openWebview(string address, bool recovery = false);

    /// <summary>Closes the open page. Called when the player has completed it.</summary>
    void closeWebview();
}
