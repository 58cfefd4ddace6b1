using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// Lets the player choose the lines on which he bets. Its parts are made here and placed by the game, around this
/// component's node, which it shows and hides.
/// </summary>
/// <param name="stake">Gets the choice.</param>
/// <param name="lines">Their cells, line by line.</param>
public sealed class LineChooser(Stake stake, IReadOnlyList<IReadOnlyList<int>> lines) : Component
{
    private readonly SortedSet<int> selectedLines = [];
    private Action show = static () => { };
    private Node? total;

    /// <summary>Every press counts at once. Otherwise the choice counts when <see cref="TryApply"/> is called, or never.</summary>
    public bool AppliesImmediately { get; init; } = true;

    // ---- quick choices, by the numbers that the player sees

    public static bool IsEven(int number) => number % 2 == 0;
    public static bool IsOdd(int number) => number % 2 == 1;
    public static bool Always(int number) => true;
    public static bool Never(int number) => false;

    private static readonly Func<int, bool>[] presets = [IsEven, IsOdd, Always, Never];

    // ---- its parts: each shows the choice in its way

    /// <summary>Even, odd, all, none: lit only while the choice is exactly theirs.</summary>
    public Node MakePresets(Box box)
    {
        Node node = Ui.Tabs("quick", box, SelectPreset, "Dòng chẵn", "Dòng lẻ", "Tất cả", "Bỏ hết").AssignTo(out Tabs tabs);
        show += () => tabs.SelectedIndex = Array.FindIndex(presets, takes => selectedLines.SetEquals(FindLines(takes)));
        return node;

        void SelectPreset(int index)
        {
            if (index >= 0 && !selectedLines.SetEquals(FindLines(presets[index])))
            {
                SelectLines(presets[index]);
            }
        }
    }

    public Node[] MakeTiles(LineTileLayout layout) => [.. Enumerable.Range(0, lines.Count).Select(line => Tile(layout, line))];

    private Node Tile(LineTileLayout layout, int line)
    {
        Node tile = Ui.Pressable("line " + (line + 1), layout.TileBox(line), () => Toggle(line), new PressLook { Radius = layout.Radius, Light = 0.08f },
            new DrawingView().AssignTo(out DrawingView face),
            new Node("board", InParent(layout.DiagramPosition.X, layout.DiagramPosition.Y, lines[line].Count * layout.Cell.Step, 3 * layout.Cell.Step), new DrawingView().AssignTo(out DrawingView board)),
            Ui.Text("number", layout.NumberPosition.InParent, $"{line + 1}", new(layout.NumberSize, FontWeight.ExtraBold, SKColors.White)).AssignTo(out Label number));
        show += () =>
        {
            bool on = selectedLines.Contains(line);
            (face.Drawing, board.Drawing) = (layout.GetBackground(on), layout.MakeLineDiagram(line, lines[line], on));
            number.Colour = on ? SKColors.White : Palette.SoftBlue;
        };
        return tile.WithClickSound(AppliesImmediately ? "sl7_click" : "button_click");
    }

    /// <summary>The number of lines, and what they cost together.</summary>
    public Node MakeTotal(Box box, float size = 24)
    {
        total = Ui.SunkenArea("total", box, 16, 0.62f,
            Ui.Text("count", TextPosition.Left(20, box.Height / 2 + 7).InParent, "", new(20, FontWeight.SemiBold, Palette.SoftBlue)).AssignTo(out Label count),
            new Node("sum", InParent(box.Width / 2, 0, box.Width / 2 - 20, box.Height), new StackLayout { Gap = 8, Align = 1 },
                Ui.Coin(InParent(0, 0, 1.1f * size, 1.1f * size)),
                new Node("gold", InParent(0, 0, 0, 0), new Label("", new(size, FontWeight.ExtraBold, Palette.Gold2)) { AutoSize = true }.AssignTo(out Label sum))));
        show += () =>
        {
            count.Text = $"{selectedLines.Count} dòng × {stake.Bet:N0}";
            sum.Text = $"{(long)selectedLines.Count * stake.Bet:N0}";
        };
        return total;
    }

    // ---- the choice

    protected override void OnEnable()
    {
        LoadLines();
        stake.Changed.Listen(UntilDisabled, _ =>
        {
            if (AppliesImmediately)
            {
                LoadLines();
            }

            show();
        });
        show();
    }

    private void LoadLines()
    {
        selectedLines.Clear();
        selectedLines.UnionWith(stake.Lines);
    }

    /// <summary>What he has chosen up to now, whether or not it counts already.</summary>
    public IReadOnlyCollection<int> SelectedLines => selectedLines;

    /// <param name="includesLine">Gets the number that the player sees: lines count from 1 there.</param>
    public void SelectLines(Func<int, bool> includesLine)
    {
        selectedLines.Clear();
        selectedLines.UnionWith(FindLines(includesLine));
        OnSelectionChanged();
    }

    private IEnumerable<int> FindLines(Func<int, bool> includesLine) => Enumerable.Range(0, lines.Count).Where(line => includesLine(line + 1));

    private void Toggle(int line)
    {
        if (!selectedLines.Remove(line))
        {
            selectedLines.Add(line);
        }

        OnSelectionChanged();
    }

    private void OnSelectionChanged()
    {
        if (AppliesImmediately)
        {
            stake.SelectLines(selectedLines);
        }

        show();
    }

    /// <summary>The choice counts from now on. Without a line it is false, and the player is told.</summary>
    public bool TryApply()
    {
        if (selectedLines.Count == 0)
        {
            ShowNoLineHint();
            return false;
        }

        stake.SelectLines(selectedLines);
        return true;
    }

    // In place of the total, which is nothing: no line that he may want lies under it.
    private void ShowNoLineHint()
    {
        Toasts.Show(Node, ToastKind.Hint, "Chọn ít nhất một dòng", total == null ? 0 : total.Box.Centre.Y - 29);
        foreach (Node text in total?.Children ?? [])
        {
            text.Transparency = 1;
            text.TransparencyTo(0, AnimationSeconds.ToastOut).With(delay: AnimationSeconds.ToastIn + AnimationSeconds.ToastStays);
        }
    }
}
