/*
 * Shows recent results as a row of clickable dots, next to a button for the trend chart. MakeNode
 * creates all 20 cells hidden, and Show reveals and restyles as many as there are results. A
 * cell's index equals the index of its result in the list last shown, and click handlers and
 * GetButton use that same index.
 */
using static Korval.Engine.Box;

namespace Korval.Games.TaiXiu;

/// <summary>The winning sides of the latest rounds, newest at the right.</summary>
internal sealed class ResultStrip : Component
{
    private const int CellCount = 20;
    private readonly Node[] cells = new Node[CellCount];
    private readonly Picture[] dots = new Picture[CellCount];

    public static Node MakeNode(Action<int> onCellClicked, Action openTrendChart)
    {
        ResultStrip strip = new();
        Node node = new("results", FillParent, strip);
        for (int i = 0; i < CellCount; i++)
        {
            // Each handler needs its own copy, because the loop variable is shared and would be 20
            // for all of them.
            int cell = i;
            PressableLook look = new() { HoverRise = 3 };
            Node dot = Ui.Picture("dot", FillParent, "taixiu/dot-big").AssignTo(out strip.dots[i]);
            node.Add(Ui.Pressable("cell" + i, AroundPointInParent(66 + i * 46, 452, 20.5f), () => onCellClicked(cell), look, dot)
                .Hidden().AssignTo(out strip.cells[i]));
        }

        return node.WithoutTabStop()
            .With(Ui.RoundButton("trend", AroundPointInParent(1044, 451, 24), "chart", clicked: openTrendChart));
    }

    public Button GetButton(int cell) => cells[cell].Get<Button>();

    /// <param name="winningSides">The results, newest last.</param>
    public void Show(IReadOnlyList<int> winningSides)
    {
        for (int i = 0; i < CellCount; i++)
        {
            // Cells fill from the left, so a list of more than 20 would lose its newest results.
            cells[i].Active = i < winningSides.Count;
            if (cells[i].Active)
            {
                bool isNewest = i == winningSides.Count - 1;
                string dotPicture = winningSides[i] == TaiXiuRound.TaiSide ? "taixiu/dot-big" : "taixiu/dot-small";
                dots[i].Name = isNewest ? dotPicture + "-last" : dotPicture;
                // Cells are reused, so a dot that is no longer the newest must return to 1.
                dots[i].Node.Zoom = isNewest ? 50f / 41 : 1;
            }
        }
    }
}
