using System.Numerics;

namespace Korval.Look;

/// <summary>A note over its node, after the mouse has rested on it for half a second.</summary>
public sealed class Tooltip : Component, IHitTarget
{
    private const double HoverDelaySeconds = 0.5;
    private const float MaxWidth = 360;
    private static readonly TextStyle style = new(18, FontWeight.SemiBold, Palette.Cream);
    private bool isHovered;
    private Vector2 mousePosition;
    private double restStartTime;
    private Node? shownNode;

    public Tooltip() { }

    public Tooltip(string text) => Text = text;

    public string Text { get; set; } = "";
    public bool IsShown => shownNode is { Destroyed: false };

    protected override bool Accepts(PointerEvent step) => step == PointerEvent.Enter;

    protected override void OnPointer(PointerEvent step, Pointer pointer)
    {
        if (pointer.Id == Pointer.MouseId)
        {
            isHovered = step == PointerEvent.Enter;
            restStartTime = Host.Now;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        Pointer mouse = Host.Input.Mouse;
        isHovered &= !mouse.IsDown;
        if (!isHovered || Text.Length == 0)
        {
            Hide();
        }
        else if (shownNode == null && Vector2.Distance(mousePosition, mouse.Position) > 2)
        {
            (mousePosition, restStartTime) = (mouse.Position, Host.Now);
        }
        else if (shownNode == null && Host.Now - restStartTime >= HoverDelaySeconds)
        {
            Show();
        }
    }

    private void Show()
    {
        Label label = new(Text, style) { Wrap = true, AutoSize = true, MaxWidth = MaxWidth, UsesMarkup = false };
        Node text = new("text", Box.InParent(0, 0, 0, 0), label);
        shownNode = new("tip") { AcceptsPointer = false };
        shownNode.Add(text);
        Host.Root.Add(shownNode);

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
        shownNode.Box = Box.InParent(left, top, size.X, size.Y);
        shownNode.Add(new DrawingView(new TooltipShape(below) { PointX = middle.X - left }));
        text.Box = Box.InParent(18, 9, text.Width, text.Height);
        shownNode.Alpha = 0;
        shownNode.FadeTo(1, 0.12);
    }

    private void Hide()
    {
        shownNode?.Destroy();
        shownNode = null;
    }

    protected override void OnDisable()
    {
        isHovered = false;
        Hide();
    }
}
