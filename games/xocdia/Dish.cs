using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The dish with four coins and the bowl over them: shaken, lifted, and covered again.</summary>
internal sealed class Dish : Component
{
    private const float Radius = 136, LargeScale = 1.5f, BowlLiftDistance = 1000, BowlTilt = 8;
    private static readonly (float X, float Y, float Size)[] sparkles = [(37, 123, 18), (237, 184, 16), (72, 214, 12)];

    private static readonly float[] lightAlphas = [0.25f, 0.6f, 0.85f, 1]; // of rays, glow, gleam and sparkles

    private readonly Node[] lights = new Node[4];
    private Node dish = null!, bowl = null!, bowlOutside = null!, bowlInside = null!, coins = null!;
    private Spotlight spotlight = null!;
    private Vector2 basePosition, bowlBasePosition;
    private Routine? moveRoutine;

    public static Node Make()
    {
        Dish look = new();
        return Ui.Group("dish layer", FillParent, look,
            Spotlight.Make("dark").AssignTo(out look.spotlight),
            new Node("rays", AroundPointInParent(853, 280, 530), LightRays.CreateGolden()).Faded(0).AssignTo(out look.lights[0]),
            Ui.Picture("glow", AroundPointInParent(853, 270, 320), "effects/glow-disc").Faded(0).AssignTo(out look.lights[1]),
            Ui.Picture("dish", AroundPointInParent(853, 326, Radius), "xocdia/dish", null, false,
                Ui.Picture("gleam", AroundPointInParent(Radius, Radius - 20, 100), "effects/glow-disc").Faded(0).AssignTo(out look.lights[2]),
                Ui.Group("coins", FillParent).AssignTo(out look.coins),
                Ui.Group("sparkles", FillParent, [.. sparkles.Select(spark => Ui.Picture("sparkle", AroundPointInParent(spark.X, spark.Y, spark.Size), "effects/sparkle"))]).Faded(0).AssignTo(out look.lights[3]),
                new Node("bowl", AroundPointInParent(Radius, Radius - 16, 117),
                    Ui.Picture("outside", FillParent, "xocdia/bowl").AssignTo(out look.bowlOutside),
                    Ui.Picture("inside", FillParent, "xocdia/bowl-lifted").Faded(0).AssignTo(out look.bowlInside)).AssignTo(out look.bowl)).AssignTo(out look.dish));
    }

    protected override void OnCreated() => (basePosition, bowlBasePosition) = (dish.Position, bowl.Position);

    // ---- shaking

    /// <summary>The coins are in the air: nothing else counts.</summary>
    public bool IsShaking { get; private set; }

    public void Shake()
    {
        StopMoving();
        moveRoutine = UntilDestroyed.Run(ShakeHard());
    }

    private IEnumerator<Wait> ShakeHard()
    {
        const double Grows = 1, Beat = 0.05, Shrinks = 1;
        const int Beats = 59, Again = 40;
        IsShaking = true;
        dish.ScaleTo(LargeScale, Grows);
        yield return Grows;
        for (int beat = 0; beat < Beats; beat++)
        {
            if (beat % Again == 0)
            {
                PlaySound("taxiu_shake");
            }

            dish.MoveTo(basePosition + new Vector2(Host.Random.Next(-40, 40), Host.Random.Next(-40, 40)), Beat / 2).With(Ease.BackInOut, loops: 2, backAndForth: true);
            bowl.OffsetTo(new(0, 7), Beat / 2).With(loops: 2, backAndForth: true); // it rattles
            yield return Beat;
        }

        dish.MoveTo(basePosition, Beat).With(Ease.BackInOut);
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
            dish.Position = basePosition;
            dish.Shake(16, 0.6, 12);
        }
    }

    /// <summary>The game goes on: what is left of a movement is done quickly.</summary>
    public void StopMoving()
    {
        const double Quick = 0.15;
        moveRoutine?.Stop();
        IsShaking = false;
        dish.MoveTo(basePosition, Quick);
        dish.ScaleTo(1, Quick);
        SetLights(false);
    }

    // ---- the result

    /// <summary>Lifts the bowl, slowly at first.</summary>
    /// <param name="redCount">How many coins are red.</param>
    /// <param name="onLifted">Then: all see them.</param>
    public void LiftBowl(int redCount, Action onLifted)
    {
        moveRoutine?.Stop();
        IsShaking = false;
        PlaceCoins(redCount);
        moveRoutine = UntilDestroyed.Run(AnimateBowl());

        IEnumerator<Wait> AnimateBowl()
        {
            const double Grows = 0.2, HollowShows = 0.35, Gone = 1, Shrinks = 0.3;
            PlaySound("open_bowl");
            SetLights(true);
            dish.ScaleTo(LargeScale, Grows).With(Ease.CubicOut);
            dish.MoveTo(basePosition + new Vector2(0, 26), Grows).With(Ease.CubicOut);
            CoverCoins();
            bowl.MoveTo(bowlBasePosition + new Vector2(0, BowlLiftDistance / LargeScale), Gone).With(Ease.QuintIn);
            yield return HollowShows;
            bowlInside.FadeTo(1, 0.1);
            bowlOutside.FadeTo(0, 0.1);
            bowl.RotateTo(-BowlTilt, 0.3);
            yield return Gone - HollowShows;
            bowl.Active = false;
            SetLights(false);
            dish.ScaleTo(1, Shrinks).With(Ease.CubicOut);
            dish.MoveTo(basePosition, Shrinks).With(Ease.CubicOut);
            onLifted();
        }
    }

    // Red ones first, clockwise from the upper left; each lies in its own quarter, so far from the others that all can be counted.
    private void PlaceCoins(int redCount)
    {
        coins.DestroyChildren();
        foreach ((int x, int y) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (1, 1), (-1, 1)])
        {
            float right = Radius + x * Host.Random.Next(26, 42), down = Radius + 2 + y * Host.Random.Next(20, 32);
            coins.Add(Ui.Picture("coin", AroundPointInParent(right, down, 28), coins.Children.Count < redCount ? "xocdia/coin-red" : "xocdia/coin-white"));
        }
    }

    private void SetLights(bool isOn)
    {
        if (isOn)
        {
            spotlight.Show(853, 300, 230, 860, 0.72f);
            lights[0].RotateBy(24, 1.5).With(Ease.Linear);
        }
        else
        {
            spotlight.Hide();
        }

        for (int i = 0; i < lights.Length; i++)
        {
            lights[i].FadeTo(isOn ? lightAlphas[i] : 0, 0.3);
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

        moveRoutine?.Stop();
        StopMoving();
        CoverCoins();
        bowl.Position = bowlBasePosition + new Vector2(0, BowlLiftDistance);
        bowl.MoveTo(bowlBasePosition, Falls);
        moveRoutine = UntilDestroyed.After(Touches, () => PlaySound("open_bowl"));
    }

    /// <summary>At once, for a match that is under way.</summary>
    public void CoverCoins()
    {
        bowl.StopTweens("rotation"); // it was just being lifted
        bowlOutside.StopTweens("alpha");
        bowlInside.StopTweens("alpha");
        (bowl.Active, bowl.Rotation, bowlOutside.Alpha, bowlInside.Alpha) = (true, 0, 1, 0);
        bowl.MoveTo(bowlBasePosition, 0.15);
    }
}
