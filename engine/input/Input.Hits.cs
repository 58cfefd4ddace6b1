using System.Numerics;

namespace Korval.Engine;

/// <summary>What lies under a point of the canvas.</summary>
public sealed partial class Input
{
    /// <summary>The topmost node at a point of the canvas that takes hits.</summary>
    public Node? NodeAt(Vector2 at) => NodeAt(host.Root, new Vector2(at.X, host.Root.Height - at.Y), isRoot: true);

    private Node? NodeAt(Node node, Vector2 inParent, bool isRoot = false)
    {
        if (!node.ActiveInTree || !node.TakesHits || IsOnlySeen(node))
        {
            return null;
        }

        Vector2 at = isRoot ? inParent : node.FromParentPoint(inParent);
        if (node.Clip is { IsOn: true } && !IsInside(node, at, 0))
        {
            return null;
        }

        for (int i = node.Children.Count - 1; i >= 0; i--)
        {
            if (node.Children[i].ShownOver == null && NodeAt(node.Children[i], at) is { } hit)
            {
                return hit;
            }
        }

        for (int i = node.Guests.Count - 1; i >= 0; i--)
        {
            if (NodeAt(node.Guests[i], at) is { } hit)
            {
                return hit;
            }
        }

        for (int i = 0; i < node.Components.Count; i++)
        {
            Component component = node.Components[i];
            if (component.IsOn && component is IHitTarget target && IsHit(component, target, at))
            {
                return node;
            }
        }

        return null;
    }

    // Most nodes are pictures and texts: where they stand need not be worked out.
    private static bool IsOnlySeen(Node node)
    {
        if (node.Children.Count > 0 || node.Guests.Count > 0)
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
    private bool IsHit(Component component, IHitTarget target, Vector2 at)
    {
        try
        {
            return IsInside(component.Node, at, target.HitMargin) && target.IsHit(at);
        }
        catch (Exception fault)
        {
            if (!component.FailsToHit)
            {
                component.FailsToHit = true;
                host.Report(component.Node, fault);
            }

            return false;
        }
    }

    private static bool IsInside(Node node, Vector2 at, float margin) =>
        at.X >= -margin && at.Y >= -margin && at.X <= node.Width + margin && at.Y <= node.Height + margin;

    /// <summary>Whether a press in the middle of a node would reach it or something in it. What has slid off the canvas cannot be pressed.</summary>
    public bool CanReach(Node node) => CanReach(node, new(0.5f));

    /// <param name="node">It or something in it is to be pressed.</param>
    /// <param name="share">Where: from its upper left corner to the lower right one.</param>
    public bool CanReach(Node node, Vector2 share)
    {
        Vector2 at = node.ToCanvasPoint(node.Size * share);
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
