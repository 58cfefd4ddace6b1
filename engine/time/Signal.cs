using System.Runtime.ExceptionServices;

namespace Korval.Engine;

/// <summary>An event. Listeners can be removed automatically at the end of a lifetime.</summary>
public sealed class Signal<T>
{
    private readonly List<Action<T>> listeners = [];

    public int ListenerCount => listeners.Count;

    /// <summary>Adds a listener that is never removed, for objects that live as long as the signal.</summary>
    public void Listen(Action<T> listener) => listeners.Add(listener);

    /// <summary>Adds a listener that is removed when the lifetime ends.</summary>
    public void Listen(Lifetime lifetime, Action<T> listener)
    {
        listeners.Add(listener);
        lifetime.AtEnd(() => listeners.Remove(listener));
    }

    public void Clear() => listeners.Clear();

    /// <summary>Calls all listeners. If some throw an exception, the first exception is thrown again after all have been called.</summary>
    public void Raise(T message)
    {
        Exception? firstError = null;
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
                    firstError ??= fault;
                }
            }
        }

        if (firstError != null)
        {
            ExceptionDispatchInfo.Throw(firstError);
        }
    }
}
