namespace Korval.AccountUi.Frame;

/// <summary>Pages in the same place. The first is there at once; a new one comes from the right while the one before leaves to the left.</summary>
internal sealed class PageSlider : Component
{
    public const double SlideSeconds = 0.35;

    public Node? Current { get; private set; }

    /// <param name="page">One of the children.</param>
    /// <param name="onArrived">Called when it is in its place, unless another page has been chosen by then.</param>
    public void Show(Node page, Action? onArrived = null)
    {
        if (page == Current)
        {
            return;
        }

        bool isFirst = Current == null;
        if (Current is { } old)
        {
            old.InputLocked = true;
            old.MoveXTo(-Node.Width, SlideSeconds).Then(() => old.Active = false);
        }

        Current = page;
        page.X = isFirst ? 0 : Node.Width;
        (page.Active, page.InputLocked) = (true, false);
        page.MoveXTo(0, isFirst ? 0 : SlideSeconds).Then(() => onArrived?.Invoke());
    }
}
