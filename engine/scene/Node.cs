using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// A rectangle in the scene tree. Positions of nodes have y pointing up; drawing inside a node starts at its top left corner,
/// with y pointing down: see <see cref="NodeCoordinates"/>.
/// </summary>
public sealed class Node : NodeOrComponent
{
    private readonly List<Node> children = [];
    private readonly List<Node> displayChildren = [];
    private readonly List<Component> components = [];
    private Host? host;
    private bool active = true;
    private bool isBeingDestroyed;
    private bool isLayoutPending;
    private double? fadeInStartTime;

    // A box in canvas coordinates. It is applied when the node becomes part of a scene.
    private Box? pendingCanvasBox;

    // The node's size minus the distance between its anchors. If both anchors are equal, this is the size itself.
    private Vector2 sizeBeyondAnchors;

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

    /// <summary>
    /// Returns the component of the given type on the node at a path; an empty path is this node. Throws an exception that lists
    /// the available names if the node or component does not exist.
    /// </summary>
    public T Get<T>(string path = "") where T : class
    {
        Node node = (path.Length == 0 ? this : this.Find(path)) ?? throw new InvalidOperationException(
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
        Matrix3x2 oldLocalToCanvas = keepsTransform ? this.LocalToCanvas : default;
        Vector2 oldCanvasPosition = keepsTransform ? this.CanvasPosition : default;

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
            this.RestoreOnCanvas(oldLocalToCanvas, oldCanvasPosition);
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

    // ---- lifecycle

    // The callbacks of components can reorder or destroy nodes while a method iterates over them. The loops below therefore use copies of
    // the child list or check their index.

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

    // ---- position and size

    /// <summary>
    /// The lower left anchor, as a fraction of the parent's size. Changing an anchor keeps the value of <see cref="Position"/>,
    /// so the node moves.
    /// </summary>
    public Vector2 AnchorMin { get; set; } = new(0.5f);

    /// <summary>The upper right anchor. If it differs from <see cref="AnchorMin"/>, the node is resized with its parent.</summary>
    public Vector2 AnchorMax { get; set; } = new(0.5f);

    /// <summary>
    /// The point of the node that lies at <see cref="Position"/>, as a fraction of the node's size. The node turns and scales
    /// about this point.
    /// </summary>
    public Vector2 Pivot { get; set; } = new(0.5f);

    /// <summary>The offset of the pivot from the anchors, with y pointing up.</summary>
    public Vector2 Position { get; set; }

    public float X
    {
        get => Position.X;
        set => Position = new(value, Position.Y);
    }

    public float Y
    {
        get => Position.Y;
        set => Position = new(Position.X, value);
    }

    public Vector2 Scale { get; set; } = Vector2.One;

    /// <summary>In degrees, counter-clockwise.</summary>
    public float Rotation { get; set; }

    /// <summary>Rotation about the vertical axis, in degrees. Between 90 and 270 the back is visible.</summary>
    public float FlipAngle { get; set; }

    public bool ShowsBack => MathF.Cos(FlipAngle * MathF.PI / 180) < 0;

    public Vector2 Size
    {
        get => new(Width, Height);
        set
        {
            Width = value.X;
            Height = value.Y;
        }
    }

    public float Width
    {
        get => AnchorMin.X == AnchorMax.X ? sizeBeyondAnchors.X : sizeBeyondAnchors.X + (AnchorMax.X - AnchorMin.X) * (Parent?.Width ?? 0);
        set => ResizeBy(value - Width, 0);
    }

    public float Height
    {
        get => AnchorMin.Y == AnchorMax.Y ? sizeBeyondAnchors.Y : sizeBeyondAnchors.Y + (AnchorMax.Y - AnchorMin.Y) * (Parent?.Height ?? 0);
        set => ResizeBy(0, value - Height);
    }

    private void ResizeBy(float widthChange, float heightChange)
    {
        if (widthChange != 0 || heightChange != 0)
        {
            sizeBeyondAnchors += new Vector2(widthChange, heightChange);
            Parent?.ArrangeChildrenLater();
            OnResized();
        }
    }

    // Children whose anchors differ are resized together with this node.
    private void OnResized()
    {
        ArrangeChildrenLater();
        foreach (Node child in children)
        {
            if (child.AnchorMin != child.AnchorMax)
            {
                child.OnResized();
            }
        }
    }

    /// <summary>The node's rectangle in its parent, without rotation and scale.</summary>
    public Box Box
    {
        get
        {
            Vector2 pivot = this.PivotInParent;
            float width = Width, height = Height;
            return new(pivot.X - Pivot.X * width, pivot.Y - (1 - Pivot.Y) * height, width, height);
        }
        set
        {
            if (value.Kind == BoxKind.FillParent)
            {
                AnchorMin = Vector2.Zero;
                AnchorMax = Vector2.One;
                Position = Vector2.Zero;
                sizeBeyondAnchors = Vector2.Zero;
                return;
            }

            AnchorMin = AnchorMax = new(0, 1);
            Size = new(value.Width, value.Height);
            if (value.Kind == BoxKind.InParent)
            {
                Position = new(value.X + Pivot.X * value.Width, -value.Y - (1 - Pivot.Y) * value.Height);
            }
            else if (host != null)
            {
                PlaceOnCanvas(value);
            }
            else
            {
                pendingCanvasBox = value;
            }
        }
    }

    private void PlaceOnCanvas(Box box)
    {
        pendingCanvasBox = null;
        Vector2 parentCorner = Parent?.CanvasTopLeft ?? Vector2.Zero;
        Box = Box.InParent(box.X - parentCorner.X, box.Y - parentCorner.Y, box.Width, box.Height);
    }

    // ---- layout

    /// <summary>
    /// Schedules the layout of this node's children. The layout runs once before the next frame is drawn, even if this method is
    /// called several times.
    /// </summary>
    public void ArrangeChildrenLater()
    {
        if (host != null && !isLayoutPending)
        {
            isLayoutPending = true;
            host.QueueLayout(this);
        }
    }

    /// <summary>Called by the host when the scheduled layout is due.</summary>
    internal void RunScheduledLayout()
    {
        if (IsInScene)
        {
            ArrangeChildrenNow();
        }

        isLayoutPending = false;
    }

    /// <summary>Lays out this node's children immediately, for callers that need their positions.</summary>
    public void ArrangeChildrenNow()
    {
        isLayoutPending = false;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is LayoutComponent { Enabled: true } layout)
            {
                layout.RunSafely(layout.ArrangeChildren);
            }
        }
    }

    // ---- visual effects

    /// <summary>The opacity of this node and its descendants.</summary>
    public float Alpha { get; set; } = 1;

    /// <summary>
    /// How far from its position the node is drawn, with y pointing up. Like <see cref="Zoom"/>, it does not affect hit testing: a button
    /// that is drawn higher while the pointer is over it still reacts at its original position.
    /// </summary>
    public Vector2 DrawOffset { get; set; }

    /// <summary>The factor by which the node is drawn larger. Its centre stays in place.</summary>
    public float Zoom { get; set; } = 1;

    /// <summary>
    /// How transparent the node and its descendants are drawn, in addition to <see cref="Alpha"/>: 0 is opaque, 1 invisible.
    /// </summary>
    public float Transparency { get; set; }

    /// <summary>Draws the node transparent at first, then more and more opaque, because it has appeared later than its screen.</summary>
    public void FadeIn() => fadeInStartTime = host?.Now;

    /// <summary>The opacity with which the node is drawn, without the effects of its ancestors.</summary>
    internal float OwnOpacity
    {
        get
        {
            const double FadeInSeconds = 0.2;
            double fadeInProgress = (host?.Now - fadeInStartTime) / FadeInSeconds ?? 1;
            return Alpha * (1 - Transparency) * (float)Math.Min(fadeInProgress, 1);
        }
    }

    /// <summary>The opacity with which the node is drawn, including the effects of all ancestors: 0 is invisible.</summary>
    public float EffectiveOpacity => OwnOpacity * (Zoom == 0 ? 0 : 1) * (Parent?.EffectiveOpacity ?? 1);

    public override string ToString() => Path;
}
