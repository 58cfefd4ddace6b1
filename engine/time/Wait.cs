using System.Runtime.ExceptionServices;

namespace Korval.Engine;

/// <summary>The time or condition for which a routine waits before its next step. The default value waits for the next frame.</summary>
public readonly struct Wait
{
    internal enum WaitKind { Frame, Seconds, Condition }

    internal WaitKind Kind { get; private init; }
    internal double Seconds { get; private init; }
    internal Func<bool>? Condition { get; private init; }

    public static readonly Wait NextFrame;

    /// <summary>Waits until a condition is true. The condition is checked once per frame.</summary>
    public static Wait Until(Func<bool> condition) => new() { Kind = WaitKind.Condition, Condition = condition };

    public static implicit operator Wait(double seconds) => new() { Kind = WaitKind.Seconds, Seconds = seconds };
    public static implicit operator Wait(Routine routine) => Until(() => routine.Done);
    public static implicit operator Wait(Tween tween) => Until(() => tween.Done);

    /// <summary>Waits for a task. If the task fails, the routine ends with its exception.</summary>
    public static implicit operator Wait(Task task) => Until(() =>
    {
        if (task.IsFaulted)
        {
            ExceptionDispatchInfo.Throw(task.Exception.InnerException ?? task.Exception);
        }

        return task.IsCompleted;
    });
}
