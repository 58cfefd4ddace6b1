using static Korval.Engine.Box;

namespace Korval.Games.AutoChess;

/// <summary>
/// A column of pictures that runs downwards as if it had no end: what leaves its window below comes in again above. They
/// are the children of its node, one below the other.
/// </summary>
internal sealed class ScrollingBackground : Component
{
    private const float Slow = 500, Quick = 1000;

    private float speed;
    private double way, end = double.MaxValue;

    /// <summary>Told when it begins to run, and when it ends.</summary>
    public Action<bool>? Changed { get; set; }

    /// <summary>Told whenever all pictures have come round, and how often they have by now.</summary>
    public Action<int>? Rounded { get; set; }

    public bool IsPlaying { get; private set; }

    private float Step => Node.Children[0].Height;
    private float Round => Step * Node.Children.Count;

    /// <param name="box">Through which it is seen.</param>
    /// <param name="pictures">As many as fill it, and one more.</param>
    public static Node Make(string name, Box box, out ScrollingBackground scroller, params ReadOnlySpan<string> pictures)
    {
        Node node = new(name, box, scroller = new(), new Clip());
        for (int i = 0; i < pictures.Length; i++)
        {
            node.Add(Ui.Picture("picture", In(0, i * box.Width, box.Width, box.Width), pictures[i]));
        }

        return node;
    }

    public void Spin(bool fast = false)
    {
        speed = fast ? Quick : Slow;
        Show(true);
    }

    /// <summary>All pictures come round so many times more, the present one among them. The last time they fall out, and none comes back.</summary>
    public void StopAfter(int loops) => end = (Math.Floor(way / Round) + loops - 1) * Round;

    public void Stop()
    {
        (way, end) = (0, double.MaxValue);
        Show(false);
    }

    protected override void OnUpdate(double seconds)
    {
        if (!IsPlaying)
        {
            return;
        }

        int rounds = (int)(way / Round);
        way += speed * seconds;
        for (int i = 0; i < Node.Children.Count; i++)
        {
            float below = (i + 1) * Step;
            Node.Children[i].Lift = new(0, below - (float)((below + way) % Round));
            Node.Children[i].Active = Math.Floor((below + way) / Round) <= Math.Floor((below + end) / Round);
        }

        if (way >= end + Round)
        {
            Stop();
        }
        else if ((int)(way / Round) is int now && now > rounds)
        {
            Rounded?.Invoke(now);
        }
    }

    protected override void OnDisable() => Stop();

    private void Show(bool plays)
    {
        if (IsPlaying != plays)
        {
            IsPlaying = plays;
            Changed?.Invoke(plays);
        }
    }
}
