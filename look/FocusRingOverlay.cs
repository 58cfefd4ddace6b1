using SkiaSharp;

namespace Korval.Look;

/// <summary>The ring of the keyboard's focus, for a control whose own look draws none. What is drawn there may be gold itself.</summary>
public sealed class FocusRingOverlay(float radius) : Component
{
    protected override void Draw(Painter painter, SKRect box, float alpha) => FocusRing.Draw(painter, Node.Get<Control>(), box, radius, alpha, hasDarkOutline: true);
}
