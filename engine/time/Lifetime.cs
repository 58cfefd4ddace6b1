namespace Korval.Engine;

/// <summary>Owns routines, subscriptions and other items, and disposes them when it ends, the newest first.</summary>
public sealed class Lifetime
{
    private readonly Node owner;
    private readonly List<IDisposable> ownedItems = [];

    public Lifetime(Node owner) => this.owner = owner;

    public bool Ended { get; private set; }

    /// <summary>Starts a routine. Its first step runs before this method returns.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        Routine routine = new(owner, steps, this);
        AddItem(routine);
        owner.Host.Routines.Start(routine);
        return routine;
    }

    /// <summary>Calls an action once, after a delay. Time for which the computer was suspended does not count.</summary>
    public Routine After(double seconds, Action call)
    {
        return Run(Steps());

        IEnumerator<Wait> Steps()
        {
            yield return seconds;
            call();
        }
    }

    /// <summary>Calls an action repeatedly, at a regular interval. Time for which the computer was suspended does not count.</summary>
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

    /// <summary>Disposes an item, such as a subscription, a sound or a picture, when this lifetime ends.</summary>
    public T Own<T>(T item) where T : IDisposable
    {
        AddItem(item);
        return item;
    }

    /// <summary>Calls an action when this lifetime ends.</summary>
    public void AtEnd(Action call) => AddItem(new DisposableAction(call));

    private void AddItem(IDisposable item)
    {
        if (Ended)
        {
            item.Dispose();
            throw new InvalidOperationException($"The lifetime of '{owner.Name}' has ended, so nothing can be added to it.");
        }

        owner.Host.OwnedObjectCount++;
        ownedItems.Add(item);
    }

    // Removes an item without disposing it.
    internal void RemoveItem(IDisposable item)
    {
        int index = ownedItems.LastIndexOf(item);
        if (index >= 0)
        {
            ownedItems.RemoveAt(index);
            owner.Host.OwnedObjectCount--;
        }
    }

    internal void End()
    {
        Host host = owner.Host;
        Ended = true;
        while (ownedItems.Count > 0)
        {
            IDisposable newest = ownedItems[^1];
            ownedItems.RemoveAt(ownedItems.Count - 1);
            host.OwnedObjectCount--;
            try
            {
                newest.Dispose();
            }
            catch (Exception fault)
            {
                host.ReportError(owner, fault);
            }
        }
    }
}

/// <summary>Calls an action when it is disposed for the first time.</summary>
public sealed class DisposableAction(Action call) : IDisposable
{
    private Action? call = call;

    public void Dispose()
    {
        Action? pendingCall = call;
        call = null;
        pendingCall?.Invoke();
    }
}
