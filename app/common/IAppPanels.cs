namespace Korval.Common;

/// <summary>The app-wide messages and questions, as everything below them sees them.</summary>
public interface IAppPanels
{
    /// <summary>The overlay while something is being done.</summary>
    void showProcessing(bool show);

    /// <summary>The link is gone: the only way on is a fresh start.</summary>
    void showDisconnectPanel(bool show);

    /// <param name="text">A word to the player; a later one takes its place.</param>
    /// <param name="hasToBeRead">It stays until he closes it, and the later one waits.</param>
    /// <param name="isSuccess">Something has worked.</param>
    /// <param name="onClosed">Called when he has closed it.</param>
    void showError(string text, bool hasToBeRead = false, bool isSuccess = false, Action? onClosed = null);

    /// <summary>A small question; a later one takes the place of the one before.</summary>
    /// <param name="text">What he is asked.</param>
    /// <param name="onConfirm">Called when he agrees.</param>
    /// <param name="minButtonTop">The button for that stands so far from the top at least: whoever presses on there meets nothing that costs Gold.</param>
    void ShowConfirm(string text, Action onConfirm, float minButtonTop = 0);

    /// <summary>The large question with one act; closing it declines.</summary>
    void showConfirmDialog(string text, string confirmText, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string back = "Để sau");

    /// <summary>The player lacks the Gold for what he wants: offers to recharge.</summary>
    void notEnoughChip(string text);
    void showRechargeScene(bool fromTable);

    /// <summary>A text that the player sends from his phone.</summary>
    void showPhoneMessage(string number, string text);
}

public static class AppPanelsExtensions
{
    /// <summary>The player has too little Gold for any table.</summary>
    public static void OfferRecharge(this IAppPanels panels) => panels.showConfirmDialog(
        "Bạn không đủ Gold để chơi. Vui lòng nạp thêm để chơi tiếp", "Nạp Gold", () => panels.showRechargeScene(fromTable: true));
}

/// <summary>Ends the whole client and starts it anew, as after a logout or a lost link.</summary>
public interface IAppReset
{
    void ResetApp();
}
