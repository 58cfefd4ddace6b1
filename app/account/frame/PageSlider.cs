namespace Korval.AccountUi.Frame;

/// <summary>
/// Shows one page at a time. A new page slides in from the right while the
/// previous one leaves to the left; the first page appears immediately. Each page
/// opens with its lists scrolled to the start.
/// </summary>
internal sealed class PageSlider : Component
{
    private const double SlideSeconds = 0.35;

    public Node? Current { get; private set; }

    /// <param name="page">A child of this node.</param>
    /// <param name="onArrived">Called when the page has stopped, unless another page has been opened meanwhile.</param>
    public void Show(Node page, Action onArrived)
    {
        if (page == Current)
        {
            return;
        }

        bool isFirst = Current == null;
        if (Current is { } previousPage)
        {
            previousPage.InputLocked = true;
            previousPage.MoveXTo(-Node.Width, SlideSeconds).Then(() => previousPage.Active = false);
        }

        Current = page;
        page.X = isFirst ? 0 : Node.Width;
        page.Active = true;
        page.InputLocked = false;
        foreach (ScrollView view in page.FindAll<ScrollView>(includeHidden: true))
        {
            view.Offset = 0;
        }

        page.MoveXTo(0, isFirst ? 0 : SlideSeconds).Then(() => onArrived?.Invoke());
    }
}
