namespace Korval.Engine;

/// <summary>
/// From its first frame in a scene to its end. In these steps a child may change its place among its brothers, or end: each
/// walks over a copy.
/// </summary>
public sealed partial class Node
{
    internal void Create(Host owner)
    {
        host = owner;
        if (pendingBox is { } box)
        {
            PlaceOnCanvas(box);
        }

        for (int i = 0; i < components.Count; i++)
        {
            components[i].Create();
        }

        foreach (Node child in children.ToArray())
        {
            if (child.host == null && child.Parent == this)
            {
                child.Create(owner);
            }
        }

        ArrangeLater();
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

    /// <summary>Adds what has something to do in this frame, parents before children. Nothing of it runs yet.</summary>
    internal void CollectUpdatingComponents(List<Component> updatingComponents)
    {
        foreach (Component component in components)
        {
            if (component.IsActive && (component.OverridesUpdate || !component.Started))
            {
                updatingComponents.Add(component);
            }
        }

        foreach (Node child in children)
        {
            if (child.ActiveInTree)
            {
                child.CollectUpdatingComponents(updatingComponents);
            }
        }
    }

    private void Disable()
    {
        ActiveInTree = false;
        Node[] now = [.. children];
        for (int i = now.Length - 1; i >= 0; i--)
        {
            if (now[i].ActiveInTree && now[i].Parent == this)
            {
                now[i].Disable();
            }
        }

        for (int i = components.Count - 1; i >= 0; i--)
        {
            components[i].Deactivate();
        }
    }

    /// <summary>Ends the node and all below it at once: from children to parents, from newest to oldest.</summary>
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
        Parent?.ArrangeLater();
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

    /// <summary>Ends the node when the present frame ends, or after a delay in game seconds.</summary>
    public void DestroyLater(double seconds = 0) => Host.DestroyLater(this, seconds);

    public void DestroyChildren()
    {
        for (int i = children.Count - 1; i >= 0; i = Math.Min(i, children.Count) - 1)
        {
            children[i].Destroy();
        }
    }
}
