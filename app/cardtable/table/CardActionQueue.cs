namespace Korval.CardTable;

/// <summary>
/// All that happens to the cards of a table, one after the other as the server told it. While a deal or the player's own
/// move is under way the next step waits, and whatever came later waits behind it.
/// </summary>
public sealed class CardActionQueue : Component
{
    private readonly Queue<Action> steps = [];
    private double nextStepTime;
    private bool isRunning;
    private Routine? balanceDelayRoutine;

    /// <summary>A step waits, or the last one still takes its time.</summary>
    public bool IsBusy => steps.Count > 0 || nextStepTime > Host.Now;

    public void Add(Action step)
    {
        steps.Enqueue(step);
        RunDueSteps();
    }

    /// <summary>The next step begins so many seconds from now, or later.</summary>
    public void Delay(double seconds) => nextStepTime = Math.Max(nextStepTime, Host.Now + seconds);

    /// <summary>A new match: what was still to happen to the old cards no longer does.</summary>
    public void Clear()
    {
        steps.Clear();
        nextStepTime = 0;
    }

    protected override void OnUpdate(double seconds)
    {
        RunDueSteps();
        if (IsBusy == balanceDelayRoutine is null or { Done: true })
        {
            balanceDelayRoutine?.Stop();
            balanceDelayRoutine = IsBusy ? this.DelayBalance(isMatchResult: true) : null; // who has won is among what waits, perhaps
        }
    }

    private void RunDueSteps()
    {
        if (isRunning)
        {
            return; // a step has added another one, which follows it
        }

        isRunning = true;
        try
        {
            while (Host.Now >= nextStepTime && steps.TryDequeue(out Action? step))
            {
                step();
            }
        }
        finally
        {
            isRunning = false;
        }
    }
}
