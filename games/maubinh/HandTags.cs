using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The labels on and below a player's hand, such as the name of a row and the points.</summary>
internal abstract class HandTags : Component
{
    protected static string FormatPoints(int points) => points switch { > 0 => $"+ {points} Chi", < 0 => $"{points} Chi", _ => "Hòa" };

    // Created by the derived classes.
    protected TextTag status = null!, sweepTag = null!, specialHandTag = null!;

    public void ShowArrangingStatus(bool isDone) =>
        status.Show(isDone ? "Xếp Xong" : "Đang Xếp...", isDone ? TagColour.Jade : TagColour.Soft);

    public void HideArrangingStatus() => status.Hide();

    /// <summary>Shows the name of a row's cards, such as "Sảnh" for a straight.</summary>
    public abstract void ShowHandName(int row, string name);

    /// <summary>Shows the points that the player has won with a row.</summary>
    public abstract void ShowPoints(int points);

    /// <summary>Shows the player's points from all comparisons.</summary>
    public abstract void ShowTotal(int points);

    /// <summary>Shows the name of a hand that has won without a comparison.</summary>
    public void ShowSpecialHand(string name) => specialHandTag.Show(name, TagColour.Gold);

    /// <summary>Shows that the player has won or lost all three rows in the current comparison.</summary>
    public void ShowSweep(bool hasWon) => sweepTag.Show(hasWon ? "THẮNG 3 CHI" : "SẬP 3 CHI", hasWon ? TagColour.Gold : TagColour.Red);

    public virtual void Hide()
    {
        foreach (TextTag tag in Node.FindAll<TextTag>(includeHidden: true))
        {
            tag.Hide();
        }
    }
}
