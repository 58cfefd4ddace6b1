/*
 * Draws a round spin button that scales with its box and switches between a coloured and a grey
 * look. MakeNode builds the nodes and hands the Button back to the caller. OnStateChanged
 * recolours the label, zooms the node and records in looksDisabled which look applies; Draw reads
 * that flag to pick the drawing and its cached raster. HubDrawing paints both looks with the same
 * shapes in different colours, and adds a glow to the enabled one.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>The large round button in the centre of the wheel. It is grey while the wheel turns.</summary>
internal sealed class HubButton : ControlLook
{
    private static readonly HubDrawing enabledDrawing = new(IsEnabled: true), disabledDrawing = new(IsEnabled: false);
    private static readonly SKColor disabledTextColour = SKColor.Parse("#A0A8CC"), disabledOutlineColour = SKColor.Parse("#262B4A");
    /// <summary>
    /// Filled by MakeNode through AssignTo before the node is returned; OnStateChanged relies on
    /// it.
    /// </summary>
    private Label label = null!;
    /// <summary>
    /// One raster per look, so that a change of state doesn't overwrite the picture of the other
    /// look.
    /// </summary>
    private Raster? enabledRaster, disabledRaster;
    private bool looksDisabled;

    /// <param name="button">The new button, which the game disables while the wheel turns.</param>
    public static Node MakeNode(Box box, Action clicked, out Button button)
    {
        // Font size, outline and text width are fractions of this radius. A box 200 wide gives a
        // radius of 100, a font size of 46, an outline of 9 and a text width of at most 150.
        float radius = box.Width / 2;
        TextStyle textStyle = new(0.46f * radius, FontWeight.ExtraBold, Palette.GoldText)
        {
            OutlineWidth = 0.09f * radius,
            OutlineColour = Palette.Red4,
        };
        HubButton look = new();
        button = new Button { Clicked = clicked };
        return new("spin", box, button, look, new FocusRingOverlay(box.Width / 2),
            new Node("text", FillParent, new Label("QUAY", textStyle) { MaxWidth = 1.5f * radius }).AssignTo(out look.label));
    }

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        looksDisabled = state is ControlState.Disabled or ControlState.Waiting;
        label.Style = label.Style with
        {
            Fill = looksDisabled ? disabledTextColour : Palette.GoldText,
            OutlineColour = looksDisabled ? disabledOutlineColour : Palette.Red4,
        };
        // Disabled and Waiting fall into the last case, so a button that is disabled while pressed
        // returns to its normal size.
        float zoom = state switch
        {
            ControlState.Pressed => 0.95f,
            ControlState.Hover => 1.03f,
            _ => 1,
        };
        double zoomSeconds = state == ControlState.Pressed ? AnimationSeconds.ButtonDown : AnimationSeconds.ButtonUp;
        Node.ZoomTo(zoom, immediately ? 0 : zoomSeconds);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        // The ref local stands for one of the two fields, so the assignment below stores the
        // raster in that field, where the next call finds it.
        ref Raster? raster = ref looksDisabled ? ref disabledRaster : ref enabledRaster;
        raster = painter.Pictures.Get(raster, looksDisabled ? disabledDrawing : enabledDrawing, box.Width, box.Height, painter.Scale);
        painter.Draw(raster, box, alpha);
    }

    private sealed record HubDrawing(bool IsEnabled) : Drawing
    {
        public override float Margin => 40;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            SKRect ring = new(0, 0, width, height);
            // For a width of 200 the face is inset by 18 on each side, and the rim below reaches 7
            // further down than the ring.
            SKRect face = ring.Inset(0.18f * width / 2);
            float rimHeight = 0.07f * width / 2;
            if (IsEnabled)
            {
                canvas.DrawGlow(ring, width, Palette.Gold2.Fade(0.5f), 10);
            }

            canvas.DrawShadow(ring, width, 6, 6, 0.5f);
            // Painted before the ring and moved down, so that only its lower edge stays visible
            // and the button looks thick.
            canvas.FillRoundRect(ring.MovedDown(rimHeight), width, IsEnabled ? Palette.Gold4 : disabledOutlineColour);
            canvas.FillRoundRect(ring, width, IsEnabled ? Palette.GoldFace : "#7A82A8 #5A628C #3E4468");
            canvas.StrokeRoundRect(ring.Inset(2), width, "#D9FFFFFF #1FFFFFFF@50 #0DFFFFFF", 3);
            // This circle reaches 3 beyond the face on each side; the face painted next leaves it
            // visible as a thin outline.
            canvas.FillRoundRect(face.Inset(-3), width, IsEnabled ? Palette.Red4 : disabledOutlineColour);
            canvas.FillRoundRect(face, width, IsEnabled ? "#E8402F #C32428@55 #8E1422" : "#565E86 #40466C #33385A");
            using SKPaint shine = new()
            {
                IsAntialias = true,
                Style = SKPaintStyle.Stroke,
                StrokeWidth = 0.035f * width,
                StrokeCap = SKStrokeCap.Round,
                Color = SKColors.White.Fade(IsEnabled ? 0.5f : 0.2f),
            };
            // The arc starts at 205 degrees and sweeps 130, so its middle lies at 270 degrees, the
            // top of the face.
            canvas.DrawArc(face.Inset(0.06f * width), 205, 130, false, shine);
        }
    }
}
