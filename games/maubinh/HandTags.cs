using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>What is said of a player's hand, on it and below it.</summary>
internal sealed class HandTags : Component
{
    private static readonly TextStyle ownPoints = new TextStyle(44, Weight.ExtraBold, Palette.GoldText).Outlined(8, Palette.Brown);
    private static readonly TextStyle ownLoss = ownPoints.In(Palette.Red1).Outlined(8, Palette.Red4), ownDraw = ownPoints.In(Palette.Soft).Outlined(8, "#0A0E2E");

    private Tag status = null!, sweep = null!, special = null!;
    private Node called = null!, points = null!, total = null!;

    /// <param name="x">The middle of the hand.</param>
    public static Node Make(int seat, float x)
    {
        HandTags tags = new();
        return new("tags" + seat, All, tags,
            Tag.Make("status", x, 386, 44, 21, 180).As(out tags.status),
            Tag.Make("called", x - 68, 510, 42, 20, 200).As(out tags.called),
            Tag.Make("points", x + 104, 510, 42, 20, 128).As(out tags.points),
            Tag.Make("total", x, 510, 46, 23, 160).As(out tags.total),
            Tag.Make("sweep", x, 386, 50, 24, 250).As(out tags.sweep),
            Tag.Make("special", x, 510, 42, 20, 200).As(out tags.special));
    }

    /// <summary>Beside the own hand; larger, for these points are the player's.</summary>
    public static Node MakeOwn()
    {
        HandTags tags = new();
        return new("tags0", All, tags,
            Tag.Make("status", 466, 764, 44, 21, 180).As(out tags.status),
            RowName.Make("row", 584, 750).As(out tags.called),
            Ui.Text("points", TextPlace.Mid(466, 828), "", ownPoints).Hidden().As(out tags.points).As(out tags.total),
            Tag.Make("sweep", 466, 700, 50, 24, 250).As(out tags.sweep),
            Tag.Make("special", 444, 750, 42, 20, 200).As(out tags.special));
    }

    public void ShowStatus(bool done) => status.Show(done ? "Xếp Xong" : "Đang Xếp...", done ? TagColour.Jade : TagColour.Soft);

    public void HideStatus() => status.Hide();

    public void ShowHand(int band, string name)
    {
        called.TryGet<Tag>()?.Show(name, TagColour.Cream);
        called.TryGet<RowName>()?.Show(band, name);
    }

    public void ShowPoints(int chi) => Show(points, chi);

    /// <summary>What all his rows have brought him against everybody.</summary>
    public void ShowTotal(int chi) => Show(total, chi);

    /// <summary>What has won without being compared.</summary>
    public void ShowSpecial(string name) => special.Show(name, TagColour.Gold);

    private static void Show(Node points, int chi)
    {
        string text = chi switch { > 0 => $"+ {chi} Chi", < 0 => $"{chi} Chi", _ => "Hòa" };
        if (points.TryGet<Tag>() is { } tag)
        {
            tag.Show(text, chi switch { > 0 => TagColour.Gold, < 0 => TagColour.Red, _ => TagColour.Soft });
            return;
        }

        Label label = points.Get<Label>();
        (label.Text, label.Style) = (text, chi switch { > 0 => ownPoints, < 0 => ownLoss, _ => ownDraw });
        points.Appear();
        points.Scale = new(0.4f);
        points.ScaleTo(1, 0.35).With(Ease.BackOut);
    }

    /// <summary>He has won or lost all three rows against the one whose comparisons are shown.</summary>
    public void ShowSweep(bool won) => sweep.Show(won ? "THẮNG 3 CHI" : "SẬP 3 CHI", won ? TagColour.Gold : TagColour.Red);

    public void Hide()
    {
        foreach (Node tag in Node.Children)
        {
            tag.TryGet<Tag>()?.Hide();
            tag.TryGet<RowName>()?.Hide();
            if (tag.TryGet<Label>() != null)
            {
                tag.FadeFromTable();
            }
        }
    }
}
