namespace Korval.Common;

/// <summary>Pages of the web that belong to an account.</summary>
public interface IWebPages
{
    /// <summary>A page that verifies the player; with recovery one that wins a lost password back.</summary>
    void openWebview(string address, bool recovery = false);

    /// <summary>Closes the page that is open: what it was for is done.</summary>
    void closeWebview();
}
