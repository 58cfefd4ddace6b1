/*
 * Shows the row name, points and total to the left of the player's own hand. MakeNode fills the
 * fields through AssignTo, so instances must come from there. Row points and the total share one
 * label, which each new value overwrites.
 */
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>The labels next to the player's own hand. The points are shown larger than those of other players.</summary>
internal sealed class OwnHandTags : HandTags
{
    /// <summary>
    /// Must stay above the other two styles: static fields are initialised in textual order, and
    /// both derive from this one.
    /// </summary>
    private static readonly TextStyle winStyle = new TextStyle(44, FontWeight.ExtraBold, Palette.GoldText).WithOutline(8, Palette.Brown);
    private static readonly TextStyle lossStyle = winStyle.WithFill(Palette.Red1).WithOutline(8, Palette.Red4);
    private static readonly TextStyle tieStyle = winStyle.WithFill(Palette.SoftBlue).WithOutline(8, "#0A0E2E");
    private RowLabel handName = null!;
    /// <summary>
    /// Centred at 466, the middle of the row label, which reaches from 584 - 236 = 348 to 584.
    /// </summary>
    private Label pointsLabel = null!;

    public static Node MakeNode()
    {
        OwnHandTags tags = new();
        return new("tags0", FillParent, tags,
            TextTag.MakeNode("status", 466, 764, 44, 21, 180).AssignTo(out tags.status),
            RowLabel.MakeNode("row", 584, 750).AssignTo(out tags.handName),
            Ui.Text("points", TextPosition.Centre(466, 828), "", winStyle).Hidden().AssignTo(out tags.pointsLabel),
            TextTag.MakeNode("sweep", 466, 700, 50, 24, 250).AssignTo(out tags.sweepTag),
            TextTag.MakeNode("special", 444, 750, 42, 20, 200).AssignTo(out tags.specialHandTag));
    }

    public override void ShowHandName(int row, string name) => handName.Show(row, name);

    public override void ShowPoints(int points)
    {
        pointsLabel.Text = FormatPoints(points);
        pointsLabel.Style = points switch { > 0 => winStyle, < 0 => lossStyle, _ => tieStyle };
        pointsLabel.Node.ShowImmediately();
        // Each call restarts the pop from 0.4, even for unchanged points; BackOut overshoots full
        // size briefly before settling.
        pointsLabel.Node.Scale = new(0.4f);
        pointsLabel.Node.ScaleTo(1, 0.35).With(Ease.BackOut);
    }

    public override void ShowTotal(int points) => ShowPoints(points);

    public override void Hide()
    {
        // The base class cannot reach the two private labels, so they are hidden separately below.
        base.Hide();
        handName.Hide();
        pointsLabel.Node.FadeFromTable();
    }
}
