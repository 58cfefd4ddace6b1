using System.Numerics;

namespace Korval.Engine;

/// <summary>
/// Converts positions between a node, its parent and the canvas. Points inside a node start at its top left corner, with y pointing
/// down. Points on the canvas start at its lower left corner, with y pointing up; only the internal members in the second half of this
/// class measure them from the top.
/// </summary>
public static class NodeCoordinates
{
    extension(Node node)
    {
        /// <summary>The position of the pivot on the canvas, with y pointing up.</summary>
        public Vector2 CanvasPosition
        {
            get => node.ToCanvasPoint(node.PivotInNode);
            set
            {
                Matrix3x2.Invert(node.Parent?.LocalToCanvas ?? Matrix3x2.Identity, out Matrix3x2 canvasToParent);
                Vector2 targetPivot = Vector2.Transform(new(value.X, node.CanvasHeight - value.Y), canvasToParent);
                Vector2 currentPivot = node.PivotInParent;
                node.Position += new Vector2(targetPivot.X - currentPivot.X, currentPivot.Y - targetPivot.Y);
            }
        }

        /// <summary>Changes the anchors or the pivot without moving the node on the screen.</summary>
        public void ChangePivotInPlace(Action change)
        {
            Box before = node.Box;
            change();
            Box after = node.Box;
            node.Position += new Vector2(before.X - after.X, after.Y - before.Y);
            node.Size = new(before.Width, before.Height);
        }

        /// <summary>Converts a point of this node (y down) to a point on the canvas (y up).</summary>
        public Vector2 ToCanvasPoint(Vector2 localPoint)
        {
            Vector2 point = Vector2.Transform(localPoint, node.LocalToCanvas);
            return new(point.X, node.CanvasHeight - point.Y);
        }

        /// <summary>Converts a point on the canvas (y up) to a point of this node (y down).</summary>
        public Vector2 FromCanvasPoint(Vector2 canvasPoint)
        {
            Matrix3x2.Invert(node.LocalToCanvas, out Matrix3x2 canvasToNode);
            return Vector2.Transform(new(canvasPoint.X, node.CanvasHeight - canvasPoint.Y), canvasToNode);
        }

        /// <summary>Whether a point on the canvas (y up) lies in this node, enlarged by a margin on each side.</summary>
        public bool Contains(Vector2 canvasPoint, float margin = 0)
        {
            Vector2 localPoint = node.FromCanvasPoint(canvasPoint);
            return localPoint.X >= -margin && localPoint.Y >= -margin
                && localPoint.X <= node.Width + margin && localPoint.Y <= node.Height + margin;
        }

        /// <summary>Converts a point of the parent to a point of this node. The result is not a number if the node has no area.</summary>
        internal Vector2 FromParentPoint(Vector2 parentPoint)
        {
            Matrix3x2 localToParent = node.LocalToParent;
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

            bool hasArea = Matrix3x2.Invert(localToParent, out Matrix3x2 parentToNode);
            return hasArea ? Vector2.Transform(parentPoint, parentToNode) : new(float.NaN);
        }

        private float CanvasHeight => node.HostOrNull?.Root.Height ?? Host.CanvasHeight;

        // ---- coordinates with y pointing down

        /// <summary>The top left corner on the canvas, ignoring rotation and scale.</summary>
        internal Vector2 CanvasTopLeft
        {
            get
            {
                Box box = node.Box;
                return node.Parent == null ? Vector2.Zero : node.Parent.CanvasTopLeft + new Vector2(box.X, box.Y);
            }
        }

        private Vector2 PivotInNode => new(node.Pivot.X * node.Width, (1 - node.Pivot.Y) * node.Height);

        internal Vector2 PivotInParent
        {
            get
            {
                float parentWidth = node.Parent?.Width ?? 0;
                float parentHeight = node.Parent?.Height ?? 0;
                Vector2 anchorMin = node.AnchorMin, anchorMax = node.AnchorMax, pivot = node.Pivot;
                float x = (anchorMin.X + (anchorMax.X - anchorMin.X) * pivot.X) * parentWidth + node.Position.X;
                float y = (1 - anchorMin.Y - (anchorMax.Y - anchorMin.Y) * pivot.Y) * parentHeight - node.Position.Y;
                return new(x, y);
            }
        }

        /// <summary>Converts coordinates of this node to those of its parent.</summary>
        private Matrix3x2 LocalToParent
        {
            get
            {
                Vector2 pivotInParent = node.PivotInParent;
                Vector2 pivotInNode = node.PivotInNode;
                float scaleX = node.Scale.X, scaleY = node.Scale.Y;
                if (node.FlipAngle != 0)
                {
                    scaleX *= MathF.Cos(node.FlipAngle * MathF.PI / 180);
                }

                if (node.Rotation == 0)
                {
                    return new(scaleX, 0, 0, scaleY, pivotInParent.X - pivotInNode.X * scaleX, pivotInParent.Y - pivotInNode.Y * scaleY);
                }

                (float sin, float cos) = MathF.SinCos(-node.Rotation * MathF.PI / 180);
                Matrix3x2 matrix = new(scaleX * cos, scaleX * sin, -scaleY * sin, scaleY * cos, 0, 0);
                matrix.Translation = pivotInParent - Vector2.TransformNormal(pivotInNode, matrix);
                return matrix;
            }
        }

        /// <summary>Like LocalToParent, but with the zoom and the draw offset.</summary>
        internal Matrix3x2 LocalToParentForDrawing
        {
            get
            {
                Matrix3x2 matrix = node.LocalToParent;
                if (node.Zoom != 1)
                {
                    matrix = Matrix3x2.CreateScale(node.Zoom, node.Size / 2) * matrix;
                }

                matrix.Translation += new Vector2(node.DrawOffset.X, -node.DrawOffset.Y);
                return matrix;
            }
        }

        /// <summary>Converts coordinates of this node to those of the canvas.</summary>
        internal Matrix3x2 LocalToCanvas => node.Parent == null ? Matrix3x2.Identity : node.LocalToParent * node.Parent.LocalToCanvas;

        /// <summary>Gives the node the same position, rotation and scale on the canvas that it had with another parent.</summary>
        internal void RestoreOnCanvas(Matrix3x2 oldLocalToCanvas, Vector2 oldCanvasPosition)
        {
            Matrix3x2.Invert(node.Parent!.LocalToCanvas, out Matrix3x2 canvasToParent);
            Matrix3x2 newLocalToParent = oldLocalToCanvas * canvasToParent;
            float angle = MathF.Atan2(newLocalToParent.M12, newLocalToParent.M11);
            float scaleX = new Vector2(newLocalToParent.M11, newLocalToParent.M12).Length();
            float scaleY = newLocalToParent.GetDeterminant() / Math.Max(scaleX, 1e-6f);
            node.Rotation = -angle * 180 / MathF.PI;
            node.Scale = new(scaleX, scaleY);
            node.CanvasPosition = oldCanvasPosition;
        }
    }
}
