/*
 * Pointer events only record whether the mouse is over the node and restart the timer; the
 * per-frame update decides when the tooltip appears or goes. Show builds a separate node under the
 * host's root, so Hide must destroy it explicitly, also when the component is disabled. While
 * tooltipNode is set, neither mouse movement nor a new Text rebuilds it.
 */
using System.Numerics;

namespace Korval.Look;

/// <summary>A short text near its node. It appears when the mouse has rested on the node for half a second.</summary>
public sealed class Tooltip : Component, IHitTarget
{
    private const double HoverDelaySeconds = 0.5;
    private const float MaxWidth = 360;
    private static readonly TextStyle style = new(18, FontWeight.SemiBold, Palette.Cream);
    private bool isHovered;
    private Vector2 mousePosition;
    private double mouseStopTime;
    private Node? tooltipNode;

    public Tooltip() { }

    public Tooltip(string text) => Text = text;

    public string Text { get; set; } = "";
    public bool IsShown => tooltipNode is { Destroyed: false };

    protected override bool Accepts(PointerEvent pointerEvent) => pointerEvent == PointerEvent.Enter;

    protected override void OnPointer(PointerEvent pointerEvent, Pointer pointer)
    {
        if (pointer.Id == Pointer.MouseId)
        {
            isHovered = pointerEvent == PointerEvent.Enter;
            mouseStopTime = Host.Now;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        Pointer mouse = Host.Input.Mouse;
        // A press ends the hover until the next Enter event, so releasing the button does not
        // bring the tooltip back.
        isHovered &= !mouse.IsDown;
        if (!isHovered || Text.Length == 0)
        {
            Hide();
        }
        else if (tooltipNode == null && Vector2.Distance(mousePosition, mouse.Position) > 2)
        {
            // Moves only past 2 units from the last stored position, so jitter does not restart
            // the delay but slow drift adds up.
            mousePosition = mouse.Position;
            mouseStopTime = Host.Now;
        }
        else if (tooltipNode == null && Host.Now - mouseStopTime >= HoverDelaySeconds)
        {
            Show();
        }
    }

    private void Show()
    {
        Label label = new(Text, style) { Wrap = true, AutoSize = true, MaxWidth = MaxWidth, UsesMarkup = false };
        Node text = new("text", Box.InParent(0, 0, 0, 0), label);
        tooltipNode = new("tip") { AcceptsPointer = false };
        tooltipNode.Add(text);
        Host.Root.Add(tooltipNode);

        const float Margin = 8, ArrowHeight = 11, Gap = 4;
        Vector2 size = text.Size + new Vector2(36, 18);
        Vector2 topCentre = Node.ToCanvasPoint(new(Node.Width / 2, 0));
        // Canvas Y grows upwards while box tops count downwards, hence the subtraction. With
        // canvas height 800, node top at 780 and size.Y 40, top is -35, so the tooltip goes below.
        float top = Host.CanvasHeight - topCentre.Y - size.Y - ArrowHeight - Gap;
        bool isBelow = top < Margin;
        if (isBelow)
        {
            top = Host.CanvasHeight - Node.ToCanvasPoint(new(0, Node.Height)).Y + ArrowHeight + Gap;
        }

        float left = Math.Clamp(topCentre.X - size.X / 2, Margin, Host.CanvasWidth - size.X - Margin);
        tooltipNode.Box = Box.InParent(left, top, size.X, size.Y);
        // Relative to the tooltip, so the arrow still points at the node's centre after clamping:
        // centre 50 and width 200 give left 8 and ArrowX 42.
        tooltipNode.Add(new DrawingView(new TooltipShape(isBelow) { ArrowX = topCentre.X - left }));
        text.Box = Box.InParent(18, 9, text.Width, text.Height);
        tooltipNode.Alpha = 0;
        tooltipNode.FadeTo(1, 0.12);
    }

    private void Hide()
    {
        tooltipNode?.Destroy();
        tooltipNode = null;
    }

    protected override void OnDisable()
    {
        isHovered = false;
        Hide();
    }
}
