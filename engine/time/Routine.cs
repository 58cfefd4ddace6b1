namespace Korval.Engine;

/// <summary>A sequence of steps that run on the main thread, with waits between them.</summary>
public sealed class Routine : IDisposable
{
    private readonly Node owner;
    private readonly Host host;
    private readonly IEnumerator<Wait> steps;
    private readonly Lifetime lifetime;
    private Wait currentWait;
    private double lastStepDueTime;
    private long lastStepFrame;
    private bool isRunningStep;

    internal Routine(Node owner, IEnumerator<Wait> steps, Lifetime lifetime)
    {
        this.owner = owner;
        host = owner.Host;
        this.steps = steps;
        this.lifetime = lifetime;
    }

    public bool Done { get; private set; }

    public void Stop()
    {
        if (!Done)
        {
            Finish();
        }
    }

    void IDisposable.Dispose() => Stop();

    private void Finish()
    {
        Done = true;
        lifetime.RemoveItem(this);
        if (!isRunningStep)
        {
            CleanUp();
        }
    }

    // Disposing the iterator runs its "finally" blocks.
    private void CleanUp() => host.RunSafely(owner, steps.Dispose);

    internal void RunFirstStep()
    {
        lastStepDueTime = host.Now;
        RunNextStep();
    }

    /// <summary>
    /// Runs the steps that are due. A wait in seconds starts at the time for which the previous step was planned, not at the frame
    /// in which it ran, so ten waits of 0.1 s take 1 s in total.
    /// </summary>
    internal void RunDueSteps()
    {
        while (!Done && IsDue())
        {
            bool hasWaitedSeconds = currentWait.Kind == Wait.WaitKind.Seconds && currentWait.Seconds > 0;
            lastStepDueTime = hasWaitedSeconds ? lastStepDueTime + currentWait.Seconds : host.Now;
            RunNextStep();
        }
    }

    private bool IsDue() => currentWait.Kind switch
    {
        Wait.WaitKind.Seconds when currentWait.Seconds > 0 => lastStepDueTime + currentWait.Seconds <= host.Now + 1e-9,
        Wait.WaitKind.Condition => host.FrameNumber > lastStepFrame && IsConditionMet(),
        _ => host.FrameNumber > lastStepFrame,
    };

    private bool IsConditionMet()
    {
        try
        {
            return currentWait.Condition!();
        }
        catch (Exception fault)
        {
            host.ReportError(owner, fault);
            Stop();
            return false;
        }
    }

    private void RunNextStep()
    {
        lastStepFrame = host.FrameNumber;
        isRunningStep = true;
        bool hasMoreSteps = false;
        try
        {
            hasMoreSteps = steps.MoveNext();
        }
        catch (Exception fault)
        {
            host.ReportError(owner, fault);
        }
        finally
        {
            isRunningStep = false;
        }

        if (Done)
        {
            CleanUp(); // the routine has stopped itself in this step
        }
        else if (hasMoreSteps)
        {
            currentWait = steps.Current;
        }
        else
        {
            Finish();
        }
    }
}

internal sealed class RoutineRunner
{
    private readonly List<Routine> routines = [];

    public void Start(Routine routine)
    {
        routines.Add(routine);
        routine.RunFirstStep();
    }

    public void RunDueSteps()
    {
        int count = routines.Count; // routines added during this loop have already run their first step
        for (int i = 0; i < count; i++)
        {
            routines[i].RunDueSteps();
        }

        routines.RemoveAll(static routine => routine.Done);
    }
}
