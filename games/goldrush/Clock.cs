/*
 * Draws a ring with a number inside and a text beside it, in a rounded box. Make builds the nodes
 * and stores the parts in the Clock, and the two Tell overloads then fill them, with or without a
 * countdown.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.GoldRush;

/// <summary>A ring with its seconds, and what they are for.</summary>
internal sealed class Clock : Component
{
    private Ring ring = null!;
    private Label seconds = null!, text = null!;

    public static Node Make(Box box, float size)
    {
        Clock clock = new();
        return Ui.Surface("clock", box, new Surface(SKColor.Parse("#CC0A0620"), 99) { Line = Palette.Leaf }, clock,
            new Row { Gap = 14, Align = 0.5f },
            new Node("ring", InDisc(0, 0, 22), new Ring { Width = 7, ArcWidth = 6 }.Out(out clock.ring), new Node("seconds", All, new Label("", new(20, Weight.ExtraBold, SKColors.White)).Out(out clock.seconds))),
            new Node("text", In(0, 0, 0, 0), new Label("", new(size, Weight.Bold, SKColors.White)) { Fit = true, Maximum = box.Width - 110 }.Out(out clock.text)));
    }

    public void Tell(string what, int left, double whole)
    {
        ring.Start(left, whole);
        (text.Text, seconds.Text) = (what, $"{left}");
    }

    /// <summary>Nothing runs out.</summary>
    public void Tell(string what)
    {
        // The number is a child of the ring's node, so switching that node off hides both.
        ring.Node.Active = false;
        text.Text = what;
    }
}
