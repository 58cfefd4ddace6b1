/*
 * Shows a caption with or without a ring that counts seconds. MakeNode builds the nodes and stores
 * the parts in the component. The clock does not count its number down itself: the caller passes a
 * new value through ShowCountdown for each step.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.GoldRush;

/// <summary>A ring with the remaining seconds, and a text next to it.</summary>
internal sealed class CountdownClock : Component
{
    private ProgressRing ring = null!;
    private Label secondsLabel = null!, captionLabel = null!;

    /// <summary>
    /// The caption may use the box width less 110, which leaves room for the ring: a box 452 wide
    /// allows 342.
    /// </summary>
    public static Node MakeNode(Box box, float textSize)
    {
        CountdownClock clock = new();
        return Ui.Surface("clock", box, new Surface(SKColor.Parse("#CC0A0620"), 99) { Line = Palette.GoldLeaf }, clock,
            new StackLayout { Gap = 14, Align = 0.5f },
            new Node("ring", AroundPointInParent(0, 0, 22),
                new ProgressRing { RingWidth = 7, ArcWidth = 6 }.AssignTo(out clock.ring),
                new Node("seconds", FillParent, new Label("", new(20, FontWeight.ExtraBold, SKColors.White)).AssignTo(out clock.secondsLabel))),
            new Node("text", InParent(0, 0, 0, 0),
                new Label("", new(textSize, FontWeight.Bold, SKColors.White)) { AutoSize = true, MaxWidth = box.Width - 110 }
                    .AssignTo(out clock.captionLabel)));
    }

    public void ShowCountdown(string caption, int remainingSeconds, double totalSeconds)
    {
        ring.Start(remainingSeconds, totalSeconds);
        captionLabel.Text = caption;
        secondsLabel.Text = $"{remainingSeconds}";
    }

    /// <summary>Shows a text without a countdown.</summary>
    public void ShowText(string caption)
    {
        // The seconds label lies inside the ring's node, so it disappears too and its old number
        // does not stay on screen.
        ring.Node.Active = false;
        captionLabel.Text = caption;
    }
}
