namespace Korval.AccountUi.Frame;

/// <summary>
/// Shows one page at a time. A new page slides in from the right while the
/// previous one leaves to the left; the first page appears immediately.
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
        page.MoveXTo(0, isFirst ? 0 : SlideSeconds).Then(() => onArrived?.Invoke());
    }
}
