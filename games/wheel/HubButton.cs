using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>The great round button in the middle of the wheel, grey while it turns.</summary>
internal sealed class HubButton : ControlLook
{
    private static readonly Disc on = new(On: true), off = new(On: false);
    private static readonly SKColor pale = SKColor.Parse("#A0A8CC"), dark = SKColor.Parse("#262B4A");
    private Label label = null!;
    private Raster? bright, grey;
    private bool isOff;

    /// <param name="disc">Where it stands.</param>
    /// <param name="button">Locked while something turns.</param>
    public static Node Make(Box disc, Action clicked, out Button button)
    {
        float radius = disc.Width / 2;
        HubButton look = new();
        return new("spin", disc, button = new Button { Clicked = clicked }, look, new FocusMark(disc.Width / 2),
            new Node("text", All, new Label("QUAY", new TextStyle(0.46f * radius, Weight.ExtraBold, Palette.GoldText) { Outline = 0.09f * radius, OutlineColour = Palette.Red4 }) { Maximum = 1.5f * radius }).As(out look.label));
    }

    protected override void OnState(ControlState state, bool atOnce)
    {
        isOff = state is ControlState.Disabled or ControlState.Waiting;
        label.Style = label.Style with { Fill = isOff ? pale : Palette.GoldText, OutlineColour = isOff ? dark : Palette.Red4 };
        Node.ZoomTo(state == ControlState.Pressed ? 0.95f : state == ControlState.Hover ? 1.03f : 1, atOnce ? 0 : state == ControlState.Pressed ? Motion.ButtonDown : Motion.ButtonUp);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        ref Raster? raster = ref isOff ? ref grey : ref bright;
        raster = painter.Pictures.Get(raster, isOff ? off : on, box.Width, box.Height, painter.Scale);
        painter.Draw(raster, box, alpha);
    }

    private sealed record Disc(bool On) : Drawing
    {
        public override float Margin => 40;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            SKRect ring = new(0, 0, width, height), face = ring.Inset(0.18f * width / 2);
            float lip = 0.07f * width / 2;
            if (On)
            {
                canvas.Glow(ring, width, Palette.Gold2.Fade(0.5f), 10);
            }

            canvas.Shadow(ring, width, 6, 6, 0.5f);
            canvas.Round(ring.Moved(0, lip), width, On ? Palette.Gold4 : dark);
            canvas.Round(ring, width, On ? Palette.GoldFace : "#7A82A8 #5A628C #3E4468");
            canvas.RoundLine(ring.Inset(2), width, "#D9FFFFFF #1FFFFFFF@50 #0DFFFFFF", 3);
            canvas.Round(face.Inset(-3), width, On ? Palette.Red4 : dark);
            canvas.Round(face, width, On ? "#E8402F #C32428@55 #8E1422" : "#565E86 #40466C #33385A");
            using SKPaint shine = new() { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = 0.035f * width, StrokeCap = SKStrokeCap.Round, Color = SKColors.White.Fade(On ? 0.5f : 0.2f) };
            canvas.DrawArc(face.Inset(0.06f * width), 205, 130, false, shine);
        }
    }
}
