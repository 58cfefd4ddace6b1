namespace Korval.Engine;

/// <summary>Ends all that it holds, once, newest first.</summary>
public sealed class Lifetime
{
    private readonly Node owner;
    private readonly List<IDisposable> ownedItems = [];

    public Lifetime(Node owner) => this.owner = owner;

    public bool Ended { get; private set; }

    /// <summary>Starts a routine; its first step has run when this returns.</summary>
    public Routine Run(IEnumerator<Wait> steps)
    {
        Routine routine = new(owner, steps, this);
        AddItem(routine);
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
    public T Own<T>(T item) where T : IDisposable
    {
        AddItem(item);
        return item;
    }

    /// <summary>A last call when this lifetime ends.</summary>
    public void AtEnd(Action call) => AddItem(new DisposableAction(call));

    private void AddItem(IDisposable item)
    {
        if (Ended)
        {
            item.Dispose();
            throw new InvalidOperationException($"'{owner.Name}' has ended: nothing new can start in it.");
        }

        owner.Host.OwnedItemCount++;
        ownedItems.Add(item);
    }

    internal void Release(IDisposable item)
    {
        int at = ownedItems.LastIndexOf(item);
        if (at >= 0)
        {
            ownedItems.RemoveAt(at);
            owner.Host.OwnedItemCount--;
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
            host.OwnedItemCount--;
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
public sealed class DisposableAction(Action call) : IDisposable
{
    private Action? call = call;

    public void Dispose()
    {
        Action? last = call;
        call = null;
        last?.Invoke();
    }
}
