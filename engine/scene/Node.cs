using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// A rectangle in the tree of the scene. Positions are y upward; drawing inside a node counts from its top left corner
/// downwards.
/// </summary>
public sealed partial class Node : Part
{
    private readonly List<Node> children = [];
    private readonly List<Node> displayChildren = [];
    private readonly List<Component> components = [];
    private bool active = true, isBeingDestroyed;
    private Box? pendingBox;

    public Node(string name = "") => Name = name;

    public Node(string name, Box box, params ReadOnlySpan<Part> parts) : this(name)
    {
        Box = box;
        Add(parts);
    }

    public string Name { get; set; }
    public Node? Parent { get; private set; }
    public IReadOnlyList<Node> Children => children;
    public IReadOnlyList<Component> Components => components;

    /// <summary>Opacity of this node and all below it.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>False lets every press go through this node and all below it.</summary>
    public bool AcceptsPointer { get; set; } = true;

    /// <summary>True makes the controls at and below this node take no input, though they still cover what is behind.</summary>
    public bool InputLocked { get; set; }

    public bool Destroyed { get; private set; }

    /// <summary>The window through which the children are seen, if there is one.</summary>
    internal ClipMask? Clip { get; set; }

    /// <summary>Created: the node is part of a live scene.</summary>
    public bool IsLive => host != null;

    /// <summary>Shown together with all its parents in a live scene.</summary>
    public bool ActiveInTree { get; private set; }

    private Host? host;

    public Host Host => host ?? throw new InvalidOperationException(
        Destroyed ? $"Node '{Name}' has been destroyed." : $"Node '{Name}' is not part of a scene yet.");

    internal Host? HostOrNull => host;

    public bool Active
    {
        get => active;
        set
        {
            if (active == value)
            {
                return;
            }

            active = value;
            Parent?.ArrangeLater();
            if (host != null && (Parent == null || Parent.ActiveInTree))
            {
                if (value)
                {
                    Enable();
                }
                else
                {
                    Disable();
                }
            }
        }
    }

    public string Path => Parent == null ? Name : $"{Parent.Path}/{Name}";

    // ---- the tree

    public void Add(params ReadOnlySpan<Part> parts)
    {
        foreach (Part part in parts)
        {
            switch (part)
            {
                case Node child:
                    child.MoveInto(this, keepOnScreen: false);
                    break;
                case Component component:
                    AddComponent(component);
                    break;
            }
        }
    }

    private void AddComponent(Component component)
    {
        ThrowIfDestroyed(component.GetType().Name);
        component.AttachTo(this);
        components.Add(component);
        if (host != null)
        {
            component.Create();
            if (ActiveInTree)
            {
                component.Activate();
            }
        }
    }

    private void ThrowIfDestroyed(string addedName)
    {
        if (Destroyed)
        {
            throw new InvalidOperationException($"Node '{Name}' has been destroyed: '{addedName}' cannot be added to it.");
        }
    }

    /// <summary>Moves the node under another parent, as its last child.</summary>
    public void MoveInto(Node parent, bool keepOnScreen = true)
    {
        ObjectDisposedException.ThrowIf(Destroyed, this);
        parent.ThrowIfDestroyed(Name);
        for (Node? above = parent; above != null; above = above.Parent)
        {
            if (above == this)
            {
                throw new InvalidOperationException($"Node '{Path}' cannot be moved into itself.");
            }
        }

        if (parent == Parent)
        {
            BringToFront();
            return;
        }

        bool keep = keepOnScreen && Parent != null && parent.host != null && host != null;
        Matrix3x2 before = keep ? ToCanvas : default;
        Vector2 place = keep ? CanvasPosition : default;

        if (Parent != null)
        {
            if (ActiveInTree && !parent.ActiveInTree)
            {
                Disable();
            }

            Parent.children.Remove(this);
            Parent.ArrangeLater();
        }

        Parent = parent;
        parent.children.Add(this);
        parent.ArrangeLater();

        if (host == null && parent.host != null)
        {
            Create(parent.host);
        }

        if (keep)
        {
            Matrix3x2.Invert(parent.ToCanvas, out Matrix3x2 back);
            Matrix3x2 local = before * back;
            float turn = MathF.Atan2(local.M12, local.M11);
            float scaleX = MathF.Sqrt(local.M11 * local.M11 + local.M12 * local.M12);
            float scaleY = local.GetDeterminant() / Math.Max(scaleX, 1e-6f);
            Rotation = -turn * 180 / MathF.PI;
            Scale = new(scaleX, scaleY);
            CanvasPosition = place;
        }

        if (host != null && active && parent.ActiveInTree && !ActiveInTree)
        {
            Enable();
        }
    }

    /// <summary>Place among the brothers: later ones are drawn on top. A number past the end means last.</summary>
    public int Index
    {
        get => Parent?.children.IndexOf(this) ?? 0;
        set
        {
            if (Parent is not { } parent)
            {
                return;
            }

            parent.children.Remove(this);
            parent.children.Insert(Math.Clamp(value, 0, parent.children.Count), this);
            parent.ArrangeLater();
        }
    }

    public void BringToFront()
    {
        Index = int.MaxValue;
        DisplayParent = DisplayParent;
    }

    public void SendToBack() => Index = 0;

    /// <summary>It is this node, or below it.</summary>
    public bool IsIn(Node other) => this == other || Parent?.IsIn(other) == true;

    /// <summary>It lies in an earlier brother of the other one.</summary>
    public bool IsBehind(Node other) => Parent == other.Parent ? Index < other.Index : Parent?.IsBehind(other) == true;

    /// <summary>
    /// It is seen and pressed behind the children of that node, not among its brothers. It lives here all the same. This
    /// is for what fills the canvas, as its parent and the other node do.
    /// </summary>
    public Node? DisplayParent
    {
        get;
        set
        {
            field?.displayChildren.Remove(this);
            field = value;
            field?.displayChildren.Add(this);
        }
    }

    internal IReadOnlyList<Node> DisplayChildren => displayChildren;

    /// <summary>The node at a path of names below this one; each name is looked for depth first.</summary>
    public Node? Find(string path)
    {
        Node? at = this;
        foreach (Range part in path.AsSpan().Split('/'))
        {
            at = at?.FindDescendant(path.AsSpan()[part]);
        }

        return at;
    }

    private Node? FindDescendant(ReadOnlySpan<char> name)
    {
        foreach (Node child in children)
        {
            if (name.SequenceEqual(child.Name))
            {
                return child;
            }
        }

        foreach (Node child in children)
        {
            if (child.FindDescendant(name) is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>The component of a type on the node at a path ("" is this node). Throws, naming what is there.</summary>
    public T Get<T>(string path = "") where T : class
    {
        Node node = (path.Length == 0 ? this : Find(path)) ?? throw new InvalidOperationException(
            $"No node '{path}' below '{Path}'. It has: {string.Join(", ", children.Select(child => child.Name))}.");
        return node.TryGet<T>() ?? throw new InvalidOperationException(
            $"No {typeof(T).Name} on '{node.Path}'. It has: {string.Join(", ", node.components.Select(c => c.GetType().Name))}.");
    }

    public T? TryGet<T>() where T : class
    {
        foreach (Component component in components)
        {
            if (component is T found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>The nearest component of a type on this node or above it.</summary>
    public T? FindUpwards<T>() where T : class
    {
        for (Node? node = this; node != null; node = node.Parent)
        {
            if (node.TryGet<T>() is { } found)
            {
                return found;
            }
        }

        return null;
    }

    /// <summary>All components of a type on this node and below it, in the order in which they are drawn.</summary>
    public IEnumerable<T> FindAll<T>(bool includeHidden = false) where T : class
    {
        foreach (Component component in components)
        {
            if (component is T found)
            {
                yield return found;
            }
        }

        foreach (Node child in children)
        {
            if (includeHidden || child.active)
            {
                foreach (T found in child.FindAll<T>(includeHidden))
                {
                    yield return found;
                }
            }
        }
    }

    public override string ToString() => Path;
}
