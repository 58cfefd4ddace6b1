using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>The king comes up behind the edge of a window, a moment after it has opened, and holds on to it.</summary>
internal sealed class PeekingKingFigure : Component
{
    private const double DelaySeconds = 0.2, RiseSeconds = 0.25;

    private Node king = null!;

    public static Node Make(Box box)
    {
        PeekingKingFigure peeking = new();
        return new("king", box, new ClipMask(), peeking, Ui.Picture("picture", FillParent, "journey/king-peeks").AssignTo(out peeking.king));
    }

    protected override void OnEnable()
    {
        king.DrawOffset = new(0, -Node.Height);
        king.OffsetTo(default, RiseSeconds).With(Ease.CubicOut, delay: DelaySeconds);
    }
}
