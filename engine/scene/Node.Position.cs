using System.Numerics;

namespace Korval.Engine;

/// <summary>Position, size and coordinate conversion.</summary>
public sealed partial class Node
{
    // The node's size minus the distance between its anchors. If both anchors are equal, this is the size itself.
    private Vector2 sizeBeyondAnchors;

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

    /// <summary>Changes the anchors or the pivot without moving the node on the screen.</summary>
    public void ChangePivotInPlace(Action change)
    {
        Box before = Box;
        change();
        Box after = Box;
        Position += new Vector2(before.X - after.X, after.Y - before.Y);
        Size = new(before.Width, before.Height);
    }

    /// <summary>The node's rectangle in its parent, without rotation and scale.</summary>
    public Box Box
    {
        get
        {
            Vector2 pivot = PivotInParent;
            float width = Width, height = Height;
            return new(pivot.X - Pivot.X * width, pivot.Y - (1 - Pivot.Y) * height, width, height);
        }
        set
        {
            if (value == Box.FillParent)
            {
                AnchorMin = Vector2.Zero;
                AnchorMax = Vector2.One;
                Position = Vector2.Zero;
                sizeBeyondAnchors = Vector2.Zero;
                return;
            }

            AnchorMin = AnchorMax = new(0, 1);
            Size = new(value.Width, value.Height);
            if (!value.IsCanvasRelative)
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

    /// <summary>The top left corner in canvas coordinates, with y pointing down. Ignores rotation and scale.</summary>
    private Vector2 CanvasTopLeft
    {
        get
        {
            Box box = Box;
            return Parent == null ? Vector2.Zero : Parent.CanvasTopLeft + new Vector2(box.X, box.Y);
        }
    }

    private Vector2 PivotInParent
    {
        get
        {
            float parentWidth = Parent?.Width ?? 0;
            float parentHeight = Parent?.Height ?? 0;
            float x = (AnchorMin.X + (AnchorMax.X - AnchorMin.X) * Pivot.X) * parentWidth + Position.X;
            float y = (1 - AnchorMin.Y - (AnchorMax.Y - AnchorMin.Y) * Pivot.Y) * parentHeight - Position.Y;
            return new(x, y);
        }
    }

    /// <summary>
    /// Converts coordinates of this node to those of its parent. Both start at the top left corner, with y pointing down.
    /// </summary>
    internal Matrix3x2 LocalToParent
    {
        get
        {
            Vector2 pivotInParent = PivotInParent;
            Vector2 pivotInNode = new(Pivot.X * Width, (1 - Pivot.Y) * Height);
            float scaleX = Scale.X, scaleY = Scale.Y;
            if (FlipAngle != 0)
            {
                scaleX *= MathF.Cos(FlipAngle * MathF.PI / 180);
            }

            if (Rotation == 0)
            {
                return new(scaleX, 0, 0, scaleY, pivotInParent.X - pivotInNode.X * scaleX, pivotInParent.Y - pivotInNode.Y * scaleY);
            }

            (float sin, float cos) = MathF.SinCos(-Rotation * MathF.PI / 180);
            Matrix3x2 matrix = new(scaleX * cos, scaleX * sin, -scaleY * sin, scaleY * cos, 0, 0);
            matrix.Translation = pivotInParent - Vector2.TransformNormal(pivotInNode, matrix);
            return matrix;
        }
    }

    /// <summary>
    /// Converts coordinates of this node to those of the canvas. Both start at the top left corner, with y pointing down.
    /// </summary>
    internal Matrix3x2 LocalToCanvas => Parent == null ? Matrix3x2.Identity : LocalToParent * Parent.LocalToCanvas;

    private float CanvasHeight => host?.Root.Height ?? Host.CanvasHeight;

    /// <summary>The position of the pivot on the canvas, from the lower left corner, with y pointing up.</summary>
    public Vector2 CanvasPosition
    {
        get => ToCanvasPoint(new(Pivot.X * Width, (1 - Pivot.Y) * Height));
        set
        {
            Matrix3x2.Invert(Parent?.LocalToCanvas ?? Matrix3x2.Identity, out Matrix3x2 canvasToParent);
            Vector2 targetPivot = Vector2.Transform(new(value.X, CanvasHeight - value.Y), canvasToParent);
            Vector2 currentPivot = PivotInParent;
            Position += new Vector2(targetPivot.X - currentPivot.X, currentPivot.Y - targetPivot.Y);
        }
    }

    /// <summary>
    /// Converts a point of this node (from its top left corner, y down) to a point on the canvas
    /// (from the lower left corner, y up).
    /// </summary>
    public Vector2 ToCanvasPoint(Vector2 localPoint)
    {
        Vector2 point = Vector2.Transform(localPoint, LocalToCanvas);
        return new(point.X, CanvasHeight - point.Y);
    }

    /// <summary>
    /// Converts a point on the canvas (from the lower left corner, y up) to a point of this node
    /// (from its top left corner, y down).
    /// </summary>
    public Vector2 FromCanvasPoint(Vector2 canvasPoint)
    {
        Matrix3x2.Invert(LocalToCanvas, out Matrix3x2 canvasToNode);
        return Vector2.Transform(new(canvasPoint.X, CanvasHeight - canvasPoint.Y), canvasToNode);
    }

    internal Vector2 FromParentPoint(Vector2 parentPoint)
    {
        Matrix3x2 localToParent = LocalToParent;
        if (localToParent is { M12: 0, M21: 0 })
        {
            if (localToParent is { M11: 0 } or { M22: 0 })
            {
                return new(float.NaN);
            }

            float x = (parentPoint.X - localToParent.M31) / localToParent.M11;
            float y = (parentPoint.Y - localToParent.M32) / localToParent.M22;
            return new(x, y);
        }

        return Matrix3x2.Invert(localToParent, out Matrix3x2 parentToNode) ? Vector2.Transform(parentPoint, parentToNode) : new(float.NaN);
    }

    /// <summary>Whether a point on the canvas (y up) lies in this node, enlarged by a margin on each side.</summary>
    public bool Contains(Vector2 canvasPoint, float margin = 0)
    {
        Vector2 localPoint = FromCanvasPoint(canvasPoint);
        return localPoint.X >= -margin && localPoint.Y >= -margin && localPoint.X <= Width + margin && localPoint.Y <= Height + margin;
    }

    // ---- layout

    internal bool IsLayoutPending { get; set; }

    /// <summary>
    /// Schedules the layout of this node's children. The layout runs once before the next frame is drawn, even if this method is
    /// called several times.
    /// </summary>
    public void ArrangeChildrenLater() => host?.QueueLayout(this);

    /// <summary>Lays out this node's children immediately, for callers that need their positions.</summary>
    public void ArrangeChildrenNow()
    {
        IsLayoutPending = false;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is LayoutComponent { Enabled: true } layout)
            {
                layout.RunSafely(layout.ArrangeChildren);
            }
        }
    }
}
