using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.Games.Heroes;

/// <summary>A hero on the roof beside the machine. He stands, greets a win, or flies while a storm lasts; his cape swings.</summary>
internal sealed class Figure : Component
{
    private const float Width = 342, Height = 475, Soles = 403;
    private const double Swings = 1.2, Hovers = 0.9, TakesOff = 0.4;

    private Node hero = null!, cape = null!;
    private Picture body = null!;
    private string name = "", wins = "";
    private (Vector2 Way, float Size) flight;
    private bool flies;

    /// <param name="name">Of his pictures.</param>
    /// <param name="soles">Where he stands.</param>
    /// <param name="wins">What he does at a win, as his picture says.</param>
    /// <param name="flight">How he flies: the way up there, and his size.</param>
    public static Node Make(string name, Vector2 soles, string wins, (Vector2 Way, float Size) flight, out Figure figure)
    {
        figure = new() { name = name, wins = wins, flight = flight };
        return Ui.Group(name, On(soles.X - Width / 2, soles.Y - Soles, Width, Height), figure,
            Ui.Surface("shadow", In(Width / 2 - 80, Soles - 10, 160, 16), new Surface(Palette.Ink.Fade(0.45f), 8)),
            Ui.Group("hero", All,
                Ui.Picture("cape", All, $"heroes/{name}-cape").As(out figure.cape),
                Ui.Picture("body", All, "heroes/" + name).As(out figure.body)).As(out figure.hero));
    }

    protected override void OnStart()
    {
        cape.KeepPlace(() => cape.Pivot = new(0.5f, 0.66f)); // the collar
        cape.Rotation = -3;
        cape.RotateTo(3, Swings).With(Ease.QuadInOut, loops: -1, backAndForth: true);
    }

    public void Stand() => Show(flies ? "-fly" : "");

    public void GreetWin() => Show(flies ? "-fly" : wins);

    private void Show(string pose) => body.Name = $"heroes/{name}{pose}";

    /// <summary>He takes off, or comes back to the roof.</summary>
    public void Fly(bool off)
    {
        flies = off;
        Stand();
        hero.ZoomTo(off ? flight.Size : 1, TakesOff);
        hero.LiftTo(off ? flight.Way : default, TakesOff).With(Ease.CubicOut).Then(() =>
        {
            if (flies)
            {
                hero.LiftTo(flight.Way + new Vector2(0, 8), Hovers).With(Ease.QuadInOut, loops: -1, backAndForth: true);
            }
        });
    }
}
