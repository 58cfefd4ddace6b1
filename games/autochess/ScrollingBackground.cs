using static Korval.Engine.Box;

namespace Korval.Games.AutoChess;

/// <summary>
/// A column of pictures that scrolls down endlessly: a picture that leaves the column at the bottom enters again at the
/// top. The pictures are the children of this component's node, one below the other.
/// </summary>
internal sealed class ScrollingBackground : Component
{
    private const float SlowSpeed = 500, FastSpeed = 1000;

    private float speed;
    private double scrolledDistance, lastLoopStartDistance = double.MaxValue;

    /// <summary>Called with true when the column starts to scroll, and with false when it stops.</summary>
    public Action<bool>? PlayingChanged { get; set; }

    /// <summary>Called each time all pictures have passed once, with the number of loops since the start.</summary>
    public Action<int>? LoopCompleted { get; set; }

    public bool IsPlaying { get; private set; }

    private float PictureHeight => Node.Children[0].Height;
    private float LoopHeight => PictureHeight * Node.Children.Count;

    /// <param name="box">The visible part of the column.</param>
    /// <param name="pictures">The pictures from top to bottom: one more than the box can show.</param>
    public static Node MakeNode(string name, Box box, out ScrollingBackground scroller, params ReadOnlySpan<string> pictures)
    {
        scroller = new();
        Node node = new(name, box, scroller, new ClipMask());
        for (int i = 0; i < pictures.Length; i++)
        {
            node.Add(Ui.Picture("picture", InParent(0, i * box.Width, box.Width, box.Width), pictures[i]));
        }

        return node;
    }

    public void Spin(bool fast = false)
    {
        speed = fast ? FastSpeed : SlowSpeed;
        SetPlaying(true);
    }

    /// <summary>
    /// Stops after the given number of loops, including the current one. In the last loop, pictures that leave at the bottom do
    /// not enter again.
    /// </summary>
    public void StopAfter(int loops) => lastLoopStartDistance = (Math.Floor(scrolledDistance / LoopHeight) + loops - 1) * LoopHeight;

    public void Stop()
    {
        scrolledDistance = 0;
        lastLoopStartDistance = double.MaxValue;
        SetPlaying(false);
    }

    protected override void OnUpdate(double seconds)
    {
        if (!IsPlaying)
        {
            return;
        }

        int loopsBefore = (int)(scrolledDistance / LoopHeight);
        scrolledDistance += speed * seconds;
        for (int i = 0; i < Node.Children.Count; i++)
        {
            float pictureBottom = (i + 1) * PictureHeight;
            float visibleBottom = (float)((pictureBottom + scrolledDistance) % LoopHeight);
            Node.Children[i].DrawOffset = new(0, pictureBottom - visibleBottom);
            double exitCount = Math.Floor((pictureBottom + scrolledDistance) / LoopHeight);
            double maxExitCount = Math.Floor((pictureBottom + lastLoopStartDistance) / LoopHeight);
            Node.Children[i].Active = exitCount <= maxExitCount;

            // The pictures fade in and out at the ends of the column.
            float centre = visibleBottom - PictureHeight / 2;
            Node.Children[i].Alpha = Math.Clamp(Math.Min(centre, Node.Height - centre) / PictureHeight, 0, 1);
        }

        if (scrolledDistance >= lastLoopStartDistance + LoopHeight)
        {
            Stop();
        }
        else if ((int)(scrolledDistance / LoopHeight) is int loopCount && loopCount > loopsBefore)
        {
            LoopCompleted?.Invoke(loopCount);
        }
    }

    protected override void OnDisable() => Stop();

    private void SetPlaying(bool isPlaying)
    {
        if (IsPlaying != isPlaying)
        {
            IsPlaying = isPlaying;
            PlayingChanged?.Invoke(isPlaying);
        }
    }
}
