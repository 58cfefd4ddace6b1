namespace Korval.Common;

/// <summary>The panels over every screen, as the services below them see them.</summary>
public interface IAppPanels
{
    /// <summary>The overlay while something is being done.</summary>
    void showProcessing(bool show);

    /// <summary>The link is gone: the only way on is a fresh start.</summary>
    void showDisconnectPanel(bool show);

    void showError(string text);

    /// <summary>A small question; a later one takes the place of the one before.</summary>
    void ShowConfirm(string text, Action onConfirm);

    /// <summary>The large question with an offer.</summary>
    void showOffer(string text, Action onConfirm);

    /// <summary>The player lacks the Gold for what he wants: offers to recharge.</summary>
    void notEnoughChip(string text);

    /// <summary>A text that the player sends from his phone.</summary>
    void showPhoneMessage(string number, string text);
}
