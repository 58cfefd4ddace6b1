using System.Numerics;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Where a player's bet lies, counted from the upper left corner: from x on, round x or up to x.</summary>
public sealed record BetPlace(float X, float Y, Align Align = Align.Left)
{
    public float Height { get; init; } = 36;
    public float Text { get; init; } = 19;
    public float Chip { get; init; } = 44;

    /// <summary>At tables with less room.</summary>
    public static BetPlace Small(float x, float y, Align align = Align.Left) => new(x, y, align) { Height = 34, Text = 18, Chip = 40 };
}

/// <summary>
/// A player's bet between his seat and the middle: a chip and the sum. The sum stands there at once, what is seen of the money
/// only follows it. Its node covers the canvas, so that chips can fly anywhere from it.
/// </summary>
public sealed class Bet : Component
{
    /// <summary>How long a sum is on its way over the table.</summary>
    public const double Flies = 0.5;

    private const double ChipFlies = 0.25, Grows = 0.08;
    private Node capsule = null!;

    public required BetPlace Place { get; init; }

    public long Amount { get; private set; }

    /// <summary>The middle of the bet on the canvas, from the lower left corner upwards, also while nothing lies there.</summary>
    public Vector2 Middle
    {
        get
        {
            Box box = capsule.Box;
            return new(box.Middle.X, Host.CanvasHeight - box.Middle.Y);
        }
    }

    public static Node Make(string name, BetPlace place) => new(name, All, new Bet { Place = place }, Capsule(place, 0).Hidden());

    private static Node Capsule(BetPlace place, long amount)
    {
        float high = place.Height;
        Node capsule = new("capsule") { Pivot = new(place.Align switch { Align.Left => 0, Align.Right => 1, _ => 0.5f }, 0.5f), Box = In(place.X, place.Y - high / 2, 0, high) };
        capsule.Add(
            new Skin(new Surface(SKColor.Parse("#D10A0E2E"), 999) { Line = Palette.Leaf.Fade(0.55f), LineWidth = 1.5f }),
            new Node("chip", InDisc(14, high / 2, place.Chip / 2), new Picture("chips/chip-plain")),
            Ui.Text("amount", TextPlace.Left(38, high / 2 + 0.36f * place.Text).Inside, AppUtil.FormatThousands(amount), new(place.Text, Weight.ExtraBold, Palette.Gold2)));
        return capsule;
    }

    protected override void OnCreated() => capsule = Node.Find("capsule")!;

    protected override void OnStart()
    {
        if (Amount == 0)
        {
            Write(capsule, 100_000); // so that money knows where to fly before the first bet
        }
    }

    private static void Write(Node capsule, long amount)
    {
        Label label = capsule.Get<Label>("amount");
        label.Text = AppUtil.FormatThousands(amount);
        capsule.Width = label.PreferredWidth + 54;
    }

    /// <summary>Shows how much lies there now; nothing for 0.</summary>
    /// <param name="amount">All of it, not only what is new.</param>
    /// <param name="from">A chip flies in from there, mostly from the player's <see cref="Seat.Middle"/>.</param>
    public void Show(long amount, Vector2? from = null)
    {
        bool raised = Amount > 0 && amount > Amount;
        Amount = amount;
        if (amount <= 0)
        {
            capsule.Active = false;
            return;
        }

        Write(capsule, amount);
        capsule.Appear();
        if (raised)
        {
            capsule.ScaleTo(1.1f, Grows).Then(() => capsule.ScaleTo(1, Grows));
        }

        if (from is { } start)
        {
            Node chip = new("flying chip", InDisc(0, 0, Place.Chip / 2), new Picture("chips/chip-plain")) { TakesHits = false };
            Node.Add(chip);
            chip.CanvasPosition = start;
            chip.MoveOnCanvasTo(capsule.Find("chip")!.CanvasPosition, ChipFlies).With(Ease.CubicOut).Then(chip.Destroy);
        }
    }

    /// <summary>The whole bet flies away: to the pot, to a winner.</summary>
    public void Leave(Vector2 to, Action? landed = null)
    {
        long sum = Amount;
        if (sum > 0)
        {
            Vector2 from = Middle;
            Show(0);
            Fly(sum, from, to, landed);
        }
    }

    /// <summary>A sum of its own flies over the table, as when one player pays another.</summary>
    public void Fly(long amount, Vector2 from, Vector2 to, Action? landed = null)
    {
        Node flying = Capsule(Place with { Align = Align.Middle }, amount);
        flying.TakesHits = false;
        Node.Add(flying);
        Write(flying, amount);
        flying.CanvasPosition = from;
        flying.MoveOnCanvasTo(to, Flies).With(Ease.QuadIn).Then(() => // it hits what lies there, and that changes
        {
            flying.Destroy();
            landed?.Invoke();
        });
    }

    /// <summary>Nothing is there any more, in the air neither.</summary>
    public void Clear()
    {
        Amount = 0;
        capsule.FadeFromTable();
        foreach (Node flying in Node.Children.Where(child => child != capsule).ToArray())
        {
            flying.Destroy();
        }
    }
}
