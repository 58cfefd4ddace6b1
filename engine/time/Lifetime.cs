namespace Korval.Engine;

/// <summary>Ends all that it holds, once, newest first.</summary>
public sealed class Lifetime
{
    private readonly Node owner;
    private readonly List<IDisposable> held = [];

    public Lifetime(Node owner) => this.owner = owner;

    public bool Ended { get; private set; }

    /// <summary>Starts a routine; its first step has run when this returns.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        Routine routine = new(owner, steps, this);
        Hold(routine);
        owner.Host.Routines.Start(routine);
        return routine;
    }

    /// <summary>Calls once after so many game seconds.</summary>
    public Routine After(double seconds, Action call)
    {
        return Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return seconds;
            call();
        }
    }

    /// <summary>Calls again and again, so many game seconds apart.</summary>
    public Routine Every(double seconds, Action call)
    {
        return Run(Steps());

        IEnumerator<Wait> Steps()
        {
            while (true)
            {
                yield return seconds;
                call();
            }
        }
    }

    /// <summary>A thing that ends with this lifetime: a subscription, a sound, a picture.</summary>
    public T Own<T>(T thing) where T : IDisposable
    {
        Hold(thing);
        return thing;
    }

    /// <summary>A last call when this lifetime ends.</summary>
    public void AtEnd(Action call) => Hold(new Ending(call));

    private void Hold(IDisposable thing)
    {
        if (Ended)
        {
            thing.Dispose();
            throw new InvalidOperationException($"'{owner.Name}' has ended: nothing new can start in it.");
        }

        owner.Host.Held++;
        held.Add(thing);
    }

    internal void Release(IDisposable thing)
    {
        int at = held.LastIndexOf(thing);
        if (at >= 0)
        {
            held.RemoveAt(at);
            owner.Host.Held--;
        }
    }

    internal void End()
    {
        Host host = owner.Host;
        Ended = true;
        while (held.Count > 0)
        {
            IDisposable newest = held[^1];
            held.RemoveAt(held.Count - 1);
            host.Held--;
            try
            {
                newest.Dispose();
            }
            catch (Exception fault)
            {
                host.Report(owner, fault);
            }
        }
    }
}

/// <summary>Runs a call when it is disposed, once.</summary>
public sealed class Ending(Action call) : IDisposable
{
    private Action? call = call;

    public void Dispose()
    {
        Action? last = call;
        call = null;
        last?.Invoke();
    }
}
