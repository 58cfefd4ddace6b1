using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>The cells with prizes around the bowl, evenly spaced and clockwise. The first cell is at the top.</summary>
internal sealed class PrizeCells : Component
{
    public const float Size = 104;
    private const int MaxFullSizeCells = 14;
    private const float RingCentre = 350, CentreRadius = 277;

    private static readonly TextStyle numberStyle = new TextStyle(25, FontWeight.ExtraBold, SKColors.White).WithOutline(4, "#141A4A");
    private static readonly TextStyle litNumberStyle = new(25, FontWeight.ExtraBold, Palette.Brown);

    private Cell[] cells = [];
    private Cell? litCell;

    private sealed record Cell(Node Node, long Prize)
    {
        public void Show(bool isLit)
        {
            Node.Get<Picture>().Name = isLit ? "drop/cell-lit" : "drop/cell-unlit";
            Node.Get<Label>("value").Style = isLit ? litNumberStyle : GetNumberStyle(Prize);
        }
    }

    public int Count => cells.Length;

    /// <summary>Returns the index of the last cell with this prize, or null if there is none.</summary>
    public int? Find(long prize)
    {
        int index = Array.FindLastIndex(cells, cell => cell.Prize == prize);
        return index >= 0 ? index : null;
    }

    /// <summary>Creates one cell for each prize.</summary>
    public void Show(IReadOnlyList<long> prizes)
    {
        Node.DestroyChildren();
        litCell = null;
        float size = Size * Math.Min(1, (float)MaxFullSizeCells / prizes.Count);
        cells = [.. prizes.Select((prize, i) =>
        {
            Vector2 centre = GetPointOnCircle((float)i / prizes.Count, CentreRadius);
            string prizeText = AppUtil.FormatExactMoney(prize, hasSpace: true);
            return new Cell(
                Ui.Picture("cell", AroundPointInParent(centre.X, centre.Y, size / 2), "drop/cell-unlit", null,
                    new Node("value", FillParent, new Label(prizeText, GetNumberStyle(prize)) { MaxWidth = size - 16 })),
                prize);
        })];
        Node.Add([.. cells.Select(static cell => cell.Node)]);
    }

    private static TextStyle GetNumberStyle(long prize) => prize >= 1_000_000 ? numberStyle.WithFill(Palette.Gold2) : numberStyle;

    public Vector2 GetCentre(int cell) => GetPointOnCircle((float)cell / Count, CentreRadius);

    /// <summary>Returns a point on a circle around the centre of the bowl.</summary>
    /// <param name="circleFraction">0 is at the top, 0.25 on the right.</param>
    public static Vector2 GetPointOnCircle(float circleFraction, float radius)
    {
        (float sin, float cos) = MathF.SinCos(circleFraction * MathF.Tau);
        return new(RingCentre + sin * radius, RingCentre - cos * radius);
    }

    /// <summary>Lights up a cell instead of the one that was lit before, and returns its node.</summary>
    public Node LightUp(int cell)
    {
        DarkenLitCell();
        litCell = cells[cell];
        litCell.Show(isLit: true);
        return litCell.Node;
    }

    public void DarkenLitCell()
    {
        litCell?.Show(isLit: false);
        litCell?.Node.ScaleTo(1, 0.12);
        litCell = null;
    }
}
