namespace Korval.CardTable;

/// <summary>
/// Shows everything that happens to the cards of a table in the order in which the server has sent it. A step can delay the next one, for
/// example until its cards have landed.
/// </summary>
public sealed class CardActionQueue : Component
{
    private readonly Queue<Action> steps = [];
    private double nextStepTime;
    private bool isRunningStep;
    private Routine? balanceDelayRoutine;

    public int WaitingStepCount => steps.Count;

    /// <summary>Whether a step is waiting or the last one is still being shown.</summary>
    public bool IsBusy => steps.Count > 0 || nextStepTime > Host.Now;

    public void Add(Action step)
    {
        steps.Enqueue(step);
        RunDueSteps();
    }

    /// <summary>Delays the next step by at least this number of seconds from now.</summary>
    public void Delay(double seconds) => nextStepTime = Math.Max(nextStepTime, Host.Now + seconds);

    /// <summary>Drops all waiting steps.</summary>
    public void Clear()
    {
        steps.Clear();
        nextStepTime = 0;
    }

    protected override void OnUpdate(double seconds)
    {
        RunDueSteps();
        bool isBalanceDelayed = balanceDelayRoutine is { Done: false };
        if (IsBusy != isBalanceDelayed)
        {
            balanceDelayRoutine?.Stop();

            // Until the waiting steps have shown the result, a new balance would reveal the winner.
            balanceDelayRoutine = IsBusy ? this.DelayBalance(isMatchResult: true) : null;
        }
    }

    private void RunDueSteps()
    {
        if (isRunningStep)
        {
            return; // a step has added another step, which runs after it
        }

        isRunningStep = true;
        try
        {
            while (Host.Now >= nextStepTime && steps.TryDequeue(out Action? step))
            {
                step();
            }
        }
        finally
        {
            isRunningStep = false;
        }
    }
}
