using System.Runtime.ExceptionServices;

namespace Korval.Engine;

/// <summary>An event whose listeners leave with their owner.</summary>
public sealed class Signal<T>
{
    private readonly List<Action<T>> listeners = [];

    public int ListenerCount => listeners.Count;

    /// <summary>For whoever lives as long as the signal does.</summary>
    public void Listen(Action<T> listener) => listeners.Add(listener);

    public void Listen(Lifetime lifetime, Action<T> listener)
    {
        listeners.Add(listener);
        lifetime.AtEnd(() => listeners.Remove(listener));
    }

    public void Clear() => listeners.Clear();

    /// <summary>Tells all of them; an error of one is thrown when the others have heard it too.</summary>
    public void Raise(T message)
    {
        Exception? first = null;
        foreach (Action<T> listener in listeners.ToArray())
        {
            if (listeners.Contains(listener))
            {
                try
                {
                    listener(message);
                }
                catch (Exception fault)
                {
                    first ??= fault;
                }
            }
        }

        if (first != null)
        {
            ExceptionDispatchInfo.Throw(first);
        }
    }
}
