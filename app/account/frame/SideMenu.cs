using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Frame;

/// <summary>The entries at the left of a screen, one of which is open.</summary>
internal sealed class SideMenu : Component
{
    private readonly List<Button> entryButtons = [];

    public static Node Make(params ReadOnlySpan<(string Name, string Icon, string Text)> entries)
    {
        SideMenu menu = new();
        Node node = Ui.Group("menu", On(177, 146, 258, 712), new StackLayout { IsVertical = true, Gap = 8, CrossAlign = 0 });
        foreach ((string name, string icon, string text) in entries)
        {
            node.Add(new Node(name, InParent(0, 0, 258, 60),
                new Button().AssignTo(out Button entry),
                new MenuEntryLook(),
                Ui.Icon(icon, InParent(20, 16, 28, 28), Palette.MutedBlue),
                Ui.Text("text", Left(62, 37.5f, 180).InParent, text, new(21, FontWeight.Bold, Palette.SoftBlue)),
                Ui.Badge("mark", new(228, 30), "")));
            menu.entryButtons.Add(entry);
        }

        return node.With(menu);
    }

    /// <summary>Told of the entry that the player wants.</summary>
    public Action<string>? EntryRequested { get; set; }

    /// <summary>The open entry cannot be pressed again.</summary>
    public string CurrentEntry
    {
        get;
        set
        {
            field = value;
            foreach (Button entry in entryButtons)
            {
                bool open = entry.Node.Name == value;
                entry.Node.Get<MenuEntryLook>().IsOpen = open;
                entry.Usable = !open;
            }
        }
    } = "";

    /// <summary>What shows from now on has been opened behind the open entry, which leads back.</summary>
    public void EnableAllEntries() => entryButtons.ForEach(static entry => entry.Usable = true);

    /// <summary>Says how many things wait behind an entry.</summary>
    public void ShowCount(string entry, int count) => Node.Find(entry)!.Get<Badge>("mark").Text = count.ToString(CultureInfo.InvariantCulture);

    protected override void OnCreated()
    {
        foreach (Button entry in entryButtons)
        {
            entry.Clicked = () => EntryRequested?.Invoke(entry.Node.Name);
        }
    }
}
