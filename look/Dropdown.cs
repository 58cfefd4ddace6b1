namespace Korval.Look;

/// <summary>An input that opens a list of choices.</summary>
public sealed class Dropdown : Drop
{
    private const float RowHeight = 47;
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

    /// <summary>Takes other options. Nobody is told.</summary>
    public void Offer(string[] options, int chosen)
    {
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
        Node rows = Ui.Surface("list", Box.In(0, 0, Node.Width, Options.Length * RowHeight + 12), Plate, new Cover());
        for (int i = 0; i < Options.Length; i++)
        {
            int index = i;
            Node row = Ui.Pressable("option" + i, Box.In(6, 6 + i * RowHeight, Node.Width - 12, RowHeight), () => Choose(index), new PressLook { Light = 0.08f, PressedScale = 1, Radius = 10 });
            if (i == Chosen)
            {
                row.Add(new Skin(open), Ui.Icon("check", Box.In(Node.Width - 46, 12, 22, 22), Palette.Gold2));
            }

            row.Add(new Node("label", Box.In(12, 0, Node.Width - 70, RowHeight), new Label(Options[i], i == Chosen ? Texts.Name : Texts.Body.In(Palette.Soft), Align.Left)));
            rows.Add(row);
        }

        Open(rows);
    }
}
