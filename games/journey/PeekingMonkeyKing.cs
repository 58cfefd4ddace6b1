using static Korval.Engine.Box;

namespace Korval.Games.Journey;

/// <summary>The monkey king, who rises behind the top edge of a panel shortly after the panel has opened.</summary>
internal sealed class PeekingMonkeyKing : Component
{
    private const double DelaySeconds = 0.2, RiseSeconds = 0.25;

    private Node king = null!;

    public static Node MakeNode(Box box)
    {
        PeekingMonkeyKing figure = new();
        return new("king", box, new ClipMask(), figure, Ui.Picture("picture", FillParent, "journey/king-peeks").AssignTo(out figure.king));
    }

    protected override void OnEnable()
    {
        king.DrawOffset = new(0, -Node.Height);
        king.AnimateDrawOffset(default, RiseSeconds).With(Ease.CubicOut, delay: DelaySeconds);
    }
}
