using static Korval.Engine.Box;

namespace Korval.Look;

/// <summary>
/// In the place of what the server has still to tell: a ring that turns when the answer takes its time, and the way to ask
/// again when there was none.
/// </summary>
public sealed class Waiting : Component
{
    private const double Patience = 0.4;
    private const float Width = 180;

    private Node ring = null!;
    private Button again = null!;
    private bool isWaiting;

    private Waiting() { }

    /// <summary>What was asked last. An answer to anything else is out of date.</summary>
    public object? Question { get; set; }

    /// <param name="disc">Of the ring; the button stands round its middle.</param>
    /// <param name="height">Of the button.</param>
    public static Node Make(Box disc, float height = 60)
    {
        Waiting look = new();
        return new("waiting", disc, look,
            new Node("ring", All, new Ring { Turning = true }) { Alpha = 0, TakesHits = false }.As(out look.ring),
            Ui.Button("again", In((disc.Width - Width) / 2, (disc.Height - height) / 2, Width, height), "Thử lại", ButtonColour.Blue).Hidden().As(out look.again));
    }

    /// <param name="waiting">An answer is on its way. A quick one needs no ring.</param>
    public void Show(bool waiting)
    {
        again.Node.Active = false;
        if (waiting == isWaiting)
        {
            return; // for the next answer the ring turns on
        }

        isWaiting = waiting;
        ring.StopTweens("alpha");
        ring.Alpha = 0;
        if (waiting)
        {
            ring.FadeTo(1, 0.2).With(delay: Patience);
        }
    }

    /// <summary>The request was refused or lost.</summary>
    /// <param name="ask">Asks again; none where an earlier answer is still to be seen.</param>
    public void Offer(Action? ask)
    {
        Show(false);
        (again.Clicked, again.Node.Active) = (ask, ask != null);
    }
}
