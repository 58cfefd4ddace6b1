/*
 * Shows the chosen option on the node's label and, on a press, builds the rows of the list over a
 * cover. A row leads to Choose, which closes the list before it takes the new value; a press on
 * the cover only closes it. The open list hangs on Host.Root and not on this node, so OnDisable
 * has to take it away.
 */
namespace Korval.Engine.Look;

/// <summary>An input that opens a list of choices in front of everything.</summary>
public sealed class Dropdown : Component
{
    private const float RowHeight = 47;
    private static readonly Surface list = new(SkiaSharp.SKColor.Parse("#121A52"), 14) { Line = Palette.Leaf, Shadow = (10, 9, 0.5f) };
    private static readonly Surface open = new(Palette.Chosen, 10);
    private Node? shown;

    public string[] Options { get; set; } = [];
    public int Chosen { get; set; }
    public Action<int>? Changed { get; set; }
    public bool IsOpen => shown is { Destroyed: false };

    protected override void OnCreated()
    {
        Node.Get<Button>().LayoutClicked = Open;
        ShowChosen();
    }

    private void ShowChosen() => Node.Get<Label>("label").Text = Chosen >= 0 && Chosen < Options.Length ? Options[Chosen] : "";

    public void Choose(int index)
    {
        Close();
        if (index != Chosen && index >= 0 && index < Options.Length)
        {
            Chosen = index;
            ShowChosen();
            // Comes last, so that the handler already finds the new Chosen and label; picking the
            // same option again only closes the list.
            Changed?.Invoke(index);
        }
    }

    public void Open()
    {
        System.Numerics.Vector2 corner = Node.ToCanvasPoint(new(0, Node.Height));
        // Three options give 3 * 47 + 12 = 153; on a canvas 720 high the next line then holds top
        // at 559 or less, which leaves 8 free at the edge.
        float height = Options.Length * RowHeight + 12, top = Host.CanvasHeight - corner.Y + 6;
        top = Math.Min(top, Host.CanvasHeight - height - 8);
        Node rows = Ui.Surface("list", Box.In(corner.X, top, Node.Width, height), list, new Cover());
        for (int i = 0; i < Options.Length; i++)
        {
            // A copy for each row: the lambdas would otherwise share i, which ends at
            // Options.Length, and Choose would ignore every row.
            int index = i;
            Node row = Ui.Pressable("option" + i, Box.In(6, 6 + i * RowHeight, Node.Width - 12, RowHeight), () => Choose(index), new PressLook { Light = 0.08f, PressedScale = 1, Radius = 10 });
            if (i == Chosen)
            {
                row.Add(new Skin(open), Ui.Icon("check", Box.In(Node.Width - 46, 12, 22, 22), Palette.Gold2));
            }

            row.Add(new Node("label", Box.In(12, 0, Node.Width - 70, RowHeight), new Label(Options[i], i == Chosen ? Texts.Name : Texts.Body.In(Palette.Soft), Align.Left)));
            rows.Add(row);
        }

        shown = new("dropdown", Box.All, new Cover { Clicked = Close }, rows);
        Host.Root.Add(shown);
        rows.Alpha = 0;
        rows.FadeTo(1, 0.12);
    }

    public void Close()
    {
        shown?.Destroy();
        shown = null;
    }

    protected override void OnDisable() => Close();
}
