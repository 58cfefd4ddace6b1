using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>
/// The weighing scale that is shown while the dealer can sell a gate. It tips to the gate (even or odd) that could cost the dealer more.
/// </summary>
internal sealed class WeighingScale : Component
{
    private const float ArmLength = 108, MaxTilt = 14, MinTilt = 3;
    private readonly Node[] pans = new Node[2], manyChips = new Node[2], fewChips = new Node[2]; // indexed by Gate.Even and Gate.Odd
    private Node beam = null!;
    private Spotlight spotlight = null!;
    private float tilt;

    public Node[] MakeNodes() =>
    [
        Spotlight.MakeNode("weighing").AssignTo(out spotlight),
        new Node("scale", OnCanvas(732, 464, 240, 240), this,
            Ui.Picture("post", FillParent, "xocdia/scale-post"),
            MakePan(Gate.Even),
            MakePan(Gate.Odd),
            Ui.Picture("beam", InParent(120 - 126, 48 - 38, 252, 76), "xocdia/scale-beam").AssignTo(out beam)).Hidden(),
    ];

    // The first chip of a pan lies behind the others.
    private Node MakePan(int gate) => new Node("pan" + gate) { Pivot = new(0.5f, 1), Box = InParent(60, 48, 120, 106) }.With(
        new Picture("xocdia/scale-pan"),
        Ui.Group("many", FillParent, MakeChip(60, 38, 20), MakeChip(42, 60, 10), MakeChip(78, 60, 5)).AssignTo(out manyChips[gate]),
        Ui.Group("few", FillParent, MakeChip(60, 60, 1)).AssignTo(out fewChips[gate])).AssignTo(out pans[gate]);

    private static Node MakeChip(float x, float y, int units) => Ui.Picture("chip", AroundPointInParent(x, y, 23), "xocdia/chip-" + units);

    /// <summary>Shows the scale and tips it to the side with the higher payout.</summary>
    /// <param name="evenPayout">The maximum Gold that the dealer has to pay if even wins.</param>
    /// <param name="oddPayout">The maximum Gold that the dealer has to pay if odd wins.</param>
    public void Weigh(long evenPayout, long oddPayout)
    {
        ShowChips(Gate.Even, evenPayout, oddPayout);
        ShowChips(Gate.Odd, oddPayout, evenPayout);
        Tilt = 0;
        Node.StopTweens();
        Node.Active = true;
        Node.Alpha = 0;
        Node.Scale = new(0.7f);
        Node.DrawOffset = new(0, -60);
        Node.FadeTo(1, 0.15);
        Node.ScaleTo(1, 0.22).With(Ease.BackOut);
        Node.AnimateDrawOffset(default, 0.22).With(Ease.BackOut);

        float tiltAngle = evenPayout == oddPayout
            ? 0
            : Math.Max(MinTilt, MaxTilt * Math.Abs(evenPayout - oddPayout) / Math.Max(evenPayout, oddPayout));
        float finalTilt = evenPayout > oddPayout ? tiltAngle : -tiltAngle;
        beam.Animate("tilt", 0, finalTilt, 1.2, value => Tilt = value).With(Ease.ElasticOut, delay: 0.2);
        spotlight.Show(852, 640, 430, 1050, 0.5f);
    }

    private void ShowChips(int gate, long gold, long otherGateGold)
    {
        manyChips[gate].Active = gold >= otherGateGold && gold > 0;
        fewChips[gate].Active = gold < otherGateGold && gold > 0;
    }

    /// <summary>Empties the pan of the gate that the dealer offers for sale. The beam swings back to level.</summary>
    public void EmptyPan(int gate)
    {
        ShowChips(gate, 0, 0);
        beam.Animate("tilt", () => Tilt, 0, 0.6, value => Tilt = value).With(Ease.ElasticOut);
    }

    public void Hide()
    {
        spotlight.Hide();
        if (Node.Active)
        {
            Node.AnimateDrawOffset(new(0, -60), 0.2).With(Ease.CubicIn);
            Node.FadeOut(0.2).With(Ease.CubicIn);
        }
    }

    // Tilt of the beam in degrees. A positive tilt lowers the left pan. The pans always hang straight down.
    private float Tilt
    {
        get => tilt;
        set
        {
            tilt = beam.Rotation = value;
            (float sin, float cos) = MathF.SinCos(value * MathF.PI / 180);
            Vector2 end = new(ArmLength * cos, ArmLength * sin);
            pans[0].Position = new(120 - end.X, -48 - end.Y);
            pans[1].Position = new(120 + end.X, -48 + end.Y);
        }
    }
}
