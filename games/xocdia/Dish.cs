using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The dish with four coins and the bowl over them: shaken, lifted, and covered again.</summary>
internal sealed class Dish : Component
{
    private const float Radius = 136, Large = 1.5f, BowlRises = 1000, Leans = 8;
    private static readonly (float X, float Y, float Size)[] sparkles = [(37, 123, 18), (237, 184, 16), (72, 214, 12)];

    private static readonly float[] strengths = [0.25f, 0.6f, 0.85f, 1]; // of rays, glow, gleam and sparkles

    private readonly Node[] lights = new Node[4];
    private Node dish = null!, bowl = null!, outside = null!, inside = null!, coins = null!;
    private MomentLight dark = null!;
    private Vector2 home, bowlHome;
    private Routine? moving;

    public static Node Make()
    {
        Dish look = new();
        return Ui.Group("dish layer", All, look,
            MomentLight.Make("dark").As(out look.dark),
            new Node("rays", InDisc(853, 280, 530), Rays.Bright()).Faded(0).As(out look.lights[0]),
            Ui.Picture("glow", InDisc(853, 270, 320), "effects/glow-disc").Faded(0).As(out look.lights[1]),
            Ui.Picture("dish", InDisc(853, 326, Radius), "xocdia/dish", null, false,
                Ui.Picture("gleam", InDisc(Radius, Radius - 20, 100), "effects/glow-disc").Faded(0).As(out look.lights[2]),
                Ui.Group("coins", All).As(out look.coins),
                Ui.Group("sparkles", All, [.. sparkles.Select(spark => Ui.Picture("sparkle", InDisc(spark.X, spark.Y, spark.Size), "effects/sparkle"))]).Faded(0).As(out look.lights[3]),
                new Node("bowl", InDisc(Radius, Radius - 16, 117),
                    Ui.Picture("outside", All, "xocdia/bowl").As(out look.outside),
                    Ui.Picture("inside", All, "xocdia/bowl-lifted").Faded(0).As(out look.inside)).As(out look.bowl)).As(out look.dish));
    }

    protected override void OnCreated() => (home, bowlHome) = (dish.Position, bowl.Position);

    // ---- shaking

    /// <summary>The coins are in the air: nothing else counts.</summary>
    public bool IsShaking { get; private set; }

    public void Shake()
    {
        Settle();
        moving = UntilDestroyed.Run(ShakeHard());
    }

    private IEnumerator<Wait> ShakeHard()
    {
        const double Grows = 1, Beat = 0.05, Shrinks = 1;
        const int Beats = 59, Again = 40;
        IsShaking = true;
        dish.ScaleTo(Large, Grows);
        yield return Grows;
        for (int beat = 0; beat < Beats; beat++)
        {
            if (beat % Again == 0)
            {
                PlaySound("taxiu_shake");
            }

            dish.MoveTo(home + new Vector2(Host.Random.Next(-40, 40), Host.Random.Next(-40, 40)), Beat / 2).With(Ease.BackInOut, loops: 2, backAndForth: true);
            bowl.LiftTo(new(0, 7), Beat / 2).With(loops: 2, backAndForth: true); // it rattles
            yield return Beat;
        }

        dish.MoveTo(home, Beat).With(Ease.BackInOut);
        yield return Beat;
        IsShaking = false;
        dish.ScaleTo(1, Shrinks);
    }

    /// <summary>A little, as long as nobody has bet.</summary>
    public void Rattle()
    {
        if (!IsShaking)
        {
            PlaySound("taxiu_shake");
            dish.Position = home;
            dish.Shake(16, 0.6, 12);
        }
    }

    /// <summary>The game goes on: what is left of a movement is done quickly.</summary>
    public void Settle()
    {
        const double Quick = 0.15;
        moving?.Stop();
        IsShaking = false;
        dish.MoveTo(home, Quick);
        dish.ScaleTo(1, Quick);
        Shine(false);
    }

    // ---- the result

    /// <summary>Lifts the bowl, slowly at first.</summary>
    /// <param name="reds">How many coins are red.</param>
    /// <param name="seen">Then: all see them.</param>
    public void Open(int reds, Action seen)
    {
        moving?.Stop();
        IsShaking = false;
        LayCoins(reds);
        moving = UntilDestroyed.Run(Lift());

        IEnumerator<Wait> Lift()
        {
            const double Grows = 0.2, HollowShows = 0.35, Gone = 1, Shrinks = 0.3;
            PlaySound("open_bowl");
            Shine(true);
            dish.ScaleTo(Large, Grows).With(Ease.CubicOut);
            dish.MoveTo(home + new Vector2(0, 26), Grows).With(Ease.CubicOut);
            Cover();
            bowl.MoveTo(bowlHome + new Vector2(0, BowlRises / Large), Gone).With(Ease.QuintIn);
            yield return HollowShows;
            inside.FadeTo(1, 0.1);
            outside.FadeTo(0, 0.1);
            bowl.RotateTo(-Leans, 0.3);
            yield return Gone - HollowShows;
            bowl.Active = false;
            Shine(false);
            dish.ScaleTo(1, Shrinks).With(Ease.CubicOut);
            dish.MoveTo(home, Shrinks).With(Ease.CubicOut);
            seen();
        }
    }

    // Red ones first, clockwise from the upper left; each lies in its own quarter, so far from the others that all can be counted.
    private void LayCoins(int reds)
    {
        coins.DestroyChildren();
        foreach ((int x, int y) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (1, 1), (-1, 1)])
        {
            float right = Radius + x * Host.Random.Next(26, 42), down = Radius + 2 + y * Host.Random.Next(20, 32);
            coins.Add(Ui.Picture("coin", InDisc(right, down, 28), coins.Children.Count < reds ? "xocdia/coin-red" : "xocdia/coin-white"));
        }
    }

    private void Shine(bool on)
    {
        if (on)
        {
            dark.Show(853, 300, 230, 860, 0.72f);
            lights[0].RotateBy(24, 1.5).With(Ease.Linear);
        }
        else
        {
            dark.Hide();
        }

        for (int i = 0; i < lights.Length; i++)
        {
            lights[i].FadeTo(on ? strengths[i] : 0, 0.3);
        }
    }

    /// <summary>The bowl comes back, if it has been lifted.</summary>
    public void Close()
    {
        const double Falls = 2, Touches = 1.5;
        if (bowl.Active)
        {
            return;
        }

        moving?.Stop();
        Settle();
        Cover();
        bowl.Position = bowlHome + new Vector2(0, BowlRises);
        bowl.MoveTo(bowlHome, Falls);
        moving = UntilDestroyed.After(Touches, () => PlaySound("open_bowl"));
    }

    /// <summary>At once, for a match that is under way.</summary>
    public void Cover()
    {
        bowl.StopTweens("rotation"); // it was just being lifted
        outside.StopTweens("alpha");
        inside.StopTweens("alpha");
        (bowl.Active, bowl.Rotation, outside.Alpha, inside.Alpha) = (true, 0, 1, 0);
        bowl.MoveTo(bowlHome, 0.15);
    }
}
