using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// The reels of a game. They spin until the server has replied, then stop one after the other. A click on the reels stops them
/// early. Afterwards the winning symbols are enlarged, and the other symbols fade.
/// </summary>
public sealed class ReelSet : Component
{
    private const float OvershootDistance = 14;
    private const double StartIntervalSeconds = 0.03, FastStopIntervalSeconds = 0.04, DecisiveReelDelaySeconds = 1.1;

    private readonly ReelSettings settings;
    private readonly ReelView[] reels;
    private readonly (int Reel, int Row)[] cells;
    private readonly bool[] hasReelLanded, isReelDecisive;
    private Node nonWinningLineParts = null!, winningBackgrounds = null!, lines = null!, winningSymbols = null!, reelHighlight = null!;
    private bool isStopRequested, isStoppedEarly;

    private ReelSet(ReelSettings settings)
    {
        this.settings = settings;
        reels = [.. settings.Reels.Select(reel =>
        {
            ReelMotion motion = new(
                reel.RowCount, reel.Speed / reel.RowSpacing, OvershootDistance / reel.RowSpacing,
                pickSymbol: () => Host.Random.Next(settings.SymbolKindCount));
            return new ReelView(settings, reel, motion);
        })];
        cells =
        [
            .. settings.Reels.SelectMany(static (reel, reelIndex) => Enumerable.Range(0, reel.RowCount).Select(row => (reelIndex, row))),
        ];
        hasReelLanded = [.. reels.Select(static _ => true)];
        isReelDecisive = new bool[reels.Length];
    }

    /// <summary>Called with the index of each reel that stops.</summary>
    public Action<int>? ReelStopped { get; set; }

    public bool IsStopped => Array.TrueForAll(reels, static reel => reel.Motion.IsStopped);

    public int SymbolKindCount => settings.SymbolKindCount;

    /// <summary>The symbols in all cells. While the reels spin, these are the symbols from before the spin.</summary>
    public IReadOnlyList<int> Symbols => [.. reels.SelectMany(static reel => reel.Motion.StoppedSymbols)];

    /// <summary>Creates the node of the reels.</summary>
    /// <param name="box">The positions of the reels are relative to the upper left corner of this box.</param>
    /// <param name="settings">The reels and their symbols.</param>
    /// <param name="reels">The new component.</param>
    /// <param name="nodesBehindWinningSymbols">
    /// Nodes drawn in front of ordinary symbols but behind winning ones, such as parts of the cabinet.
    /// </param>
    public static Node MakeNode(Box box, ReelSettings settings, out ReelSet reels, params ReadOnlySpan<Node> nodesBehindWinningSymbols)
    {
        ReelSet reelSet = new(settings);
        reels = reelSet;
        Node[] reelNodes = [.. reelSet.reels.Select(view => new Node("reel", view.Reel.VisibleArea,
            new ClipMask(settings.CornerRadius),
            new InputBlocker { Clicked = reelSet.StopEarly },
            new Node("strip", FillParent, view)))];
        Node[] winLayers =
        [
            new Node("gold", FillParent).AssignTo(out reelSet.winningBackgrounds),
            .. nodesBehindWinningSymbols,
            new Node("lines", FillParent).AssignTo(out reelSet.lines),
        ];
        Node node = new("reels", box, reelSet, new Node("rests of lines", FillParent).AssignTo(out reelSet.nonWinningLineParts));
        node.Add(settings.AreLinesBehindSymbols ? winLayers : reelNodes);
        node.Add(settings.AreLinesBehindSymbols ? reelNodes : winLayers);
        node.Add(
            new Node("light", InParent(0, 0, 0, 0), new DrawingView(new ReelHighlight(settings.CornerRadius)))
                .Hidden().AssignTo(out reelSet.reelHighlight),
            new Node("winners", FillParent).AssignTo(out reelSet.winningSymbols));
        return node;
    }

    // Prepares the pictures of the winning symbols, so that they appear without delay at the first win.
    protected override void OnCreated()
    {
        Func<int, Drawing> getWinningSymbolDrawing = settings.GetWinningSymbolDrawing ?? settings.GetSymbolDrawing;
        foreach (float symbolWidth in settings.Reels.Select(static reel => reel.SymbolWidth).Distinct())
        {
            float width = symbolWidth * settings.WinningSymbolScale;
            float height = symbolWidth * settings.SymbolHeightRatio * settings.WinningSymbolScale;
            for (int symbol = 0; symbol < settings.SymbolKindCount; symbol++)
            {
                Host.Pictures.Preload(getWinningSymbolDrawing(symbol), width, height);
            }
        }
    }

    // ---- spinning

    /// <summary>Multiplies the speed of the reels, from the next spin on.</summary>
    public double SpeedFactor { get; set; } = 1;

    /// <summary>Starts all reels. They spin until <see cref="Stop"/> is called.</summary>
    public void Spin()
    {
        HighlightCells(null);
        isStopRequested = false;
        isStoppedEarly = false;
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Motion.Start(Host.Now + i * StartIntervalSeconds, SpeedFactor);
            hasReelLanded[i] = isReelDecisive[i] = false;
        }
    }

    /// <summary>
    /// Stops the reels one after the other, each exactly on its symbols. The returned wait ends when all reels have stopped.
    /// </summary>
    /// <param name="symbols">The symbols for all cells. If null, because there was no reply, the previous symbols return.</param>
    /// <param name="fast">Whether the reels stop as soon as possible.</param>
    public Wait Stop(IReadOnlyList<int>? symbols = null, bool fast = false)
    {
        IReadOnlyList<int> validSymbols = ReplaceInvalidSymbols(symbols);
        isStopRequested = true;
        double earliestTime = EarliestStopTime;
        double delaySeconds = 0;
        for (int i = 0; i < reels.Length; i++)
        {
            int[] symbolsOfEarlierReels = [.. validSymbols.Where((_, cell) => cells[cell].Reel < i)];
            isReelDecisive[i] = symbols != null && !fast && i > 0 && settings.IsBigWinPossible(symbolsOfEarlierReels);
            delaySeconds += isReelDecisive[i] ? DecisiveReelDelaySeconds : 0;
            double stopTime = fast || symbols == null ? 0 : Host.Now + settings.StopDelaySeconds[i] + delaySeconds;
            reels[i].Motion.Land(GetSymbolsOfReel(validSymbols, i), Math.Max(stopTime, earliestTime + i * FastStopIntervalSeconds));
        }

        return Wait.Until(() => IsStopped);
    }

    /// <summary>Returns a wait that ends when this reel and all reels before it have stopped.</summary>
    public Wait WaitForReel(int reel) => Wait.Until(() => reels.Take(reel + 1).All(static view => view.Motion.IsStopped));

    // The earliest time at which all reels can stop. No reel stops before this time, so that they stop in order.
    private double EarliestStopTime => reels.Max(reel => reel.Motion.GetEarliestStopTime(Host.Now));

    private int[] GetSymbolsOfReel(IReadOnlyList<int> symbols, int reel) => [.. symbols.Where((_, cell) => cells[cell].Reel == reel)];

    // Returns a symbol for each cell. If a symbol is missing or unknown, its cell keeps the previous symbol.
    private IReadOnlyList<int> ReplaceInvalidSymbols(IReadOnlyList<int>? symbols)
    {
        IReadOnlyList<int> previousSymbols = Symbols;
        if (symbols == null)
        {
            return previousSymbols;
        }

        return [.. previousSymbols.Select((previousSymbol, cell) =>
        {
            bool isValid = cell < symbols.Count && symbols[cell] >= 0 && symbols[cell] < settings.SymbolKindCount;
            return isValid ? symbols[cell] : previousSymbol;
        })];
    }

    /// <summary>Stops all reels as soon as possible. Does nothing before <see cref="Stop"/> has been called.</summary>
    public void StopEarly()
    {
        if (!isStopRequested || isStoppedEarly) // a second press must not delay the reels again
        {
            return;
        }

        isStoppedEarly = true;
        double stopTime = EarliestStopTime;
        for (int i = 0; i < reels.Length; i++)
        {
            isReelDecisive[i] = false;
            if (!hasReelLanded[i])
            {
                reels[i].Motion.Land(null, stopTime);
                stopTime += FastStopIntervalSeconds;
            }
        }
    }

    /// <summary>Shows the given symbols without spinning the reels.</summary>
    public void Show(IReadOnlyList<int> symbols)
    {
        HighlightCells(null);
        IReadOnlyList<int> validSymbols = ReplaceInvalidSymbols(symbols);
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Motion.StoppedSymbols = GetSymbolsOfReel(validSymbols, i);
            hasReelLanded[i] = true;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        for (int i = 0; i < reels.Length; i++)
        {
            reels[i].Motion.Update(Host.Now);
            if (!hasReelLanded[i] && reels[i].Motion.HasLanded)
            {
                hasReelLanded[i] = true;
                ReelStopped?.Invoke(i);
            }
        }

        HighlightDecisiveReel();
    }

    // A reel is decisive if the reels before it still allow a big win. It is highlighted when those reels have stopped.
    private void HighlightDecisiveReel()
    {
        int nextReel = Array.IndexOf(hasReelLanded, false);
        bool isDecisive = nextReel >= 0 && isReelDecisive[nextReel];
        if (isDecisive && !reelHighlight.Active)
        {
            reelHighlight.Box = reels[nextReel].Reel.VisibleArea;
            reelHighlight.Transparency = 1;
            reelHighlight.AnimateTransparency(0.2f, 0.25).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        }

        reelHighlight.Active = isDecisive;
    }

    // When the window closes, the reels stop immediately.
    protected override void OnDisable()
    {
        foreach (ReelView reel in reels)
        {
            reel.Motion.StopImmediately();
        }

        Array.Fill(hasReelLanded, true);
        reelHighlight.Active = false;
        HighlightCells(null);
    }

    // ---- winning

    /// <summary>Returns the centre of a cell, relative to the upper left corner of the reels.</summary>
    public Vector2 GetCellCentre(int cell) => settings.Reels[cells[cell].Reel].GetCellCentre(cells[cell].Row);

    /// <summary>
    /// Returns the enlarged symbol in a winning cell, so that a game can animate this symbol. Returns null if the cell has not won.
    /// </summary>
    public Node? FindWinningSymbol(int cell) => winningSymbols.Find("cell" + cell);

    /// <summary>Highlights the winning cells and fades all other cells. If the argument is null, all cells are shown normally.</summary>
    public void HighlightCells(IReadOnlyCollection<int>? winningCells)
    {
        winningBackgrounds.DestroyChildren();
        lines.DestroyChildren();
        nonWinningLineParts.DestroyChildren();
        winningSymbols.DestroyChildren();
        foreach (ReelView reel in reels)
        {
            reel.WinningRows.Clear();
            reel.RowsOnWinLine.Clear();
            reel.Node.StopTweens("back");
            if (winningCells == null)
            {
                reel.NonWinningSymbolFade = 0;
            }
            else
            {
                reel.Node.Animate("back", () => reel.NonWinningSymbolFade, 1, 0.18, fade => reel.NonWinningSymbolFade = fade);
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

    /// <summary>
    /// Draws winning lines and highlights their cells. The next call of <see cref="HighlightCells"/> removes the lines and the
    /// highlights.
    /// </summary>
    public void ShowLines(IReadOnlyCollection<WinLine> winLines)
    {
        HighlightCells([.. winLines.SelectMany(static line => line.WinningCells)]);
        foreach (WinLine line in winLines)
        {
            IEnumerable<Vector2> cellCentres = line.Cells.Select(GetCellCentre);
            Vector2[] points = [.. line.StartPoint is { } startPoint ? cellCentres.Prepend(startPoint) : cellCentres];
            int cellCountAfterLastWin = settings.MakeNonWinningLinePart == null
                ? 0
                : line.Cells.Reverse().TakeWhile(cell => !line.WinningCells.Contains(cell)).Count();

            // A line without winning cells is drawn completely.
            int drawnPointCount = cellCountAfterLastWin == line.Cells.Count ? points.Length : points.Length - cellCountAfterLastWin;
            lines.Add(settings.MakeLine(points[..drawnPointCount], line.Colour));
            if (drawnPointCount < points.Length)
            {
                nonWinningLineParts.Add(settings.MakeNonWinningLinePart!(points[(drawnPointCount - 1)..]));
            }

            foreach (int cell in settings.AreLinesBehindSymbols ? line.Cells : []) // symbols in front of a line do not fade
            {
                reels[cells[cell].Reel].RowsOnWinLine.Add(cells[cell].Row);
            }
        }
    }

    private void ShowWinningSymbol(int cell)
    {
        (int reelIndex, int row) = cells[cell];
        Reel reel = settings.Reels[reelIndex];
        Vector2 centre = GetCellCentre(cell);
        Vector2 size = new Vector2(reel.SymbolWidth, reel.SymbolWidth * settings.SymbolHeightRatio) * settings.WinningSymbolScale;
        if (settings.WinningCellBackground is { } background)
        {
            Node backgroundNode = new("cell" + cell, reel.GetCellBox(row), new DrawingView(background));
            winningBackgrounds.Add(backgroundNode);
            if (settings.WinningCellStar is { } starDrawing)
            {
                Node star = new("star", FillParent, new DrawingView(starDrawing));
                backgroundNode.Add(star);
                star.Zoom = 0.6f;
                star.ZoomTo(1, 0.12);
            }
        }

        Func<int, Drawing> getWinningSymbolDrawing = settings.GetWinningSymbolDrawing ?? settings.GetSymbolDrawing;
        Drawing symbolDrawing = getWinningSymbolDrawing(reels[reelIndex].Motion.StoppedSymbols[row]);
        Box symbolBox = InParent(centre.X - size.X / 2, centre.Y - size.Y / 2, size.X, size.Y);
        Node symbolNode = new("cell" + cell, symbolBox, new DrawingView(symbolDrawing));
        winningSymbols.Add(symbolNode);
        symbolNode.Zoom = 1 / settings.WinningSymbolScale;
        symbolNode.ZoomTo(1, 0.16).With(Ease.BackOut).Then(() =>
            symbolNode.ZoomTo(1.08f, 0.3).With(Ease.QuadInOut, loops: -1, backAndForth: true));
    }
}
