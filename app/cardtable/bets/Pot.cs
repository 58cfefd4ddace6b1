using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// What all have bet, in the middle of the table. As with a <see cref="Bet"/> the sum changes at once and the money follows.
/// </summary>
public sealed class Pot : Component
{
    private const double Flies = 0.5, Grows = 0.08;
    private const float FullScale = 1.15f;
    private static readonly (string Chips, float X, float Y, float Width)[] some =
        [("100k-stack-3", -31, -48, 62), ("1m-stack-3", 31, -48, 62), ("plain-stack-6", 0, -42, 66)];
    private static readonly (string Chips, float X, float Y, float Width)[] all =
        [("1m-stack-6", -30, -62, 62), ("100k-stack-6", 30, -62, 62), ("10k-stack-3", -60, -46, 62), ("1k-stack-3", 60, -46, 62), ("plain-stack-6", 0, -46, 62)];
    private static readonly string[] loose = ["1m", "100k", "10k", "plain", "1k"];
    private Node pot = null!;
    private bool full;
    private double betsLand;

    /// <summary>Its middle, from the upper left corner.</summary>
    public required (float X, float Y) Place { get; init; }

    public long Amount { get; private set; }

    public static Node Make(string name, float x, float y) => new(name, All, new Pot { Place = (x, y) });

    // The chips stand behind the capsule with the sum.
    private static Node Heap(float x, float y, (string Chips, float X, float Y, float Width)[] chips) => new("heap", In(x - 95, y - 25, 190, 50),
        Ui.Group("chips", All, [.. chips.Select(chip => Ui.Picture("chip", InDisc(95 + chip.X, 25 + chip.Y, chip.Width / 2), "chips/chip-" + chip.Chips))]),
        new Node("sum", All, new Skin(new Surface(Palette.JackpotWell, 999) { Line = Palette.Gold2, LineWidth = 2.5f, Shadow = (4, 4, 0.45f) }),
            new Node("amount", All, new Label("", new(27, Weight.ExtraBold, Palette.GoldText)))));

    protected override void OnCreated() => Build();

    private void Build()
    {
        pot?.Destroy();
        pot = Heap(Place.X, Place.Y, full ? all : some).Hidden();
        pot.Scale = new(full ? FullScale : 1);
        Node.Add(pot);
        pot.ToBack();
    }

    private static void Write(Node heap, long amount)
    {
        Node sum = heap.Find("sum")!;
        Label label = sum.Get<Label>("amount");
        label.Text = AppUtil.FormatThousands(amount);
        float width = Math.Max(190, label.PreferredWidth + 60);
        sum.Box = In(95 - width / 2, 0, width, 50);
    }

    /// <summary>Nobody can bet any more: the heap is higher until it is paid.</summary>
    public bool IsFull
    {
        get => full;
        set
        {
            if (value != full)
            {
                full = value;
                Build();
                Show(Amount);
            }
        }
    }

    /// <summary>Shows how much lies there; nothing for 0.</summary>
    public void Show(long amount)
    {
        Amount = amount;
        ShowSum(grows: false);
    }

    private void ShowSum(bool grows)
    {
        pot.Active = Amount > 0;
        Write(pot, Amount);
        if (grows)
        {
            float scale = full ? FullScale : 1;
            pot.ScaleTo(1.08f * scale, Grows).Then(() => pot.ScaleTo(scale, Grows));
        }
    }

    /// <summary>The bets of a round slide in, all together.</summary>
    /// <param name="bets">Those that lie before the seats.</param>
    /// <param name="total">What the pot holds then, if the server has told it.</param>
    public void Gather(IEnumerable<Bet> bets, long? total = null)
    {
        Bet[] staked = [.. bets.Where(bet => bet.Amount > 0)];
        Amount = total ?? Amount + staked.Sum(bet => bet.Amount);
        if (staked.Length == 0)
        {
            if (Host.Now >= betsLand)
            {
                ShowSum(grows: false);
            }

            return;
        }

        betsLand = Host.Now + Bet.Flies;
        PlaySound("raise", SoundChannel.Interface);
        foreach (Bet bet in staked)
        {
            bet.Leave(pot.CanvasPosition, () => ShowSum(grows: true));
        }
    }

    /// <summary>A share of the pot, or all of it, flies to a winner and stays there until the table is cleared.</summary>
    /// <param name="to">On the canvas, from the lower left corner upwards.</param>
    /// <param name="roundCards">To the own place: sideways first, so that it does not cross the own cards.</param>
    /// <param name="scale">Of the heap that lies there, where there is little room.</param>
    public void Pay(long share, Vector2 to, bool roundCards = false, float scale = 1)
    {
        ThrowChips(to, roundCards);
        Node won = Heap(Place.X, Place.Y, all);
        Node.Add(won);
        Write(won, share);
        Show(Math.Max(0, Amount - share));
        Node trail = new("trail", All, new LightTrail { Follows = won, Width = 95 });
        Node.Add(trail);
        trail.ToBack();
        PlaySound("raise", SoundChannel.Interface);

        won.ScaleTo(scale, Flies);
        Fly(won, to, roundCards).Then(() =>
        {
            PlaySound("bet", SoundChannel.Interface);
            won.ScaleTo(1.15f * scale, 0.1).Then(() => won.ScaleTo(scale, 0.1));
        });
    }

    private static Tween Fly(Node money, Vector2 to, bool roundCards, double delay = 0)
    {
        Vector2 from = money.CanvasPosition;
        return money.Animate("position", 0, 1, Flies, t =>
        {
            float slow = 1 - (1 - t) * (1 - t) * (1 - t), late = t * t * t;
            money.CanvasPosition = new(float.Lerp(from.X, to.X, slow), float.Lerp(from.Y, to.Y, roundCards ? late : slow));
        }).With(Ease.Linear, delay);
    }

    // Loose ones run after the heap.
    private void ThrowChips(Vector2 to, bool roundCards)
    {
        for (int i = 0; i < loose.Length; i++)
        {
            Node chip = new("loose chip", InDisc(Place.X, Place.Y - 40, 26 - 2 * i), new Picture("chips/chip-" + loose[i])) { TakesHits = false };
            Node.Add(chip);
            chip.RotateBy(200, Flies);
            Fly(chip, to + new Vector2(0, 40), roundCards, delay: 0.05 * (i + 1)).Then(chip.Destroy);
        }
    }

    /// <summary>The table is empty again, the money of the winners gone too.</summary>
    public void Clear()
    {
        foreach (Node won in Node.Children.Where(child => child != pot).ToArray())
        {
            won.FadeFromTable().Then(won.Destroy);
        }

        IsFull = false;
        Show(0);
    }
}
