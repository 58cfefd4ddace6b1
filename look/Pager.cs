namespace Korval.Look;

/// <summary>Leads through the pages of a history or an inbox. It waits for each answer, so that a page is asked for once.</summary>
public sealed class Pager : Component
{
    private bool hasMore;

    // Its parts, filled in by the look.
    internal Button back = null!, next = null!;
    internal Label number = null!;

    /// <summary>From 1 on.</summary>
    public int Page { get; private set; } = 1;

    /// <summary>Told of the page that the player wants; <see cref="Show"/> or <see cref="Stay"/> answers.</summary>
    public Action<int>? Wanted { get; set; }

    protected override void OnCreated()
    {
        back.LayoutClicked = () => Ask(back, Page - 1);
        next.LayoutClicked = () => Ask(next, Page + 1);
        Stay();
    }

    private void Ask(Button pressed, int page)
    {
        Node.Locked = pressed.Waiting = true;
        Wanted?.Invoke(page);
    }

    /// <summary>A page has come. Whether there is another one can turn out later, when that comes back empty.</summary>
    public void Show(int page, bool more)
    {
        (Page, hasMore) = (page, more);
        Stay();
    }

    /// <summary>No page has come: the one before still shows.</summary>
    public void Stay()
    {
        if (IsLive)
        {
            Node.Locked = back.Waiting = next.Waiting = false;
            (back.Usable, next.Usable) = (Page > 1, hasMore);
            number.Text = $"Trang {Page}";
        }
    }
}

public static partial class Ui
{
    /// <summary>Two arrows with the number of the page between them, round a middle in the parent.</summary>
    public static Node Pager(string name, float x, float y, Action<int>? wanted = null)
    {
        Pager pager = new() { Wanted = wanted };
        return Group(name, Box.In(x - 106, y - 24, 212, 48),
            pager,
            RoundButton("back", Box.InDisc(24, 24, 24), "back").As(out pager.back),
            Text("page", TextPlace.Mid(106, 31, 104).Inside, "", Texts.Name.Sized(20)).As(out pager.number),
            RoundButton("next", Box.InDisc(188, 24, 24), "next").As(out pager.next));
    }
}
