/*
 * Holds the timings that looks and labels hand to their tweens, so changing a value here retimes
 * each animation that uses it.
 */
namespace Korval.Look;

/// <summary>Durations of animations, in seconds.</summary>
public static class AnimationSeconds
{
    /// <summary>
    /// Release takes twice as long as the press.
    /// </summary>
    public const double ButtonDown = 0.06, ButtonUp = 0.12, ButtonHover = 0.1;
    public const double OpenWindow = 0.22, CloseWindow = 0.14, FadeScrim = 0.16;
    public const double ChangeScreen = 0.24;
    public const double DealCard = 0.18, DealInterval = 0.04, SelectCard = 0.11, PlayCard = 0.24, FlipCard = 0.2;
    public const double ClearTable = 0.2;
    public const double CountUp = 0.6, LongCountUp = 0.9;
    public const double ToastFadeIn = 0.2, ToastVisible = 2.5, ToastFadeOut = 0.16, SpeechBubbleVisible = 3;
}
