using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// The reels of a game. They turn until the answer is there and stop one after the other; a press on them stops them at
/// once. Then the winning symbols come to the front and the others step back.
/// </summary>
public sealed class ReelSet : Component
{
    private const float OvershootDistance = 14;
    private const double StartIntervalSeconds = 0.03, FastStopIntervalSeconds = 0.04, DecisiveReelDelaySeconds = 1.1;

    private readonly ReelSettings settings;
    private readonly ReelView[] reels;
    private readonly (int Reel, int Row)[] cells;
    private readonly bool[] hasLanded, isReelDecisive;
    private Node lineRemainders = null!, gold = null!, lines = null!, winningSymbols = null!, reelHighlight = null!;
    private bool isStopRequested;

    private ReelSet(ReelSettings settings)
    {
        this.settings = settings;
        reels = [.. settings.Reels.Select(reel => new ReelView(settings, reel, new(reel.RowCount, reel.Speed / reel.RowSpacing, OvershootDistance / reel.RowSpacing, () => Host.Random.Next(settings.SymbolKindCount))))];
        cells = [.. settings.Reels.SelectMany(static (reel, number) => Enumerable.Range(0, reel.RowCount).Select(row => (number, row)))];
        hasLanded = [.. reels.Select(static _ => true)];
        isReelDecisive = new bool[reels.Length];
    }

    /// <summary>Told of each reel that stops, from 0, for its sound and whatever else follows it.</summary>
    public Action<int>? ReelStopped { get; set; }

    /// <summary>The player has made short work of this turn.</summary>
    public bool IsStoppedEarly { get; private set; }

    public bool IsStopped => Array.TrueForAll(reels, static reel => reel.Motion.IsStopped);

    /// <summary>How many different symbols there are.</summary>
    public int SymbolKindCount => settings.SymbolKindCount;

    /// <summary>What rests in the cells.</summary>
    public IReadOnlyList<int> Symbols => [.. reels.SelectMany(static reel => reel.Motion.RestingSymbols)];

    /// <param name="box">The reels' windows count from its corner.</param>
    /// <param name="settings">What turns, and how.</param>
    /// <param name="nodesBehindWinners">Over the symbols, and under those that have won: a cabinet, the lines.</param>
    public static Node Make(Box box, ReelSettings settings, out ReelSet reels, params ReadOnlySpan<Node> nodesBehindWinners)
    {
        ReelSet set = reels = new(settings);
        Node[] strips = [.. set.reels.Select(view => new Node("reel", view.Reel.Window, new ClipMask(settings.CornerRadius), new InputBlocker { Clicked = set.StopEarly }, new Node("strip", FillParent, view)))];
        Node[] lights = [new Node("gold", FillParent).AssignTo(out set.gold), .. nodesBehindWinners, new Node("lines", FillParent).AssignTo(out set.lines)];
        Node node = new("reels", box, set, new Node("rests of lines", FillParent).AssignTo(out set.lineRemainders));
        node.Add(settings.AreLinesBehindSymbols ? lights : strips);
        node.Add(settings.AreLinesBehindSymbols ? strips : lights);
        node.Add(
            new Node("light", InParent(0, 0, 0, 0), new DrawingView(new ReelHighlight(settings.CornerRadius))).Hidden().AssignTo(out set.reelHighlight),
            new Node("winners", FillParent).AssignTo(out set.winningSymbols));
        return node;
    }

    // A first win must not wait for its pictures.
    protected override void OnCreated()
    {
        foreach (float size in settings.Reels.Select(static reel => reel.SymbolWidth).Distinct())
        {
            for (int symbol = 0; symbol < settings.SymbolKindCount; symbol++)
            {
                Host.Pictures.Preload((settings.WinningSymbolDrawing ?? settings.SymbolDrawing)(symbol), size * settings.WinningSymbolScale, size * settings.SymbolHeightRatio * settings.WinningSymbolScale);
            }
        }
    }

    // ---- turning

    /// <summary>They turn so many times as fast, from the next turn on.</summary>
    public double SpeedFactor { get; set; } = 1;

    /// <summary>All start, until <see cref="Stop"/> is called.</summary>
    public void Spin()
    {
        Light(null);
        isStopRequested = IsStoppedEarly = false;
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Motion.Run(Host.Now + i * StartIntervalSeconds, SpeedFactor);
            hasLanded[i] = isReelDecisive[i] = false;
        }
    }

    /// <summary>Lets them stop in their order, each exactly on its symbols. Wait for it, or leave it alone.</summary>
    /// <param name="symbols">For all cells. None, when there was no answer: those that lay there before.</param>
    /// <param name="fast">As soon as they can.</param>
    public Wait Stop(IReadOnlyList<int>? symbols = null, bool fast = false)
    {
        IReadOnlyList<int> on = ReplaceInvalidSymbols(symbols);
        isStopRequested = true;
        double soonest = EarliestStopTime, later = 0;
        for (int i = 0, first = 0; i < reels.Length; first += reels[i++].Reel.RowCount)
        {
            isReelDecisive[i] = symbols != null && !fast && i > 0 && settings.IsBigWinPossible([.. on.Take(first)]);
            later += isReelDecisive[i] ? DecisiveReelDelaySeconds : 0;
            double at = fast || symbols == null ? 0 : Host.Now + settings.StopSeconds[i] + later;
            reels[i].Motion.Land([.. on.Skip(first).Take(reels[i].Reel.RowCount)], Math.Max(at, soonest + i * FastStopIntervalSeconds));
        }

        return Wait.Until(() => IsStopped);
    }

    /// <summary>Wait for a reel and all before it, while those behind it still turn.</summary>
    public Wait WaitForReel(int reel) => Wait.Until(() => reels.Take(reel + 1).All(static one => one.Motion.IsStopped));

    // None can be early, so that they keep their order.
    private double EarliestStopTime => reels.Max(reel => reel.Motion.EarliestStopTime(Host.Now));

    // An odd symbol or a missing one costs its cell alone, where the old one stays.
    private IReadOnlyList<int> ReplaceInvalidSymbols(IReadOnlyList<int>? symbols)
    {
        IReadOnlyList<int> old = Symbols;
        return [.. old.Select((before, cell) => symbols != null && cell < symbols.Count && symbols[cell] >= 0 && symbols[cell] < settings.SymbolKindCount ? symbols[cell] : before)];
    }

    /// <summary>The player does not want to wait: once the answer is there, all stop.</summary>
    public void StopEarly()
    {
        if (!isStopRequested || IsStoppedEarly) // a second press must not put it off again
        {
            return;
        }

        IsStoppedEarly = true;
        double at = EarliestStopTime;
        for (int i = 0; i < reels.Length; i++)
        {
            isReelDecisive[i] = false;
            if (!hasLanded[i])
            {
                reels[i].Motion.Land(null, at);
                at += FastStopIntervalSeconds;
            }
        }
    }

    /// <summary>Without turning.</summary>
    public void Show(IReadOnlyList<int> symbols)
    {
        Light(null);
        IReadOnlyList<int> on = ReplaceInvalidSymbols(symbols);
        for (int i = 0, first = 0; i < reels.Length; first += reels[i++].Reel.RowCount)
        {
            reels[i].Motion.RestingSymbols = [.. on.Skip(first).Take(reels[i].Reel.RowCount)];
            hasLanded[i] = true;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Motion.Update(Host.Now);
            if (!hasLanded[i] && reels[i].Motion.HasLanded)
            {
                hasLanded[i] = true;
                ReelStopped?.Invoke(i);
            }
        }

        HighlightDecisiveReel();
    }

    // Round the reel that everything depends on, once those before it rest.
    private void HighlightDecisiveReel()
    {
        int last = Array.IndexOf(hasLanded, false);
        bool shines = last >= 0 && isReelDecisive[last];
        if (shines && !reelHighlight.Active)
        {
            reelHighlight.Box = reels[last].Reel.Window;
            reelHighlight.Transparency = 1;
            reelHighlight.TransparencyTo(0.2f, 0.25).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }

        reelHighlight.Active = shines;
    }

    // Nothing turns in a window that is closed.
    protected override void OnDisable()
    {
        foreach (ReelView reel in reels)
        {
            reel.Motion.Finish();
        }

        Array.Fill(hasLanded, true);
        reelHighlight.Active = false;
        Light(null);
    }

    // ---- winning

    /// <summary>The middle of a cell, from the corner of the set.</summary>
    public Vector2 GetCellCentre(int cell) => settings.Reels[cells[cell].Reel].GetCellCentre(cells[cell].Row);

    /// <summary>The symbol in front of a winning cell, for a movement of its own.</summary>
    public Node? FindWinningSymbol(int cell) => winningSymbols.Find("cell" + cell);

    /// <summary>These have won, and the others step back. None: all are equal.</summary>
    public void Light(IReadOnlyCollection<int>? winningCells)
    {
        gold.DestroyChildren();
        lines.DestroyChildren();
        lineRemainders.DestroyChildren();
        winningSymbols.DestroyChildren();
        foreach (ReelView reel in reels)
        {
            reel.WinningRows.Clear();
            reel.RowsOnWinLine.Clear();
            reel.Node.StopTweens("back");
            if (winningCells == null)
            {
                reel.Back = 0;
            }
            else
            {
                reel.Node.Animate("back", () => reel.Back, 1, 0.18, back => reel.Back = back);
            }
        }

        foreach (int cell in winningCells ?? [])
        {
            if (cell >= 0 && cell < cells.Length && reels[cells[cell].Reel].WinningRows.Add(cells[cell].Row))
            {
                ShowWinningSymbol(cell);
            }
        }
    }

    /// <summary>Draws lines that have won, and lights their cells. They go with the light.</summary>
    public void ShowLines(IReadOnlyCollection<WinLine> winLines)
    {
        Light([.. winLines.SelectMany(static line => line.WinningCells)]);
        foreach (WinLine line in winLines)
        {
            IEnumerable<Vector2> cellsOnWay = line.Cells.Select(GetCellCentre);
            Vector2[] way = [.. line.StartPoint is { } mark ? cellsOnWay.Prepend(mark) : cellsOnWay];
            int rest = settings.MakeLineRemainder == null ? 0 : line.Cells.Reverse().TakeWhile(cell => !line.WinningCells.Contains(cell)).Count();
            int end = rest == line.Cells.Count ? way.Length : way.Length - rest; // it shows where it runs, and has not won
            lines.Add(settings.Line(way[..end], line.Colour));
            if (end < way.Length)
            {
                lineRemainders.Add(settings.MakeLineRemainder!(way[(end - 1)..]));
            }

            foreach (int cell in settings.AreLinesBehindSymbols ? line.Cells : []) // else it would shine through them
            {
                reels[cells[cell].Reel].RowsOnWinLine.Add(cells[cell].Row);
            }
        }
    }

    private void ShowWinningSymbol(int cell)
    {
        (int number, int row) = cells[cell];
        Reel reel = settings.Reels[number];
        Vector2 middle = GetCellCentre(cell), size = new Vector2(reel.SymbolWidth, reel.SymbolWidth * settings.SymbolHeightRatio) * settings.WinningSymbolScale;
        if (settings.WinningCellBackground is { } face)
        {
            Node ground = new("cell" + cell, reel.GetCellBox(row), new DrawingView(face));
            gold.Add(ground);
            if (settings.WinningCellStar is { } shape)
            {
                Node star = new("star", FillParent, new DrawingView(shape));
                ground.Add(star);
                star.Zoom = 0.6f;
                star.ZoomTo(1, 0.12);
            }
        }

        Node winner = new("cell" + cell, InParent(middle.X - size.X / 2, middle.Y - size.Y / 2, size.X, size.Y), new DrawingView((settings.WinningSymbolDrawing ?? settings.SymbolDrawing)(reels[number].Motion.RestingSymbols[row])));
        winningSymbols.Add(winner);
        winner.Zoom = 1 / settings.WinningSymbolScale;
        winner.ZoomTo(1, 0.16).With(Ease.BackOut).Then(() => winner.ZoomTo(1.08f, 0.3).With(Ease.QuadInOut, loops: -1, backAndForth: true));
    }
}
