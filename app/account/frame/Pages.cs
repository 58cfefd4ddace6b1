namespace Korval.AccountUi.Frame;

/// <summary>Pages in the same place. The first is there at once; a new one comes from the right while the one before leaves to the left.</summary>
internal sealed class Pages : Component
{
    public const double Slides = 0.35;

    public Node? Shown { get; private set; }

    /// <param name="page">One of the children.</param>
    /// <param name="arrived">Called when it is in its place, unless another page has been chosen by then.</param>
    public void Show(Node page, Action? arrived = null)
    {
        if (page == Shown)
        {
            return;
        }

        bool isFirst = Shown == null;
        if (Shown is { } old)
        {
            old.Locked = true;
            old.MoveXTo(-Node.Width, Slides).Then(() => old.Active = false);
        }

        Shown = page;
        page.X = isFirst ? 0 : Node.Width;
        (page.Active, page.Locked) = (true, false);
        page.MoveXTo(0, isFirst ? 0 : Slides).Then(() => arrived?.Invoke());
    }
}
