namespace Korval.Engine;

/// <summary>
/// Plays named animations of a node, one at a time. Starting an animation stops the previous one and the tweens that it has
/// started. An animation can also be selected by setting a flag. If several flags are set, the one whose animation was added last
/// counts; if none is set, the first animation without a flag plays.
/// </summary>
public sealed class AnimationPlayer : Component
{
    private sealed record NamedAnimation(string Name, string? Flag, Func<Node, IEnumerator<Wait>> Steps);

    private readonly List<NamedAnimation> animations = [];
    private readonly HashSet<string> flags = [];
    private readonly List<Tween> tweens = [];
    private Routine? currentRoutine;
    // The number of calls of Stop. An animation ends when the number has changed since it started.
    private int stopCount;
    // The number of tweens that had been started before the current step; -1 while no step is running.
    private long tweenCountBeforeStep = -1;

    /// <summary>
    /// The name of the last animation that was started, even if it has ended. Empty before the first one and after
    /// <see cref="Stop"/>.
    /// </summary>
    public string Current { get; private set; } = "";

    /// <summary>Adds an animation.</summary>
    /// <param name="name">The name for <see cref="Play"/>.</param>
    /// <param name="steps">Creates the steps of the animation for the given node. They can be an endless loop.</param>
    /// <param name="flag">The flag that selects this animation; null if the animation is only played by name.</param>
    public AnimationPlayer Add(string name, Func<Node, IEnumerator<Wait>> steps, string? flag = null)
    {
        animations.Add(new(name, flag, steps));
        return this;
    }

    /// <summary>Plays an animation from its beginning, even if it is already playing.</summary>
    public void Play(string name)
    {
        NamedAnimation entry = animations.Find(entry => entry.Name == name) ?? throw new InvalidOperationException(
            $"'{Node.Path}' has no animation '{name}'. Its animations are: {string.Join(", ", animations.Select(entry => entry.Name))}.");
        Stop();
        Current = name;
        int stopCountAtStart = stopCount;
        Routine routine = UntilDestroyed.Run(RunUntilStopped(entry.Steps(Node), stopCountAtStart));
        if (stopCountAtStart == stopCount) // the first step can already have started another animation
        {
            currentRoutine = routine;
        }
    }

    /// <summary>Stops the current animation. The node keeps its current state.</summary>
    public void Stop()
    {
        stopCount++;
        RecordNewTweens();
        currentRoutine?.Stop();
        tweens.ForEach(static tween => tween.Cancel());
        tweens.Clear();
        Current = "";
    }

    /// <summary>Whether a flag is set. Changing a flag starts the animation that is now selected, unless it is already playing.</summary>
    public bool this[string flag]
    {
        get => flags.Contains(flag);
        set
        {
            if (value ? flags.Add(flag) : flags.Remove(flag))
            {
                NamedAnimation? selected = animations.FindLast(entry => entry.Flag != null && flags.Contains(entry.Flag))
                    ?? animations.Find(static entry => entry.Flag == null);
                if (selected == null)
                {
                    Stop();
                }
                else if (selected.Name != Current)
                {
                    Play(selected.Name);
                }
            }
        }
    }

    private IEnumerator<Wait> RunUntilStopped(IEnumerator<Wait> steps, int stopCountAtStart)
    {
        using (steps)
        {
            while (RunNextStep(steps) && stopCountAtStart == stopCount)
            {
                yield return steps.Current;
            }
        }
    }

    private bool RunNextStep(IEnumerator<Wait> steps)
    {
        tweenCountBeforeStep = Host.Tweens.StartedCount;
        try
        {
            return steps.MoveNext();
        }
        finally
        {
            RecordNewTweens();
        }
    }

    // Stores the tweens that the running step has started, so that Stop can cancel them.
    private void RecordNewTweens()
    {
        if (tweenCountBeforeStep >= 0)
        {
            tweens.RemoveAll(static tween => tween.Done);
            tweens.AddRange(Host.Tweens.GetStartedSince(tweenCountBeforeStep));
            tweenCountBeforeStep = -1;
        }
    }
}
