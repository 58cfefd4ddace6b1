/*
 * Goes through the tree of nodes depth first and writes a note for each component that leaves
 * something to see, in the order in which they are painted. The overload of Note that takes a list
 * prepares the shared fields and starts Walk at the root. Walk adds clips and calls the other
 * Note, which has the component draw on the noting canvas. That one also ties a component to its
 * place in the frame before through component.Noted, which only the list in next may change.
 */
using System.Numerics;
using SkiaSharp;

namespace Korval.Engine;

/// <summary>The first step: from the root of the scene to a note of everything that is seen, from back to front.</summary>
internal sealed partial class Renderer
{
    // Those that are being written.
    private Notes notes = null!;

    // From the canvas of the game to the window.
    private Matrix3x2 view;

    private void Note(Notes into, float pixelsPerUnit, SKPoint corner)
    {
        notes = into;
        notes.Begin(SKRect.Create(corner.X, corner.Y, Host.CanvasWidth * pixelsPerUnit, Host.CanvasHeight * pixelsPerUnit));
        PixelsPerUnit = pixelsPerUnit;
        host.Pictures.BeginFrame(pixelsPerUnit);
        painter.Canvas.Ground = Host.CanvasWidth * Host.CanvasHeight * pixelsPerUnit * pixelsPerUnit / 2;
        view = Matrix3x2.CreateScale(pixelsPerUnit) * Matrix3x2.CreateTranslation(corner.X, corner.Y);
        Matrix3x2 identity = Matrix3x2.Identity;
        Walk(host.Root, in identity, 1, 0);
    }

    private void Walk(Node node, in Matrix3x2 toCanvas, float alpha, int clip)
    {
        alpha *= node.Alpha * (1 - node.Veil);
        if (alpha < 0.004f)
        {
            return;
        }

        IReadOnlyList<Component> components = node.Components;
        SKRect box = new(0, 0, node.Width, node.Height);
        for (int i = 0; i < components.Count; i++)
        {
            Component component = components[i];
            if (component.Draws && component.IsOn)
            {
                // The matrices stay in canvas units on the way down; view is applied only where a
                // component or a clip is noted.
                Note(component, box, toCanvas * view, alpha, clip);
            }
        }

        IReadOnlyList<Node> children = node.Children;
        Walk(node.Guests, guests: true, toCanvas, alpha, clip);
        if (children.Count == 0)
        {
            return;
        }

        if (node.Clip is { IsOn: true } own)
        {
            clip = notes.Add(clip, own, box, toCanvas * view);
            // Nothing inside an empty clip can be seen, since inner clips are overlapped with it,
            // so the children are skipped.
            if (notes.Clips[clip].Bounds.IsEmpty)
            {
                return;
            }
        }

        Walk(children, guests: false, toCanvas, alpha, clip);
    }

    private void Walk(IReadOnlyList<Node> nodes, bool guests, in Matrix3x2 toCanvas, float alpha, int clip)
    {
        for (int i = 0; i < nodes.Count; i++)
        {
            Node node = nodes[i];
            if (node.ActiveInTree && (guests || node.ShownOver == null))
            {
                // The node's own transform is applied first, then that of everything above it.
                Matrix3x2 there = node.ToParentAsSeen * toCanvas;
                Walk(node, in there, alpha, clip);
            }
        }
    }

    private void Note(Component component, SKRect box, in Matrix3x2 matrix, float alpha, int clip)
    {
        painter.Scale = ScaleOf(matrix);
        // UnmovedAt gives -1 after a move, so the count in next starts again at 0. A component
        // that last does not hold gets 8 + 1 = 9 and is at rest at once. The lookup goes through
        // component.Noted, so it must come before that is set below.
        int unmoved = notes == next ? last.UnmovedAt(component, matrix) + 1 : next.UnmovedAt(component, matrix);
        painter.Canvas.BeginNote(matrix, unmoved >= Notes.Rests, notes.Clips[clip]);
        if (!TryDraw(component, box, alpha))
        {
            return;
        }

        Note note = new() { Component = component, Box = box, Matrix = matrix, Alpha = alpha, Clip = clip, Unmoved = unmoved, Before = -1 };
        painter.Canvas.EndNote(ref note);
        if (note.Bounds.IsEmpty)
        {
            return;
        }

        if (notes == next)
        {
            // Noted can be out of date if the component was not seen lately. Holds therefore
            // checks that the component itself is at that place.
            note.Before = last.Holds(component) ? component.Noted : -1;
            component.Noted = notes.All.Count;
            // False only if there is a kept drawing and its print or bounds differ; without one
            // the comparison with null fails and nothing is dropped.
            if (component.Kept?.Shows(note) == false)
            {
                KeptDrawing.Drop(component);
            }
        }

        note.Uncut = component.Kept == null ? note.Uncut : SKRectI.Empty;
        NotedClip within = notes.Clips[clip];
        // HoldsAll wants one pixel of room on each side: an open area from 0 to 100 holds bounds
        // from 1 to 99, but not from 0 to 99.
        if (within.HoldsAll(note.Bounds) && !note.ReachesOut)
        {
            note.Clip = 0; // in one with soft edges all is drawn more slowly
        }
        else if (!within.Round.IsEmpty && note.Hides != Rects.Covered(Rects.Overlap(within.Open, note.Bounds)))
        {
            note.Uncut = within.Round; // what is not solid depends on where the clip begins
        }

        notes.All.Add(note);
    }

    private static float ScaleOf(in Matrix3x2 m) => MathF.Sqrt(Math.Max(m.M11 * m.M11 + m.M12 * m.M12, m.M21 * m.M21 + m.M22 * m.M22));
}
