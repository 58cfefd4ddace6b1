using System.Numerics;

namespace Korval.Common;

/// <summary>Slides the parts of a screen away for another one that fills the canvas, and back when that has closed.</summary>
/// <param name="parts">What slides, and how far.</param>
public sealed class ScreenSlideOut(params (Node Part, Vector2 HiddenOffset)[] parts) : Component
{
    private const double OpenDelaySeconds = 0.2; // the last of the way lies outside the canvas
    private Vector2[]? basePositions;
    private int coveringScreenCount;

    public double SlideSeconds { get; init; } = 0.5;

    /// <summary>Told when they leave (true) and when they come back.</summary>
    public Action<bool>? Changed { get; set; }

    public bool IsSlidOut { get; private set; }

    /// <summary>Makes way, then calls. From there one can lead on to the next screen, which is called at once.</summary>
    public void SlideOut(Action openNext)
    {
        if (coveringScreenCount > 0)
        {
            Open();
        }
        else if (!IsSlidOut) // else something is on its way already
        {
            Slide(true);
            Node.Animate("away", 0, 1, OpenDelaySeconds, static _ => { }).Then(Open);
        }

        void Open()
        {
            coveringScreenCount++;
            openNext();
        }
    }

    /// <summary>Each of these screens calls it when it closes; with the last one all comes back.</summary>
    public void SlideBack()
    {
        coveringScreenCount = Math.Max(0, coveringScreenCount - 1);
        if (coveringScreenCount == 0)
        {
            Slide(false);
        }
    }

    private void Slide(bool isLeaving)
    {
        IsSlidOut = isLeaving;
        Changed?.Invoke(isLeaving);
        basePositions ??= [.. parts.Select(static one => one.Part.Position)];
        for (int i = 0; i < parts.Length; i++)
        {
            (Node part, Vector2 way) = parts[i];
            part.InputLocked = isLeaving;
            part.MoveTo(isLeaving ? basePositions[i] + way : basePositions[i], SlideSeconds);
        }
    }
}
