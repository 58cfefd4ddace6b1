/*
 * Paints the button as stacked layers from back to front, in gold and red or in greys when it
 * looks disabled. Later layers cover earlier ones, so the order of the calls matters. Corner radii
 * of half the width make it round only in a square box.
 */
using SkiaSharp;

namespace Korval.Reels;

/// <summary>The background of the spin button.</summary>
internal sealed record SpinButtonFace(bool LooksDisabled) : Drawing
{
    private const float RingWidth = 14;

    public override float Margin => 84;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        SKRect face = box.Inset(RingWidth);
        if (!LooksDisabled)
        {
            canvas.DrawGlow(box.Inset(-4), 999, Palette.Gold2.Fade(0.5f), 22);
        }

        canvas.DrawShadow(box, 999, 9, 7, 0.5f);
        // The same shape, 7 lower, stays visible below the ring as its thickness.
        canvas.FillRoundRect(box.MovedDown(7), width / 2, LooksDisabled ? SKColor.Parse("#262B4A") : Palette.Gold4);
        canvas.FillRoundRect(box, width / 2, LooksDisabled ? "#8A92BC #5A628C@50 #3E4468" : "#FFF0B8 #FFC63D@45 #E8901A");
        // Reaches 3 beyond the face, which leaves a thin rim between ring and face.
        canvas.FillRoundRect(face.Inset(-3), width / 2, LooksDisabled ? SKColor.Parse("#262B4A") : Palette.Gold4);
        canvas.FillRoundRect(face, width / 2, LooksDisabled ? "#5A628C #464D75 #3E4468" : "#FF5A44 #DC2A26@45 #A3131F");
        canvas.StrokeRoundRect(face.Inset(5), width / 2, "#73FFFFFF #12FFFFFF@45 #00FFFFFF", 4, LooksDisabled ? 0.5f : 1);
    }
}
