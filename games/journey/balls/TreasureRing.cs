using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>
/// The bowl into which the balls are thrown, and the ring of cells around it. A ball rolls in the bowl until it falls into the cell with
/// its prize.
/// </summary>
internal sealed class TreasureRing : Component
{
    private const int LapCount = 5;
    private const float RollRadius = 138, LandRadius = 204, WinningCellSize = 125;
    private const double ThrowSeconds = 0.4, FirstLapStepSeconds = 0.1, LastLapStepSeconds = 0.51, HopSeconds = 0.16;

    private readonly PrizeCells cells = new();
    private Node runningLight = null!, flash = null!, ball = null!, thrownBall = null!, skipHint = null!;
    private double stepEndTime;
    private bool isRollSkipped;

    // ---- parts on different layers

    public Node MakeNode(Box box) => Ui.Picture("ring", box, "drop/ring", null, this, new InputBlocker { Clicked = SkipRoll },
        Ui.Picture("bowl", AroundPointInParent(350, 350, 196), "drop/bowl"),
        Ui.Picture("flash", AroundPointInParent(0, 0, 125), "effects/flash-ring").Hidden().AssignTo(out flash),
        new Node("cells", FillParent, cells),
        Ui.Picture("light", AroundPointInParent(0, 0, PrizeCells.Size / 2), "drop/running-light").Hidden().AssignTo(out runningLight),
        MakeBall("ball").AssignTo(out ball));

    /// <summary>Creates the ball that flies into the bowl. It is in front of everything that it passes.</summary>
    public Node MakeThrownBall() => MakeBall("thrown").AssignTo(out thrownBall);

    private static Node MakeBall(string name) => Ui.Picture(name, AroundPointInParent(0, 0, 39), "drop/ball").Hidden();

    /// <summary>Creates the hint that a click lets the rolling ball fall immediately.</summary>
    public Node MakeSkipHint(Box box)
    {
        Surface background = new("#F00A0E2E", 18) { Line = Palette.GoldLeaf, LineWidth = 1.8f, Shadow = (4, 4, 0.45f) };
        return Ui.Surface("hint", box, background,
            Ui.Paragraph("text", InParent(0, 8, 196, 62), "Bấm vào vòng\nđể bóng rơi ngay", new(20, FontWeight.Bold, Palette.Cream), Align.Centre))
            .Hidden().AssignTo(out skipHint);
    }

    // ---- a ball

    public void ShowPrizes(IReadOnlyList<long> prizes) => cells.Show(prizes);

    public bool HasPrize(long prize) => cells.Find(prize) != null;

    /// <summary>Lets a ball fly into the bowl, where it lies until the server has sent its prize.</summary>
    /// <param name="from">Where the ball starts, in canvas coordinates.</param>
    public void ThrowBall(Vector2 from)
    {
        Vector2 entryPoint = PrizeCells.GetPointOnCircle(0, RollRadius);
        Vector2 to = Node.ToCanvasPoint(entryPoint);
        thrownBall.Active = true;
        thrownBall.Animate("flies", 0, 1, ThrowSeconds, fraction =>
        {
            float height = 480 * fraction * (1 - fraction);
            thrownBall.CanvasPosition = Vector2.Lerp(from, to, fraction) + new Vector2(0, height);
        }).With(Ease.Linear).Then(() =>
        {
            thrownBall.Active = false;
            SetCentre(ball, entryPoint);
            ball.Active = true;
            isRollSkipped = false;
            skipHint.ShowImmediately();
            skipHint.ZoomFrom(0.3f, 0.22);
        });
    }

    /// <summary>Removes the ball, because the server has refused the request for its prize.</summary>
    public void CancelThrow()
    {
        thrownBall.StopTweens();
        thrownBall.Active = false;
        skipHint.Active = false;
        Clear();
    }

    /// <summary>Ends the rolling early, so that the ball falls into its cell immediately.</summary>
    public void SkipRoll()
    {
        isRollSkipped = true;
        HideSkipHint();
    }

    private void HideSkipHint() => skipHint.FadeOut(0.12);

    /// <summary>
    /// Waits until the ball is in the bowl, and lets it roll to the cell with its prize. Ends when the ball lies in that cell. If no
    /// cell has the prize, the ball disappears.
    /// </summary>
    public IEnumerator<Wait> RollToPrize(long prize)
    {
        yield return Wait.Until(() => !thrownBall.Active);
        yield return UntilDisabled.Run(Roll(cells.Find(prize)));
        HideSkipHint();
    }

    // The ball rolls around the bowl, together with a light that runs over the cells: five laps, each slower than the last, and then on
    // to the target.
    private IEnumerator<Wait> Roll(int? targetCell)
    {
        Clear();
        stepEndTime = Host.Now;
        ball.Active = true;
        runningLight.Active = true;
        int lapStepCount = LapCount * cells.Count;
        for (int step = 0; step < lapStepCount && !isRollSkipped; step++)
        {
            yield return RollToNextCell(step, FirstLapStepSeconds * (1 + step / cells.Count));
        }

        for (int cell = 0; cell < cells.Count && cell != targetCell && !isRollSkipped; cell++)
        {
            yield return RollToNextCell(lapStepCount + cell, LastLapStepSeconds);
        }

        runningLight.Active = false;
        if (targetCell is { } winningCell)
        {
            yield return UntilDisabled.Run(LandInCell(winningCell));
        }
        else
        {
            Clear();
        }
    }

    // Moves the light and the ball one cell further. The step number does not restart with each lap.
    private Wait RollToNextCell(int step, double seconds)
    {
        int cell = step % cells.Count;
        cells.LightUp(cell);
        SetCentre(runningLight, cells.GetCentre(cell));
        PlaySound("sl7_click");
        Node.Animate("rolls", step - 0.5f, step + 0.5f, seconds, stepPosition =>
        {
            SetCentre(ball, PrizeCells.GetPointOnCircle(stepPosition / cells.Count, RollRadius));
            ball.Rotation = -stepPosition / cells.Count * 3 * 360;
        }).With(Ease.Linear);
        stepEndTime += seconds; // the end times are added up, so that a step that ends a little late does not delay the next ones
        return Wait.Until(() => isRollSkipped || Host.Now >= stepEndTime - 1e-6);
    }

    // The ball reaches the cell in two hops, and a ring flashes around the cell.
    private IEnumerator<Wait> LandInCell(int cell)
    {
        Node.StopTweens("rolls");
        Node winningCell = cells.LightUp(cell);
        winningCell.BringToFront();
        winningCell.ScaleTo(WinningCellSize / PrizeCells.Size, HopSeconds).With(Ease.BackOut);
        Vector2 from = ball.Box.Centre;
        Vector2 to = PrizeCells.GetPointOnCircle(KeepBesidePlate((float)cell / cells.Count), LandRadius);
        yield return ball.Animate("falls", 0, 1, 2 * HopSeconds, fraction =>
        {
            float hop = fraction < 0.65f
                ? MathF.Sin(fraction / 0.65f * MathF.PI) * 46
                : MathF.Sin((fraction - 0.65f) / 0.35f * MathF.PI) * 14;
            SetCentre(ball, Vector2.Lerp(from, to, Math.Min(1, fraction / 0.65f)) - new Vector2(0, hop));
        }).With(Ease.Linear);
        PlaySound("open_bowl");
        SetCentre(flash, cells.GetCentre(cell));
        flash.Active = true;
        flash.Zoom = 0.6f;
        flash.Transparency = 0;
        flash.ZoomTo(1, 0.3);
    }

    // The plate with the prize reaches from the left cell to the right one. A ball that would lie under its end moves next to it.
    private static float KeepBesidePlate(float circleFraction)
    {
        const float MinDistance = 0.071f;
        float plateEnd = circleFraction < 0.5f ? 0.25f : 0.75f;
        float distance = circleFraction - plateEnd;
        return MathF.Abs(distance) >= MinDistance ? circleFraction : plateEnd + (distance < 0 ? -MinDistance : MinDistance);
    }

    private static void SetCentre(Node node, Vector2 centre) =>
        node.Box = node.Box with { X = centre.X - node.Width / 2, Y = centre.Y - node.Height / 2 };

    /// <summary>Removes the ball from the bowl or its cell, and all highlights.</summary>
    public void Clear()
    {
        cells.DarkenLitCell();
        ball.Active = false;
        runningLight.Active = false;
        flash.Active = false;
    }
}
