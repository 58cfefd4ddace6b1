namespace Korval.Engine;

/// <summary>Steps that run on the main thread, with waits between them.</summary>
public sealed class Routine : IDisposable
{
    private readonly Node owner;
    private readonly Host host;
    private readonly IEnumerator<Wait> steps;
    private readonly Lifetime lifetime;
    private Wait wait;
    private double plannedTime;
    private long lastStepFrame;
    private bool stepping;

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
        lifetime.Release(this);
        if (!stepping)
        {
            CleanUp();
        }
    }

    // Runs what stands in its "finally".
    private void CleanUp() => host.RunSafely(owner, steps.Dispose);

    internal void Begin()
    {
        plannedTime = host.Now;
        Advance();
    }

    /// <summary>Goes on if it is due. Waits count from the planned moment, so that ten waits of 0.1 s take 1 s.</summary>
    internal void Continue()
    {
        while (!Done && IsDue())
        {
            plannedTime = wait.Kind == Wait.WaitKind.Seconds && wait.Seconds > 0 ? plannedTime + wait.Seconds : host.Now;
            Advance();
        }
    }

    private bool IsDue() => wait.Kind switch
    {
        Wait.WaitKind.Seconds when wait.Seconds > 0 => plannedTime + wait.Seconds <= host.Now + 1e-9,
        Wait.WaitKind.Until => host.FrameNumber > lastStepFrame && IsConditionMet(),
        _ => host.FrameNumber > lastStepFrame,
    };

    private bool IsConditionMet()
    {
        try
        {
            return wait.Condition!();
        }
        catch (Exception fault)
        {
            host.Report(owner, fault);
            Stop();
            return false;
        }
    }

    private void Advance()
    {
        lastStepFrame = host.FrameNumber;
        stepping = true;
        bool more = false;
        try
        {
            more = steps.MoveNext();
        }
        catch (Exception fault)
        {
            host.Report(owner, fault);
        }
        finally
        {
            stepping = false;
        }

        if (Done)
        {
            CleanUp(); // stopped itself in this step
        }
        else if (more)
        {
            wait = steps.Current;
        }
        else
        {
            Finish();
        }
    }
}

internal sealed class RoutineRunner
{
    private readonly List<Routine> running = [];

    public void Start(Routine routine)
    {
        running.Add(routine);
        routine.Begin();
    }

    public void Step()
    {
        int count = running.Count; // what starts in this frame has had its first step
        for (int i = 0; i < count; i++)
        {
            running[i].Continue();
        }

        running.RemoveAll(static routine => routine.Done);
    }
}
