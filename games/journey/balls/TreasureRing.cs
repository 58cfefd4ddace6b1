using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>A ring of cells with prizes, around a bowl in which a ball rolls until it falls into one of the cells.</summary>
internal sealed class TreasureRing : Component
{
    private const int MaxFullSizeCells = 14, LapCount = 5;
    private const float CentreXY = 350, CellCentreRadius = 277, RollRadius = 138, LandRadius = 204, CellSize = 104, WinningCellSize = 125;
    private const double FirstLapStepSeconds = 0.1, LastLapStepSeconds = 0.51, HopSeconds = 0.16;

    private static readonly TextStyle numberStyle = new TextStyle(25, FontWeight.ExtraBold, SKColors.White).WithOutline(4, "#141A4A");
    private static readonly TextStyle litNumberStyle = new(30, FontWeight.ExtraBold, Palette.Brown);

    private Node cellParent = null!, runningLight = null!, flash = null!, ball = null!;
    private readonly List<Node> cellNodes = [];
    private IReadOnlyList<long> cellPrizes = [];
    private int litCell = -1;
    private double stepEndTime;
    private bool isRollSkipped;

    public static Node MakeNode(Box box, out TreasureRing ring)
    {
        TreasureRing newRing = new();
        ring = newRing;
        return Ui.Picture("ring", box, "drop/ring", null, false, newRing, new InputBlocker { Clicked = newRing.SkipRoll },
            Ui.Picture("bowl", AroundPointInParent(CentreXY, CentreXY, 196), "drop/bowl"),
            Ui.Picture("flash", AroundPointInParent(0, 0, 125), "effects/flash-ring").Hidden().AssignTo(out newRing.flash),
            new Node("cells", FillParent).AssignTo(out newRing.cellParent),
            Ui.Picture("light", AroundPointInParent(0, 0, CellSize / 2), "drop/running-light").Hidden().AssignTo(out newRing.runningLight),
            Ui.Picture("ball", AroundPointInParent(0, 0, 39), "drop/ball").Hidden().AssignTo(out newRing.ball));
    }

    /// <summary>Creates one cell for each prize, evenly spaced and clockwise, with the first cell at the top.</summary>
    public void Show(IReadOnlyList<long> newPrizes)
    {
        cellPrizes = newPrizes;
        cellParent.DestroyChildren();
        cellNodes.Clear();
        for (int i = 0; i < cellPrizes.Count; i++)
        {
            Vector2 position = GetCellPosition(i, CellCentreRadius);
            float size = CellSize * Math.Min(1, (float)MaxFullSizeCells / cellPrizes.Count);
            string prizeText = AppUtil.FormatExactMoney(cellPrizes[i], hasSpace: true);
            cellNodes.Add(Ui.Picture("cell", AroundPointInParent(position.X, position.Y, size / 2), "drop/cell-unlit", null, false,
                new Node("value", FillParent, new Label(prizeText, GetNumberStyle(i)) { MaxWidth = size - 16 })));
        }

        cellParent.Add([.. cellNodes]);
    }

    private TextStyle GetNumberStyle(int cell) => cellPrizes[cell] >= 1_000_000 ? numberStyle.WithFill(Palette.Gold2) : numberStyle;

    private static Vector2 GetPointOnCircle(float circleFraction, float radius)
    {
        (float sin, float cos) = MathF.SinCos(circleFraction * MathF.Tau);
        return new(CentreXY + sin * radius, CentreXY - cos * radius);
    }

    private Vector2 GetCellPosition(int cell, float radius) => GetPointOnCircle((float)cell / cellPrizes.Count, radius);

    private static void SetCentre(Node node, Vector2 centre) =>
        node.Box = node.Box with { X = centre.X - node.Width / 2, Y = centre.Y - node.Height / 2 };

    public bool HasPrize(long value) => cellPrizes.Contains(value);

    public Action? RollSkipped { get; set; }

    /// <summary>Ends the rolling early, so that the ball falls into its cell immediately.</summary>
    public void SkipRoll()
    {
        isRollSkipped = true;
        RollSkipped?.Invoke();
    }

    // ---- a ball

    /// <summary>Where a thrown ball enters the bowl, in canvas coordinates.</summary>
    public Vector2 BallEntryPoint => Node.ToCanvasPoint(GetPointOnCircle(0, RollRadius));

    /// <summary>Puts the ball into the bowl, where it lies until the server has sent its prize.</summary>
    public void PlaceBall()
    {
        SetCentre(ball, GetPointOnCircle(0, RollRadius));
        ball.Active = true;
        isRollSkipped = false;
    }

    /// <summary>
    /// Rolls the ball around the bowl, together with a light that runs over the cells: five laps, each slower than the last, and
    /// then on to the cell with the prize. Ends when the ball lies in that cell. If no cell has the prize, the ball disappears.
    /// </summary>
    public IEnumerator<Wait> RollToPrize(long prize)
    {
        Clear();
        int targetCell = cellPrizes.ToList().LastIndexOf(prize);
        stepEndTime = Host.Now;
        ball.Active = true;
        runningLight.Active = true;
        int lapStepCount = LapCount * cellPrizes.Count;
        for (int step = 0; step < lapStepCount && !isRollSkipped; step++)
        {
            yield return RollToNextCell(step, FirstLapStepSeconds * (1 + step / cellPrizes.Count));
        }

        for (int cell = 0; cell < cellPrizes.Count && cell != targetCell && !isRollSkipped; cell++)
        {
            yield return RollToNextCell(lapStepCount + cell, LastLapStepSeconds);
        }

        runningLight.Active = false;
        if (targetCell >= 0)
        {
            yield return UntilDisabled.Run(LandInCell(targetCell));
        }
        else
        {
            Clear();
        }
    }

    // Moves the light and the ball one cell further. The step number does not restart with each lap.
    private Wait RollToNextCell(int step, double seconds)
    {
        int cell = step % cellPrizes.Count;
        LightUpCell(cell);
        SetCentre(runningLight, GetCellPosition(cell, CellCentreRadius));
        PlaySound("sl7_click");
        Node.Animate("rolls", step - 0.5f, step + 0.5f, seconds, stepPosition =>
        {
            SetCentre(ball, GetPointOnCircle(stepPosition / cellPrizes.Count, RollRadius));
            ball.Rotation = -stepPosition / cellPrizes.Count * 3 * 360;
        }).With(Ease.Linear);
        stepEndTime += seconds; // the end times are added up, so that a step that ends a little late does not delay the next ones
        return Wait.Until(() => isRollSkipped || Host.Now >= stepEndTime - 1e-6);
    }

    private void LightUpCell(int cell)
    {
        DarkenLitCell();
        litCell = cell;
        cellNodes[cell].Get<Picture>().Name = "drop/cell-lit";
        cellNodes[cell].Get<Label>("value").Style = litNumberStyle.WithSize(numberStyle.Size);
    }

    private void DarkenLitCell()
    {
        if (litCell >= 0 && litCell < cellPrizes.Count)
        {
            Node cell = cellNodes[litCell];
            cell.Get<Picture>().Name = "drop/cell-unlit";
            cell.Get<Label>("value").Style = GetNumberStyle(litCell);
            cell.ScaleTo(1, 0.12);
        }
    }

    // The ball reaches the cell in two hops, and a ring flashes around the cell.
    private IEnumerator<Wait> LandInCell(int cell)
    {
        Node.StopTweens("rolls");
        LightUpCell(cell);
        Node winningCell = cellNodes[cell];
        winningCell.BringToFront();
        winningCell.ScaleTo(WinningCellSize / CellSize, HopSeconds).With(Ease.BackOut);
        Vector2 from = ball.Box.Centre;
        Vector2 to = GetCellPosition(cell, LandRadius);
        yield return ball.Animate("falls", 0, 1, 2 * HopSeconds, fraction =>
        {
            float hop = fraction < 0.65f
                ? MathF.Sin(fraction / 0.65f * MathF.PI) * 46
                : MathF.Sin((fraction - 0.65f) / 0.35f * MathF.PI) * 14;
            SetCentre(ball, Vector2.Lerp(from, to, Math.Min(1, fraction / 0.65f)) - new Vector2(0, hop));
        }).With(Ease.Linear);
        PlaySound("open_bowl");
        SetCentre(flash, GetCellPosition(cell, CellCentreRadius));
        flash.Active = true;
        flash.Zoom = 0.6f;
        flash.Transparency = 0;
        flash.ZoomTo(1, 0.3);
    }

    /// <summary>Removes the ball and all highlights.</summary>
    public void Clear()
    {
        DarkenLitCell();
        litCell = -1;
        ball.Active = false;
        runningLight.Active = false;
        flash.Active = false;
    }
}
