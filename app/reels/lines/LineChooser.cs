using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Reels;

/// <summary>
/// Lets the player select the lines to bet on. This class creates the tabs, the tiles and the total; each game arranges them in
/// its own window or panel.
/// </summary>
/// <param name="stake">Receives the selected lines.</param>
/// <param name="lines">The cells of each line.</param>
public sealed class LineChooser(Stake stake, IReadOnlyList<IReadOnlyList<int>> lines) : Component
{
    private readonly SortedSet<int> selectedLines = [];
    private Action updateVisibleParts = static () => { };
    private Node? totalArea;

    /// <summary>Whether each change applies immediately. Otherwise the game has to apply <see cref="SelectedLines"/>.</summary>
    public bool AppliesChangesImmediately { get; init; } = true;

    // ---- presets

    // These methods return whether a preset includes a line. Line numbers start at 1, as the player sees them.
    public static bool IsEven(int lineNumber) => lineNumber % 2 == 0;
    public static bool IsOdd(int lineNumber) => lineNumber % 2 == 1;
    public static bool IncludesAll(int lineNumber) => true;
    public static bool IncludesNone(int lineNumber) => false;

    private static readonly Func<int, bool>[] presets = [IsEven, IsOdd, IncludesAll, IncludesNone];

    // ---- visible parts

    /// <summary>
    /// Creates tabs that select all even lines, all odd lines, all lines or no line. A tab is lit if exactly its lines are selected.
    /// </summary>
    public Node MakePresetTabs(Box box)
    {
        Node node = Ui.Tabs("quick", box, SelectPreset, "Dòng chẵn", "Dòng lẻ", "Tất cả", "Bỏ hết").AssignTo(out Tabs tabs);
        updateVisibleParts += () =>
            tabs.SelectedIndex = Array.FindIndex(presets, includesLine => selectedLines.SetEquals(FindLines(includesLine)));
        return node;

        void SelectPreset(int index)
        {
            if (index >= 0 && !selectedLines.SetEquals(FindLines(presets[index])))
            {
                SelectLines(presets[index]);
            }
        }
    }

    public Node[] MakeTiles(LineTileLayout layout) => [.. Enumerable.Range(0, lines.Count).Select(line => MakeTile(layout, line))];

    private Node MakeTile(LineTileLayout layout, int line)
    {
        float spacing = layout.CellLayout.Spacing;
        Box diagramBox = InParent(layout.DiagramPosition.X, layout.DiagramPosition.Y, lines[line].Count * spacing, 3 * spacing);
        PressableLook look = new() { Radius = layout.TileCornerRadius, Light = 0.08f };
        Node tile = Ui.Pressable("line " + (line + 1), layout.GetTileBox(line), () => ToggleLine(line), look,
            new DrawingView().AssignTo(out DrawingView background),
            new Node("board", diagramBox, new DrawingView().AssignTo(out DrawingView diagram)),
            Ui.Text("number", layout.NumberPosition.InParent, $"{line + 1}", new(layout.NumberFontSize, FontWeight.ExtraBold, SKColors.White))
                .AssignTo(out Label number));
        updateVisibleParts += () =>
        {
            bool isSelected = selectedLines.Contains(line);
            background.Drawing = layout.GetBackground(isSelected);
            diagram.Drawing = layout.MakeLineDiagram(line, lines[line], isSelected);
            number.Colour = isSelected ? SKColors.White : Palette.SoftBlue;
        };
        return tile.WithClickSound(AppliesChangesImmediately ? "sl7_click" : "button_click");
    }

    /// <summary>Creates the area that shows the number of selected lines and their total price.</summary>
    public Node MakeTotalArea(Box box, float fontSize = 24)
    {
        totalArea = Ui.SunkenArea("total", box, 16, 0.62f,
            Ui.Text("count", TextPosition.Left(20, box.Height / 2 + 7).InParent, "", new(20, FontWeight.SemiBold, Palette.SoftBlue))
                .AssignTo(out Label count),
            new Node("sum", InParent(box.Width / 2, 0, box.Width / 2 - 20, box.Height), new StackLayout { Gap = 8, Align = 1 },
                Ui.Coin(InParent(0, 0, 1.1f * fontSize, 1.1f * fontSize)),
                new Node("gold", InParent(0, 0, 0, 0),
                    new Label("", new(fontSize, FontWeight.ExtraBold, Palette.Gold2)) { AutoSize = true }.AssignTo(out Label price))));
        updateVisibleParts += () =>
        {
            count.Text = $"{selectedLines.Count} dòng × {stake.Bet:N0}";
            price.Text = $"{(long)selectedLines.Count * stake.Bet:N0}";
        };
        return totalArea;
    }

    // ---- selected lines

    protected override void OnEnable()
    {
        LoadLines();
        stake.Changed.Listen(UntilDisabled, _ =>
        {
            if (AppliesChangesImmediately)
            {
                LoadLines();
            }

            updateVisibleParts();
        });
        updateVisibleParts();
    }

    private void LoadLines()
    {
        selectedLines.Clear();
        selectedLines.UnionWith(stake.Lines);
    }

    /// <summary>The lines that are selected in this chooser, even if they have not been applied yet.</summary>
    public IReadOnlyCollection<int> SelectedLines => selectedLines;

    /// <param name="includesLine">
    /// Returns whether to select a line. The argument is the line number that the player sees, which starts at 1.
    /// </param>
    public void SelectLines(Func<int, bool> includesLine)
    {
        selectedLines.Clear();
        selectedLines.UnionWith(FindLines(includesLine));
        OnSelectionChanged();
    }

    private IEnumerable<int> FindLines(Func<int, bool> includesLine) =>
        Enumerable.Range(0, lines.Count).Where(line => includesLine(line + 1));

    private void ToggleLine(int line)
    {
        if (!selectedLines.Remove(line))
        {
            selectedLines.Add(line);
        }

        OnSelectionChanged();
    }

    private void OnSelectionChanged()
    {
        if (AppliesChangesImmediately)
        {
            stake.SelectLines(selectedLines);
        }

        updateVisibleParts();
    }

    /// <summary>Applies the selected lines. If no line is selected, shows a hint and returns false.</summary>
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

    // The hint covers the total, which is 0 because no line is selected. The tiles of the lines stay visible.
    private void ShowNoLineHint()
    {
        Toasts.Show(Node, ToastKind.Hint, "Chọn ít nhất một dòng", totalArea == null ? 0 : totalArea.Box.Centre.Y - 29);
        foreach (Node text in totalArea?.Children ?? [])
        {
            text.Transparency = 1;
            text.AnimateTransparency(0, AnimationSeconds.ToastFadeOut)
                .With(delay: AnimationSeconds.ToastFadeIn + AnimationSeconds.ToastVisible);
        }
    }
}
