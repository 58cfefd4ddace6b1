using SkiaSharp;

namespace Korval.Look;

/// <summary>
/// Draws the focus ring for a control whose own look does not draw it. The dark outline keeps the ring visible on gold controls.
/// </summary>
public sealed class FocusRingOverlay(float radius) : Component
{
    protected override void Draw(Painter painter, SKRect box, float alpha) =>
        FocusRing.Draw(painter, Node.Get<Control>(), box, radius, alpha, hasDarkOutline: true);
}
