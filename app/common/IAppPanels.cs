namespace Korval.Common;

/// <summary>The app-wide messages and questions, as everything below them sees them.</summary>
public interface IAppPanels
{
    /// <summary>The overlay while something is being done.</summary>
    void ShowProcessing(bool show);

    /// <summary>The link is gone: the only way on is a fresh start.</summary>
    void ShowDisconnectPanel(bool show);

    /// <param name="text">A word to the player; a later one takes its place.</param>
    /// <param name="hasToBeRead">It stays until he closes it, and the later one waits.</param>
    /// <param name="isGood">Something has worked.</param>
    void ShowError(string text, bool hasToBeRead = false, bool isGood = false);

    /// <summary>A small question; a later one takes the place of the one before.</summary>
    void ShowConfirm(string text, Action onConfirm);

    /// <summary>The large question with one act; closing it declines.</summary>
    void ShowConfirmDialog(string text, string act, Action onConfirm, string title = "Xác nhận", Action? onDecline = null, string back = "Để sau");

    /// <summary>The player lacks the Gold for what he wants: offers to recharge.</summary>
    void NotEnoughChip(string text);
    void ShowRechargeScene(bool fromTable);

    /// <summary>A text that the player sends from his phone.</summary>
    void ShowPhoneMessage(string number, string text);
}

public static class AppQuestions
{
    /// <summary>The player has too little Gold for any table.</summary>
    public static void OfferRecharge(this IAppPanels panels) => panels.ShowConfirmDialog(
        "Bạn không đủ Gold để chơi. Vui lòng nạp thêm để chơi tiếp", "Nạp Gold", () => panels.ShowRechargeScene(fromTable: true));
}

/// <summary>Ends the whole client and starts it anew, as after a logout or a lost link.</summary>
public interface IAppReset
{
    void ResetApp();
}
