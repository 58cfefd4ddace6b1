using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// A rectangle in the scene tree. Positions of nodes have y pointing up; drawing inside a node starts at its top left corner,
/// with y pointing down.
/// </summary>
public sealed partial class Node : NodeOrComponent
{
    private readonly List<Node> children = [];
    private readonly List<Node> displayChildren = [];
    private readonly List<Component> components = [];
    private bool active = true, isBeingDestroyed;
    // A box in canvas coordinates. It is applied when the node becomes part of a scene.
    private Box? pendingCanvasBox;

    public Node(string name = "") => Name = name;

    public Node(string name, Box box, params ReadOnlySpan<NodeOrComponent> parts) : this(name)
    {
        Box = box;
        Add(parts);
    }

    public string Name { get; set; }
    public Node? Parent { get; private set; }
    public IReadOnlyList<Node> Children => children;
    public IReadOnlyList<Component> Components => components;

    /// <summary>The opacity of this node and its descendants.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>Whether this node and its descendants can be hit by a pointer. If false, presses reach what lies behind them.</summary>
    public bool AcceptsPointer { get; set; } = true;

    /// <summary>Whether the controls of this node and its descendants ignore input. They still cover what lies behind them.</summary>
    public bool InputLocked { get; set; }

    public bool Destroyed { get; private set; }

    /// <summary>Hides the parts of the children that lie outside this node; null if nothing is clipped.</summary>
    internal ClipMask? Clip { get; set; }

    /// <summary>Whether this node is part of a scene.</summary>
    public bool IsInScene => host != null;

    /// <summary>Whether this node and all its ancestors are active and part of a scene.</summary>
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
            Parent?.ArrangeChildrenLater();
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

    // ---- scene tree

    public void Add(params ReadOnlySpan<NodeOrComponent> parts)
    {
        foreach (NodeOrComponent part in parts)
        {
            switch (part)
            {
                case Node child:
                    child.MoveInto(this, keepCanvasPosition: false);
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
            component.CallOnCreated();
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

    /// <summary>Moves this node to another parent, as its last child.</summary>
    /// <param name="parent">The new parent. If it is the current one, the node only comes to the front.</param>
    /// <param name="keepCanvasPosition">Whether the node keeps its position, rotation and scale on the canvas.</param>
    public void MoveInto(Node parent, bool keepCanvasPosition = true)
    {
        ObjectDisposedException.ThrowIf(Destroyed, this);
        parent.ThrowIfDestroyed(Name);
        for (Node? ancestor = parent; ancestor != null; ancestor = ancestor.Parent)
        {
            if (ancestor == this)
            {
                throw new InvalidOperationException($"Node '{Path}' cannot be moved into itself.");
            }
        }

        if (parent == Parent)
        {
            BringToFront();
            return;
        }

        bool keepsTransform = keepCanvasPosition && Parent != null && parent.host != null && host != null;
        Matrix3x2 oldLocalToCanvas = keepsTransform ? LocalToCanvas : default;
        Vector2 oldCanvasPosition = keepsTransform ? CanvasPosition : default;

        if (Parent != null)
        {
            if (ActiveInTree && !parent.ActiveInTree)
            {
                Disable();
            }

            Parent.children.Remove(this);
            Parent.ArrangeChildrenLater();
        }

        Parent = parent;
        parent.children.Add(this);
        parent.ArrangeChildrenLater();

        if (host == null && parent.host != null)
        {
            AttachToHost(parent.host);
        }

        if (keepsTransform)
        {
            Matrix3x2.Invert(parent.LocalToCanvas, out Matrix3x2 canvasToParent);
            Matrix3x2 newLocalToParent = oldLocalToCanvas * canvasToParent;
            float angle = MathF.Atan2(newLocalToParent.M12, newLocalToParent.M11);
            float scaleX = MathF.Sqrt(newLocalToParent.M11 * newLocalToParent.M11 + newLocalToParent.M12 * newLocalToParent.M12);
            float scaleY = newLocalToParent.GetDeterminant() / Math.Max(scaleX, 1e-6f);
            Rotation = -angle * 180 / MathF.PI;
            Scale = new(scaleX, scaleY);
            CanvasPosition = oldCanvasPosition;
        }

        if (host != null && active && parent.ActiveInTree && !ActiveInTree)
        {
            Enable();
        }
    }

    /// <summary>The position among the siblings. Later siblings are drawn on top. Values beyond the end mean the last position.</summary>
    public int SiblingIndex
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
            parent.ArrangeChildrenLater();
        }
    }

    public void BringToFront()
    {
        SiblingIndex = int.MaxValue;
        DisplayParent = DisplayParent;
    }

    public void SendToBack() => SiblingIndex = 0;

    /// <summary>Whether this node is the other node or one of its descendants.</summary>
    public bool IsInSubtreeOf(Node other) => this == other || Parent?.IsInSubtreeOf(other) == true;

    /// <summary>
    /// Whether this node is drawn before the other node, so that the other node can cover it. Always false if the other node is
    /// not a sibling of this node or of one of its ancestors.
    /// </summary>
    public bool IsBehind(Node other) => Parent == other.Parent ? SiblingIndex < other.SiblingIndex : Parent?.IsBehind(other) == true;

    /// <summary>
    /// If set, this node is drawn, and receives presses, as if it were a child of the given node, behind that node's real children.
    /// Its lifetime still depends on <see cref="Parent"/>. Both parents must fill the canvas, because positions are not converted.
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

    /// <summary>
    /// Returns the descendant at a path of names separated by '/'; null if there is none. A path can leave out the nodes between
    /// two names.
    /// </summary>
    public Node? Find(string path)
    {
        Node? node = this;
        foreach (Range nameRange in path.AsSpan().Split('/'))
        {
            node = node?.FindDescendant(path.AsSpan()[nameRange]);
        }

        return node;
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

    /// <summary>
    /// Returns the component of the given type on the node at a path; an empty path is this node. Throws an exception that lists
    /// the available names if the node or component does not exist.
    /// </summary>
    public T Get<T>(string path = "") where T : class
    {
        Node node = (path.Length == 0 ? this : Find(path)) ?? throw new InvalidOperationException(
            $"'{Path}' has no node '{path}'. Its children are: {string.Join(", ", children.Select(child => child.Name))}.");
        return node.TryGet<T>() ?? throw new InvalidOperationException(
            $"'{node.Path}' has no {typeof(T).Name}. Its components are: {string.Join(", ", node.components.Select(c => c.GetType().Name))}.");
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

    /// <summary>Returns the component of the given type on this node or its nearest ancestor; null if there is none.</summary>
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

    /// <summary>Returns all components of the given type on this node and its descendants, in drawing order.</summary>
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
