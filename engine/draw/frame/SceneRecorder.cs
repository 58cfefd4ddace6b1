using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>Step 1 of a frame: records what every visible component draws, from back to front.</summary>
internal sealed class SceneRecorder
{
    private readonly Host host;
    private readonly RecordingCanvas canvas = new();
    private readonly Painter painter;

    // The list that is being filled, and the last frame that the window has shown.
    private DisplayList list = new(), lastFrame = new();

    // Whether the list is the window's next frame, and not an additional picture of the scene.
    private bool isNextFrame;

    public SceneRecorder(Host host)
    {
        this.host = host;
        painter = new(host.Pictures, canvas);
    }

    /// <summary>Records the next frame of the window.</summary>
    public void RecordNextFrame(DisplayList nextFrame, DisplayList previousFrame)
    {
        isNextFrame = true;
        RecordScene(nextFrame, previousFrame);
    }

    /// <summary>Records the scene for a picture. The next frame of the window is still compared with the last one.</summary>
    public void RecordPicture(DisplayList picture, DisplayList currentFrame)
    {
        isNextFrame = false;
        RecordScene(picture, currentFrame);
    }

    private void RecordScene(DisplayList newList, DisplayList windowFrame)
    {
        list = newList;
        lastFrame = windowFrame;
        Matrix3x2 identity = Matrix3x2.Identity;
        RecordNode(host.Root, in identity, 1, 0);
    }

    private void RecordNode(Node node, in Matrix3x2 nodeToCanvas, float alpha, int clipIndex)
    {
        alpha *= node.OwnOpacity;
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
                RecordComponent(component, box, nodeToCanvas * list.CanvasToWindow, alpha, clipIndex);
            }
        }

        IReadOnlyList<Node> children = node.Children;
        RecordNodes(node.DisplayChildren, areDisplayChildren: true, nodeToCanvas, alpha, clipIndex);
        if (children.Count == 0)
        {
            return;
        }

        if (node.Clip is { IsActive: true } clip)
        {
            clipIndex = list.AddClip(clipIndex, clip, box, nodeToCanvas * list.CanvasToWindow);
            if (list.Clips[clipIndex].Bounds.IsEmpty)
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
            if (node.ActiveInTree && (areDisplayChildren || node.DisplayParent == null))
            {
                Matrix3x2 nodeToCanvas = node.LocalToParentForDrawing * parentToCanvas;
                RecordNode(node, in nodeToCanvas, alpha, clipIndex);
            }
        }
    }

    private void RecordComponent(Component component, SKRect box, in Matrix3x2 matrix, float alpha, int clipIndex)
    {
        int stationaryFrames = lastFrame.GetStationaryFrames(component, matrix) + (isNextFrame ? 1 : 0) ?? 0;
        canvas.Begin(matrix, stationaryFrames >= DisplayList.FramesUntilStationary, list, clipIndex);
        if (!component.TryDraw(painter, box, alpha))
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
        };
        canvas.End(ref item);
        if (item.Bounds.IsEmpty)
        {
            return;
        }

        if (isNextFrame)
        {
            ConnectToLastFrame(ref item);
        }

        if (component.CachedDrawing != null)
        {
            item.AreaRedrawnAsWhole = SKRectI.Empty;
        }

        SimplifyClip(ref item);
        list.Items.Add(item);
    }

    private void ConnectToLastFrame(ref DisplayItem item)
    {
        Component component = item.Component;
        item.IndexInPreviousFrame = lastFrame.Contains(component) ? component.DisplayItemIndex : null;
        component.DisplayItemIndex = list.Items.Count;
        if (component.CachedDrawing?.Matches(item) == false)
        {
            CachedDisplayItem.RemoveFrom(component);
        }
    }

    private void SimplifyClip(ref DisplayItem item)
    {
        DisplayClip clip = list.Clips[item.ClipIndex];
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
    }
}
