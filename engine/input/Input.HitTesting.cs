using System.Numerics;

namespace Korval.Engine;

/// <summary>What lies under a point of the canvas.</summary>
public sealed partial class Input
{
    /// <summary>The topmost node at a point of the canvas that takes hits.</summary>
    public Node? NodeAt(Vector2 point) => NodeAt(host.Root, new Vector2(point.X, host.Root.Height - point.Y), isRoot: true);

    private Node? NodeAt(Node node, Vector2 pointInParent, bool isRoot = false)
    {
        if (!node.ActiveInTree || !node.AcceptsPointer || IsLeafWithoutHitTargets(node))
        {
            return null;
        }

        Vector2 at = isRoot ? pointInParent : node.FromParentPoint(pointInParent);
        if (node.Clip is { IsActive: true } && !IsInside(node, at, 0))
        {
            return null;
        }

        for (int i = node.Children.Count - 1; i >= 0; i--)
        {
            if (node.Children[i].DisplayParent == null && NodeAt(node.Children[i], at) is { } hit)
            {
                return hit;
            }
        }

        for (int i = node.DisplayChildren.Count - 1; i >= 0; i--)
        {
            if (NodeAt(node.DisplayChildren[i], at) is { } hit)
            {
                return hit;
            }
        }

        for (int i = 0; i < node.Components.Count; i++)
        {
            Component component = node.Components[i];
            if (component.IsActive && component is IHitTarget target && IsHit(component, target, at))
            {
                return node;
            }
        }

        return null;
    }

    // Most nodes are pictures and texts: where they stand need not be worked out.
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

    // What fails here fails in every frame: it is told once, and cannot be pressed.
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
                host.Report(component.Node, fault);
            }

            return false;
        }
    }

    private static bool IsInside(Node node, Vector2 point, float margin) =>
        point.X >= -margin && point.Y >= -margin && point.X <= node.Width + margin && point.Y <= node.Height + margin;

    /// <summary>Whether a press in the middle of a node would reach it or something in it. What has slid off the canvas cannot be pressed.</summary>
    public bool CanReach(Node node) => CanReach(node, new(0.5f));

    /// <param name="node">It or something in it is to be pressed.</param>
    /// <param name="fraction">Where: from its upper left corner to the lower right one.</param>
    public bool CanReach(Node node, Vector2 fraction)
    {
        Vector2 at = node.ToCanvasPoint(node.Size * fraction);
        for (Node? hit = host.Root.Contains(at) ? NodeAt(at) : null; hit != null; hit = hit.Parent)
        {
            if (hit == node)
            {
                return true;
            }
        }

        return false;
    }
}
