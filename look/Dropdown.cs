namespace Korval.Look;

/// <summary>An input that opens a list of choices.</summary>
public sealed class Dropdown : Drop
{
    private const float RowHeight = 47, Edge = 6;

    /// <summary>More than that scroll.</summary>
    private const int MostRows = 14;
    private static readonly Surface open = new(Palette.Chosen, 10);

    public string[] Options { get; set; } = [];
    public int Chosen { get; set; }
    public Action<int>? Changed { get; set; }

    protected override void OnCreated()
    {
        Node.Get<Button>().LayoutClicked = () => (IsOpen ? (Action)Close : Open)();
        ShowChosen();
    }

    private void ShowChosen() => Node.Get<Label>("label").Text = Chosen >= 0 && Chosen < Options.Length ? Options[Chosen] : "";

    /// <summary>Takes other options. Nobody is told, and a list that is open stays so if it holds the same.</summary>
    public void Offer(string[] options, int chosen)
    {
        if (chosen == Chosen && options.SequenceEqual(Options))
        {
            return;
        }

        Close();
        (Options, Chosen) = (options, chosen);
        if (IsLive)
        {
            ShowChosen();
        }
    }

    public void Choose(int index)
    {
        Close();
        if (index != Chosen && index >= 0 && index < Options.Length)
        {
            Chosen = index;
            ShowChosen();
            Changed?.Invoke(index);
        }
    }

    public void Open()
    {
        float height = Math.Min(Options.Length, MostRows) * RowHeight + 2 * Edge;
        Node list = Ui.Scroll("options", Box.In(0, 0, Node.Width, height), 0, [.. Options.Select((_, i) => Option(i))]).As(out ScrollView scroll);
        (scroll.BarInset, scroll.BarEnds) = (-4, 14);
        Row column = scroll.Content!.Get<Row>();
        (column.Padding, column.Across) = (Edge, 0.5f);
        Open(Ui.Surface("list", Box.In(0, 0, Node.Width, height), Plate, new Cover(), list));
        scroll.Content.ArrangeNow();
        scroll.Offset = Edge + (Chosen + 0.5f) * RowHeight - height / 2; // the chosen one is in sight
    }

    private Node Option(int index)
    {
        Node row = Ui.Pressable("option" + index, Box.In(0, 0, Node.Width - 2 * Edge, RowHeight), () => Choose(index), new PressLook { Light = 0.08f, PressedScale = 1, Radius = 10 });
        if (index == Chosen)
        {
            row.Add(new Skin(open), Ui.Icon("check", Box.In(Node.Width - 46, 12, 22, 22), Palette.Gold2));
        }

        row.Add(new Node("label", Box.In(12, 0, Node.Width - 70, RowHeight), new Label(Options[index], index == Chosen ? Texts.Name : Texts.Body.In(Palette.Soft), Align.Left)));
        return row;
    }
}
