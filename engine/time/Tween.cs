using System.Numerics;

namespace Korval.Engine;

/// <summary>A value on its way. It belongs to a node and ends with it.</summary>
public sealed class Tween
{
    private readonly Func<Action<float>> createSetter;
    private Action<float>? setter;
    private Action? onCompleted;
    private readonly double start;
    private double delay;
    private int loops = 1;
    private bool backAndForth;
    private bool ignoresX, ignoresY;

    internal Tween(Node owner, string id, double seconds, Func<Action<float>> createSetter)
    {
        Owner = owner;
        Id = id;
        Seconds = seconds;
        this.createSetter = createSetter;
        start = owner.Host.Now;
    }

    internal Node Owner { get; }
    internal string Id { get; }
    internal double Seconds { get; }
    internal Ease Ease { get; private set; } = Ease.QuadOut;

    /// <summary>Counts all starts.</summary>
    internal long StartNumber { get; set; }

    public bool Done { get; private set; }

    /// <summary>Changes what is named; the rest stays as it is.</summary>
    /// <param name="ease">How it speeds up and slows down; at first <see cref="Ease.QuadOut"/>.</param>
    /// <param name="delay">Game seconds before it starts from the value that it finds then.</param>
    /// <param name="loops">How often; below 0 endless.</param>
    /// <param name="backAndForth">Every second time the way back.</param>
    public Tween With(Ease? ease = null, double? delay = null, int? loops = null, bool? backAndForth = null)
    {
        (Ease, this.delay, this.loops, this.backAndForth) = (ease ?? Ease, delay ?? this.delay, loops ?? this.loops, backAndForth ?? this.backAndForth);
        return this;
    }

    /// <summary>One more call after the end, not after a cancel.</summary>
    public Tween Then(Action call)
    {
        onCompleted += call;
        return this;
    }

    /// <summary>Another movement takes over what an id stands for: all of this one, or one axis of a place.</summary>
    internal void GiveWayTo(string? id)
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

    /// <summary>Stays where it is; no end call.</summary>
    public void Cancel() => Done = true;

    internal void Step(double now)
    {
        double passed = now - start - delay;
        if (passed < 0)
        {
            return;
        }

        double rounds = Seconds > 0 ? passed / Seconds : double.PositiveInfinity;
        if (loops >= 0 && rounds >= loops - 1e-6)
        {
            End();
            return;
        }

        int round = (int)Math.Min(rounds, int.MaxValue);
        float share = (float)(rounds - Math.Floor(rounds));
        ApplyProgress(Ease.Evaluate(backAndForth && round % 2 == 1 ? 1 - share : share));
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

internal sealed class TweenList(Host host)
{
    private readonly List<Tween> running = [];
    private bool stepping;

    public int Count => running.Count(tween => !tween.Done);

    /// <summary>How many have been started so far.</summary>
    public long StartedCount { get; private set; }

    public IEnumerable<Tween> StartedSince(long mark) => running.Where(tween => tween.StartNumber > mark);

    public Tween Add(Tween tween)
    {
        if (Stop(tween.Owner, tween.Id) && !stepping)
        {
            running.RemoveAll(static tween => tween.Done); // many can replace each other in one frame
        }

        running.Add(tween);
        tween.StartNumber = ++StartedCount;
        return tween;
    }

    /// <summary>Says whether there was something to stop.</summary>
    public bool Stop(Node owner, string? id)
    {
        bool any = false;
        for (int i = 0; i < running.Count; i++)
        {
            Tween tween = running[i];
            if (tween.Owner == owner && !tween.Done)
            {
                tween.GiveWayTo(id);
                any |= tween.Done;
            }
        }

        return any;
    }

    public void StopAll(Node owner) => Stop(owner, null);

    /// <summary>All at or below a node.</summary>
    public IEnumerable<Tween> FindInSubtree(Node node) => running.Where(tween =>
    {
        for (Node? at = tween.Owner; at != null; at = at.Parent)
        {
            if (at == node)
            {
                return !tween.Done;
            }
        }

        return false;
    });

    // In the order in which they were started: so run their end calls.
    public void Step()
    {
        stepping = true;
        int count = running.Count;
        for (int i = 0; i < count; i++)
        {
            Tween tween = running[i];
            if (!tween.Done)
            {
                try
                {
                    tween.Step(host.Now);
                }
                catch (Exception fault)
                {
                    tween.Cancel();
                    host.Report(tween.Owner, fault);
                }
            }
        }

        stepping = false;
        running.RemoveAll(static tween => tween.Done);
    }
}
