using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Frame;

/// <summary>The menu at the left of a screen. One of its entries is open.</summary>
internal sealed class SideMenu : Component
{
    private readonly List<Button> entryButtons = [];

    public static Node MakeNode(params ReadOnlySpan<(string Name, string Icon, string Text)> entries)
    {
        SideMenu menu = new();
        Node node = Ui.Group("menu", OnCanvas(177, 146, 258, 712), new StackLayout { IsVertical = true, Gap = 8, CrossAlign = 0 });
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

    /// <summary>Called with the name of an entry when the player clicks it.</summary>
    public Action<string>? EntryClicked { get; set; }

    /// <summary>The name of the open entry, which cannot be clicked.</summary>
    public string CurrentEntry
    {
        get;
        set
        {
            field = value;
            foreach (Button entry in entryButtons)
            {
                bool isOpen = entry.Node.Name == value;
                entry.Node.Get<MenuEntryLook>().IsPageOpen = isOpen;
                entry.Usable = !isOpen;
            }
        }
    } = "";

    /// <summary>Makes the open entry clickable, too. The entry then leads from a subpage, such as a conversation, back to its list.</summary>
    public void EnableAllEntries() => entryButtons.ForEach(static entry => entry.Usable = true);

    /// <summary>Shows a number next to an entry, for example the number of unread messages.</summary>
    public void SetBadgeCount(string entry, int count) =>
        Node.Find(entry)!.Get<Badge>("mark").Text = count.ToString(CultureInfo.InvariantCulture);

    protected override void OnCreated()
    {
        foreach (Button entry in entryButtons)
        {
            entry.Clicked = () => EntryClicked?.Invoke(entry.Node.Name);
        }
    }
}
