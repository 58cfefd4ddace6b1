using System.Numerics;
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>The dish with four coins under a bowl. Animates the shaking of the dish and the lifting and lowering of the bowl.</summary>
internal sealed class Dish : Component
{
    private const float Radius = 136, LargeScale = 1.5f, BowlLiftDistance = 1000, BowlTilt = 8;
    private static readonly (float X, float Y, float Size)[] sparkles = [(37, 123, 18), (237, 184, 16), (72, 214, 12)];

    private readonly List<(Node Node, float Alpha)> lights = [];
    private Node rays = null!, dish = null!, bowl = null!, bowlOutside = null!, bowlInside = null!, coins = null!;
    private Spotlight spotlight = null!;
    private Vector2 basePosition, bowlBasePosition;
    private Routine? moveRoutine;

    public Node MakeNode()
    {
        IEnumerable<Node> sparkleNodes = sparkles.Select(spark =>
            Ui.Picture("sparkle", AroundPointInParent(spark.X, spark.Y, spark.Size), "effects/sparkle"));
        return Ui.Group("dish layer", FillParent, this,
            Spotlight.MakeNode("dark").AssignTo(out spotlight),
            AddLight(0.25f, new Node("rays", AroundPointInParent(853, 280, 530), LightRays.CreateGolden()).AssignTo(out rays)),
            AddLight(0.6f, Ui.Picture("glow", AroundPointInParent(853, 270, 320), "effects/glow-disc")),
            Ui.Picture("dish", AroundPointInParent(853, 326, Radius), "xocdia/dish", null,
                AddLight(0.85f, Ui.Picture("gleam", AroundPointInParent(Radius, Radius - 20, 100), "effects/glow-disc")),
                Ui.Group("coins", FillParent).AssignTo(out coins),
                AddLight(1, Ui.Group("sparkles", FillParent, [.. sparkleNodes])),
                new Node("bowl", AroundPointInParent(Radius, Radius - 16, 117),
                    Ui.Picture("outside", FillParent, "xocdia/bowl").AssignTo(out bowlOutside),
                    Ui.Picture("inside", FillParent, "xocdia/bowl-lifted").WithAlpha(0).AssignTo(out bowlInside))
                    .AssignTo(out bowl))
                .AssignTo(out dish));
    }

    private Node AddLight(float alpha, Node light)
    {
        lights.Add((light, alpha));
        return light.WithAlpha(0);
    }

    protected override void OnCreated()
    {
        basePosition = dish.Position;
        bowlBasePosition = bowl.Position;
    }

    // ---- shaking

    public bool IsShaking { get; private set; }

    public void Shake()
    {
        StopMoving();
        moveRoutine = UntilDestroyed.Run(AnimateShaking());
    }

    private IEnumerator<Wait> AnimateShaking()
    {
        const double GrowSeconds = 1, BeatSeconds = 0.05, ShrinkSeconds = 1;
        const int BeatCount = 59, BeatsPerSound = 40;
        IsShaking = true;
        dish.ScaleTo(LargeScale, GrowSeconds);
        yield return GrowSeconds;
        for (int beat = 0; beat < BeatCount; beat++)
        {
            if (beat % BeatsPerSound == 0)
            {
                PlaySound("taxiu_shake");
            }

            Vector2 offset = new(Host.Random.Next(-40, 40), Host.Random.Next(-40, 40));
            dish.MoveTo(basePosition + offset, BeatSeconds / 2).With(Ease.BackInOut, loops: 2, backAndForth: true);
            bowl.AnimateDrawOffset(new(0, 7), BeatSeconds / 2).With(loops: 2, backAndForth: true); // makes the bowl rattle
            yield return BeatSeconds;
        }

        dish.MoveTo(basePosition, BeatSeconds).With(Ease.BackInOut);
        yield return BeatSeconds;
        IsShaking = false;
        dish.ScaleTo(1, ShrinkSeconds);
    }

    /// <summary>Shakes the dish briefly. The dealer can do this while waiting for the next match.</summary>
    public void ShakeBriefly()
    {
        if (!IsShaking)
        {
            PlaySound("taxiu_shake");
            dish.Position = basePosition;
            dish.Shake(16, 0.6, 12);
        }
    }

    private void StopAnimation()
    {
        moveRoutine?.Stop();
        IsShaking = false;
    }

    /// <summary>Stops the running animation and quickly moves the dish back to its place.</summary>
    public void StopMoving()
    {
        const double ReturnSeconds = 0.15;
        StopAnimation();
        dish.MoveTo(basePosition, ReturnSeconds);
        dish.ScaleTo(1, ReturnSeconds);
        SetLights(false);
    }

    // ---- the result

    /// <summary>Lifts the bowl and shows the coins.</summary>
    /// <param name="redCoinCount">Number of red coins.</param>
    /// <param name="onLifted">Called when the bowl has left the screen and all coins are visible.</param>
    public void LiftBowl(int redCoinCount, Action onLifted)
    {
        StopAnimation();
        PlaceCoins(redCoinCount);
        moveRoutine = UntilDestroyed.Run(AnimateBowl());

        IEnumerator<Wait> AnimateBowl()
        {
            const double GrowSeconds = 0.2, SecondsUntilInsideIsVisible = 0.35, LiftSeconds = 1, ShrinkSeconds = 0.3;
            PlaySound("open_bowl");
            SetLights(true);
            dish.ScaleTo(LargeScale, GrowSeconds).With(Ease.CubicOut);
            dish.MoveTo(basePosition + new Vector2(0, 26), GrowSeconds).With(Ease.CubicOut);
            CoverCoins();
            bowl.MoveTo(bowlBasePosition + new Vector2(0, BowlLiftDistance / LargeScale), LiftSeconds).With(Ease.QuintIn);
            yield return SecondsUntilInsideIsVisible;
            bowlInside.FadeTo(1, 0.1);
            bowlOutside.FadeTo(0, 0.1);
            bowl.RotateTo(-BowlTilt, 0.3);
            yield return LiftSeconds - SecondsUntilInsideIsVisible;
            bowl.Active = false;
            SetLights(false);
            dish.ScaleTo(1, ShrinkSeconds).With(Ease.CubicOut);
            dish.MoveTo(basePosition, ShrinkSeconds).With(Ease.CubicOut);
            onLifted();
        }
    }

    // Places the red coins first, clockwise from the upper left. Each coin has its own quarter of the dish, so that players can count them.
    private void PlaceCoins(int redCoinCount)
    {
        coins.DestroyChildren();
        foreach ((int x, int y) in (ReadOnlySpan<(int, int)>)[(-1, -1), (1, -1), (1, 1), (-1, 1)])
        {
            float centreX = Radius + x * Host.Random.Next(26, 42);
            float centreY = Radius + 2 + y * Host.Random.Next(20, 32);
            string picture = coins.Children.Count < redCoinCount ? "xocdia/coin-red" : "xocdia/coin-white";
            coins.Add(Ui.Picture("coin", AroundPointInParent(centreX, centreY, 28), picture));
        }
    }

    private void SetLights(bool isOn)
    {
        if (isOn)
        {
            spotlight.Show(853, 300, 230, 860, 0.72f);
            rays.RotateBy(24, 1.5).With(Ease.Linear);
        }
        else
        {
            spotlight.Hide();
        }

        foreach ((Node light, float alpha) in lights)
        {
            light.FadeTo(isOn ? alpha : 0, 0.3);
        }
    }

    /// <summary>Lets the bowl fall back onto the dish if it has been lifted.</summary>
    public void LowerBowl()
    {
        const double FallSeconds = 2, SecondsToSound = 1.5;
        if (bowl.Active)
        {
            return;
        }

        StopMoving();
        CoverCoins();
        bowl.Position = bowlBasePosition + new Vector2(0, BowlLiftDistance);
        bowl.MoveTo(bowlBasePosition, FallSeconds);
        moveRoutine = UntilDestroyed.After(SecondsToSound, () => PlaySound("open_bowl"));
    }

    /// <summary>Puts the bowl back without the falling animation, for example when a new match starts.</summary>
    public void CoverCoins()
    {
        bowl.StopTweens("rotation"); // the bowl may still be rising
        bowlOutside.StopTweens("alpha");
        bowlInside.StopTweens("alpha");
        bowl.Active = true;
        bowl.Rotation = 0;
        bowlOutside.Alpha = 1;
        bowlInside.Alpha = 0;
        bowl.MoveTo(bowlBasePosition, 0.15);
    }
}
