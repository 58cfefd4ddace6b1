using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Heroes;

/// <summary>A hero on the roof beside the machine. He stands, greets a win, or flies while a storm lasts; his cape swings.</summary>
internal sealed class HeroFigure : Component
{
    private const float Width = 342, Height = 475, FeetY = 403;
    private const double CapeSwingSeconds = 1.2, HoverSeconds = 0.9, TakeOffSeconds = 0.4;

    private Node hero = null!, cape = null!;
    private Picture body = null!;
    private string name = "", winPose = "";
    private (Vector2 Offset, float Scale) flight;
    private bool isFlying;

    /// <param name="name">Of his pictures.</param>
    /// <param name="feetPosition">Where he stands.</param>
    /// <param name="winPose">What he does at a win, as his picture says.</param>
    /// <param name="flight">How he flies: the way up there, and his size.</param>
    public static Node Make(string name, Vector2 feetPosition, string winPose, (Vector2 Offset, float Scale) flight, out HeroFigure figure)
    {
        figure = new() { name = name, winPose = winPose, flight = flight };
        return Ui.Group(name, On(feetPosition.X - Width / 2, feetPosition.Y - FeetY, Width, Height), figure,
            Ui.Surface("shadow", InParent(Width / 2 - 80, FeetY - 10, 160, 16), new Surface(Palette.Ink.Fade(0.45f), 8)),
            Ui.Group("hero", FillParent,
                Ui.Picture("cape", FillParent, $"heroes/{name}-cape").AssignTo(out figure.cape),
                Ui.Picture("body", FillParent, "heroes/" + name).AssignTo(out figure.body)).AssignTo(out figure.hero));
    }

    protected override void OnStart()
    {
        cape.ChangePivotInPlace(() => cape.Pivot = new(0.5f, 0.66f)); // the collar
        cape.Rotation = -3;
        cape.RotateTo(3, CapeSwingSeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    public void Stand() => Show(isFlying ? "-fly" : "");

    public void GreetWin() => Show(isFlying ? "-fly" : winPose);

    private void Show(string pose) => body.Name = $"heroes/{name}{pose}";

    /// <summary>He takes off, or comes back to the roof.</summary>
    public void SetFlying(bool shouldFly)
    {
        isFlying = shouldFly;
        Stand();
        hero.ZoomTo(shouldFly ? flight.Scale : 1, TakeOffSeconds);
        hero.OffsetTo(shouldFly ? flight.Offset : default, TakeOffSeconds).With(Ease.CubicOut).Then(() =>
        {
            if (isFlying)
            {
                hero.OffsetTo(flight.Offset + new Vector2(0, 8), HoverSeconds).With(Ease.QuadInOut, loops: -1, backAndForth: true);
            }
        });
    }
}
