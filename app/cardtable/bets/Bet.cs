using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Where a player's bet lies, counted from the upper left corner: from x on, round x or up to x.</summary>
public sealed record BetLayout(float X, float Y, Align Align = Align.Left)
{
    public float Height { get; init; } = 36;
    public float TextSize { get; init; } = 19;
    public float ChipSize { get; init; } = 44;

    /// <summary>At tables with less room.</summary>
    public static BetLayout Small(float x, float y, Align align = Align.Left) => new(x, y, align) { Height = 34, TextSize = 18, ChipSize = 40 };
}

/// <summary>
/// A player's bet between his seat and the middle: a chip and the sum. The sum stands there at once, what is seen of the money
/// only follows it. Its node covers the canvas, so that chips can fly anywhere from it.
/// </summary>
public sealed class Bet : Component
{
    /// <summary>How long a sum is on its way over the table.</summary>
    public const double FlySeconds = 0.5;

    private const double ChipFlySeconds = 0.25, GrowSeconds = 0.08;
    private Node amountCapsule = null!;

    public required BetLayout Layout { get; init; }

    public long Amount { get; private set; }

    /// <summary>The middle of the bet on the canvas, from the lower left corner upwards, also while nothing lies there.</summary>
    public Vector2 Centre
    {
        get
        {
            Box box = amountCapsule.Box;
            return new(box.Centre.X, Host.CanvasHeight - box.Centre.Y);
        }
    }

    public static Node Make(string name, BetLayout layout) => new(name, FillParent, new Bet { Layout = layout }, MakeAmountCapsule(layout, 0).Hidden());

    private static Node MakeAmountCapsule(BetLayout layout, long amount)
    {
        float high = layout.Height;
        Node capsule = new("capsule") { Pivot = new(layout.Align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f }, 0.5f), Box = InParent(layout.X, layout.Y - high / 2, 0, high) };
        capsule.Add(
            new DrawingView(new Surface(SKColor.Parse("#D10A0E2E"), 999) { Line = Palette.GoldLeaf.Fade(0.55f), LineWidth = 1.5f }),
            new Node("chip", AroundPointInParent(14, high / 2, layout.ChipSize / 2), new Picture("chips/chip-plain")),
            Ui.Text("amount", TextPosition.Left(38, high / 2 + 0.36f * layout.TextSize).InParent, AppUtil.FormatThousands(amount), new(layout.TextSize, FontWeight.ExtraBold, Palette.Gold2)));
        return capsule;
    }

    protected override void OnCreated() => amountCapsule = Node.Find("capsule")!;

    protected override void OnStart()
    {
        if (Amount == 0)
        {
            SetAmount(amountCapsule, 100_000); // so that money knows where to fly before the first bet
        }
    }

    private static void SetAmount(Node capsule, long amount)
    {
        Label label = capsule.Get<Label>("amount");
        label.Text = AppUtil.FormatThousands(amount);
        capsule.Width = label.PreferredWidth + 54;
    }

    /// <summary>Shows how much lies there now; nothing for 0.</summary>
    /// <param name="amount">All of it, not only what is new.</param>
    /// <param name="from">A chip flies in from there, mostly from the player's <see cref="Seat.Centre"/>.</param>
    public void Show(long amount, Vector2? from = null)
    {
        bool raised = Amount > 0 && amount > Amount;
        Amount = amount;
        if (amount <= 0)
        {
            amountCapsule.Active = false;
            return;
        }

        SetAmount(amountCapsule, amount);
        amountCapsule.ShowImmediately();
        if (raised)
        {
            amountCapsule.ScaleTo(1.1f, GrowSeconds).Then(() => amountCapsule.ScaleTo(1, GrowSeconds));
        }

        if (from is { } start)
        {
            Node chip = new("flying chip", AroundPointInParent(0, 0, Layout.ChipSize / 2), new Picture("chips/chip-plain")) { AcceptsPointer = false };
            Node.Add(chip);
            chip.CanvasPosition = start;
            chip.MoveOnCanvasTo(amountCapsule.Find("chip")!.CanvasPosition, ChipFlySeconds).With(Ease.CubicOut).Then(chip.Destroy);
        }
    }

    /// <summary>The whole bet flies away: to the pot, to a winner.</summary>
    public void FlyAway(Vector2 to, Action? onLanded = null)
    {
        long sum = Amount;
        if (sum > 0)
        {
            Vector2 from = Centre;
            Show(0);
            Fly(sum, from, to, onLanded);
        }
    }

    /// <summary>A sum of its own flies over the table, as when one player pays another.</summary>
    public void Fly(long amount, Vector2 from, Vector2 to, Action? onLanded = null)
    {
        Node flying = MakeAmountCapsule(Layout with { Align = Align.Centre }, amount);
        flying.AcceptsPointer = false;
        Node.Add(flying);
        SetAmount(flying, amount);
        flying.CanvasPosition = from;
        flying.MoveOnCanvasTo(to, FlySeconds).With(Ease.QuadIn).Then(() => // it hits what lies there, and that changes
        {
            flying.Destroy();
            onLanded?.Invoke();
        });
    }

    /// <summary>Nothing is there any more, in the air neither.</summary>
    public void Clear()
    {
        Amount = 0;
        amountCapsule.FadeFromTable();
        foreach (Node flying in Node.Children.Where(child => child != amountCapsule).ToArray())
        {
            flying.Destroy();
        }
    }
}
