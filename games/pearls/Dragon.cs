using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls;

/// <summary>He lies round the machine with his pearl, watches the reels and is glad with the player.</summary>
internal sealed class Dragon : Component
{
    private const string Calm = "pearls/dragon-head", Glad = "pearls/dragon-head-glad";
    private const float Leans = 4, Deep = -760;
    private const double Dives = 0.3, Rises = 0.4, Nods = 0.3;

    private Node hand = null!, tail = null!, head = null!;
    private bool dived;

    private Dragon() { }

    public static Node Make(out Dragon dragon)
    {
        Dragon made = dragon = new();
        Node body = Ui.Group("dragon", All, made,
            Ui.Picture("hand", On(1410, 416, 254, 220), "pearls/dragon-hand").As(out made.hand),
            Ui.Picture("neck", On(1270, 290, 436, 520), "pearls/dragon-neck"),
            Ui.Picture("tail", On(0, 330, 346, 470), "pearls/dragon-tail").As(out made.tail),
            Ui.Picture("head", OnDisc(1566, 262, 130), Calm).As(out made.head));
        made.tail.KeepPlace(() => made.tail.Pivot = new(330 / 346f, 200 / 470f)); // there it goes in behind the cabinet
        return body;
    }

    protected override void OnEnable()
    {
        hand.LiftTo(new(0, -6), 1.5).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        tail.Animate("wags", -1.5f, 1.5f, 2, angle => tail.Rotation = angle).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    /// <summary>A reel rests; before the last one he leans over.</summary>
    public void Follow(int reel)
    {
        if (reel >= 3)
        {
            LookAt(reel == 3 ? 1 : 0);
        }
    }

    /// <param name="side">From 1, the far end of the machine, to -1.</param>
    public void LookAt(float side) => head.RotateTo(side * Leans, 0.2);

    /// <summary>The same at once, for what he follows with his eyes.</summary>
    public float Leaning { set => head.Rotation = value * Leans; }

    public void Cheer()
    {
        head.Get<Picture>().Name = Glad;
        head.LiftTo(new(0, -10), Nods / 2).With(Ease.QuadInOut, loops: 4, backAndForth: true);
    }

    /// <summary>He lets go of the machine, to come up elsewhere.</summary>
    public Tween Dive()
    {
        dived = true;
        return Node.LiftTo(new(0, Deep), Dives).With(Ease.CubicIn);
    }

    public void ComeBack()
    {
        head.Get<Picture>().Name = Calm;
        LookAt(0);
        if (dived)
        {
            dived = false;
            Node.LiftTo(Vector2.Zero, Rises).With(Ease.BackOut);
        }
    }
}
