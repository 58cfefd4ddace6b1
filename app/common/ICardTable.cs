namespace Korval.Common;

/// <summary>The card table on the screen, as the rest of the portal sees it.</summary>
public interface ICardTable
{
    /// <summary>
    /// Areas of a card table that game windows must not cover: the cards between <see cref="CentreAreaLeft"/> and
    /// <see cref="CentreAreaRight"/>, and the player's cards and buttons below <see cref="ButtonsTop"/>, measured from the top.
    /// </summary>
    public const float CentreAreaLeft = 560, CentreAreaRight = Host.CanvasWidth - CentreAreaLeft, ButtonsTop = 557;

    /// <summary>How far down game windows can reach, measured from the top of the canvas. The player's cards and buttons lie below.</summary>
    float MaxWindowBottom => ButtonsTop;

    /// <summary>Whether the player can still win or lose Gold in the current match.</summary>
    bool IsInMatch => false;

    /// <summary>Called when the player cannot pay for the next match. They leave when this match ends, unless they can stay as a spectator.</summary>
    void HandleNotEnoughGold();

    /// <summary>The height at which short messages to the player cover no cards, measured from the top of the canvas.</summary>
    float HintTop => 582;

    /// <summary>Called when the balance of a player at the table has changed. The slot is the player's seat number, negative for the local player.</summary>
    void balanceChanged(int slot, long chip, long man);

    /// <summary>Shows a chat message or an emoticon at the sender's seat.</summary>
    /// <param name="emoticon">The name of the emoticon's picture, such as "emoticons/happy".</param>
    void showChatPanels(string sender, string text, string emoticon);
}
