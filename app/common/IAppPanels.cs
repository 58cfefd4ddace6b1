namespace Korval.Common;

/// <summary>Shows the message boxes and questions that can appear over any screen.</summary>
public interface IAppPanels
{
    /// <summary>Shows or hides an overlay that asks the player to wait.</summary>
    void showProcessing(bool show);

    /// <summary>Shows the panel for a lost connection. The player can only restart the client from there.</summary>
    void showDisconnectPanel(bool show);

    /// <summary>Shows a message to the player. The next message replaces it.</summary>
    /// <param name="text">The message.</param>
    /// <param name="hasToBeRead">If true, the message stays until the player closes it, and the next message waits.</param>
    /// <param name="isSuccess">True for a confirmation, false for an error.</param>
    /// <param name="onClosed">Called when the player closes the message.</param>
    void showError(string text, bool hasToBeRead = false, bool isSuccess = false, Action? onClosed = null);

    /// <summary>Asks the player a question in a small box. The next question replaces it.</summary>
    /// <param name="text">The question.</param>
    /// <param name="onConfirm">Called when the player agrees.</param>
    /// <param name="minButtonTop">
    /// The minimum distance of the confirm button from the top of the screen. Keeps the button away from the control that opened the
    /// question. Otherwise a double click on this control could confirm the question and spend Gold.
    /// </param>
    void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0);

    /// <summary>Asks the player a question in a large box. Closing the box has the same effect as declining.</summary>
    void showConfirmDialog(
        string text, string confirmText, Action onConfirm,
        string title = "Xác nhận", Action? onDecline = null, string declineText = "Để sau");

    /// <summary>Tells the player that they have too little Gold, and offers to recharge.</summary>
    void notEnoughChip(string text);
    void showRechargeScene(bool fromTable);

    /// <summary>Shows a text message that the player has to send from their phone.</summary>
    void ShowSmsDialog(string number, string text);
}

public static class AppPanelsExtensions
{
    /// <summary>Tells the player that they have too little Gold for any table, and offers to recharge.</summary>
    public static void OfferRecharge(this IAppPanels panels) => panels.showConfirmDialog(
        "Bạn không đủ Gold để chơi. Vui lòng nạp thêm để chơi tiếp", "Nạp Gold", () => panels.showRechargeScene(fromTable: true));
}

/// <summary>Restarts the whole client, for example after a logout or a lost connection.</summary>
public interface IAppReset
{
    void ResetApp();
}
