using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>The cells with the treasures, round the bowl in which a ball rolls until it falls into one of them.</summary>
internal sealed class TreasureRing : Component
{
    private const int WithRoom = 14, Laps = 5;
    private const float Middle = 350, Radius = 277, Rolls = 138, Falls = 204, Size = 104, Won = 125;
    private const double FirstLap = 0.1, LastSteps = 0.51, Hops = 0.16;

    private static readonly TextStyle number = new TextStyle(25, Weight.ExtraBold, SKColors.White).Outlined(4, "#141A4A"), wonNumber = new(30, Weight.ExtraBold, Palette.Brown);

    private Node cells = null!, light = null!, flash = null!, ball = null!;
    private readonly List<Node> places = [];
    private IReadOnlyList<long> values = [];
    private int lit = -1;
    private double due;
    private bool hurried;

    public static Node Make(Box box, out TreasureRing ring)
    {
        TreasureRing made = ring = new();
        return Ui.Picture("ring", box, "drop/ring", null, false, made, new Cover { Clicked = made.Hurry },
            Ui.Picture("bowl", InDisc(Middle, Middle, 196), "drop/bowl"),
            Ui.Picture("flash", InDisc(0, 0, 125), "effects/flash-ring").Hidden().As(out made.flash),
            new Node("cells", All).As(out made.cells),
            Ui.Picture("light", InDisc(0, 0, Size / 2), "drop/running-light").Hidden().As(out made.light),
            Ui.Picture("ball", InDisc(0, 0, 39), "drop/ball").Hidden().As(out made.ball));
    }

    /// <summary>They stand at equal steps, the first at the top.</summary>
    public void Show(IReadOnlyList<long> now)
    {
        values = now;
        cells.DestroyChildren();
        places.Clear();
        for (int i = 0; i < values.Count; i++)
        {
            Vector2 at = Place(i, Radius);
            float size = Size * Math.Min(1, (float)WithRoom / values.Count);
            places.Add(Ui.Picture("cell", InDisc(at.X, at.Y, size / 2), "drop/cell-unlit", null, false,
                new Node("value", All, new Label(AppUtil.FormatExactMoney(values[i], spaced: true), NumberOf(i)) { Maximum = size - 16 })));
        }

        cells.Add([.. places]);
    }

    private TextStyle NumberOf(int cell) => values[cell] >= 1_000_000 ? number.In(Palette.Gold2) : number;

    private static Vector2 At(float turn, float radius)
    {
        (float sin, float cos) = MathF.SinCos(turn * MathF.Tau);
        return new(Middle + sin * radius, Middle - cos * radius);
    }

    private Vector2 Place(int cell, float radius) => At((float)cell / values.Count, radius);

    private static void Put(Node node, Vector2 middle) => node.Box = node.Box with { X = middle.X - node.Width / 2, Y = middle.Y - node.Height / 2 };

    public bool Has(long value) => values.Contains(value);

    public Action? Hurried { get; set; }

    /// <summary>He has seen enough of the ball that rolls.</summary>
    public void Hurry()
    {
        hurried = true;
        Hurried?.Invoke();
    }

    // ---- a ball

    /// <summary>It has come into the bowl, at a point of the canvas.</summary>
    public Vector2 Mouth => Node.ToCanvasPoint(At(0, Rolls));

    /// <summary>The ball lies there until it is known where it rolls.</summary>
    public void Take()
    {
        Put(ball, At(0, Rolls));
        (ball.Active, hurried) = (true, false);
    }

    /// <summary>The light runs over the cells, five laps and each slower than the last, and the ball rolls with it.</summary>
    /// <returns>Ends when the ball lies in its cell. A prize that no cell has shows nothing.</returns>
    public IEnumerator<Wait> Run(long prize)
    {
        Clear();
        int target = values.ToList().LastIndexOf(prize);
        (due, ball.Active, light.Active) = (Host.Now, true, true);
        int last = Laps * values.Count;
        for (int step = 0; step < last && !hurried; step++)
        {
            yield return Step(step, FirstLap * (1 + step / values.Count));
        }

        for (int cell = 0; cell < values.Count && cell != target && !hurried; cell++)
        {
            yield return Step(last + cell, LastSteps);
        }

        light.Active = false;
        if (target >= 0)
        {
            yield return UntilDisabled.Run(Land(target));
        }
        else
        {
            Clear();
        }
    }

    // They go round and round: a step is a cell further.
    private Wait Step(int number, double seconds)
    {
        int cell = number % values.Count;
        LightUp(cell);
        Put(light, Place(cell, Radius));
        PlaySound("sl7_click");
        Node.Animate("rolls", number - 0.5f, number + 0.5f, seconds, at =>
        {
            Put(ball, At(at / values.Count, Rolls));
            ball.Rotation = -at / values.Count * 3 * 360;
        }).With(Ease.Linear);
        due += seconds; // so that many short steps together take their time exactly
        return Wait.Until(() => hurried || Host.Now >= due - 1e-6);
    }

    private void LightUp(int cell)
    {
        Darken();
        lit = cell;
        places[cell].Get<Picture>().Name = "drop/cell-lit";
        places[cell].Get<Label>("value").Style = wonNumber.Sized(number.Size);
    }

    private void Darken()
    {
        if (lit >= 0 && lit < values.Count)
        {
            Node cell = places[lit];
            cell.Get<Picture>().Name = "drop/cell-unlit";
            cell.Get<Label>("value").Style = NumberOf(lit);
            cell.ScaleTo(1, 0.12);
        }
    }

    // It falls with two small hops, and the cell rings.
    private IEnumerator<Wait> Land(int cell)
    {
        Node.StopTweens("rolls");
        LightUp(cell);
        Node won = places[cell];
        won.ToFront();
        won.ScaleTo(Won / Size, Hops).With(Ease.BackOut);
        Vector2 from = ball.Box.Middle, to = Place(cell, Falls);
        yield return ball.Animate("falls", 0, 1, 2 * Hops, share =>
        {
            float hop = share < 0.65f ? MathF.Sin(share / 0.65f * MathF.PI) * 46 : MathF.Sin((share - 0.65f) / 0.35f * MathF.PI) * 14;
            Put(ball, Vector2.Lerp(from, to, Math.Min(1, share / 0.65f)) - new Vector2(0, hop));
        }).With(Ease.Linear);
        PlaySound("open_bowl");
        Put(flash, Place(cell, Radius));
        (flash.Active, flash.Zoom, flash.Veil) = (true, 0.6f, 0);
        flash.ZoomTo(1, 0.3);
    }

    /// <summary>As before the ball.</summary>
    public void Clear()
    {
        Darken();
        lit = -1;
        (ball.Active, light.Active, flash.Active) = (false, false, false);
    }
}
