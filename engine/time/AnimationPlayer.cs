namespace Korval.Engine;

/// <summary>
/// Named animations of a node, one at a time: playing one ends the one before it, with the tweens that it started. Flags
/// can choose: of those whose flag is set the last one added plays, without any the one that has no flag and came first.
/// </summary>
public sealed class AnimationPlayer : Component
{
    private sealed record NamedAnimation(string Name, string? Flag, Func<Node, IEnumerator<Wait>> Steps);

    private readonly List<NamedAnimation> entries = [];
    private readonly HashSet<string> flags = [];
    private readonly List<Tween> tweens = [];
    private Routine? currentRoutine;
    private int stopCount;
    private long mark = -1;

    /// <summary>The animation that played last, also after its end; empty before the first one and after a stop.</summary>
    public string Current { get; private set; } = "";

    /// <param name="name">For <see cref="Play"/>.</param>
    /// <param name="steps">Gets the node. A loop never ends by itself.</param>
    /// <param name="flag">Plays while this flag is set.</param>
    public AnimationPlayer Add(string name, Func<Node, IEnumerator<Wait>> steps, string? flag = null)
    {
        entries.Add(new(name, flag, steps));
        return this;
    }

    /// <summary>From its beginning, also when it is playing already.</summary>
    public void Play(string name)
    {
        NamedAnimation entry = entries.Find(entry => entry.Name == name) ?? throw new InvalidOperationException(
            $"No animation '{name}' on '{Node.Path}'. It has: {string.Join(", ", entries.Select(entry => entry.Name))}.");
        Stop();
        Current = name;
        int ownPlayNumber = stopCount;
        Routine started = UntilDestroyed.Run(RunUntilStopped(entry.Steps(Node), ownPlayNumber));
        if (ownPlayNumber == stopCount) // its first step can have played another one
        {
            currentRoutine = started;
        }
    }

    /// <summary>Everything stays where it is.</summary>
    public void Stop()
    {
        stopCount++;
        RecordNewTweens();
        currentRoutine?.Stop();
        tweens.ForEach(static tween => tween.Cancel());
        tweens.Clear();
        Current = "";
    }

    public bool this[string flag]
    {
        get => flags.Contains(flag);
        set
        {
            if (value ? flags.Add(flag) : flags.Remove(flag))
            {
                NamedAnimation? chosen = entries.FindLast(entry => entry.Flag != null && flags.Contains(entry.Flag)) ?? entries.Find(static entry => entry.Flag == null);
                if (chosen == null)
                {
                    Stop();
                }
                else if (chosen.Name != Current)
                {
                    Play(chosen.Name);
                }
            }
        }
    }

    private IEnumerator<Wait> RunUntilStopped(IEnumerator<Wait> steps, int ownPlayNumber)
    {
        using (steps)
        {
            while (Step(steps) && ownPlayNumber == stopCount)
            {
                yield return steps.Current;
            }
        }
    }

    private bool Step(IEnumerator<Wait> steps)
    {
        mark = Host.Tweens.StartedCount;
        try
        {
            return steps.MoveNext();
        }
        finally
        {
            RecordNewTweens();
        }
    }

    // Those that the present step has started.
    private void RecordNewTweens()
    {
        if (mark >= 0)
        {
            tweens.RemoveAll(static tween => tween.Done);
            tweens.AddRange(Host.Tweens.StartedSince(mark));
            mark = -1;
        }
    }
}
