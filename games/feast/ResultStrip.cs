using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Feast;

/// <summary>The dice of the latest rounds, the newest at the right. Older ones are found by dragging.</summary>
internal sealed class ResultStrip : Component
{
    private const float CellWidth = 112, Height = 104;
    private static readonly (float X, float Y)[] places = [(33, 29), (79, 29), (56, 71)];

    private Node plate = null!, cells = null!;
    private ScrollView view = null!;
    private IReadOnlyList<int[]> shown = [];

    public static Node Make()
    {
        ResultStrip strip = new();
        return new("results", In(818, 402, 336, Height), strip,
            Ui.Surface("plate", All, new Surface(SKColor.Parse("#1A0810"), 22) { Line = Palette.Leaf }).Hidden().As(out strip.plate),
            new Node("view", All, new Clip(22), new ScrollView { Sideways = true, StickToEnd = true }.Out(out strip.view),
                new Node("cells") { Pivot = new(0, 1), Box = In(0, 0, 0, Height) }.With(new Row { Fit = true, Across = 0 }).As(out strip.cells)));
    }

    /// <summary>The lid of the bowl lies behind it.</summary>
    public bool IsOverLid
    {
        set => plate.Active = value;
    }

    public void Show(IReadOnlyList<int[]> results)
    {
        if (results == shown)
        {
            return;
        }

        shown = results;
        cells.DestroyChildren();
        for (int i = 0; i < results.Count; i++)
        {
            cells.Add(Cell(results[i], isNewest: i == results.Count - 1));
        }

        cells.ArrangeNow();
        view.Offset = view.Range;
    }

    private static Node Cell(int[] dice, bool isNewest)
    {
        Node cell = isNewest
            ? Ui.Surface("cell", In(0, 0, CellWidth, Height), new Surface(SKColors.Transparent, 20) { Line = Palette.GoldFace, LineWidth = 3 })
            : Ui.Group("cell", In(0, 0, CellWidth, Height));
        for (int i = 0; i < dice.Length; i++)
        {
            if (dice[i] >= 0)
            {
                cell.Add(Ui.Picture("face", InDisc(places[i].X, places[i].Y, 22), "feast/icon-" + Face.All[dice[i]].Picture));
            }
        }

        return cell;
    }
}
