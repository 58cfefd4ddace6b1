namespace Korval.Engine;

/// <summary>
/// Finds nodes and components in the scene tree, and compares the positions of nodes in it. The loops use an index, because "foreach"
/// allocates memory for each interface list, and some searches run in every frame.
/// </summary>
public static class NodeSearch
{
    /// <summary>
    /// Returns the descendant at a path of names separated by '/'; null if there is none. A path can leave out the nodes between
    /// two names.
    /// </summary>
    public static Node? Find(this Node node, string path)
    {
        Node? found = node;
        foreach (Range nameRange in path.AsSpan().Split('/'))
        {
            found = found == null ? null : FindDescendant(found, path.AsSpan()[nameRange]);
        }

        return found;
    }

    private static Node? FindDescendant(Node node, ReadOnlySpan<char> name)
    {
        IReadOnlyList<Node> children = node.Children;
        for (int i = 0; i < children.Count; i++)
        {
            if (name.SequenceEqual(children[i].Name))
            {
                return children[i];
            }
        }

        for (int i = 0; i < children.Count; i++)
        {
            if (FindDescendant(children[i], name) is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>Returns the component of the given type on this node or its nearest ancestor; null if there is none.</summary>
    public static T? FindUpwards<T>(this Node node) where T : class
    {
        for (Node? ancestor = node; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor.TryGet<T>() is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>Returns all components of the given type on this node and its descendants, in drawing order.</summary>
    public static IEnumerable<T> FindAll<T>(this Node node, bool includeHidden = false) where T : class
    {
        for (int i = 0; i < node.Components.Count; i++)
        {
            if (node.Components[i] is T found)
            {
                yield return found;
            }
        }

        for (int i = 0; i < node.Children.Count; i++)
        {
            Node child = node.Children[i];
            if (includeHidden || child.Active)
            {
                foreach (T found in child.FindAll<T>(includeHidden))
                {
                    yield return found;
                }
            }
        }
    }

    /// <summary>Whether this node is the other node or one of its descendants.</summary>
    public static bool IsInSubtreeOf(this Node node, Node other) => node == other || node.Parent?.IsInSubtreeOf(other) == true;

    /// <summary>
    /// Whether this node is drawn before the other node, so that the other node can cover it. Always false if the other node is
    /// not a sibling of this node or of one of its ancestors.
    /// </summary>
    public static bool IsBehind(this Node node, Node other) =>
        node.Parent == other.Parent ? node.SiblingIndex < other.SiblingIndex : node.Parent?.IsBehind(other) == true;
}
