using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The first step: from the root of the scene to a note of everything that is seen, from back to front.</summary>
internal sealed partial class Renderer
{
    // Those that are being written.
    private DisplayList recordedList = null!;

    // From the canvas of the game to the window.
    private Matrix3x2 view;

    private void RecordScene(DisplayList list, float pixelsPerUnit, SKPoint topLeft)
    {
        recordedList = list;
        recordedList.Reset(SKRect.Create(topLeft.X, topLeft.Y, Host.CanvasWidth * pixelsPerUnit, Host.CanvasHeight * pixelsPerUnit));
        PixelsPerUnit = pixelsPerUnit;
        host.Pictures.BeginFrame(pixelsPerUnit);
        painter.Canvas.MinBackgroundPixels = Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit / 2;
        view = Matrix3x2.CreateScale(pixelsPerUnit) * Matrix3x2.CreateTranslation(topLeft.X, topLeft.Y);
        Matrix3x2 identity = Matrix3x2.Identity;
        RecordNode(host.Root, in identity, 1, 0);
    }

    private void RecordNode(Node node, in Matrix3x2 toCanvas, float alpha, int clipIndex)
    {
        alpha *= node.Alpha * (1 - node.Transparency);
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
                RecordComponent(component, box, toCanvas * view, alpha, clipIndex);
            }
        }

        IReadOnlyList<Node> children = node.Children;
        RecordNodes(node.DisplayChildren, areDisplayChildren: true, toCanvas, alpha, clipIndex);
        if (children.Count == 0)
        {
            return;
        }

        if (node.Clip is { IsActive: true } own)
        {
            clipIndex = recordedList.AddClip(clipIndex, own, box, toCanvas * view);
            if (recordedList.Clips[clipIndex].Bounds.IsEmpty)
            {
                return;
            }
        }

        RecordNodes(children, areDisplayChildren: false, toCanvas, alpha, clipIndex);
    }

    private void RecordNodes(IReadOnlyList<Node> nodes, bool areDisplayChildren, in Matrix3x2 toCanvas, float alpha, int clipIndex)
    {
        for (int i = 0; i < nodes.Count; i++)
        {
            Node node = nodes[i];
            if (node.ActiveInTree && (areDisplayChildren || node.DisplayParent == null))
            {
                Matrix3x2 there = node.ToParentForDrawing * toCanvas;
                RecordNode(node, in there, alpha, clipIndex);
            }
        }
    }

    private void RecordComponent(Component component, SKRect box, in Matrix3x2 matrix, float alpha, int clipIndex)
    {
        painter.Scale = GetScale(matrix);
        int unmoved = recordedList == currentFrame ? last.CountStationaryFrames(component, matrix) + 1 : currentFrame.CountStationaryFrames(component, matrix);
        painter.Canvas.BeginRecording(matrix, unmoved >= DisplayList.FramesUntilStationary, recordedList.Clips[clipIndex]);
        if (!TryDraw(component, box, alpha))
        {
            return;
        }

        DisplayItem item = new() { Component = component, Box = box, Matrix = matrix, Alpha = alpha, ClipIndex = clipIndex, StationaryFrames = unmoved, PreviousIndex = -1 };
        painter.Canvas.EndRecording(ref item);
        if (item.Bounds.IsEmpty)
        {
            return;
        }

        if (recordedList == currentFrame)
        {
            item.PreviousIndex = last.Contains(component) ? component.DisplayIndex : -1;
            component.DisplayIndex = recordedList.Items.Count;
            if (component.CachedDrawing?.Matches(item) == false)
            {
                CachedDisplayItem.RemoveFrom(component);
            }
        }

        item.IndivisibleArea = component.CachedDrawing == null ? item.IndivisibleArea : SKRectI.Empty;
        DisplayClip within = recordedList.Clips[clipIndex];
        if (within.FullyContains(item.Bounds) && !item.HasFullyClippedShape)
        {
            item.ClipIndex = 0; // in one with soft edges all is drawn more slowly
        }
        else if (!within.RoundClipBounds.IsEmpty && item.OpaqueArea != Rects.RoundInwards(Rects.Overlap(within.InnerArea, item.Bounds)))
        {
            item.IndivisibleArea = within.RoundClipBounds; // what is not solid depends on where the clip begins
        }

        recordedList.Items.Add(item);
    }

    private static float GetScale(in Matrix3x2 m) => MathF.Sqrt(Math.Max(m.M11 * m.M11 + m.M12 * m.M12, m.M21 * m.M21 + m.M22 * m.M22));
}
