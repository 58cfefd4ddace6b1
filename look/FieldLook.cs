/*
 * Draws the box of a text field from four prepared backgrounds, one for each state. Each Draw
 * chooses the state from HasError and from the Control on the same node, colours the icon, and
 * gets a raster of the matching FieldBackground, handing in the previous raster. FieldBackground
 * paints the focus glow first, then the fill and the outline over it. Disabled and waiting fields
 * have no background of their own; their node just becomes half transparent.
 */
using SkiaSharp;

namespace Korval.Look;

/// <summary>Draws the box of a text field. The outline shows whether the field is hovered, has the focus or contains an error.</summary>
public sealed class FieldLook : ControlLook
{
    /// <summary>
    /// Must keep the order of FieldState, because Draw uses the state as an index.
    /// </summary>
    private static readonly FieldBackground[] backgrounds =
        [new(FieldState.Normal), new(FieldState.Hover), new(FieldState.Focus), new(FieldState.Error)];

    private Raster? raster;

    /// <summary>Whether the field contains an error. Its outline is then red.</summary>
    public bool HasError { get; set; }

    /// <summary>An icon in the field, which turns gold when the field has the focus.</summary>
    public DrawingView? Icon { get; set; }

    protected override void OnStateChanged(ControlState state, bool immediately) =>
        Node.Transparency = state is ControlState.Disabled or ControlState.Waiting ? 0.5f : 0;

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        Control? control = Node.TryGet<Control>();
        bool isFocused = control is { IsFocused: true };
        FieldState fieldState = FieldState.Normal;
        // An error outranks focus, and focus outranks hover. A focused field with an error thus
        // has a red outline and no glow, but its icon is still gold.
        if (HasError)
        {
            fieldState = FieldState.Error;
        }
        else if (isFocused)
        {
            fieldState = FieldState.Focus;
        }
        else if (control is { IsHovered: true, Usable: true })
        {
            fieldState = FieldState.Hover;
        }

        Icon?.Colour = isFocused ? Palette.Gold2 : Palette.MutedBlue;
        raster = painter.Pictures.Get(raster, backgrounds[(int)fieldState], box.Width, box.Height, painter.Scale);
        painter.Draw(raster, box, alpha);
    }
}

/// <summary>
/// A new state also needs a background at the same position in FieldLook.
/// </summary>
internal enum FieldState { Normal, Hover, Focus, Error }

internal sealed record FieldBackground(FieldState State) : Drawing
{
    /// <summary>
    /// Room for what lies outside the box: the focus line alone reaches 2.25 + 1.5 = 3.75 beyond
    /// it.
    /// </summary>
    public override float Margin => 16;

    public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
    {
        SKRect box = new(0, 0, width, height);
        if (State == FieldState.Focus)
        {
            canvas.DrawGlow(box.Inset(-2), 16, Palette.Gold2.Fade(0.5f), 5);
            canvas.StrokeRoundRect(box.Inset(-2.25f), 16.25f, Palette.Gold2, 3, 0.9f);
        }

        canvas.FillRoundRect(box, 14, SKColor.Parse("#0A0F36"));
        canvas.FillRoundRect(new(3, 3, width - 3, 12), 10, "#66000010 #00000010");
        SKColor line = State switch
        {
            FieldState.Focus => Palette.Gold2,
            FieldState.Error => Palette.Red1,
            FieldState.Hover => Palette.MutedBlue,
            _ => Palette.FieldOutline,
        };
        // Set in by half the line width, so that the outer edge of the line meets the edge of the
        // box; the radius shrinks equally, 14 - 1.25 = 12.75.
        canvas.StrokeRoundRect(box.Inset(1.25f), 12.75f, line, 2.5f);
    }
}
