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

    /// <summary>Told of the page that the player wants; <see cref="Show"/> or <see cref="KeepCurrentPage"/> answers.</summary>
    public Action<int>? PageRequested { get; set; }

    protected override void OnCreated()
    {
        back.BuiltInClicked = () => RequestPage(back, Page - 1);
        next.BuiltInClicked = () => RequestPage(next, Page + 1);
        KeepCurrentPage();
    }

    private void RequestPage(Button pressed, int page)
    {
        Node.InputLocked = pressed.Waiting = true;
        PageRequested?.Invoke(page);
    }

    /// <summary>A page has come. Whether there is another one can turn out later, when that comes back empty.</summary>
    public void Show(int page, bool hasNext)
    {
        (Page, hasMore) = (page, hasNext);
        KeepCurrentPage();
    }

    /// <summary>No page has come: the one before still shows.</summary>
    public void KeepCurrentPage()
    {
        if (IsLive)
        {
            Node.InputLocked = back.Waiting = next.Waiting = false;
            (back.Usable, next.Usable) = (Page > 1, hasMore);
            number.Text = $"Trang {Page}";
        }
    }
}

public static partial class Ui
{
    /// <summary>Two arrows with the number of the page between them, round a middle in the parent.</summary>
    public static Node Pager(string name, float x, float y, Action<int>? onPageRequested = null)
    {
        Pager pager = new() { PageRequested = onPageRequested };
        return Group(name, Box.InParent(x - 106, y - 24, 212, 48),
            pager,
            RoundButton("back", Box.AroundPointInParent(24, 24, 24), "back").AssignTo(out pager.back),
            Text("page", TextPosition.Centre(106, 31, 104).InParent, "", TextStyles.Name.WithSize(20)).AssignTo(out pager.number),
            RoundButton("next", Box.AroundPointInParent(188, 24, 24), "next").AssignTo(out pager.next));
    }
}
