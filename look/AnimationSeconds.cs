namespace Korval.Look;

/// <summary>Durations of animations, in seconds.</summary>
public static class AnimationSeconds
{
    public const double ButtonDown = 0.06, ButtonUp = 0.12, ButtonHover = 0.1;
    public const double WindowOpens = 0.22, WindowCloses = 0.14, Scrim = 0.16;
    public const double ScreenChange = 0.24;
    public const double DealCard = 0.18, BetweenCards = 0.04, SelectCard = 0.11, PlayCard = 0.24, FlipCard = 0.2;
    public const double TableCleared = 0.2;
    public const double CountUp = 0.6, JackpotCountUp = 0.9;
    public const double ToastIn = 0.2, ToastStays = 2.5, ToastOut = 0.16, BubbleStays = 3;
}
