/*
 * Walks the scene from its root and fills a display list with the visible drawings of its
 * components, ready to be compared, cached and drawn. RecordScene sets the target list, the scale
 * and the window matrix that the other methods read, so it has to run first. RecordNode hands
 * matrix, opacity and clip down the tree and takes turns with RecordNodes to reach deeper nodes.
 * RecordComponent lets a component draw on the recording canvas and stores the result as an item.
 */
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Step 1 of a frame: records what every visible component draws, from back to front.</summary>
internal sealed partial class Renderer
{
    // The display list that is being filled by the methods below.
    private DisplayList recordingTarget = null!;

    // Converts units of the canvas to pixels of the window.
    private Matrix3x2 canvasToWindow;

    private void RecordScene(DisplayList list, float pixelsPerUnit, SKPoint topLeft)
    {
        recordingTarget = list;
        recordingTarget.Reset(SKRect.Create(topLeft.X, topLeft.Y, Host.CanvasWidth * pixelsPerUnit, Host.CanvasHeight * pixelsPerUnit));
        PixelsPerUnit = pixelsPerUnit;
        host.Pictures.BeginFrame(pixelsPerUnit);
        painter.Canvas.MinBackgroundPixels = Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit / 2;
        // The scale stands first because it is applied first: with 2 pixels per unit and a corner
        // at x = 100, canvas x = 10 becomes 10 * 2 + 100 = 120.
        canvasToWindow = Matrix3x2.CreateScale(pixelsPerUnit) * Matrix3x2.CreateTranslation(topLeft.X, topLeft.Y);
        Matrix3x2 identity = Matrix3x2.Identity;
        RecordNode(host.Root, in identity, 1, 0);
    }

    private void RecordNode(Node node, in Matrix3x2 nodeToCanvas, float alpha, int clipIndex)
    {
        alpha *= node.Alpha * (1 - node.Transparency);
        // Leaves out the whole branch, as everything below would inherit this opacity.
        if (alpha < 0.004f)
        {
            return;
        }

        IReadOnlyList<Component> components = node.Components;
        SKRect box = new(0, 0, node.Width, node.Height);
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            if (component.OverridesDraw && component.IsActive)
            {
                RecordComponent(component, box, nodeToCanvas * canvasToWindow, alpha, clipIndex);
            }
        }

        IReadOnlyList<Node> children = node.Children;
        // Recorded before the node's own clip is added, so that clip does not cut them. They lie
        // in front of the node's components and behind its ordinary children.
        RecordNodes(node.DisplayChildren, areDisplayChildren: true, nodeToCanvas, alpha, clipIndex);
        if (children.Count == 0)
        {
            return;
        }

        // Replaces the index only for the children. The components above were recorded with the
        // clip of the outer node.
        if (node.Clip is { IsActive: true } clip)
        {
            clipIndex = recordingTarget.AddClip(clipIndex, clip, box, nodeToCanvas * canvasToWindow);
            if (recordingTarget.Clips[clipIndex].Bounds.IsEmpty)
            {
                return;
            }
        }

        RecordNodes(children, areDisplayChildren: false, nodeToCanvas, alpha, clipIndex);
    }

    private void RecordNodes(IReadOnlyList<Node> nodes, bool areDisplayChildren, in Matrix3x2 parentToCanvas, float alpha, int clipIndex)
    {
        for (int i = 0; i < nodes.Count; i++)
        {
            Node node = nodes[i];
            // A node with a DisplayParent is passed over among ordinary children and recorded only
            // through a DisplayChildren list, so it does not appear at both places.
            if (node.ActiveInTree && (areDisplayChildren || node.DisplayParent == null))
            {
                Matrix3x2 nodeToCanvas = node.LocalToParentForDrawing * parentToCanvas;
                RecordNode(node, in nodeToCanvas, alpha, clipIndex);
            }
        }
    }

    private void RecordComponent(Component component, SKRect box, in Matrix3x2 matrix, float alpha, int clipIndex)
    {
        painter.Scale = GetScale(matrix);
        // Only the current frame counts one further. Another list, such as the one for a full
        // redraw, is not a new frame and takes over the current frame's count.
        int stationaryFrames = recordingTarget == currentFrame
            ? previousFrame.CountStationaryFrames(component, matrix) + 1
            : currentFrame.CountStationaryFrames(component, matrix);
        painter.Canvas.BeginRecording(matrix, stationaryFrames >= DisplayList.FramesUntilStationary, recordingTarget.Clips[clipIndex]);
        if (!TryDraw(component, box, alpha))
        {
            return;
        }

        DisplayItem item = new()
        {
            Component = component,
            Box = box,
            Matrix = matrix,
            Alpha = alpha,
            ClipIndex = clipIndex,
            StationaryFrames = stationaryFrames,
            IndexInPreviousFrame = -1,
        };
        painter.Canvas.EndRecording(ref item);
        if (item.Bounds.IsEmpty)
        {
            return;
        }

        if (recordingTarget == currentFrame)
        {
            // DisplayItemIndex still holds the index from the previous frame here, so it must be
            // read before the next line overwrites it.
            item.IndexInPreviousFrame = previousFrame.Contains(component) ? component.DisplayItemIndex : -1;
            // This is the index that Add at the end will give the item, so no return may come
            // between the two.
            component.DisplayItemIndex = recordingTarget.Items.Count;
            if (component.CachedDrawing?.Matches(item) == false)
            {
                CachedDisplayItem.RemoveFrom(component);
            }
        }

        // A cached drawing is copied as finished pixels, so its curves can be cut without looking
        // different. A rounded clip can still set the area again below.
        item.AreaRedrawnAsWhole = component.CachedDrawing == null ? item.AreaRedrawnAsWhole : SKRectI.Empty;
        DisplayClip clip = recordingTarget.Clips[clipIndex];
        if (clip.FullyContains(item.Bounds) && !item.HasShapeOutsideClip)
        {
            // Clip 0 is the whole scene. The item's own clip would change nothing, and its soft edges would make drawing slower.
            item.ClipIndex = 0;
        }
        else if (!clip.RoundClipBounds.IsEmpty && item.OpaqueArea != Rects.RoundInwards(Rects.Overlap(clip.UnclippedArea, item.Bounds)))
        {
            // If an item is not opaque, drawing only a part of a rounded clip gives slightly different pixels.
            item.AreaRedrawnAsWhole = clip.RoundClipBounds;
        }

        recordingTarget.Items.Add(item);
    }

    /// <summary>
    /// Takes the longer of the two transformed unit axes: M11 = 3, M12 = 4 and M22 = 2 give max(5,
    /// 2) = 5.
    /// </summary>
    private static float GetScale(in Matrix3x2 m) => MathF.Sqrt(Math.Max(m.M11 * m.M11 + m.M12 * m.M12, m.M21 * m.M21 + m.M22 * m.M22));
}
