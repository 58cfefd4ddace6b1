using System.Numerics;

namespace Korval.Common;

/// <summary>Slides the parts of a screen off the canvas while another screen covers it, and back afterwards.</summary>
/// <param name="parts">The parts to move, and how far.</param>
public sealed class ScreenSlideOut(params (Node Part, Vector2 HiddenOffset)[] parts) : Component
{
    private const double OpenDelaySeconds = 0.2; // shorter than SlideSeconds: the next screen can open as soon as the parts have left the canvas
    private Vector2[]? basePositions;
    private int coveringScreenCount;

    public double SlideSeconds { get; init; } = 0.5;

    /// <summary>Called with true when the parts slide away, and with false when they return.</summary>
    public Action<bool>? SlidOutChanged { get; init; }

    public bool IsSlidOut { get; private set; }

    /// <summary>
    /// Slides the parts away and then calls <paramref name="openNext"/>, which opens the covering screen. If another screen
    /// already covers this one, the next screen opens immediately.
    /// </summary>
    public void SlideOut(Action openNext)
    {
        if (coveringScreenCount > 0)
        {
            OpenNextScreen();
        }
        else if (!IsSlidOut) // otherwise another screen is about to open
        {
            MoveParts(true);
            Node.Animate("away", 0, 1, OpenDelaySeconds, static _ => { }).Then(OpenNextScreen);
        }

        void OpenNextScreen()
        {
            coveringScreenCount++;
            openNext();
        }
    }

    /// <summary>Called by each covering screen when it closes. The parts return when the last one has closed.</summary>
    public void SlideBack()
    {
        coveringScreenCount = Math.Max(0, coveringScreenCount - 1);
        if (coveringScreenCount == 0)
        {
            MoveParts(false);
        }
    }

    private void MoveParts(bool slidesOut)
    {
        IsSlidOut = slidesOut;
        SlidOutChanged?.Invoke(slidesOut);
        basePositions ??= [.. parts.Select(static entry => entry.Part.Position)];
        for (int i = 0; i < parts.Length; i++)
        {
            (Node part, Vector2 hiddenOffset) = parts[i];
            part.InputLocked = slidesOut;
            part.MoveTo(slidesOut ? basePositions[i] + hiddenOffset : basePositions[i], SlideSeconds);
        }
    }
}
