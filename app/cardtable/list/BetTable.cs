/*
 * Presents one bet as a raised table that reacts to the pointer. Show fills in the amount, chip
 * and lock from a BetLevel, while OnState chooses the surface and moves the table through Move.
 * Draw combines the results: it reads shift and halo, the two fields that the tweens change, and
 * paints the layers from back to front.
 */
using SkiaSharp;

namespace Korval.CardTable.List;

/// <summary>One bet as a small table that is pressed. It rises under the mouse and gives way when pressed.</summary>
internal sealed class BetTable : ControlLook
{
    private const float Rise = -4, Down = 5;
    private const double HaloStays = 3, HaloFades = 0.4;
    private static readonly SmallTableLip lipDrawing = new();
    private static readonly ProposalLine proposalDrawing = new();
    private static readonly SKColor pale = SKColor.Parse("#A0A8CC");
    /// <summary>
    /// The pictures from the last Draw, which hands them back to Pictures.Get together with the
    /// drawing, size and scale it needs now.
    /// </summary>
    private Raster? lip, table, proposal;
    private SmallTable drawing = new(Felt.Grey, Lit: false);
    private float shift, halo;

    public required Felt Felt { get; init; }
    public required Node Content { get; init; }
    public required Label Amount { get; init; }
    public required Picture Chip { get; init; }
    public required Node Lock { get; init; }
    public required Node Proposal { get; init; }

    /// <summary>The bet that suits the player best. A halo leads the eye there, and goes when it has been seen.</summary>
    public bool IsProposed
    {
        get => Proposal.Active;
        set
        {
            // Only a change from false to true starts the halo; setting true again does not
            // restart it. It stays at full strength for 3 seconds, then fades within 0.4.
            if (value && !Proposal.Active)
            {
                halo = 1;
                Node.Animate("halo", 1, 0, HaloFades, light => halo = light).With(delay: HaloStays);
            }

            Proposal.Active = value;
        }
    }

    /// <summary>Puts a ring in the place of the chip while a seat at this bet is looked for.</summary>
    public void PutRing(Node? ring)
    {
        // The chip is hidden by its alpha and not deactivated; its centre still gives the ring its
        // place.
        Chip.Node.Alpha = ring == null ? 1 : 0;
        ring?.CanvasPosition = Chip.Node.ToCanvasPoint(Chip.Node.Size / 2);
    }

    public void Show(BetLevel bet)
    {
        // This felt only colours the outline of the amount. The surface of the table gets its
        // colour in OnState.
        Felt felt = bet.IsOpen ? Felt : Felt.Grey;
        Amount.Text = AppUtil.FormatThousands(bet.Amount);
        Amount.Style = new(40, Weight.ExtraBold, bet.IsOpen ? SKColors.White : pale) { Outline = 7, OutlineColour = felt.Darkest() };
        Chip.Name = ChipOf(bet.Amount);
        Chip.Alpha = bet.IsOpen ? 1 : 0.5f;
        Lock.Active = !bet.IsOpen;
        Node.Get<Button>().LooksOff = !bet.IsOpen;
    }

    /// <summary>The largest chip that the amount holds, and a pile where it holds several.</summary>
    private static string ChipOf(long amount)
    {
        (string name, long value) = amount switch
        {
            >= 1_000_000 => ("1m", 1_000_000L),
            >= 100_000 => ("100k", 100_000),
            >= 10_000 => ("10k", 10_000),
            >= 1_000 => ("1k", 1_000),
            _ => ("plain", 100),
        };
        // The integer division counts whole chips: 25,000 holds two of 10k and gives
        // chip-10k-stack-3, 50,000 holds five and gives chip-10k-stack-6, and 10,000 gives the
        // single chip-10k.
        return $"chips/chip-{name}" + (amount / value) switch { >= 5 => "-stack-6", >= 2 => "-stack-3", _ => "" };
    }

    protected override void OnState(ControlState now, bool atOnce)
    {
        drawing = new(now == ControlState.Disabled ? Felt.Grey : Felt, Lit: now == ControlState.Hover);
        float to = now switch { ControlState.Hover => Rise, ControlState.Pressed => Down, _ => 0 };
        if (atOnce)
        {
            // A tween that is still running would go on calling Move and override the position set
            // here.
            Node.StopTweens("shift");
            Move(to);
        }
        else
        {
            Node.Animate("shift", () => shift, to, to > 0 ? Motion.ButtonDown : Motion.ButtonUp, Move).With(Ease.QuadOut);
        }
    }

    private void Move(float to)
    {
        shift = to;
        Content.Lift = new(0, -to);
    }

    protected override void Draw(Painter painter, SKRect box, float alpha)
    {
        // Under the mouse, shift is -4 and the lip rises with the table. When pressed, shift is 5
        // but the minimum is 0, so the lip stays while the table sinks over it.
        SKRect ground = box.Moved(0, Math.Min(0, shift));
        if (IsProposed && halo > 0)
        {
            proposal = painter.Pictures.Get(proposal, proposalDrawing, box.Width, box.Height, painter.Scale);
            painter.Draw(proposal, ground, halo * alpha);
        }

        lip = painter.Pictures.Get(lip, lipDrawing, box.Width, box.Height, painter.Scale);
        painter.Draw(lip, ground, alpha);
        table = painter.Pictures.Get(table, drawing, box.Width, box.Height, painter.Scale);
        painter.Draw(table, box.Moved(0, shift), alpha);
        FocusRing.Draw(painter, Node.TryGet<Control>(), ground, box.Height / 2, alpha);
    }
}
