namespace Korval.Engine;

/// <summary>Lets content fade in that appears later than its screen, for example because the server has sent it only now.</summary>
public static class LateContent
{
    /// <summary>Runs an action that shows such content in a node. All nodes and texts that become visible fade in.</summary>
    public static void FadeInContent(this Node screen, Action show)
    {
        HashSet<Node> visibleBefore = [.. GetVisibleNodes(screen)];
        show();
        foreach (Node node in GetVisibleNodes(screen))
        {
            if (!visibleBefore.Contains(node) && visibleBefore.Contains(node.Parent!))
            {
                node.FadeIn();
            }
        }
    }

    /// <summary>Shows or hides a node. If it appears, it fades in.</summary>
    public static void SetVisible(this Node node, bool isVisible)
    {
        if (isVisible && !node.Active)
        {
            node.FadeIn();
        }

        node.Active = isVisible;
    }

    private static IEnumerable<Node> GetVisibleNodes(Node node)
    {
        bool isVisible = node.Active && node.TryGet<Label>() is not { Text: "" };
        return isVisible ? node.Children.SelectMany(GetVisibleNodes).Prepend(node) : [];
    }
}
