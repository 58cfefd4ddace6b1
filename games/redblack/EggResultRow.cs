/*
 * Keeps the results of the opened eggs and draws them in seven fixed cells. MakeNode builds the
 * cells and the component together. Add and MakeRoomForTotal then change the state and call Show,
 * which sets up each cell again from the list. MakeRoomForTotal belongs after the last Add,
 * because Add looks for the newest mark where the wider row puts it.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.RedBlack;

/// <summary>The results of the opened eggs, newest at the right, followed by an empty place for the next egg.</summary>
internal sealed class EggResultRow : Component
{
    private const int CellCount = 7, MaxResultsNextToTotal = 5;
    private const float CellSpacing = 94;
    private readonly List<RedBlackResult> results = [];
    /// <summary>
    /// One less than the number of cells, so that the place for the next egg still fits behind the
    /// results.
    /// </summary>
    private int maxVisibleResults = CellCount - 1;

    public static Node MakeNode(out EggResultRow eggResults)
    {
        Node[] cells = [.. Enumerable.Range(0, CellCount).Select(static index => MakeCell(84 + CellSpacing * index))];
        eggResults = new();
        return Ui.Group("marks", FillParent, cells).With(eggResults).Hidden();
    }

    private static Node MakeCell(float x) => Ui.Group("place", AroundPointInParent(x, 511, 35),
        Ui.Surface("empty", AroundPointInParent(35, 35, 27), new Surface("#8012040C", 27) { Line = "#40FFFFFF", LineWidth = 1.5f }),
        Ui.Picture("next", AroundPointInParent(35, 35, 32), "eggs-red-black/place-next", null,
            Ui.Text("?", Centre(32, 43).InParent, "?", new(30, FontWeight.ExtraBold, Palette.Gold2))),
        Ui.Picture("mark", FillParent, "eggs-red-black/mark-red"),
        Ui.Text("text", Centre(35, 91, 90).InParent, "", new(19, FontWeight.ExtraBold, Palette.Gold2)));

    public int Count => results.Count;

    protected override void OnEnable() => Show();

    public void Add(RedBlackResult result)
    {
        results.Add(result);
        Show();
        // The 2nd result is in cell 1; the 6th and the 7th are both in cell 5, because older
        // results then leave the row.
        Node mark = Node.Children[Math.Min(results.Count, CellCount - 1) - 1].Find("mark")!;
        mark.ZoomFrom(0.5f, 0.22);
        SlideLeft(results.Count >= CellCount ? 1 : 0);
    }

    /// <summary>From now on, shows only the latest results, because the total covers the right end of the row.</summary>
    public void MakeRoomForTotal()
    {
        int visibleBefore = Math.Min(results.Count, maxVisibleResults);
        maxVisibleResults = MaxResultsNextToTotal;
        Show();
        // With 6 results visible before, the row slides by 6 - 5 = 1 cell; with 3, the difference
        // is -2 and nothing slides.
        SlideLeft(visibleBefore - maxVisibleResults);
    }

    private void SlideLeft(int cellCount)
    {
        if (cellCount > 0)
        {
            // Show has already moved the results to their new cells, so the row is first drawn
            // where they stood before and then glides back to offset 0.
            Node.DrawOffset = new(cellCount * CellSpacing, 0);
            Node.AnimateDrawOffset(default, 0.18).With(Ease.CubicOut);
        }
    }

    private void Show()
    {
        RedBlackResult[] visibleResults = [.. results.TakeLast(maxVisibleResults)];
        // Searches the whole list, not just the visible part.
        bool canContinue = !results.Exists(static egg => egg.IsBlack);
        for (int i = 0; i < CellCount; i++)
        {
            Node cell = Node.Children[i];
            Node nextEggMark = cell.Find("next")!;
            // After 3 red eggs, cells 0 to 2 show marks, cell 3 the next place and cells 4 to 6
            // are empty. If the third egg is black, cell 3 is empty too.
            cell.Find("empty")!.Active = i > visibleResults.Length || i == visibleResults.Length && !canContinue;
            cell.Find("mark")!.Active = cell.Find("text")!.Active = i < visibleResults.Length;
            nextEggMark.Active = i == visibleResults.Length && canContinue;
            if (nextEggMark.Active)
            {
                nextEggMark.Zoom = 1;
                nextEggMark.ZoomTo(1.1f, 0.5).With(Ease.QuadInOut, loops: -1, backAndForth: true);
            }

            if (i < visibleResults.Length)
            {
                cell.Get<Picture>("mark").Name = visibleResults[i].IsBlack ? "eggs-red-black/mark-black" : "eggs-red-black/mark-red";
                Label text = cell.Get<Label>("text");
                text.Text = visibleResults[i].IsBlack ? "Hết" : $"{visibleResults[i].WinAmount:N0}";
                text.Colour = visibleResults[i].IsBlack ? Palette.Rose : Palette.Gold2;
            }
        }
    }
}
