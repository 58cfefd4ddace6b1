/*
 * Builds the list of options that drops down from a button and remembers which one is selected. A
 * click on the button toggles the panel, which DropdownBase places and closes. A click on a row
 * runs Select, which closes the panel, stores the index, updates the label and only then reports
 * the change. The rows are made anew at each opening, so they show the options and the selection
 * of that moment.
 */
namespace Korval.Look;

/// <summary>A field that opens a list of options.</summary>
public sealed class Dropdown : DropdownBase
{
    private const float RowHeight = 47, Padding = 6;

    /// <summary>If there are more options than this, the list scrolls.</summary>
    private const int MaxVisibleRows = 14;
    private static readonly Surface selectedRowSurface = new(Palette.Selection, 10);

    public string[] Options { get; set; } = [];
    public int SelectedIndex { get; set; }
    public Action<int>? Changed { get; init; }

    protected override void OnCreated()
    {
        Node.Get<Button>().BeforeClicked = () =>
        {
            if (IsOpen)
            {
                Close();
            }
            else
            {
                Open();
            }
        };
        UpdateLabel();
    }

    private void UpdateLabel()
    {
        // An index outside the options, such as -1, counts as no selection and empties the label.
        bool hasSelection = SelectedIndex >= 0 && SelectedIndex < Options.Length;
        Node.Get<Label>("label").Text = hasSelection ? Options[SelectedIndex] : "";
    }

    /// <summary>Replaces the options without calling <see cref="Changed"/>. If anything is different, an open list closes.</summary>
    public void SetOptions(string[] options, int selectedIndex)
    {
        if (selectedIndex == SelectedIndex && options.SequenceEqual(Options))
        {
            return;
        }

        // Closes before the options are replaced, because the rows of an open list still pass
        // indexes of the old array to Select.
        Close();
        Options = options;
        SelectedIndex = selectedIndex;
        if (IsInScene)
        {
            UpdateLabel();
        }
    }

    public void Select(int index)
    {
        Close();
        // Choosing the selected row again only closes the list and does not call Changed.
        if (index != SelectedIndex && index >= 0 && index < Options.Length)
        {
            SelectedIndex = index;
            UpdateLabel();
            Changed?.Invoke(index);
        }
    }

    public void Open()
    {
        // 3 options give 3 * 47 + 12 = 153; 20 options are cut to 14 rows, 670.
        float height = Math.Min(Options.Length, MaxVisibleRows) * RowHeight + 2 * Padding;
        NodeOrComponent[] optionRows = [.. Options.Select((_, i) => CreateOptionRow(i))];
        Node list = Ui.ScrollArea("options", Box.InParent(0, 0, Node.Width, height), 0, optionRows).AssignTo(out ScrollView scroll);
        scroll.BarOverhang = -4;
        scroll.BarEndMargin = 14;
        StackLayout rows = scroll.Content!.Get<StackLayout>();
        rows.Padding = Padding;
        rows.CrossAlign = 0.5f;
        Open(Ui.Surface("list", Box.InParent(0, 0, Node.Width, height), Background, new InputBlocker(), list));
        // Places the rows at once, because the scroll offset is set in this same call.
        scroll.Content.ArrangeChildrenNow();
        // The middle of the selected row minus half the visible height: with 20 options and index
        // 10, 6 + 493.5 - 335 = 164.5.
        scroll.Offset = Padding + (SelectedIndex + 0.5f) * RowHeight - height / 2; // scrolls to the selected option
    }

    private Node CreateOptionRow(int index)
    {
        PressableLook look = new() { Light = 0.08f, PressedScale = 1, Radius = 10 };
        Node row = Ui.Pressable("option" + index, Box.InParent(0, 0, Node.Width - 2 * Padding, RowHeight), () => Select(index), look);
        if (index == SelectedIndex)
        {
            // Added before the label, so that the label is in front of the highlight.
            row.Add(new DrawingView(selectedRowSurface), Ui.Icon("check", Box.InParent(Node.Width - 46, 12, 22, 22), Palette.Gold2));
        }

        TextStyle style = index == SelectedIndex ? TextStyles.Name : TextStyles.Body.WithFill(Palette.SoftBlue);
        // The label ends at Node.Width - 58, which leaves 12 free before the check icon.
        row.Add(new Node("label", Box.InParent(12, 0, Node.Width - 70, RowHeight), new Label(Options[index], style, Align.Left)));
        return row;
    }
}
