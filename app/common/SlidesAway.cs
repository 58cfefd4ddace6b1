using System.Numerics;

namespace Korval.Common;

/// <summary>Slides the parts of a screen away for another one that fills the canvas, and back when that has closed.</summary>
/// <param name="parts">What slides, and how far.</param>
public sealed class SlidesAway(params (Node Part, Vector2 Way)[] parts) : Component
{
    private const double OutOfSight = 0.2; // the last of the way lies outside the canvas
    private Vector2[]? homes;
    private int screensOver;

    public double Seconds { get; init; } = 0.5;

    /// <summary>Told when they leave (true) and when they come back.</summary>
    public Action<bool>? Changed { get; set; }

    public bool IsAway { get; private set; }

    /// <summary>Makes way, then calls. From there one can lead on to the next screen, which is called at once.</summary>
    public void MakeWay(Action then)
    {
        if (screensOver > 0)
        {
            Open();
        }
        else if (!IsAway) // else something is on its way already
        {
            Slide(true);
            Node.Animate("away", 0, 1, OutOfSight, static _ => { }).Then(Open);
        }

        void Open()
        {
            screensOver++;
            then();
        }
    }

    /// <summary>Each of these screens calls it when it closes; with the last one all comes back.</summary>
    public void ComeBack()
    {
        screensOver = Math.Max(0, screensOver - 1);
        if (screensOver == 0)
        {
            Slide(false);
        }
    }

    private void Slide(bool leave)
    {
        IsAway = leave;
        Changed?.Invoke(leave);
        homes ??= [.. parts.Select(static one => one.Part.Position)];
        for (int i = 0; i < parts.Length; i++)
        {
            (Node part, Vector2 way) = parts[i];
            part.Locked = leave;
            part.MoveTo(leave ? homes[i] + way : homes[i], Seconds);
        }
    }
}
