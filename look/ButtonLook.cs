/*
 * Turns a control's state changes into press and hover progress and draws the button from these
 * two values. OnStateChanged sets the targets and starts tweens or jumps to the end, and Draw
 * reads whatever progress has been reached. Edge and face are separate drawings, so a press moves
 * the face image over the edge without needing a new drawing for each position. Draw creates new
 * drawings when the shown colour or the size differs from the last ones.
 */
using SkiaSharp;

namespace Korval.Look;

public enum ButtonColour { Gold, Blue, Red, Jade, Grey }

internal static class ButtonColours
{
    /// <summary>
    /// Grey has no arm of its own in either switch, so a new colour that is not added to both is
    /// drawn partly or wholly grey, without an error.
    /// </summary>
    public static TextFill GetFaceFill(this ButtonColour colour) => colour switch
    {
        ButtonColour.Gold => Palette.GoldFace,
        ButtonColour.Blue => "#6F86E8 #3D50B8@42 #2F3F9C",
        ButtonColour.Red => "#FF7A5C #E23A2E@42 #C32428",
        ButtonColour.Jade => "#5FE3B4 #17A67F@42 #0F8C6C",
        _ => "#5A628C #464D75 #3E4468",
    };

    public static SKColor GetEdgeColour(this ButtonColour colour) => colour switch
    {
        ButtonColour.Gold => Palette.Gold4,
        ButtonColour.Blue => Palette.Navy,
        ButtonColour.Red => Palette.Red4,
        ButtonColour.Jade => Palette.Jade4,
        _ => SKColor.Parse("#262B4A"),
    };
}

/// <summary>
/// Draws a button in every state: its face and the darker edge below. When the button is pressed, the face and its content move
/// down.
/// </summary>
public sealed class ButtonLook : ControlLook
{
    private static readonly SKColor pressedOverlayColour = SKColor.Parse("#1A0A20");
    private static readonly SKColor disabledContentColour = SKColor.Parse("#A0A8CC");
    private Raster? edgeRaster, faceRaster, pressedEdgeRaster;
    private (ButtonEdge Edge, ButtonEdge PressedEdge, ButtonFace Face) drawings;
    /// <summary>
    /// What the drawings were made for. Null until the first Draw, which therefore creates them.
    /// </summary>
    private (ButtonColour, SKSize)? drawnColourAndSize;
    private ControlState state;
    private readonly bool isRound;
    /// <summary>
    /// Targets are 0 or 1. The progress values follow them, and the targets are kept apart so that
    /// a state change can tell whether a new tween is needed.
    /// </summary>
    private float pressProgress, pressTarget, hoverProgress, hoverTarget;

    public ButtonLook(ButtonColour colour, bool isRound = false) => (Colour, this.isRound) = (colour, isRound);

    public ButtonColour Colour { get; set; }

    /// <summary>The child node with the button's icon and text. It moves down with the face. Null if the button is empty.</summary>
    private Node? Content => Node.Children.Count > 0 ? Node.Children[0] : null;

    /// <summary>
    /// A square button gets 28% of its height, at most 18: a height of 50 gives 14, and from about
    /// 65 upwards it stays 18.
    /// </summary>
    private float GetCornerRadius(SKRect box) => isRound ? box.Height / 2 : Math.Min(18, 0.28f * box.Height);

    private float GetEdgeHeight(SKRect box)
    {
        if (isRound)
        {
            // This is 12% of the radius: a button 50 high has an edge of 3.
            return 0.12f * box.Height / 2;
        }

        return box.Height < 56 ? 4 : 6;
    }

    protected override void OnStateChanged(ControlState newState, bool immediately)
    {
        state = newState;
        if (Content is { } content)
        {
            // The content makes room for the spinner that Draw puts in its place while waiting.
            content.Transparency = newState == ControlState.Waiting ? 1 : 0;
            SetGreyedOut(content, newState == ControlState.Disabled);
        }

        float newPressTarget = newState == ControlState.Pressed ? 1 : 0;
        // Pressed is not Hover, so the hover light fades out while the press darkens the face.
        float newHoverTarget = newState == ControlState.Hover ? 1 : 0;
        if (immediately)
        {
            // A tween still running would overwrite the value set here.
            Node.StopTweens("light");
            hoverProgress = newHoverTarget;
        }
        else if (newHoverTarget != hoverTarget)
        {
            // Starts from the progress reached so far, so that the light does not jump when the
            // pointer leaves halfway. The comparison with the old target keeps a repeated state
            // from restarting the tween.
            Node.Animate("light", () => hoverProgress, newHoverTarget, AnimationSeconds.ButtonHover, value => hoverProgress = value);
        }

        hoverTarget = newHoverTarget;
        if (immediately)
        {
            Node.StopTweens("press");
            SetPressProgress(newPressTarget);
        }
        else if (newPressTarget != pressTarget)
        {
            double seconds = newPressTarget > 0 ? AnimationSeconds.ButtonDown : AnimationSeconds.ButtonUp;
            Node.Animate("press", () => pressProgress, newPressTarget, seconds, SetPressProgress)
                .With(newPressTarget > 0 ? Ease.Linear : Ease.QuadOut);
        }

        pressTarget = newPressTarget;
    }

    private static void SetGreyedOut(Node content, bool isGreyedOut)
    {
        // Hidden labels are included so that one which is shown later already has the right
        // colour.
        foreach (Label label in content.FindAll<Label>(includeHidden: true))
        {
            label.DisabledColour = isGreyedOut ? disabledContentColour : null;
        }

        foreach (Picture icon in content.FindAll<Picture>(includeHidden: true))
        {
            // An icon without a Colour is left as it is, even when the button is disabled. Null
            // takes the grey away again.
            icon.DisabledColour = isGreyedOut && icon.Colour != null ? disabledContentColour : null;
        }
    }

    /// <summary>
    /// Used by the tween and by the immediate change, so that the content's offset always matches
    /// the progress.
    /// </summary>
    private void SetPressProgress(float value)
    {
        pressProgress = value;
        // The distance equals the one by which Draw moves the face, so text and face stay
        // together.
        Content?.DrawOffset = new(0, -value * (GetEdgeHeight(new(0, 0, Node.Width, Node.Height)) - 2));
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        float radius = GetCornerRadius(box);
        float edgeHeight = GetEdgeHeight(box);
        // Colour itself is not changed, so the button gets its own colour back when it leaves
        // these states.
        ButtonColour colour = state is ControlState.Disabled or ControlState.Waiting ? ButtonColour.Grey : Colour;
        // A new Colour or size is noticed here, so the setter needs no code to discard the old
        // drawings.
        if (drawnColourAndSize != (colour, box.Size))
        {
            drawnColourAndSize = (colour, box.Size);
            drawings = (
                new(colour, radius, edgeHeight, HasShadow: true),
                new(colour, radius, edgeHeight, HasShadow: false),
                new(colour, radius, HasShine: !isRound));
        }

        edgeRaster = painter.Pictures.Get(edgeRaster, drawings.Edge, box.Width, box.Height, painter.Scale);
        // The shadow vanishes at half of the press, by a switch to the edge without one.
        if (pressProgress < 0.5f)
        {
            painter.Draw(edgeRaster, box, alpha);
        }
        else
        {
            pressedEdgeRaster = painter.Pictures.Get(pressedEdgeRaster, drawings.PressedEdge, box.Width, box.Height, painter.Scale);
            painter.Draw(pressedEdgeRaster, box, alpha);
        }

        // The face stops 2 short of the full edge height, so a strip of the edge stays visible: an
        // edge of 6 gives a movement of 4.
        SKRect faceBox = box.MovedDown(pressProgress * (edgeHeight - 2));
        faceRaster = painter.Pictures.Get(faceRaster, drawings.Face, box.Width, box.Height, painter.Scale);
        painter.Draw(faceRaster, faceBox, alpha);

        // At full progress the press darkens with 20% opacity and the hover lightens with 10%.
        DrawOverlay(pressedOverlayColour, 0.2f * pressProgress);
        DrawOverlay(SKColors.White, 0.1f * hoverProgress);

        if (state == ControlState.Waiting)
        {
            // Drawn directly and not as part of a raster, because it depends on the current time.
            Spinner.DrawAt(painter, faceBox.MidX, faceBox.MidY, Math.Min(18, box.Height * 0.28f), alpha, Node.Host.Now);
        }

        // Gets the box that does not move, so the ring stays in place during a press.
        FocusRing.Draw(painter, Node.TryGet<Control>(), box, radius, alpha, edgeHeight);

        void DrawOverlay(SKColor colour, float opacity)
        {
            if (opacity > 0)
            {
                Paint paint = painter.NewPaint;
                paint.Color = colour.Fade(opacity * alpha);
                painter.Canvas.DrawRoundRect(faceBox, radius, radius, paint);
            }
        }
    }
}

/// <summary>The darker edge below a button's face, with its shadow.</summary>
internal sealed record ButtonEdge(ButtonColour Colour, float Radius, float EdgeHeight, bool HasShadow) : Drawing
{
    /// <summary>
    /// The edge reaches below the box by EdgeHeight and the blurred shadow goes further, so both
    /// need room outside it.
    /// </summary>
    public override float Margin => 26;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        // As large as the face but lower by EdgeHeight, so the face at rest leaves just the bottom
        // strip uncovered.
        SKRect box = new(0, EdgeHeight, width, height + EdgeHeight);
        if (HasShadow)
        {
            canvas.DrawShadow(box, Radius, 5, 5, 0.42f);
        }

        canvas.FillRoundRect(box, Radius, Colour.GetEdgeColour());
    }
}

internal sealed record ButtonFace(ButtonColour Colour, float Radius, bool HasShine = true) : Drawing
{
    public override float Margin => 2;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        canvas.FillRoundRect(box, Radius, Colour.GetFaceFill());
        if (HasShine && Colour != ButtonColour.Grey)
        {
            // For a button 60 high the shine runs from 5 to 26.4. Its radius is then 10.7, half
            // its height, because Radius - 5 would be 11.8.
            SKRect shine = new(6, 5, width - 6, height * 0.44f);
            canvas.FillRoundRect(shine, Math.Min(Radius - 5, shine.Height / 2), "#57FFFFFF #0FFFFFFF");
        }

        float outlineAlpha = Colour == ButtonColour.Grey ? 0.7f : 1;
        // The line is centred on its path, so an inset of half its width of 3 keeps it inside the
        // face. The radius shrinks by the same amount to keep the corners parallel.
        canvas.StrokeRoundRect(box.Inset(1.5f), Radius - 1.5f, "#BFFFFFFF #1FFFFFFF@50 #0DFFFFFF", 3, outlineAlpha);
    }
}
