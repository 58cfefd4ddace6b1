using System.Numerics;

namespace Korval.Engine;

/// <summary>Where a node stands.</summary>
public sealed partial class Node
{
    private Vector2 sizeDelta;

    /// <summary>Lower left anchor as a share of the parent; changing it keeps the value of the position.</summary>
    public Vector2 AnchorMin { get; set; } = new(0.5f);
    public Vector2 AnchorMax { get; set; } = new(0.5f);

    /// <summary>The point, as a share of the own size, that stands at the position and that turning and scaling keep.</summary>
    public Vector2 Pivot { get; set; } = new(0.5f);

    /// <summary>From the anchors to the pivot, y upward.</summary>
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

    /// <summary>Degrees against the clock.</summary>
    public float Rotation { get; set; }

    /// <summary>Degrees about the upright axis; between 90 and 270 the back is seen.</summary>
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
        get => AnchorMin.X == AnchorMax.X ? sizeDelta.X : sizeDelta.X + (AnchorMax.X - AnchorMin.X) * (Parent?.Width ?? 0);
        set => ResizeBy(value - Width, 0);
    }

    public float Height
    {
        get => AnchorMin.Y == AnchorMax.Y ? sizeDelta.Y : sizeDelta.Y + (AnchorMax.Y - AnchorMin.Y) * (Parent?.Height ?? 0);
        set => ResizeBy(0, value - Height);
    }

    private void ResizeBy(float widthChange, float heightChange)
    {
        if (widthChange != 0 || heightChange != 0)
        {
            sizeDelta += new Vector2(widthChange, heightChange);
            Parent?.ArrangeLater();
            OnResized();
        }
    }

    // Children that are stretched with the node have changed with it.
    private void OnResized()
    {
        ArrangeLater();
        foreach (Node child in children)
        {
            if (child.AnchorMin != child.AnchorMax)
            {
                child.OnResized();
            }
        }
    }

    /// <summary>Changes anchors or pivot and keeps the node where it is seen.</summary>
    public void ChangePivotInPlace(Action change)
    {
        Box before = Box;
        change();
        Box after = Box;
        Position += new Vector2(before.X - after.X, after.Y - before.Y);
        Size = new(before.Width, before.Height);
    }

    /// <summary>The place inside the parent, unturned and unscaled, from its top left corner downwards.</summary>
    public Box Box
    {
        get
        {
            Vector2 at = PivotInParent;
            float width = Width, height = Height;
            return new(at.X - Pivot.X * width, at.Y - (1 - Pivot.Y) * height, width, height);
        }
        set
        {
            if (value == Box.FillParent)
            {
                (AnchorMin, AnchorMax, Position, sizeDelta) = (Vector2.Zero, Vector2.One, Vector2.Zero, Vector2.Zero);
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
                pendingBox = value;
            }
        }
    }

    private void PlaceOnCanvas(Box box)
    {
        pendingBox = null;
        Vector2 corner = Parent?.CanvasTopLeft ?? Vector2.Zero;
        Box = Box.InParent(box.X - corner.X, box.Y - corner.Y, box.Width, box.Height);
    }

    /// <summary>Top left corner on the canvas, y downwards, as laid out: without scale and turning.</summary>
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
            float parentWidth = Parent?.Width ?? 0, parentHeight = Parent?.Height ?? 0;
            float x = (AnchorMin.X + (AnchorMax.X - AnchorMin.X) * Pivot.X) * parentWidth + Position.X;
            float y = (1 - AnchorMin.Y - (AnchorMax.Y - AnchorMin.Y) * Pivot.Y) * parentHeight - Position.Y;
            return new(x, y);
        }
    }

    /// <summary>From the own top left corner, y down, to that of the parent.</summary>
    internal Matrix3x2 ToParent
    {
        get
        {
            Vector2 at = PivotInParent;
            Vector2 middle = new(Pivot.X * Width, (1 - Pivot.Y) * Height);
            float scaleX = Scale.X, scaleY = Scale.Y;
            if (FlipAngle != 0)
            {
                scaleX *= MathF.Cos(FlipAngle * MathF.PI / 180);
            }

            if (Rotation == 0)
            {
                return new(scaleX, 0, 0, scaleY, at.X - middle.X * scaleX, at.Y - middle.Y * scaleY);
            }

            (float sin, float cos) = MathF.SinCos(-Rotation * MathF.PI / 180);
            Matrix3x2 turned = new(scaleX * cos, scaleX * sin, -scaleY * sin, scaleY * cos, 0, 0);
            turned.Translation = at - Vector2.TransformNormal(middle, turned);
            return turned;
        }
    }

    /// <summary>From the own top left corner, y down, to that of the canvas.</summary>
    internal Matrix3x2 ToCanvas => Parent == null ? Matrix3x2.Identity : ToParent * Parent.ToCanvas;

    private float CanvasHeight => host?.Root.Height ?? Host.CanvasHeight;

    /// <summary>The pivot on the canvas, from its lower left corner, y upward.</summary>
    public Vector2 CanvasPosition
    {
        get => ToCanvasPoint(new(Pivot.X * Width, (1 - Pivot.Y) * Height));
        set
        {
            Matrix3x2.Invert(Parent?.ToCanvas ?? Matrix3x2.Identity, out Matrix3x2 back);
            Vector2 wanted = Vector2.Transform(new(value.X, CanvasHeight - value.Y), back);
            Vector2 now = PivotInParent;
            Position += new Vector2(wanted.X - now.X, now.Y - wanted.Y);
        }
    }

    /// <summary>A point of this node (top left corner, y down) on the canvas (lower left corner, y upward).</summary>
    public Vector2 ToCanvasPoint(Vector2 localPoint)
    {
        Vector2 at = Vector2.Transform(localPoint, ToCanvas);
        return new(at.X, CanvasHeight - at.Y);
    }

    /// <summary>A point of the canvas (lower left corner, y upward) in this node (top left corner, y down).</summary>
    public Vector2 FromCanvasPoint(Vector2 canvasPoint)
    {
        Matrix3x2.Invert(ToCanvas, out Matrix3x2 back);
        return Vector2.Transform(new(canvasPoint.X, CanvasHeight - canvasPoint.Y), back);
    }

    internal Vector2 FromParentPoint(Vector2 parentPoint)
    {
        Matrix3x2 there = ToParent;
        if (there is { M12: 0, M21: 0 })
        {
            return there is { M11: not 0, M22: not 0 } ? new((parentPoint.X - there.M31) / there.M11, (parentPoint.Y - there.M32) / there.M22) : new(float.NaN);
        }

        return Matrix3x2.Invert(there, out Matrix3x2 back) ? Vector2.Transform(parentPoint, back) : new(float.NaN);
    }

    /// <summary>Whether a point of the canvas (y upward) lies in this node, widened to what a finger needs.</summary>
    public bool Contains(Vector2 canvasPoint, float margin = 0)
    {
        Vector2 own = FromCanvasPoint(canvasPoint);
        return own.X >= -margin && own.Y >= -margin && own.X <= Width + margin && own.Y <= Height + margin;
    }

    // ---- arranging

    internal bool ArrangePending { get; set; }

    /// <summary>The rows, columns and grids here are laid out before the next picture, once.</summary>
    public void ArrangeLater() => host?.QueueArrange(this);

    /// <summary>Lays out this node's children now, for whoever needs the result at once.</summary>
    public void ArrangeNow()
    {
        ArrangePending = false;
        for (int i = 0; i < components.Count; i++)
        {
            if (components[i] is Arranger { Enabled: true } arranger)
            {
                arranger.RunSafely(arranger.Arrange);
            }
        }
    }
}
