namespace Korval.CardTable;

/// <summary>
/// All that happens to the cards of a table, one after the other as the server told it. While a deal or the player's own
/// move is under way the next step waits, and whatever came later waits behind it.
/// </summary>
public sealed class CardQueue : Component
{
    private readonly Queue<Action> steps = [];
    private double freeAt;
    private bool running;
    private Routine? untold;

    /// <summary>A step waits, or the last one still takes its time.</summary>
    public bool IsBusy => steps.Count > 0 || freeAt > Host.Now;

    public void Add(Action step)
    {
        steps.Enqueue(step);
        Run();
    }

    /// <summary>The next step begins so many seconds from now, or later.</summary>
    public void Hold(double seconds) => freeAt = Math.Max(freeAt, Host.Now + seconds);

    /// <summary>A new match: what was still to happen to the old cards no longer does.</summary>
    public void Clear()
    {
        steps.Clear();
        freeAt = 0;
    }

    protected override void OnUpdate(double seconds)
    {
        Run();
        if (IsBusy == untold is null or { Done: true })
        {
            untold?.Stop();
            untold = IsBusy ? this.HoldGold(ofMatch: true) : null; // who has won is among what waits, perhaps
        }
    }

    private void Run()
    {
        if (running)
        {
            return; // a step has added another one, which follows it
        }

        running = true;
        try
        {
            while (Host.Now >= freeAt && steps.TryDequeue(out Action? step))
            {
                step();
            }
        }
        finally
        {
            running = false;
        }
    }
}
