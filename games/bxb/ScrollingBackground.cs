using static Korval.Engine.Box;

namespace Korval.Games.Bxb;

/// <summary>
/// A column of pictures that runs downwards as if it had no end: what leaves its window below comes in again above. In the
/// end they fall out of it. They are the children of its node, one below the other.
/// </summary>
internal sealed class ScrollingBackground : Component
{
    private const float Slow = 500, Quick = 1000;

    private const int Twice = 2;

    private float speed;
    private double way, end;

    /// <summary>Told when it begins to run, and when it ends.</summary>
    public Action<bool>? Changed { get; set; }

    /// <summary>Told once in each run, when all pictures have come round twice.</summary>
    public Action? CameRoundTwice { get; set; }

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

    /// <param name="loops">When all pictures have come round so many times, none comes back any more.</param>
    public void Spin(bool fast, int loops)
    {
        (speed, way, end) = (fast ? Quick : Slow, 0, loops * Round);
        Show(true);
    }

    public void Stop() => Show(false);

    protected override void OnUpdate(double seconds)
    {
        if (!IsPlaying)
        {
            return;
        }

        bool isFirst = way < Twice * Round;
        way += speed * seconds;
        double looped = Math.Min(way, end), fallen = way - looped;
        for (int i = 0; i < Node.Children.Count; i++)
        {
            float below = (i + 1) * Step;
            Node.Children[i].Lift = new(0, below - (float)((below + looped) % Round + fallen));
        }

        if (isFirst && way >= Twice * Round)
        {
            CameRoundTwice?.Invoke();
        }

        if (fallen >= Round)
        {
            Stop();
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
