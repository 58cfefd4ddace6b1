namespace Korval.Engine;

/// <summary>A value on its way. It belongs to a node and ends with it.</summary>
public sealed class Tween
{
    private readonly Func<Action<float>> begin;
    private Action<float>? set;
    private Action? then;
    private double start;
    private double delay;
    private int loops = 1;
    private bool backAndForth;

    internal Tween(Node owner, string id, double seconds, Func<Action<float>> begin)
    {
        Owner = owner;
        Id = id;
        Seconds = seconds;
        this.begin = begin;
        start = owner.Host.Now;
    }

    internal Node Owner { get; }
    internal string Id { get; }
    internal double Seconds { get; }
    internal Ease Ease { get; private set; } = Ease.QuadOut;

    public bool Done { get; private set; }

    /// <param name="ease">How it speeds up and slows down.</param>
    /// <param name="delay">Game seconds before it starts from the value that it finds then.</param>
    /// <param name="loops">How often; below 0 endless.</param>
    /// <param name="backAndForth">Every second time the way back.</param>
    public Tween With(Ease ease = Ease.QuadOut, double delay = 0, int loops = 1, bool backAndForth = false)
    {
        (Ease, this.delay, this.loops, this.backAndForth) = (ease, delay, loops, backAndForth);
        return this;
    }

    /// <summary>One more call after the end, not after a cancel.</summary>
    public Tween Then(Action call)
    {
        then += call;
        return this;
    }

    /// <summary>Starts again from the beginning, with its delay.</summary>
    public void Restart()
    {
        start = Owner.Host.Now;
        if (Done)
        {
            Done = false;
            Owner.Host.Tweens.Add(this);
        }
    }

    /// <summary>To the end value at once, then the end calls.</summary>
    public void Finish()
    {
        if (!Done)
        {
            End();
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

        set ??= begin();
        int round = (int)Math.Min(rounds, int.MaxValue);
        float share = (float)(rounds - Math.Floor(rounds));
        set(Ease.At(backAndForth && round % 2 == 1 ? 1 - share : share));
    }

    private void End()
    {
        Done = true;
        set ??= begin();
        set(backAndForth && loops % 2 == 0 ? 0 : 1);
        then?.Invoke();
    }
}

internal sealed class TweenList(Host host)
{
    private readonly List<Tween> running = [];

    public int Count => running.Count(tween => !tween.Done);

    /// <summary>A place in the order of starting, good until the next frame.</summary>
    public int Mark => running.Count;

    public List<Tween> Since(int mark) => running[mark..];

    public Tween Add(Tween tween)
    {
        Stop(tween.Owner, tween.Id);
        running.Add(tween);
        return tween;
    }

    public void Stop(Node owner, string? id)
    {
        for (int i = 0; i < running.Count; i++)
        {
            if (running[i].Owner == owner && (id == null || running[i].Id == id))
            {
                running[i].Cancel();
            }
        }
    }

    public void Forget(Node owner) => Stop(owner, null);

    /// <summary>All at or below a node.</summary>
    public IEnumerable<Tween> Below(Node node) => running.Where(tween =>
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

        running.RemoveAll(static tween => tween.Done);
    }
}
