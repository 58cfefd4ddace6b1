using System.Numerics;

namespace Korval.Engine;

/// <summary>Finds the node under a point, and the components that receive an event there.</summary>
internal static class HitTest
{
    /// <summary>Returns the topmost node that can be hit at a point on the canvas; null if there is none.</summary>
    public static Node? FindNodeAt(Node root, Vector2 canvasPoint) => FindNodeIn(root, new(canvasPoint.X, root.Height - canvasPoint.Y));

    private static Node? FindNodeIn(Node node, Vector2 point)
    {
        // Only the children are clipped: the scroll bar of a list lies next to them.
        bool areChildrenVisible = node.Clip is not { IsActive: true } || IsInside(node, point, 0);
        for (int i = node.Children.Count - 1; areChildrenVisible && i >= 0; i--)
        {
            if (node.Children[i].DisplayParent == null && FindNodeInChild(node.Children[i], point) is { } hit)
            {
                return hit;
            }
        }

        for (int i = node.DisplayChildren.Count - 1; areChildrenVisible && i >= 0; i--)
        {
            if (FindNodeInChild(node.DisplayChildren[i], point) is { } hit)
            {
                return hit;
            }
        }

        for (int i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i] is { IsActive: true } component && component is IHitTarget target && IsHit(component, target, point))
            {
                return node;
            }
        }

        return null;
    }

    private static Node? FindNodeInChild(Node child, Vector2 pointInParent) =>
        child is { ActiveInTree: true, AcceptsPointer: true } && !IsLeafWithoutHitTargets(child)
            ? FindNodeIn(child, child.FromParentPoint(pointInParent))
            : null;

    // Most nodes are pictures and texts, which cannot be hit. Skipping them saves the calculation of their positions.
    private static bool IsLeafWithoutHitTargets(Node node)
    {
        if (node.Children.Count > 0 || node.DisplayChildren.Count > 0)
        {
            return false;
        }

        for (int i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i] is IHitTarget)
            {
                return false;
            }
        }

        return true;
    }

    // A failing hit test would fail again in every frame, so only its first exception is reported. Presses pass through the component.
    private static bool IsHit(Component component, IHitTarget target, Vector2 point)
    {
        try
        {
            return IsInside(component.Node, point, target.HitMargin) && target.IsHit(point);
        }
        catch (Exception fault)
        {
            if (!component.HasHitTestError)
            {
                component.HasHitTestError = true;
                component.Host.ReportError(component.Node, fault);
            }

            return false;
        }
    }

    private static bool IsInside(Node node, Vector2 point, float margin) =>
        point.X >= -margin && point.Y >= -margin && point.X <= node.Width + margin && point.Y <= node.Height + margin;

    /// <summary>Whether a press on a node would reach the node or one of its descendants. False outside the canvas.</summary>
    /// <param name="node">The node to press.</param>
    /// <param name="relativePoint">The point as a fraction of the node's size, from its top left corner; null for the centre.</param>
    public static bool IsReachable(Node node, Vector2? relativePoint = null)
    {
        Vector2 point = node.ToCanvasPoint(node.Size * (relativePoint ?? new(0.5f)));
        return node.HostOrNull?.Root is { } root && root.Contains(point) && FindNodeAt(root, point)?.IsInSubtreeOf(node) == true;
    }

    /// <summary>
    /// Finds the components that receive an event on a node. If no component of the node accepts the event, its parent is searched, and
    /// so on. <see cref="PointerEvent.Enter"/> goes to the node and all its ancestors.
    /// </summary>
    public static void FindReceivers(Node? startNode, PointerEvent pointerEvent, List<Component> receivers)
    {
        receivers.Clear();
        for (Node? node = startNode; node != null && (receivers.Count == 0 || pointerEvent == PointerEvent.Enter); node = node.Parent)
        {
            for (int i = 0; i < node.Components.Count; i++)
            {
                if (node.Components[i] is { IsActive: true } component && component.Accepts(pointerEvent))
                {
                    receivers.Add(component);
                }
            }
        }
    }
}
