using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Heroes;

/// <summary>A hero who stands on a roof next to the machine, celebrates wins and flies during free spins.</summary>
/// <param name="name">The first part of the names of the hero's pictures.</param>
/// <param name="winPose">The last part of the name of the picture that is shown after a win.</param>
/// <param name="flight">The hero's position during a flight, relative to the roof, and the scale at this position.</param>
internal sealed class HeroFigure(string name, string winPose, (Vector2 Offset, float Scale) flight) : Component
{
    private const float Width = 342, Height = 475, FeetY = 403;
    private const double CapeSwingSeconds = 1.2, HoverSeconds = 0.9, TakeOffSeconds = 0.4;

    private Node hero = null!, cape = null!;
    private Picture body = null!;
    private bool isFlying;

    /// <param name="feetPosition">Where the hero stands, in canvas coordinates.</param>
    public Node MakeNode(Vector2 feetPosition) =>
        Ui.Group(name, OnCanvas(feetPosition.X - Width / 2, feetPosition.Y - FeetY, Width, Height), this,
            Ui.Surface("shadow", InParent(Width / 2 - 80, FeetY - 10, 160, 16), new Surface(Palette.Ink.Fade(0.45f), 8)),
            Ui.Group("hero", FillParent,
                Ui.Picture("cape", FillParent, $"heroes/{name}-cape").AssignTo(out cape),
                Ui.Picture("body", FillParent, "heroes/" + name).AssignTo(out body)).AssignTo(out hero));

    protected override void OnStart()
    {
        cape.ChangePivotInPlace(() => cape.Pivot = new(0.5f, 0.66f)); // the cape swings around the collar
        cape.Rotation = -3;
        cape.RotateTo(3, CapeSwingSeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    public void ShowNormalPose() => Show(isFlying ? "-fly" : "");

    public void ShowWinPose() => Show(isFlying ? "-fly" : winPose);

    private void Show(string pose) => body.Name = $"heroes/{name}{pose}";

    /// <summary>Makes the hero take off, or return to the roof.</summary>
    public void SetFlying(bool shouldFly)
    {
        isFlying = shouldFly;
        ShowNormalPose();
        hero.ZoomTo(shouldFly ? flight.Scale : 1, TakeOffSeconds);
        hero.AnimateDrawOffset(shouldFly ? flight.Offset : default, TakeOffSeconds).With(Ease.CubicOut).Then(() =>
        {
            if (isFlying)
            {
                hero.AnimateDrawOffset(flight.Offset + new Vector2(0, 8), HoverSeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
            }
        });
    }
}
