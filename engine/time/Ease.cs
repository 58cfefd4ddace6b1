/*
 * Turns the linear progress of a tween into eased progress, the fraction of the way from start to
 * end value that Tween passes to its setter. Evaluate settles both ends first, then picks a
 * formula, leaving overshoot to BackIn and bouncing to Bounce. Back, Elastic and PopOut curves
 * leave the range 0 to 1 on the way, so setters must accept such values.
 */
namespace Korval.Engine;

public enum Ease
{
    Linear,
    QuadOut,
    QuadIn,
    QuadInOut,
    BackIn,
    BackOut,
    BackInOut,
    BounceOut,
    CubicOut,
    CubicIn,
    CircOut,
    QuintIn,
    ElasticOut,
    ElasticInOut,

    /// <summary>Exceeds the final value by 4 % before it settles. Used for opening windows.</summary>
    PopOut,
}

public static class Easing
{
    public static float Evaluate(this Ease ease, float t)
    {
        // Makes the ends exact: the ElasticOut formula would give about 1.0005 at t = 1.
        if (t <= 0 || t >= 1)
        {
            return Math.Clamp(t, 0, 1);
        }

        // Out curves mirror In curves as 1 - In(1 - t), so QuadOut at 0.25 gives 1 - 0.75 * 0.75 =
        // 0.4375.
        float remaining = 1 - t;
        return ease switch
        {
            Ease.QuadOut => 1 - remaining * remaining,
            Ease.QuadIn => t * t,
            Ease.QuadInOut => t < 0.5f ? 2 * t * t : 1 - 2 * remaining * remaining,
            Ease.BackIn => BackIn(t, 1.70158f),
            Ease.BackOut => 1 - BackIn(remaining, 1.70158f),
            Ease.BackInOut => t < 0.5f ? BackIn(2 * t, 2.5949f) / 2 : 1 - BackIn(2 * remaining, 2.5949f) / 2,
            Ease.BounceOut => Bounce(t),
            Ease.CubicOut => 1 - remaining * remaining * remaining,
            Ease.CubicIn => t * t * t,
            Ease.CircOut => MathF.Sqrt(1 - remaining * remaining),
            Ease.QuintIn => t * t * t * t * t,
            Ease.ElasticOut => MathF.Pow(2, -10 * t) * MathF.Sin((10 * t - 0.75f) * MathF.Tau / 3) + 1,
            Ease.ElasticInOut => t < 0.5f
                ? -MathF.Pow(2, 20 * t - 10) * MathF.Sin((20 * t - 11.125f) * MathF.Tau / 4.5f) / 2
                : MathF.Pow(2, -20 * t + 10) * MathF.Sin((20 * t - 11.125f) * MathF.Tau / 4.5f) / 2 + 1,
            Ease.PopOut => 1 - BackIn(remaining, 1.02f),
            _ => t,
        };
    }

    /// <summary>
    /// Negative while t &lt; overshoot / (overshoot + 1); 1.70158 dips to about -0.1 near t = 0.42.
    /// </summary>
    private static float BackIn(float t, float overshoot) => t * t * ((overshoot + 1) * t - overshoot);

    private static float Bounce(float t)
    {
        // Steepness is Divisor squared, so neighbouring parabolas meet at 1: at t = 2 / 2.75, 0.5
        // * 0.5 + 0.75 = 1.
        const float Steepness = 7.5625f, Divisor = 2.75f;
        (float bounceCentre, float minValue) = t switch
        {
            < 1 / Divisor => (0f, 0f),
            < 2 / Divisor => (1.5f / Divisor, 0.75f),
            < 2.5f / Divisor => (2.25f / Divisor, 0.9375f),
            _ => (2.625f / Divisor, 0.984375f),
        };
        t -= bounceCentre;
        return Steepness * t * t + minValue;
    }
}
