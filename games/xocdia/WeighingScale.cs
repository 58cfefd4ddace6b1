using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>While the dealer weighs the gates a balance stands on the board and tips to the side that can cost him more.</summary>
internal sealed class WeighingScale : Component
{
    private const float ArmLength = 108, MaxTilt = 14, MinTilt = 3;
    private readonly Node[] pans = new Node[2], manyChips = new Node[2], fewChips = new Node[2]; // even and odd
    private Node beam = null!;
    private float tilt;

    public static Node Make()
    {
        WeighingScale scale = new();
        return new Node("scale", On(732, 464, 240, 240), scale,
            Ui.Picture("post", FillParent, "xocdia/scale-post"),
            scale.Pan(Gate.Even),
            scale.Pan(Gate.Odd),
            Ui.Picture("beam", InParent(120 - 126, 48 - 38, 252, 76), "xocdia/scale-beam").AssignTo(out scale.beam)).Hidden();
    }

    // The first chip lies behind the others.
    private Node Pan(int side) => new Node("pan" + side) { Pivot = new(0.5f, 1), Box = InParent(60, 48, 120, 106) }.With(
        new Picture("xocdia/scale-pan"),
        Ui.Group("many", FillParent, Chip(60, 38, 20), Chip(42, 60, 10), Chip(78, 60, 5)).AssignTo(out manyChips[side]),
        Ui.Group("few", FillParent, Chip(60, 60, 1)).AssignTo(out fewChips[side])).AssignTo(out pans[side]);

    private static Node Chip(float x, float y, int units) => Ui.Picture("chip", AroundPointInParent(x, y, 23), "xocdia/chip-" + units);

    /// <summary>Rises out of the board and swings to its side.</summary>
    public void Weigh(long even, long odd)
    {
        ShowLoad(Gate.Even, even, odd);
        ShowLoad(Gate.Odd, odd, even);
        Tilt = 0;
        Node.StopTweens();
        (Node.Active, Node.Alpha, Node.Scale, Node.DrawOffset) = (true, 0, new(0.7f), new(0, -60));
        Node.FadeTo(1, 0.15);
        Node.ScaleTo(1, 0.22).With(Ease.BackOut);
        Node.OffsetTo(default, 0.22).With(Ease.BackOut);

        float heavier = even == odd ? 0 : Math.Max(MinTilt, MaxTilt * Math.Abs(even - odd) / Math.Max(even, odd));
        beam.Animate("tilt", 0, even > odd ? heavier : -heavier, 1.2, value => Tilt = value).With(Ease.ElasticOut, delay: 0.2);
    }

    private void ShowLoad(int side, long gold, long otherGold)
    {
        manyChips[side].Active = gold >= otherGold && gold > 0;
        fewChips[side].Active = gold < otherGold && gold > 0;
    }

    /// <summary>One side is sold: its pan empties, and the beam swings back.</summary>
    public void EmptyPan(int side)
    {
        ShowLoad(side, 0, 0);
        beam.Animate("tilt", () => Tilt, 0, 0.6, value => Tilt = value).With(Ease.ElasticOut);
    }

    public void Hide()
    {
        if (Node.Active)
        {
            Node.OffsetTo(new(0, -60), 0.2).With(Ease.CubicIn);
            Node.FadeOut(0.2).With(Ease.CubicIn);
        }
    }

    // To the left above zero. The pans hang straight whatever the beam does.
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
