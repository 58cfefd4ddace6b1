namespace Korval.Engine;

/// <summary>
/// Creating, enabling, disabling and destroying nodes. The callbacks of components can reorder or destroy nodes while a method
/// iterates over them, so the loops use copies of the child list or check their index.
/// </summary>
public sealed partial class Node
{
    internal void AttachToHost(Host newHost)
    {
        host = newHost;
        if (pendingCanvasBox is { } box)
        {
            PlaceOnCanvas(box);
        }

        for (int i = 0; i < components.Count; i++)
        {
            components[i].CallOnCreated();
        }

        foreach (Node child in children.ToArray())
        {
            if (child.host == null && child.Parent == this)
            {
                child.AttachToHost(newHost);
            }
        }

        ArrangeChildrenLater();
    }

    internal void Enable()
    {
        ActiveInTree = true;
        for (int i = 0; i < components.Count && ActiveInTree; i++)
        {
            components[i].Activate();
        }

        foreach (Node child in children.ToArray())
        {
            if (ActiveInTree && child is { active: true, ActiveInTree: false } && child.Parent == this)
            {
                child.Enable();
            }
        }
    }

    /// <summary>Adds to a list all active components that must be started or updated in this frame, parents before children.</summary>
    internal void CollectComponentsToUpdate(List<Component> componentsToUpdate)
    {
        foreach (Component component in components)
        {
            if (component.IsActive && (component.OverridesUpdate || !component.HasStarted))
            {
                componentsToUpdate.Add(component);
            }
        }

        foreach (Node child in children)
        {
            if (child.ActiveInTree)
            {
                child.CollectComponentsToUpdate(componentsToUpdate);
            }
        }
    }

    private void Disable()
    {
        ActiveInTree = false;
        Node[] childrenBefore = [.. children];
        for (int i = childrenBefore.Length - 1; i >= 0; i--)
        {
            if (childrenBefore[i].ActiveInTree && childrenBefore[i].Parent == this)
            {
                childrenBefore[i].Disable();
            }
        }

        for (int i = components.Count - 1; i >= 0; i--)
        {
            components[i].Deactivate();
        }
    }

    /// <summary>Destroys this node and its descendants immediately: children before parents, the last child first.</summary>
    public void Destroy()
    {
        if (Destroyed)
        {
            return;
        }

        if (ActiveInTree)
        {
            Disable();
        }

        DestroySubtree();
        Parent?.children.Remove(this);
        Parent?.ArrangeChildrenLater();
        Parent = null;
    }

    private void DestroySubtree()
    {
        if (isBeingDestroyed)
        {
            return;
        }

        isBeingDestroyed = true;
        for (int i = children.Count - 1; i >= 0; i--)
        {
            if (i < children.Count)
            {
                children[i].DestroySubtree();
            }
        }

        for (int i = components.Count - 1; i >= 0; i--)
        {
            components[i].Destroy();
        }

        DisplayParent = null;
        Destroyed = true;
        host?.Tweens.StopAll(this);
        host = null;
    }

    /// <summary>Destroys this node at the end of the current frame or, if a delay is given, after this number of seconds.</summary>
    public void DestroyLater(double seconds = 0) => Host.DestroyLater(this, seconds);

    public void DestroyChildren()
    {
        for (int i = children.Count - 1; i >= 0; i = Math.Min(i, children.Count) - 1)
        {
            children[i].Destroy();
        }
    }
}
