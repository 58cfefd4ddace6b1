namespace Korval.Look;

/// <summary>
/// Lets the player move through the pages of a history or an inbox. The buttons are locked until the requested page arrives, so
/// that each page is requested only once.
/// </summary>
public sealed class Pager : Component
{
    private bool hasNextPage;

    // These parts are assigned in Ui.Pager.
    internal Button back = null!, next = null!;
    internal Label number = null!;

    /// <summary>The number of the current page. The first page is 1.</summary>
    public int Page { get; private set; } = 1;

    /// <summary>
    /// Called when the player wants another page. The receiver must call <see cref="Show"/> or <see cref="KeepCurrentPage"/> when
    /// the request has ended.
    /// </summary>
    public Action<int>? PageRequested { get; set; }

    protected override void OnCreated()
    {
        back.BuiltInClicked = () => RequestPage(back, Page - 1);
        next.BuiltInClicked = () => RequestPage(next, Page + 1);
        KeepCurrentPage();
    }

    private void RequestPage(Button pressedButton, int page)
    {
        Node.InputLocked = pressedButton.Waiting = true;
        PageRequested?.Invoke(page);
    }

    /// <summary>
    /// Called when a page has arrived. <paramref name="hasNext"/> may be a guess, and is corrected if the next page turns out to
    /// be empty.
    /// </summary>
    public void Show(int page, bool hasNext)
    {
        (Page, hasNextPage) = (page, hasNext);
        KeepCurrentPage();
    }

    /// <summary>Unlocks the buttons without changing the page. Called when the requested page has not arrived.</summary>
    public void KeepCurrentPage()
    {
        if (IsLive)
        {
            Node.InputLocked = back.Waiting = next.Waiting = false;
            (back.Usable, next.Usable) = (Page > 1, hasNextPage);
            number.Text = $"Trang {Page}";
        }
    }
}

public static partial class Ui
{
    /// <summary>Creates two arrow buttons with the page number between them. The position is the centre, relative to the parent.</summary>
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
