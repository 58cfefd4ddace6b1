using System.Numerics;

namespace Korval.Look;

/// <summary>A note over its node, after the mouse has rested on it for half a second.</summary>
public sealed class Tooltip : Component, IHitTarget
{
    private const double Rest = 0.5;
    private const float Widest = 360;
    private static readonly TextStyle style = new(18, Weight.SemiBold, Palette.Cream);
    private bool over;
    private Vector2 at;
    private double since;
    private Node? shown;

    public Tooltip() { }

    public Tooltip(string text) => Text = text;

    public string Text { get; set; } = "";
    public bool IsShown => shown is { Destroyed: false };

    protected override bool Takes(PointerStep step) => step == PointerStep.Enter;

    protected override void OnPointer(PointerStep step, Pointer pointer)
    {
        if (pointer.Id == Pointer.Mouse)
        {
            over = step == PointerStep.Enter;
            since = Host.Now;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        Pointer mouse = Host.Input.Mouse;
        over &= !mouse.IsDown;
        if (!over || Text.Length == 0)
        {
            Hide();
        }
        else if (shown == null && Vector2.Distance(at, mouse.Position) > 2)
        {
            (at, since) = (mouse.Position, Host.Now);
        }
        else if (shown == null && Host.Now - since >= Rest)
        {
            Show();
        }
    }

    private void Show()
    {
        Label label = new(Text, style) { Wrap = true, Fit = true, Maximum = Widest, Tags = false };
        Node text = new("text", Box.In(0, 0, 0, 0), label);
        shown = new("tip") { TakesHits = false };
        shown.Add(text);
        Host.Root.Add(shown);

        const float Margin = 8, Point = 11, Gap = 4;
        Vector2 size = text.Size + new Vector2(36, 18);
        Vector2 middle = Node.ToCanvasPoint(new(Node.Width / 2, 0));
        float top = Host.CanvasHeight - middle.Y - size.Y - Point - Gap;
        bool below = top < Margin;
        if (below)
        {
            top = Host.CanvasHeight - Node.ToCanvasPoint(new(0, Node.Height)).Y + Point + Gap;
        }

        float left = Math.Clamp(middle.X - size.X / 2, Margin, Host.CanvasWidth - size.X - Margin);
        shown.Box = Box.In(left, top, size.X, size.Y);
        shown.Add(new Skin(new Tip(below) { PointX = middle.X - left }));
        text.Box = Box.In(18, 9, text.Width, text.Height);
        shown.Alpha = 0;
        shown.FadeTo(1, 0.12);
    }

    private void Hide()
    {
        shown?.Destroy();
        shown = null;
    }

    protected override void OnDisable()
    {
        over = false;
        Hide();
    }
}
