using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>One bet as a small table that is pressed. It rises under the mouse and gives way when pressed.</summary>
internal sealed class BetTableTile : ControlLook
{
    private const float HoverOffset = -4, PressedOffset = 5;
    private const double HaloSeconds = 3, HaloFadeSeconds = 0.4;
    private static readonly SmallTableBase baseDrawing = new();
    private static readonly ProposalOutline outlineDrawing = new();
    private static readonly SKColor lockedTextColour = SKColor.Parse("#A0A8CC");
    private Raster? baseRaster, table, outlineRaster;
    private SmallTableDrawing drawing = new(FeltColour.Grey, IsLit: false);
    private float offsetY, haloAlpha;

    public required FeltColour Felt { get; init; }
    public required Node Content { get; init; }
    public required Label Amount { get; init; }
    public required Picture Chip { get; init; }
    public required Node Lock { get; init; }
    public required Node ProposalBadge { get; init; }

    /// <summary>The bet that suits the player best. A halo leads the eye there, and goes when it has been seen.</summary>
    public bool IsProposed
    {
        get => ProposalBadge.Active;
        set
        {
            if (value && !ProposalBadge.Active)
            {
                haloAlpha = 1;
                Node.Animate("halo", 1, 0, HaloFadeSeconds, light => haloAlpha = light).With(delay: HaloSeconds);
            }

            ProposalBadge.Active = value;
        }
    }

    /// <summary>Puts a ring in the place of the chip while a seat at this bet is looked for.</summary>
    public void ShowSearchRing(Node? ring)
    {
        Chip.Node.Alpha = ring == null ? 1 : 0;
        ring?.CanvasPosition = Chip.Node.ToCanvasPoint(Chip.Node.Size / 2);
    }

    public void Show(BetLevel bet)
    {
        FeltColour felt = bet.IsOpen ? Felt : FeltColour.Grey;
        Amount.Text = AppUtil.FormatThousands(bet.Amount);
        Amount.Style = new(40, FontWeight.ExtraBold, bet.IsOpen ? SKColors.White : lockedTextColour) { OutlineWidth = 7, OutlineColour = felt.DarkestColour() };
        Chip.Name = GetChipPicture(bet.Amount);
        Chip.Alpha = bet.IsOpen ? 1 : 0.5f;
        Lock.Active = !bet.IsOpen;
        Node.Get<Button>().LooksDisabled = !bet.IsOpen;
    }

    /// <summary>The largest chip that the amount holds, and a pile where it holds several.</summary>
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
        return $"chips/chip-{name}" + (amount / value) switch { >= 5 => "-stack-6", >= 2 => "-stack-3", _ => "" };
    }

    protected override void OnStateChanged(ControlState now, bool immediately)
    {
        drawing = new(now == ControlState.Disabled ? FeltColour.Grey : Felt, IsLit: now == ControlState.Hover);
        float to = now switch { ControlState.Hover => HoverOffset, ControlState.Pressed => PressedOffset, _ => 0 };
        if (immediately)
        {
            Node.StopTweens("shift");
            SetOffset(to);
        }
        else
        {
            Node.Animate("shift", () => offsetY, to, to > 0 ? AnimationSeconds.ButtonDown : AnimationSeconds.ButtonUp, SetOffset).With(Ease.QuadOut);
        }
    }

    private void SetOffset(float to)
    {
        offsetY = to;
        Content.DrawOffset = new(0, -to);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        SKRect ground = box.Moved(0, Math.Min(0, offsetY));
        if (IsProposed && haloAlpha > 0)
        {
            outlineRaster = painter.Pictures.Get(outlineRaster, outlineDrawing, box.Width, box.Height, painter.Scale);
            painter.Draw(outlineRaster, ground, haloAlpha * alpha);
        }

        baseRaster = painter.Pictures.Get(baseRaster, baseDrawing, box.Width, box.Height, painter.Scale);
        painter.Draw(baseRaster, ground, alpha);
        table = painter.Pictures.Get(table, drawing, box.Width, box.Height, painter.Scale);
        painter.Draw(table, box.Moved(0, offsetY), alpha);
        FocusRing.Draw(painter, Node.TryGet<Control>(), ground, box.Height / 2, alpha);
    }
}
