namespace Korval.Common;

/// <summary>The card table on the screen, as the rest of the portal sees it.</summary>
public interface ICardTable
{
    /// <summary>
    /// The area that other windows must not cover. The cards in the centre of a table lie between CentreLeft and CentreRight.
    /// The table's buttons and the player's hand lie below ButtonsTop, which is counted from the top.
    /// </summary>
    public const float CentreLeft = 560, CentreRight = Host.CanvasWidth - CentreLeft, ButtonsTop = 557;

    /// <summary>The lower limit for small windows, counted from the top. The player's buttons and cards lie below this line.</summary>
    float WindowsBottom => ButtonsTop;

    /// <summary>Whether the player can still win or lose Gold in the current match.</summary>
    bool IsInMatch => false;

    /// <summary>Called when the player cannot pay the next match. They leave when this match ends, unless they can stay as a spectator.</summary>
    void HandleNotEnoughGold();

    /// <summary>Where short messages to the player appear, counted from the top: next to the buttons, where they cover no cards.</summary>
    float HintTop => 582;

    /// <summary>Called when the balance of a player at the table has changed. A negative slot is the local player.</summary>
    void balanceChanged(int slot, long chip, long man);

    /// <summary>Shows a chat message or an emoticon at the sender's seat.</summary>
    /// <param name="emoticon">The name of the emoticon's picture, such as "emoticons/happy".</param>
    void showChatPanels(string sender, string text, string emoticon);
}
