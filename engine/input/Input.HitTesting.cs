using System.Numerics;

namespace Korval.Engine;

/// <summary>Finds the node under a point.</summary>
public sealed partial class Input
{
    /// <summary>Returns the topmost node that can be hit at a point on the canvas; null if there is none.</summary>
    public Node? FindNodeAt(Vector2 point) => FindNodeAt(host.Root, new Vector2(point.X, host.Root.Height - point.Y), isRoot: true);

    private Node? FindNodeAt(Node node, Vector2 pointInParent, bool isRoot = false)
    {
        if (!node.ActiveInTree || !node.AcceptsPointer || IsLeafWithoutHitTargets(node))
        {
            return null;
        }

        Vector2 point = isRoot ? pointInParent : node.FromParentPoint(pointInParent);
        if (node.Clip is { IsActive: true } && !IsInside(node, point, 0))
        {
            return null;
        }

        for (int i = node.Children.Count - 1; i >= 0; i--)
        {
            if (node.Children[i].DisplayParent == null && FindNodeAt(node.Children[i], point) is { } hit)
            {
                return hit;
            }
        }

        for (int i = node.DisplayChildren.Count - 1; i >= 0; i--)
        {
            if (FindNodeAt(node.DisplayChildren[i], point) is { } hit)
            {
                return hit;
            }
        }

        for (int i = 0; i < node.Components.Count; i++)
        {
            Component component = node.Components[i];
            if (component.IsActive && component is IHitTarget target && IsHit(component, target, point))
            {
                return node;
            }
        }

        return null;
    }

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
    private bool IsHit(Component component, IHitTarget target, Vector2 point)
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
                host.ReportError(component.Node, fault);
            }

            return false;
        }
    }

    private static bool IsInside(Node node, Vector2 point, float margin) =>
        point.X >= -margin && point.Y >= -margin && point.X <= node.Width + margin && point.Y <= node.Height + margin;

    /// <summary>
    /// Whether a press in the centre of a node would reach it or one of its descendants. False if its centre lies outside the
    /// canvas.
    /// </summary>
    public bool IsReachable(Node node) => IsReachable(node, new(0.5f));

    /// <summary>Whether a press on a certain point of a node would reach it or one of its descendants.</summary>
    /// <param name="node">The node to press.</param>
    /// <param name="relativePoint">The point as a fraction of the node's size, from its top left corner.</param>
    public bool IsReachable(Node node, Vector2 relativePoint)
    {
        Vector2 point = node.ToCanvasPoint(node.Size * relativePoint);
        for (Node? hit = host.Root.Contains(point) ? FindNodeAt(point) : null; hit != null; hit = hit.Parent)
        {
            if (hit == node)
            {
                return true;
            }
        }

        return false;
    }
}
