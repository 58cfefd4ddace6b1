using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>The dragon around the machine. It watches the reels and celebrates the player's wins.</summary>
internal sealed class DragonFigure : Component
{
    private const string CalmPicture = "pearls/dragon-head", CheeringPicture = "pearls/dragon-head-glad";
    private const float LeanDegrees = 4, HiddenOffset = -760;
    private const double DiveSeconds = 0.3, RiseSeconds = 0.4, NodSeconds = 0.3;

    private Node hand = null!, tail = null!, head = null!;
    private bool hasDived;

    public Node MakeNode()
    {
        Node body = Ui.Group("dragon", FillParent, this,
            Ui.Picture("hand", OnCanvas(1410, 416, 254, 220), "pearls/dragon-hand").AssignTo(out hand),
            Ui.Picture("neck", OnCanvas(1270, 290, 436, 520), "pearls/dragon-neck"),
            Ui.Picture("tail", OnCanvas(0, 330, 346, 470), "pearls/dragon-tail").AssignTo(out tail),
            Ui.Picture("head", AroundPointOnCanvas(1566, 262, 130), CalmPicture).AssignTo(out head));

        // The tail swings around the point at which it disappears behind the cabinet.
        tail.ChangePivotInPlace(() => tail.Pivot = new(330 / 346f, 200 / 470f));
        return body;
    }

    protected override void OnEnable()
    {
        hand.AnimateDrawOffset(new(0, -6), 1.5).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        tail.Animate("wags", -1.5f, 1.5f, 2, angle => tail.Rotation = angle).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    /// <summary>Called when a reel has stopped. The dragon leans towards the machine while only the last reel spins.</summary>
    public void OnReelStopped(int reel)
    {
        if (reel >= 3)
        {
            TurnHead(reel == 3 ? 1 : 0);
        }
    }

    /// <summary>Turns the dragon's head.</summary>
    /// <param name="direction">From -1, the end of the machine next to the dragon, to 1, the far end of the machine.</param>
    public void TurnHead(float direction) => head.RotateTo(direction * LeanDegrees, 0.2);

    /// <summary>Turns the head without an animation, to follow a moving object. The values are those of <see cref="TurnHead"/>.</summary>
    public float HeadDirection { set => head.Rotation = value * LeanDegrees; }

    public void StartCheering()
    {
        head.Get<Picture>().Name = CheeringPicture;
        head.AnimateDrawOffset(new(0, -10), NodSeconds / 2).With(Ease.QuadInOut, loops: 4, backAndForth: true);
    }

    /// <summary>
    /// Moves the dragon down until it is below the screen. The board for the jackpot then shows the dragon in another pose.
    /// </summary>
    public Tween Dive()
    {
        hasDived = true;
        return Node.AnimateDrawOffset(new(0, HiddenOffset), DiveSeconds).With(Ease.CubicIn);
    }

    public void ReturnToNormalPose()
    {
        head.Get<Picture>().Name = CalmPicture;
        TurnHead(0);
        if (hasDived)
        {
            hasDived = false;
            Node.AnimateDrawOffset(Vector2.Zero, RiseSeconds).With(Ease.BackOut);
        }
    }
}
