using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>The labels on and below a player's hand, such as the name of a row and the points.</summary>
internal sealed class HandTags : Component
{
    private static readonly TextStyle ownWinStyle = new TextStyle(44, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Brown);
    private static readonly TextStyle ownLossStyle = ownWinStyle.WithFill(Palette.Red1).WithOutline(8, Palette.Red4);
    private static readonly TextStyle ownTieStyle = ownWinStyle.WithFill(Palette.SoftBlue).WithOutline(8, "#0A0E2E");

    private TextTag status = null!, sweepTag = null!, specialHandTag = null!;
    private Node handName = null!, pointsNode = null!, totalNode = null!;

    /// <param name="centreX">The horizontal centre of the hand.</param>
    public static Node MakeNode(int seat, float centreX)
    {
        HandTags tags = new();
        return new("tags" + seat, FillParent, tags,
            TextTag.MakeNode("status", centreX, 386, 44, 21, 180).AssignTo(out tags.status),
            TextTag.MakeNode("called", centreX - 68, 510, 42, 20, 200).AssignTo(out tags.handName),
            TextTag.MakeNode("points", centreX + 104, 510, 42, 20, 128).AssignTo(out tags.pointsNode),
            TextTag.MakeNode("total", centreX, 510, 46, 23, 160).AssignTo(out tags.totalNode),
            TextTag.MakeNode("sweep", centreX, 386, 50, 24, 250).AssignTo(out tags.sweepTag),
            TextTag.MakeNode("special", centreX, 510, 42, 20, 200).AssignTo(out tags.specialHandTag));
    }

    /// <summary>Creates the labels next to the player's own hand. The points are shown larger than those of other players.</summary>
    public static Node MakeOwnNode()
    {
        HandTags tags = new();
        return new("tags0", FillParent, tags,
            TextTag.MakeNode("status", 466, 764, 44, 21, 180).AssignTo(out tags.status),
            RowLabel.MakeNode("row", 584, 750).AssignTo(out tags.handName),
            Ui.Text("points", TextPosition.Centre(466, 828), "", ownWinStyle)
                .Hidden()
                .AssignTo(out tags.pointsNode)
                .AssignTo(out tags.totalNode),
            TextTag.MakeNode("sweep", 466, 700, 50, 24, 250).AssignTo(out tags.sweepTag),
            TextTag.MakeNode("special", 444, 750, 42, 20, 200).AssignTo(out tags.specialHandTag));
    }

    public void ShowArrangingStatus(bool isDone) =>
        status.Show(isDone ? "Xếp Xong" : "Đang Xếp...", isDone ? TagColour.Jade : TagColour.Soft);

    public void HideArrangingStatus() => status.Hide();

    public void ShowHandName(int row, string name)
    {
        handName.TryGet<TextTag>()?.Show(name, TagColour.Cream);
        handName.TryGet<RowLabel>()?.Show(row, name);
    }

    public void ShowPoints(int pointCount) => Show(pointsNode, pointCount);

    /// <summary>Shows the player's points from all comparisons.</summary>
    public void ShowTotal(int pointCount) => Show(totalNode, pointCount);

    /// <summary>Shows the name of a hand that has won without a comparison.</summary>
    public void ShowSpecialHand(string name) => specialHandTag.Show(name, TagColour.Gold);

    private static void Show(Node points, int pointCount)
    {
        string text = pointCount switch { > 0 => $"+ {pointCount} Chi", < 0 => $"{pointCount} Chi", _ => "Hòa" };
        if (points.TryGet<TextTag>() is { } tag)
        {
            tag.Show(text, pointCount switch { > 0 => TagColour.Gold, < 0 => TagColour.Red, _ => TagColour.Soft });
            return;
        }

        Label label = points.Get<Label>();
        label.Text = text;
        label.Style = pointCount switch { > 0 => ownWinStyle, < 0 => ownLossStyle, _ => ownTieStyle };
        points.ShowImmediately();
        points.Scale = new(0.4f);
        points.ScaleTo(1, 0.35).With(Ease.BackOut);
    }

    /// <summary>Shows that the player has won or lost all three rows in the current comparison.</summary>
    public void ShowSweep(bool hasWon) => sweepTag.Show(hasWon ? "THẮNG 3 CHI" : "SẬP 3 CHI", hasWon ? TagColour.Gold : TagColour.Red);

    public void Hide()
    {
        foreach (Node tag in Node.Children)
        {
            tag.TryGet<TextTag>()?.Hide();
            tag.TryGet<RowLabel>()?.Hide();
            if (tag.TryGet<Label>() != null)
            {
                tag.FadeFromTable();
            }
        }
    }
}
