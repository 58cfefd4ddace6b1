/*
 * Shows past results as a row of cells in a horizontal scroll view. MakeNode builds the empty
 * strip once. Show then replaces all cells whenever it gets another list, and scrolls to the
 * newest. MakeCell draws the dice of one round.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The dice of the latest rounds, newest at the right. The player can drag the strip to see older rounds.</summary>
internal sealed class ResultStrip : Component
{
    /// <summary>
    /// The strip is 336 wide, the width of three cells.
    /// </summary>
    private const float CellWidth = 112, Height = 104;
    /// <summary>
    /// Indexed by die, so a round may have at most three dice.
    /// </summary>
    private static readonly (float X, float Y)[] diePositions = [(33, 29), (79, 29), (56, 71)];

    private Node background = null!, cells = null!;
    private ScrollView view = null!;
    private IReadOnlyList<int[]> shownResults = [];

    public static Node MakeNode()
    {
        ResultStrip strip = new();
        return new("results", InParent(818, 402, 336, Height), strip,
            Ui.Surface("plate", FillParent, new Surface(SKColor.Parse("#1A0810"), 22) { Line = Palette.GoldLeaf })
                .Hidden().AssignTo(out strip.background),
            new Node("view", FillParent,
                new ClipMask(22),
                new ScrollView { IsHorizontal = true, SticksToEnd = true }.AssignTo(out strip.view),
                new Node("cells") { Pivot = new(0, 1), Box = InParent(0, 0, 0, Height) }
                    .With(new StackLayout { AutoSize = true, CrossAlign = 0 }).AssignTo(out strip.cells)));
    }

    /// <summary>
    /// Whether the open lid of the bowl lies behind the strip. The strip then gets a background, so that the dice stay readable.
    /// </summary>
    public bool IsLidBehind
    {
        set => background.Active = value;
    }

    public void Show(IReadOnlyList<int[]> results)
    {
        // This compares references, not contents. A new result must come in a new list, as
        // FeastRound creates it; one added to the same list would not appear.
        if (results == shownResults)
        {
            return;
        }

        shownResults = results;
        cells.DestroyChildren();
        for (int i = 0; i < results.Count; i++)
        {
            cells.Add(MakeCell(results[i], isNewest: i == results.Count - 1));
        }

        // MaxOffset depends on the width of the cells, so they must be arranged before it is read.
        cells.ArrangeChildrenNow();
        view.Offset = view.MaxOffset;
    }

    private static Node MakeCell(int[] dice, bool isNewest)
    {
        Box box = InParent(0, 0, CellWidth, Height);
        Node cell = isNewest
            ? Ui.Surface("cell", box, new Surface(SKColors.Transparent, 20) { Line = Palette.GoldFace, LineWidth = 3 })
            : Ui.Group("cell", box);
        for (int i = 0; i < dice.Length; i++)
        {
            // An unknown face is -1 and has no picture. Its place stays empty, and the other dice
            // keep theirs.
            if (dice[i] >= 0)
            {
                (float x, float y) = diePositions[i];
                cell.Add(Ui.Picture("face", AroundPointInParent(x, y, 22), "feast/icon-" + DieFace.All[dice[i]].PictureName));
            }
        }

        return cell;
    }
}
