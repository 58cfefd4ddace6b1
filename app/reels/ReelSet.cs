using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// The reels of a game. They turn until the answer is there and stop one after the other; a press on them stops them at
/// once. Then the winning symbols come to the front and the others step back.
/// </summary>
public sealed class ReelSet : Component
{
    private const float Past = 14;
    private const double NextStarts = 0.03, Quick = 0.04, Waits = 1.1;

    private readonly ReelPlan plan;
    private readonly ReelView[] reels;
    private readonly (int Reel, int Row)[] cells;
    private readonly bool[] landed, tempts;
    private Node rests = null!, gold = null!, lines = null!, winners = null!, light = null!;
    private bool answered;

    private ReelSet(ReelPlan plan)
    {
        this.plan = plan;
        reels = [.. plan.Reels.Select(reel => new ReelView(plan, reel, new(reel.Rows, reel.Speed / reel.Step, Past / reel.Step, () => Host.Random.Next(plan.Symbols))))];
        cells = [.. plan.Reels.SelectMany(static (reel, number) => Enumerable.Range(0, reel.Rows).Select(row => (number, row)))];
        landed = [.. reels.Select(static _ => true)];
        tempts = new bool[reels.Length];
    }

    /// <summary>Told of each reel that stops, from 0, for its sound and whatever else follows it.</summary>
    public Action<int>? Stopped { get; set; }

    /// <summary>The player has made short work of this turn.</summary>
    public bool Hurried { get; private set; }

    public bool AtRest => Array.TrueForAll(reels, static reel => reel.Strip.IsAtRest);

    /// <summary>How many different symbols there are.</summary>
    public int Kinds => plan.Symbols;

    /// <summary>What rests in the cells.</summary>
    public IReadOnlyList<int> Symbols => [.. reels.SelectMany(static reel => reel.Strip.Shown)];

    /// <param name="box">The reels' windows count from its corner.</param>
    /// <param name="plan">What turns, and how.</param>
    /// <param name="between">Over the symbols, and under those that have won: a cabinet, the lines.</param>
    public static Node Make(Box box, ReelPlan plan, out ReelSet reels, params ReadOnlySpan<Node> between)
    {
        ReelSet set = reels = new(plan);
        Node[] strips = [.. set.reels.Select(view => new Node("reel", view.Reel.Window, new Clip(plan.Radius), new Cover { Clicked = set.Hurry }, new Node("strip", All, view)))];
        Node[] lights = [new Node("gold", All).As(out set.gold), .. between, new Node("lines", All).As(out set.lines)];
        Node node = new("reels", box, set, new Node("rests of lines", All).As(out set.rests));
        node.Add(plan.LinesBehind ? lights : strips);
        node.Add(plan.LinesBehind ? strips : lights);
        node.Add(
            new Node("light", In(0, 0, 0, 0), new Skin(new ReelLight(plan.Radius))).Hidden().As(out set.light),
            new Node("winners", All).As(out set.winners));
        return node;
    }

    // A first win must not wait for its pictures.
    protected override void OnCreated()
    {
        foreach (float size in plan.Reels.Select(static reel => reel.Size).Distinct())
        {
            for (int symbol = 0; symbol < plan.Symbols; symbol++)
            {
                Host.Pictures.Prepare((plan.Winner ?? plan.Face)(symbol), size * plan.Grows, size * plan.Tall * plan.Grows);
            }
        }
    }

    // ---- turning

    /// <summary>They turn so many times as fast, from the next turn on.</summary>
    public double Pace { get; set; } = 1;

    /// <summary>All start, until <see cref="Rest"/> is called.</summary>
    public void Turn()
    {
        Light(null);
        answered = Hurried = false;
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Strip.Run(Host.Now + i * NextStarts, Pace);
            landed[i] = tempts[i] = false;
        }
    }

    /// <summary>Lets them stop in their order, each exactly on its symbols. Wait for it, or leave it alone.</summary>
    /// <param name="symbols">For all cells. None, when there was no answer: those that lay there before.</param>
    /// <param name="fast">As soon as they can.</param>
    public Wait Rest(IReadOnlyList<int>? symbols = null, bool fast = false)
    {
        IReadOnlyList<int> on = Complete(symbols);
        answered = true;
        double soonest = Soonest, later = 0;
        for (int i = 0, first = 0; i < reels.Length; first += reels[i++].Reel.Rows)
        {
            tempts[i] = symbols != null && !fast && i > 0 && plan.Tempts([.. on.Take(first)]);
            later += tempts[i] ? Waits : 0;
            double at = fast || symbols == null ? 0 : Host.Now + plan.Rests[i] + later;
            reels[i].Strip.Land([.. on.Skip(first).Take(reels[i].Reel.Rows)], Math.Max(at, soonest + i * Quick));
        }

        return Wait.Until(() => AtRest);
    }

    /// <summary>Wait for a reel and all before it, while those behind it still turn.</summary>
    public Wait RestOf(int reel) => Wait.Until(() => reels.Take(reel + 1).All(static one => one.Strip.IsAtRest));

    // None can be early, so that they keep their order.
    private double Soonest => reels.Max(reel => reel.Strip.Soonest(Host.Now));

    // An odd symbol or a missing one costs its cell alone, where the old one stays.
    private IReadOnlyList<int> Complete(IReadOnlyList<int>? symbols)
    {
        IReadOnlyList<int> old = Symbols;
        return [.. old.Select((before, cell) => symbols != null && cell < symbols.Count && symbols[cell] >= 0 && symbols[cell] < plan.Symbols ? symbols[cell] : before)];
    }

    /// <summary>The player does not want to wait: once the answer is there, all stop.</summary>
    public void Hurry()
    {
        if (!answered || Hurried) // a second press must not put it off again
        {
            return;
        }

        Hurried = true;
        double at = Soonest;
        for (int i = 0; i < reels.Length; i++)
        {
            tempts[i] = false;
            if (!landed[i])
            {
                reels[i].Strip.Land(null, at);
                at += Quick;
            }
        }
    }

    /// <summary>Without turning.</summary>
    public void Show(IReadOnlyList<int> symbols)
    {
        Light(null);
        IReadOnlyList<int> on = Complete(symbols);
        for (int i = 0, first = 0; i < reels.Length; first += reels[i++].Reel.Rows)
        {
            reels[i].Strip.Shown = [.. on.Skip(first).Take(reels[i].Reel.Rows)];
            landed[i] = true;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Strip.Step(Host.Now);
            if (!landed[i] && reels[i].Strip.HasLanded)
            {
                landed[i] = true;
                Stopped?.Invoke(i);
            }
        }

        LightTempting();
    }

    // Round the reel that everything depends on, once those before it rest.
    private void LightTempting()
    {
        int last = Array.IndexOf(landed, false);
        bool shines = last >= 0 && tempts[last];
        if (shines && !light.Active)
        {
            light.Box = reels[last].Reel.Window;
            light.Veil = 1;
            light.VeilTo(0.2f, 0.25).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }

        light.Active = shines;
    }

    // Nothing turns in a window that is closed.
    protected override void OnDisable()
    {
        foreach (ReelView reel in reels)
        {
            reel.Strip.Finish();
        }

        Array.Fill(landed, true);
        light.Active = false;
        Light(null);
    }

    // ---- winning

    /// <summary>The middle of a cell, from the corner of the set.</summary>
    public Vector2 Middle(int cell) => plan.Reels[cells[cell].Reel].Middle(cells[cell].Row);

    /// <summary>The symbol in front of a winning cell, for a movement of its own.</summary>
    public Node? Winner(int cell) => winners.Find("cell" + cell);

    /// <summary>These have won, and the others step back. None: all are equal.</summary>
    public void Light(IReadOnlyCollection<int>? won)
    {
        gold.DestroyChildren();
        lines.DestroyChildren();
        rests.DestroyChildren();
        winners.DestroyChildren();
        foreach (ReelView reel in reels)
        {
            reel.Won.Clear();
            reel.Crossed.Clear();
            reel.Node.StopTweens("back");
            if (won == null)
            {
                reel.Back = 0;
            }
            else
            {
                reel.Node.Animate("back", () => reel.Back, 1, 0.18, back => reel.Back = back);
            }
        }

        foreach (int cell in won ?? [])
        {
            if (cell >= 0 && cell < cells.Length && reels[cells[cell].Reel].Won.Add(cells[cell].Row))
            {
                BringForward(cell);
            }
        }
    }

    /// <summary>Draws lines that have won, and lights their cells. They go with the light.</summary>
    public void ShowLines(IReadOnlyCollection<WinLine> won)
    {
        Light([.. won.SelectMany(static line => line.Won)]);
        foreach (WinLine line in won)
        {
            IEnumerable<Vector2> cellsOnWay = line.Cells.Select(Middle);
            Vector2[] way = [.. line.From is { } mark ? cellsOnWay.Prepend(mark) : cellsOnWay];
            int rest = plan.LineRest == null ? 0 : line.Cells.Reverse().TakeWhile(cell => !line.Won.Contains(cell)).Count();
            int end = rest == line.Cells.Count ? way.Length : way.Length - rest; // it shows where it runs, and has not won
            lines.Add(plan.Line(way[..end], line.Colour));
            if (end < way.Length)
            {
                rests.Add(plan.LineRest!(way[(end - 1)..]));
            }

            foreach (int cell in plan.LinesBehind ? line.Cells : []) // else it would shine through them
            {
                reels[cells[cell].Reel].Crossed.Add(cells[cell].Row);
            }
        }
    }

    private void BringForward(int cell)
    {
        (int number, int row) = cells[cell];
        Reel reel = plan.Reels[number];
        Vector2 middle = Middle(cell), size = new Vector2(reel.Size, reel.Size * plan.Tall) * plan.Grows;
        if (plan.Gold is { } face)
        {
            Node ground = new("cell" + cell, reel.Cell(row), new Skin(face));
            gold.Add(ground);
            if (plan.Star is { } shape)
            {
                Node star = new("star", All, new Skin(shape));
                ground.Add(star);
                star.Zoom = 0.6f;
                star.ZoomTo(1, 0.12);
            }
        }

        Node winner = new("cell" + cell, In(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y), new Skin((plan.Winner ?? plan.Face)(reels[number].Strip.Shown[row])));
        winners.Add(winner);
        winner.Zoom = 1 / plan.Grows;
        winner.ZoomTo(1, 0.16).With(Ease.BackOut).Then(() => winner.ZoomTo(1.08f, 0.3).With(Ease.QuadInOut, loops: -1, backAndForth: true));
    }
}
