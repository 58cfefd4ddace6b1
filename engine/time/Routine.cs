namespace Korval.Engine;

/// <summary>Steps that run on the main thread, with waits between them.</summary>
public sealed class Routine : IDisposable
{
    private readonly Node owner;
    private readonly Host host;
    private readonly IEnumerator<Wait> steps;
    private readonly Lifetime holder;
    private Wait wait;
    private double planned;
    private long frame;
    private bool stepping;

    internal Routine(Node owner, IEnumerator<Wait> steps, Lifetime holder)
    {
        this.owner = owner;
        host = owner.Host;
        this.steps = steps;
        this.holder = holder;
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
        holder.Release(this);
        if (!stepping)
        {
            CleanUp();
        }
    }

    // Runs what stands in its "finally".
    private void CleanUp() => host.Guard(owner, steps.Dispose);

    internal void Begin()
    {
        planned = host.Now;
        Advance();
    }

    /// <summary>Goes on if it is due. Waits count from the planned moment, so that ten waits of 0.1 s take 1 s.</summary>
    internal void Continue()
    {
        while (!Done && IsDue())
        {
            planned = wait.For == Wait.Kind.Seconds && wait.Time > 0 ? planned + wait.Time : host.Now;
            Advance();
        }
    }

    private bool IsDue() => wait.For switch
    {
        Wait.Kind.Seconds when wait.Time > 0 => planned + wait.Time <= host.Now + 1e-9,
        Wait.Kind.Until => host.Frame > frame && Holds(),
        _ => host.Frame > frame,
    };

    private bool Holds()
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
        frame = host.Frame;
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

internal sealed class Routines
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
