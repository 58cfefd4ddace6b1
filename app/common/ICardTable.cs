namespace Korval.Common;

/// <summary>The card table on the screen, as the rest of the portal sees it.</summary>
public interface ICardTable
{
    /// <summary>
    /// Canvas coordinates of the areas of a card table that game windows must not cover. The played cards lie between
    /// <see cref="CentreAreaLeft"/> and <see cref="CentreAreaRight"/>. The player's own cards and buttons lie below
    /// <see cref="ButtonsTop"/>, which is the distance from the top of the canvas.
    /// </summary>
    public const float CentreAreaLeft = 533, CentreAreaRight = Host.CanvasWidth - CentreAreaLeft, ButtonsTop = 557;

    /// <summary>The maximum distance between the top of the canvas and the lower edge of a game window.</summary>
    float MaxWindowBottom => ButtonsTop;

    /// <summary>Whether the player can still win or lose Gold in the current match.</summary>
    bool IsInMatch => false;

    /// <summary>
    /// Called when the player cannot pay for the next match. The player leaves the table when the current match ends, unless they can stay
    /// as a spectator.
    /// </summary>
    void HandleNotEnoughGold();

    /// <summary>At this distance from the top of the canvas, short messages to the player cover no cards.</summary>
    float ToastTop => 582;

    /// <summary>
    /// Called when the balance of a player at the table has changed. The slot is the player's seat number, negative for the local player.
    /// </summary>
    void balanceChanged(int slot, long chip, long man);

    /// <summary>Shows a chat message or an emoticon at the sender's seat.</summary>
    /// <param name="emoticon">The name of the emoticon's picture, such as "emoticons/happy".</param>
    void showChatPanels(string sender, string text, string emoticon);
}
