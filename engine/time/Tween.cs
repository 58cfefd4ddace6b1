using System.Numerics;

namespace Korval.Engine;

/// <summary>Changes a value of a node over time. It ends when the node is destroyed.</summary>
public sealed class Tween
{
    private readonly Func<Action<float>> createSetter;
    private Action<float>? setter;
    private Action? onCompleted;
    private readonly double seconds, startTime;
    private Ease ease = Ease.QuadOut;
    private double delay;
    private int loops = 1;
    private bool backAndForth;
    private bool ignoresX, ignoresY;

    internal Tween(Node owner, string id, double seconds, Func<Action<float>> createSetter)
    {
        Owner = owner;
        Id = id;
        this.seconds = seconds;
        this.createSetter = createSetter;
        startTime = owner.Host.Now;
    }

    internal Node Owner { get; }
    internal string Id { get; }

    /// <summary>The number of this tween. All tweens are numbered in the order in which they are started, from 1.</summary>
    internal long StartNumber { get; set; }

    public bool Done { get; private set; }

    /// <summary>Changes the given settings and leaves the others unchanged.</summary>
    /// <param name="ease">The speed curve. The default is <see cref="Ease.QuadOut"/>.</param>
    /// <param name="delay">The time before the tween starts, in seconds. The start value is read after this delay.</param>
    /// <param name="loops">How many times the tween is played. Negative values repeat it endlessly.</param>
    /// <param name="backAndForth">Whether every second repetition runs backwards.</param>
    public Tween With(Ease? ease = null, double? delay = null, int? loops = null, bool? backAndForth = null)
    {
        this.ease = ease ?? this.ease;
        this.delay = delay ?? this.delay;
        this.loops = loops ?? this.loops;
        this.backAndForth = backAndForth ?? this.backAndForth;
        return this;
    }

    /// <summary>Adds a call that runs when the tween is complete, but not if it is cancelled.</summary>
    public Tween Then(Action call)
    {
        onCompleted += call;
        return this;
    }

    /// <summary>
    /// Cancels this tween if the id stands for the same value, such as the opacity; null stands for all values. If the id only stands for
    /// X or Y and this tween moves the node along both axes, the tween continues along the other axis.
    /// </summary>
    internal void CancelIfOverlapping(string? id)
    {
        if (id == null || id == Id || id == Tweens.PositionId && Id is Tweens.PositionXId or Tweens.PositionYId)
        {
            Cancel();
        }
        else if (Id == Tweens.PositionId && id is Tweens.PositionXId or Tweens.PositionYId)
        {
            ignoresX |= id == Tweens.PositionXId;
            ignoresY |= id == Tweens.PositionYId;
            Done |= ignoresX && ignoresY;
        }
    }

    /// <summary>Stops the tween at the current value, without calling the actions added with <see cref="Then"/>.</summary>
    public void Cancel() => Done = true;

    internal void Update(double now)
    {
        double elapsedSeconds = now - startTime - delay;
        if (elapsedSeconds < 0)
        {
            return;
        }

        double completedLoops = seconds > 0 ? elapsedSeconds / seconds : double.PositiveInfinity;
        if (loops >= 0 && completedLoops >= loops - 1e-6)
        {
            End();
            return;
        }

        int loopIndex = (int)Math.Min(completedLoops, int.MaxValue);
        float loopProgress = (float)(completedLoops - Math.Floor(completedLoops));
        ApplyProgress(ease.Evaluate(backAndForth && loopIndex % 2 == 1 ? 1 - loopProgress : loopProgress));
    }

    private void ApplyProgress(float progress)
    {
        setter ??= createSetter();
        if (!ignoresX && !ignoresY)
        {
            setter(progress);
            return;
        }

        Vector2 before = Owner.Position;
        setter(progress);
        Vector2 after = Owner.Position;
        Owner.Position = new(ignoresX ? before.X : after.X, ignoresY ? before.Y : after.Y);
    }

    private void End()
    {
        Done = true;
        ApplyProgress(backAndForth && loops % 2 == 0 ? 0 : 1);
        onCompleted?.Invoke();
    }
}
