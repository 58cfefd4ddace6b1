namespace Korval.Look;

/// <summary>
/// Lets the player move through the pages of a list from the server. Both buttons are locked while a page is being loaded, so that
/// each page is requested only once.
/// </summary>
public sealed class Pager : Component
{
    private Button previousButton = null!, nextButton = null!;
    private Label pageLabel = null!;
    private bool hasNextPage;

    private Pager() { }

    /// <summary>Creates two arrow buttons with the page number between them. The position is the centre, relative to the parent.</summary>
    public static Node MakeNode(string name, float x, float y, Action<int>? onPageRequested = null)
    {
        Pager pager = new() { PageRequested = onPageRequested };
        return Ui.Group(name, Box.InParent(x - 106, y - 24, 212, 48),
            pager,
            Ui.RoundButton("back", Box.AroundPointInParent(24, 24, 24), "back").AssignTo(out pager.previousButton),
            Ui.Text("page", TextPosition.Centre(106, 31, 104).InParent, "", TextStyles.Name.WithSize(20)).AssignTo(out pager.pageLabel),
            Ui.RoundButton("next", Box.AroundPointInParent(188, 24, 24), "next").AssignTo(out pager.nextButton));
    }

    /// <summary>The number of the current page. The first page is 1.</summary>
    public int Page { get; private set; } = 1;

    /// <summary>
    /// Called with the number of the page that the player wants to see. The receiver loads this page and then calls <see cref="Show"/>, or
    /// <see cref="KeepCurrentPage"/> if the page could not be loaded.
    /// </summary>
    public Action<int>? PageRequested { get; set; }

    protected override void OnCreated()
    {
        previousButton.BeforeClicked = () => RequestPage(previousButton, Page - 1);
        nextButton.BeforeClicked = () => RequestPage(nextButton, Page + 1);
        KeepCurrentPage();
    }

    private void RequestPage(Button pressedButton, int page)
    {
        Node.InputLocked = pressedButton.Waiting = true;
        PageRequested?.Invoke(page);
    }

    /// <summary>Shows the number of a page that has arrived and unlocks the buttons.</summary>
    /// <param name="hasNext">Whether a next page may exist. If the next page turns out to be empty, call this method again with the current
    /// page and false.</param>
    public void Show(int page, bool hasNext)
    {
        Page = page;
        hasNextPage = hasNext;
        KeepCurrentPage();
    }

    /// <summary>Unlocks the buttons without changing the page, because the requested page has not arrived.</summary>
    public void KeepCurrentPage()
    {
        if (IsInScene)
        {
            Node.InputLocked = previousButton.Waiting = nextButton.Waiting = false;
            previousButton.Usable = Page > 1;
            nextButton.Usable = hasNextPage;
            pageLabel.Text = $"Trang {Page}";
        }
    }
}
