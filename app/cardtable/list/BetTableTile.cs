/*
 * Shows one bet of the list as a table-shaped button. BetList calls Show for each loaded bet and
 * then sets IsSuggested on its tiles, which starts a halo on the suggested one. Apart from that,
 * changes of the control's state arrive in OnStateChanged, which selects the surface and animates
 * offsetY through SetOffset. Draw uses offsetY and haloAlpha to place the layers and to blend the
 * halo.
 */
using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>A button for one bet that looks like a small table. It moves up under the pointer, and down when pressed.</summary>
internal sealed class BetTableTile : ControlLook
{
    private const float HoverOffset = -4, PressedOffset = 5;
    private const double HaloSeconds = 3, HaloFadeSeconds = 0.4;
    private static readonly SmallTableBaseDrawing baseDrawing = new();
    private static readonly SuggestedBetOutline outlineDrawing = new();
    private static readonly SKColor lockedTextColour = SKColor.Parse("#A0A8CC");
    private Raster? baseRaster, tableRaster, outlineRaster;
    /// <summary>
    /// Grey until the first OnStateChanged, because Felt is not yet set when the field initialisers
    /// run.
    /// </summary>
    private SmallTableDrawing drawing = new(FeltColour.Grey, IsLit: false);
    private float offsetY, haloAlpha;

    public required FeltColour Felt { get; init; }
    public required Node Content { get; init; }
    public required Label AmountLabel { get; init; }
    public required Picture ChipPicture { get; init; }
    public required Node LockBadge { get; init; }
    public required Node SuggestionBadge { get; init; }

    /// <summary>Whether this bet is suggested to the player. A halo attracts attention to it for some seconds.</summary>
    public bool IsSuggested
    {
        get => SuggestionBadge.Active;
        set
        {
            // BetList sets this again whenever the chip balance changes, so the halo starts only
            // if the tile was not suggested before. Otherwise it would light up with each change
            // of the player's Gold.
            if (value && !SuggestionBadge.Active)
            {
                haloAlpha = 1;
                Node.Animate("halo", 1, 0, HaloFadeSeconds, alpha => haloAlpha = alpha).With(delay: HaloSeconds);
            }

            SuggestionBadge.Active = value;
        }
    }

    /// <summary>Shows a ring instead of the chip while the client looks for a free seat with this bet. Null shows the chip.</summary>
    public void ShowSearchRing(Node? ring)
    {
        ChipPicture.Node.Alpha = ring == null ? 1 : 0;
        // Does nothing for null; otherwise the ring goes to the middle of the chip, converted to
        // canvas coordinates because the ring may have another parent.
        ring?.CanvasPosition = ChipPicture.Node.ToCanvasPoint(ChipPicture.Node.Size / 2);
    }

    public void Show(BetLevel bet)
    {
        FeltColour felt = bet.IsOpen ? Felt : FeltColour.Grey;
        AmountLabel.Text = AppUtil.FormatThousands(bet.Amount);
        SKColor textColour = bet.IsOpen ? SKColors.White : lockedTextColour;
        AmountLabel.Style = new(40, FontWeight.ExtraBold, textColour) { OutlineWidth = 7, OutlineColour = felt.GetDarkestColour() };
        ChipPicture.Name = GetChipPicture(bet.Amount);
        ChipPicture.Alpha = bet.IsOpen ? 1 : 0.5f;
        LockBadge.Active = !bet.IsOpen;
        // This affects only the look of the button, in line with the grey outline, the pale text
        // and the faded chip of a closed bet.
        Node.Get<Button>().LooksDisabled = !bet.IsOpen;
    }

    /// <summary>Returns the picture for an amount: a chip of the highest value below it, or a stack of such chips.</summary>
    private static string GetChipPicture(long amount)
    {
        (string name, long value) = amount switch
        {
            >= 1_000_000 => ("1m", 1_000_000L),
            >= 100_000 => ("100k", 100_000),
            >= 10_000 => ("10k", 10_000),
            >= 1_000 => ("1k", 1_000),
            _ => ("plain", 100),
        };
        // An amount equal to a chip's value already gets that chip: 1,000 gives chip-1k, whereas
        // 999 counts as nine plain chips of 100 and gives chip-plain-stack-6. Below 200 it is a
        // single plain chip.
        return $"chips/chip-{name}" + (amount / value) switch { >= 5 => "-stack-6", >= 2 => "-stack-3", _ => "" };
    }

    protected override void OnStateChanged(ControlState state, bool immediately)
    {
        drawing = new(state == ControlState.Disabled ? FeltColour.Grey : Felt, IsLit: state == ControlState.Hover);
        float offset = state switch { ControlState.Hover => HoverOffset, ControlState.Pressed => PressedOffset, _ => 0 };
        if (immediately)
        {
            // Stopped first, as the tween would otherwise keep moving the tile away from the
            // offset set next.
            Node.StopTweens("shift");
            SetOffset(offset);
        }
        else
        {
            double seconds = offset > 0 ? AnimationSeconds.ButtonDown : AnimationSeconds.ButtonUp;
            // Starts from the current offsetY, so a press in the middle of the hover movement
            // continues without a jump. Only the pressed state has a positive offset and takes the
            // ButtonDown time.
            Node.Animate("shift", () => offsetY, offset, seconds, SetOffset).With(Ease.QuadOut);
        }
    }

    private void SetOffset(float offset)
    {
        offsetY = offset;
        // The sign is reversed compared with MovedDown in Draw: a hover offset of -4 becomes a
        // DrawOffset of 4, which keeps the content on the table.
        Content.DrawOffset = new(0, -offset);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        // The base follows the table upwards but never goes below its resting place, so a pressed
        // table moves 5 down against a base that stands still.
        SKRect baseBox = box.MovedDown(Math.Min(0, offsetY));
        // haloAlpha can still be above 0 when the suggestion has moved to another tile, so both
        // are checked.
        if (IsSuggested && haloAlpha > 0)
        {
            outlineRaster = painter.Pictures.Get(outlineRaster, outlineDrawing, box.Width, box.Height, painter.Scale);
            painter.Draw(outlineRaster, baseBox, haloAlpha * alpha);
        }

        baseRaster = painter.Pictures.Get(baseRaster, baseDrawing, box.Width, box.Height, painter.Scale);
        painter.Draw(baseRaster, baseBox, alpha);
        tableRaster = painter.Pictures.Get(tableRaster, drawing, box.Width, box.Height, painter.Scale);
        painter.Draw(tableRaster, box.MovedDown(offsetY), alpha);
        FocusRing.Draw(painter, Node.TryGet<Control>(), baseBox, box.Height / 2, alpha);
    }
}
