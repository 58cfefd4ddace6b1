namespace Korval.Common;

/// <summary>What the portal needs of the card table on screen.</summary>
public interface ICardTable
{
    /// <summary>The cards in the middle of every table lie between these, its buttons and the own hand below that, counted from the top: no window opens there.</summary>
    public const float CentreLeft = 560, CentreRight = Host.CanvasWidth - CentreLeft, ButtonsTop = 557;

    /// <summary>Small windows stand above this: what the player presses, and what he holds, lies below it.</summary>
    float WindowsBottom => ButtonsTop;

    /// <summary>The match that runs can still cost the player something, or bring him something.</summary>
    bool IsInMatch => false;

    /// <summary>The player cannot pay the next hand: he leaves when this one ends, unless he may stay and watch.</summary>
    void HandleNotEnoughGold();

    /// <summary>How far from the top a short word to the player stands: beside the buttons, as long as it covers no cards there.</summary>
    float HintTop => 582;

    /// <summary>A seat's balance has changed; a negative slot is the own one.</summary>
    void balanceChanged(int slot, long chip, long man);

    /// <summary>A player of the table says something, or shows an emoticon: the name of its picture ("emoticons/happy").</summary>
    void showChatPanels(string sender, string text, string emoticon);
}
