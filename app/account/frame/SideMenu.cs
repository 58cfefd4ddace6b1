using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Frame;

/// <summary>The entries at the left of a screen, one of which is open.</summary>
internal sealed class SideMenu : Component
{
    private readonly List<Button> entries = [];

    public static Node Make(params ReadOnlySpan<(string Name, string Icon, string Text)> entries)
    {
        SideMenu menu = new();
        Node node = Ui.Group("menu", On(177, 146, 258, 712), new Row { Downwards = true, Gap = 8, Across = 0 });
        foreach ((string name, string icon, string text) in entries)
        {
            node.Add(new Node(name, In(0, 0, 258, 60),
                new Button().Out(out Button entry),
                new MenuEntryLook(),
                Ui.Icon(icon, In(20, 16, 28, 28), Palette.Quiet),
                Ui.Text("text", Left(62, 37.5f, 180).Inside, text, new(21, Weight.Bold, Palette.Soft)),
                Ui.Badge("mark", new(228, 30), "")));
            menu.entries.Add(entry);
        }

        return node.With(menu);
    }

    /// <summary>Told of the entry that the player wants.</summary>
    public Action<string>? Wanted { get; set; }

    /// <summary>The open entry cannot be pressed again.</summary>
    public string Open
    {
        get;
        set
        {
            field = value;
            foreach (Button entry in entries)
            {
                bool open = entry.Node.Name == value;
                entry.Node.Get<MenuEntryLook>().Open = open;
                entry.Usable = !open;
            }
        }
    } = "";

    /// <summary>What shows from now on has been opened behind the open entry, which leads back.</summary>
    public void GoOn() => entries.ForEach(static entry => entry.Usable = true);

    /// <summary>Says how many things wait behind an entry.</summary>
    public void Mark(string entry, int news) => Node.Find(entry)!.Get<Badge>("mark").Text = news.ToString(CultureInfo.InvariantCulture);

    protected override void OnCreated()
    {
        foreach (Button entry in entries)
        {
            entry.Clicked = () => Wanted?.Invoke(entry.Node.Name);
        }
    }
}
