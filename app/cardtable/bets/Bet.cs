using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// Where a player's bet is drawn, and its size. X and Y are counted from the upper left corner of the canvas. X is the left edge,
/// the centre or the right edge of the bet, depending on the alignment. Y is its centre.
/// </summary>
public sealed record BetLayout(float X, float Y, Align Align = Align.Left)
{
    public float Height { get; init; } = 36;
    public float TextSize { get; init; } = 19;
    public float ChipSize { get; init; } = 44;

    /// <summary>Returns a smaller layout, for tables with little room.</summary>
    public static BetLayout CreateSmall(float x, float y, Align align = Align.Left) =>
        new(x, y, align) { Height = 34, TextSize = 18, ChipSize = 40 };
}

/// <summary>
/// A player's bet on the table: a chip and the amount. The amount changes immediately; the flying chips only illustrate the change.
/// The node covers the canvas, so that its chips can fly anywhere.
/// </summary>
public sealed class Bet : Component
{
    /// <summary>How long an amount takes to fly over the table.</summary>
    public const double FlySeconds = 0.5;

    private const double ChipFlySeconds = 0.25, GrowSeconds = 0.08;
    private Node amountCapsule = null!;

    public required BetLayout Layout { get; init; }

    public long Amount { get; private set; }

    /// <summary>The centre of the bet on the canvas, counted from the lower left corner. It is also valid while there is no bet.</summary>
    public Vector2 Centre
    {
        get
        {
            Box box = amountCapsule.Box;
            return new(box.Centre.X, Host.CanvasHeight - box.Centre.Y);
        }
    }

    public static Node MakeNode(string name, BetLayout layout) =>
        new(name, FillParent, new Bet { Layout = layout }, MakeAmountCapsule(layout, 0).Hidden());

    private static Node MakeAmountCapsule(BetLayout layout, long amount)
    {
        float height = layout.Height;
        float pivotX = layout.Align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f };
        Node capsule = new("capsule") { Pivot = new(pivotX, 0.5f), Box = InParent(layout.X, layout.Y - height / 2, 0, height) };
        capsule.Add(
            new DrawingView(new Surface(SKColor.Parse("#D10A0E2E"), 999) { Line = Palette.GoldLeaf.Fade(0.55f), LineWidth = 1.5f }),
            new Node("chip", AroundPointInParent(14, height / 2, layout.ChipSize / 2), new Picture("chips/chip-plain")),
            Ui.Text("amount", TextPosition.Left(38, height / 2 + 0.36f * layout.TextSize).InParent, AppUtil.FormatThousands(amount),
                new(layout.TextSize, FontWeight.ExtraBold, Palette.Gold2)));
        return capsule;
    }

    protected override void OnCreated() => amountCapsule = Node.Find("capsule")!;

    protected override void OnStart()
    {
        if (Amount == 0)
        {
            SetAmount(amountCapsule, 100_000); // gives the capsule a usual width, so that its centre is valid before the first bet
        }
    }

    private static void SetAmount(Node capsule, long amount)
    {
        Label label = capsule.Get<Label>("amount");
        label.Text = AppUtil.FormatThousands(amount);
        capsule.Width = label.PreferredWidth + 54;
    }

    /// <summary>Shows the player's bet; 0 hides it.</summary>
    /// <param name="amount">The whole bet, including what was shown before.</param>
    /// <param name="from">Where a chip flies in from, usually the player's <see cref="Seat.Centre"/>.</param>
    public void Show(long amount, Vector2? from = null)
    {
        bool isRaised = Amount > 0 && amount > Amount;
        Amount = amount;
        if (amount <= 0)
        {
            amountCapsule.Active = false;
            return;
        }

        SetAmount(amountCapsule, amount);
        amountCapsule.ShowImmediately();
        if (isRaised)
        {
            amountCapsule.ScaleTo(1.1f, GrowSeconds).Then(() => amountCapsule.ScaleTo(1, GrowSeconds));
        }

        if (from is { } start)
        {
            Node flyingChip = new("flying chip", AroundPointInParent(0, 0, Layout.ChipSize / 2), new Picture("chips/chip-plain"));
            flyingChip.AcceptsPointer = false;
            Node.Add(flyingChip);
            flyingChip.CanvasPosition = start;
            Vector2 destination = amountCapsule.Find("chip")!.CanvasPosition;
            flyingChip.MoveOnCanvasTo(destination, ChipFlySeconds).With(Ease.CubicOut).Then(flyingChip.Destroy);
        }
    }

    /// <summary>Moves the whole bet to the pot or to a winner.</summary>
    public void FlyAway(Vector2 to, Action? onLanded = null)
    {
        long amount = Amount;
        if (amount > 0)
        {
            Vector2 from = Centre;
            Show(0);
            ShowFlyingAmount(amount, from, to, onLanded);
        }
    }

    /// <summary>Shows an amount flying over the table, such as a payment between two players. The bet itself does not change.</summary>
    public void ShowFlyingAmount(long amount, Vector2 from, Vector2 to, Action? onLanded = null)
    {
        Node capsule = MakeAmountCapsule(Layout with { Align = Align.Centre }, amount);
        capsule.AcceptsPointer = false;
        Node.Add(capsule);
        SetAmount(capsule, amount);
        capsule.CanvasPosition = from;
        capsule.MoveOnCanvasTo(to, FlySeconds).With(Ease.QuadIn).Then(() =>
        {
            capsule.Destroy();
            onLanded?.Invoke();
        });
    }

    /// <summary>Removes the bet and everything that is still flying.</summary>
    public void Clear()
    {
        Amount = 0;
        amountCapsule.FadeFromTable();
        foreach (Node child in Node.Children.Where(child => child != amountCapsule).ToArray())
        {
            child.Destroy();
        }
    }
}
