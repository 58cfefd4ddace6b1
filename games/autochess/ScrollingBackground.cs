using static Korval.Engine.Box;

namespace Korval.Games.AutoChess;

/// <summary>
/// A column of pictures that runs downwards as if it had no end: what leaves its window below comes in again above. They
/// are the children of its node, one below the other.
/// </summary>
internal sealed class ScrollingBackground : Component
{
    private const float SlowSpeed = 500, FastSpeed = 1000;

    private float speed;
    private double distance, end = double.MaxValue;

    /// <summary>Told when it begins to run, and when it ends.</summary>
    public Action<bool>? PlayingChanged { get; set; }

    /// <summary>Told whenever all pictures have come round, and how often they have by now.</summary>
    public Action<int>? LoopCompleted { get; set; }

    public bool IsPlaying { get; private set; }

    private float PictureHeight => Node.Children[0].Height;
    private float LoopHeight => PictureHeight * Node.Children.Count;

    /// <param name="box">Through which it is seen.</param>
    /// <param name="pictures">As many as fill it, and one more.</param>
    public static Node Make(string name, Box box, out ScrollingBackground scroller, params ReadOnlySpan<string> pictures)
    {
        Node node = new(name, box, scroller = new(), new ClipMask());
        for (int i = 0; i < pictures.Length; i++)
        {
            node.Add(Ui.Picture("picture", InParent(0, i * box.Width, box.Width, box.Width), pictures[i]));
        }

        return node;
    }

    public void Spin(bool fast = false)
    {
        speed = fast ? FastSpeed : SlowSpeed;
        Show(true);
    }

    /// <summary>All pictures come round so many times more, the present one among them. The last time they fall out, and none comes back.</summary>
    public void StopAfter(int loops) => end = (Math.Floor(distance / LoopHeight) + loops - 1) * LoopHeight;

    public void Stop()
    {
        (distance, end) = (0, double.MaxValue);
        Show(false);
    }

    protected override void OnUpdate(double seconds)
    {
        if (!IsPlaying)
        {
            return;
        }

        int rounds = (int)(distance / LoopHeight);
        distance += speed * seconds;
        for (int i = 0; i < Node.Children.Count; i++)
        {
            float below = (i + 1) * PictureHeight;
            Node.Children[i].DrawOffset = new(0, below - (float)((below + distance) % LoopHeight));
            Node.Children[i].Active = Math.Floor((below + distance) / LoopHeight) <= Math.Floor((below + end) / LoopHeight);
        }

        if (distance >= end + LoopHeight)
        {
            Stop();
        }
        else if ((int)(distance / LoopHeight) is int now && now > rounds)
        {
            LoopCompleted?.Invoke(now);
        }
    }

    protected override void OnDisable() => Stop();

    private void Show(bool isPlaying)
    {
        if (IsPlaying != isPlaying)
        {
            IsPlaying = isPlaying;
            PlayingChanged?.Invoke(isPlaying);
        }
    }
}
