/*
 * Keeps one row for each ball and fills in the prizes as they become known. The rows exist from
 * construction, but MakeNode has to run before ShowPrize, because it creates the scroll view and
 * places the rows in it. ShowPrize is then called with the index of a ball, and ShowEnd finishes
 * the list. Whether a ball has shown its prize is not stored separately: the text of its row
 * tells.
 */
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

/// <summary>Lists the player's balls with the prizes that they have won.</summary>
internal sealed class TreasureList(int ballCount) : Component
{
    private const float RowHeight = 54, RowSpacing = 62;
    /// <summary>
    /// Matches the list's height of 498 in MakeNode: 8 * 62 = 496. Change both together, or the
    /// newest row may end up outside the visible part.
    /// </summary>
    private const int FullyVisibleRows = 8;

    private static readonly Surface rowSurface = new("#8C1A0410", 27) { Line = SKColor.Parse("#7A4A3A"), LineWidth = 1.5f };
    /// <summary>
    /// Has to follow rowSurface, because static fields are initialised in textual order.
    /// </summary>
    private static readonly Surface newestRowSurface = rowSurface with
    {
        Line = Palette.Gold2,
        LineWidth = 2.5f,
        Glow = (Palette.Gold2.Fade(0.5f), 5),
    };

    private readonly Node[] rows = [.. Enumerable.Range(0, ballCount).Select(static _ => MakeRow())];
    private ScrollView scrollView = null!;

    /// <summary>
    /// Places the existing rows in the tree instead of creating new ones, so it is meant for one
    /// call per list.
    /// </summary>
    public Node MakeNode(Box box) => Ui.Surface("treasures", box, new PanelBackground(), this,
        Ui.Text("title", Centre(153, 54).InParent, "Báu vật của bạn", new(24, FontWeight.ExtraBold, Palette.GoldText)),
        Ui.ScrollArea("list", InParent(26, 78, 260, 498), RowSpacing - RowHeight, rows).AssignTo(out scrollView));

    private static Node MakeRow() => new("row", InParent(0, 0, 254, RowHeight), new DrawingView(rowSurface),
        Ui.Picture("ball", AroundPointInParent(28, 27, 26), "drop/ball"),
        Ui.Text("prize", Right(232, 36, 170).InParent, "", new(25, FontWeight.ExtraBold, Palette.GoldText)));

    /// <summary>Shows the prize of a ball, and highlights its row.</summary>
    /// <param name="ballIndex">The index of the ball, from 0.</param>
    public void ShowPrize(int ballIndex, long prize)
    {
        // Visits all rows, so that the previous highlight disappears without having been
        // remembered.
        for (int i = 0; i < rows.Length; i++)
        {
            rows[i].Get<DrawingView>().Drawing = i == ballIndex ? newestRowSurface : rowSurface;
        }

        // An index outside the list throws here, after the loop has already removed the highlight.
        DimBall(rows[ballIndex]);
        rows[ballIndex].Get<Label>("prize").Text = $"{prize:N0}";
        // Scrolls just far enough to make the newest row the last visible one. Indexes 0 to 7 give
        // 0, index 8 gives 62 and index 10 gives 3 * 62 = 186.
        scrollView.Offset = Math.Max(0, ballIndex + 1 - FullyVisibleRows) * RowSpacing;
    }

    /// <summary>Called when no balls are left. If all were opened at once, their individual prizes are not known, and the list disappears.</summary>
    public void ShowEnd()
    {
        Array.ForEach(rows, DimBall);
        // A single prize keeps the list visible, even a prize of 0, whose text is "0". With no
        // rows at all, TrueForAll returns true and the list fades out as well.
        if (Array.TrueForAll(rows, static row => row.Get<Label>("prize").Text.Length == 0))
        {
            Node.FadeOut(0.22);
        }
    }

    private static void DimBall(Node row) => row.Find("ball")!.Alpha = 0.38f;

    private sealed record PanelBackground : Drawing
    {
        public override float Margin => 70;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect box = new(0, 0, width, height);
            canvas.DrawShadow(box, 28, 14, 16, 0.55f);
            canvas.FillRoundRect(box, 28, Palette.GoldLeafFrame);
            // Inset by 4 with a radius smaller by 4, so that an even golden frame remains visible.
            canvas.FillRoundRect(box.Inset(4), 24, "#7A1838 #4A0E2A #240A1C");
            using SKPath line = CanvasExtensions.CreateNotchedPath(box.Inset(12), 14);
            canvas.DrawShape(line, Palette.GoldLeaf, 0, height, 1.5f, 0.4f);
        }
    }
}
