using SkiaSharp;

namespace Korval.Look;

/// <summary>
/// Draws the focus ring for the control on the same node or around it, if the control's own look does not draw the ring or covers it. The
/// dark outline keeps the ring visible on gold controls.
/// </summary>
public sealed class FocusRingOverlay(float radius) : Component
{
    protected override void Draw(Painter painter, SKRect box, float alpha) =>
        FocusRing.Draw(painter, Node.FindUpwards<Control>(), box, radius, alpha, hasDarkOutline: true);
}
