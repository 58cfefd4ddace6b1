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
    private RunningAnimation? lastStarted;

    /// <summary>
    /// The name of the last animation that was started, even if it has ended. Empty before the first one and after
    /// <see cref="Stop"/>.
    /// </summary>
    public string Current => lastStarted?.Name ?? "";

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
        lastStarted = new(name, Host.Tweens);
        lastStarted.Start(UntilDestroyed, entry.Steps(Node)); // the first step can already start another animation
    }

    /// <summary>Stops the current animation. The node keeps its current state.</summary>
    public void Stop()
    {
        lastStarted?.Stop();
        lastStarted = null;
    }

    /// <summary>Whether a flag is set. A change starts the animation that is now selected, unless it is <see cref="Current"/>.</summary>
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

    private sealed class RunningAnimation(string name, TweenList allTweens)
    {
        private readonly List<Tween> tweens = [];
        private Routine? routine;
        private bool isStopped;

        // The number of tweens that had been started before the current step; null while no step is running.
        private long? tweenCountBeforeStep;

        public string Name => name;

        public void Start(Lifetime lifetime, IEnumerator<Wait> steps) => routine = lifetime.Run(RunUntilStopped(steps));

        /// <summary>Ends the animation and the tweens that it has started. Can be called by one of its own steps.</summary>
        public void Stop()
        {
            isStopped = true;
            RecordNewTweens();
            routine?.Stop();
            tweens.ForEach(static tween => tween.Cancel());
        }

        private IEnumerator<Wait> RunUntilStopped(IEnumerator<Wait> steps)
        {
            using (steps)
            {
                while (RunNextStep(steps) && !isStopped)
                {
                    yield return steps.Current;
                }
            }
        }

        private bool RunNextStep(IEnumerator<Wait> steps)
        {
            tweenCountBeforeStep = allTweens.StartedCount;
            try
            {
                return steps.MoveNext();
            }
            finally
            {
                RecordNewTweens();
            }
        }

        private void RecordNewTweens()
        {
            if (tweenCountBeforeStep is { } startedCount)
            {
                tweens.RemoveAll(static tween => tween.Done);
                tweens.AddRange(allTweens.GetStartedSince(startedCount));
                tweenCountBeforeStep = null;
            }
        }
    }
}
