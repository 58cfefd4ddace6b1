using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>
/// What all have bet, in the middle of the table. As with a <see cref="Bet"/> the sum changes at once and the money follows.
/// </summary>
public sealed class Pot : Component
{
    private const double FlySeconds = 0.5, GrowSeconds = 0.08;
    private const float FullScale = 1.15f;
    private static readonly (string Chips, float X, float Y, float Width)[] normalHeap =
        [("100k-stack-3", -31, -48, 62), ("1m-stack-3", 31, -48, 62), ("plain-stack-6", 0, -42, 66)];
    private static readonly (string Chips, float X, float Y, float Width)[] fullHeap =
        [("1m-stack-6", -30, -62, 62), ("100k-stack-6", 30, -62, 62), ("10k-stack-3", -60, -46, 62), ("1k-stack-3", 60, -46, 62), ("plain-stack-6", 0, -46, 62)];
    private static readonly string[] looseChips = ["1m", "100k", "10k", "plain", "1k"];
    private Node chipHeap = null!;
    private bool isBettingOver;
    private double betsLandTime;

    /// <summary>Its middle, from the upper left corner.</summary>
    public required (float X, float Y) Centre { get; init; }

    public long Amount { get; private set; }

    public static Node Make(string name, float x, float y) => new(name, FillParent, new Pot { Centre = (x, y) });

    // The chips stand behind the capsule with the sum.
    private static Node MakeChipHeap(float x, float y, (string Chips, float X, float Y, float Width)[] chips) => new("heap", InParent(x - 95, y - 25, 190, 50),
        Ui.Group("chips", FillParent, [.. chips.Select(chip => Ui.Picture("chip", AroundPointInParent(95 + chip.X, 25 + chip.Y, chip.Width / 2), "chips/chip-" + chip.Chips))]),
        new Node("sum", FillParent, new DrawingView(new Surface(Palette.JackpotBackground, 999) { Line = Palette.Gold2, LineWidth = 2.5f, Shadow = (4, 4, 0.45f) }),
            new Node("amount", FillParent, new Label("", new(27, FontWeight.ExtraBold, Palette.GoldText)))));

    protected override void OnCreated() => BuildChipHeap();

    private void BuildChipHeap()
    {
        chipHeap?.Destroy();
        chipHeap = MakeChipHeap(Centre.X, Centre.Y, isBettingOver ? fullHeap : normalHeap).Hidden();
        chipHeap.Scale = new(isBettingOver ? FullScale : 1);
        Node.Add(chipHeap);
        chipHeap.SendToBack();
    }

    private static void SetAmount(Node heap, long amount)
    {
        Node sum = heap.Find("sum")!;
        Label label = sum.Get<Label>("amount");
        label.Text = AppUtil.FormatThousands(amount);
        float width = Math.Max(190, label.PreferredWidth + 60);
        sum.Box = InParent(95 - width / 2, 0, width, 50);
    }

    /// <summary>Nobody can bet any more: the heap is higher until it is paid.</summary>
    public bool IsFull
    {
        get => isBettingOver;
        set
        {
            if (value != isBettingOver)
            {
                isBettingOver = value;
                BuildChipHeap();
                Show(Amount);
            }
        }
    }

    /// <summary>Shows how much lies there; nothing for 0.</summary>
    public void Show(long amount)
    {
        Amount = amount;
        ShowAmount(isAnimated: false);
    }

    private void ShowAmount(bool isAnimated)
    {
        chipHeap.Active = Amount > 0;
        SetAmount(chipHeap, Amount);
        if (isAnimated)
        {
            float scale = isBettingOver ? FullScale : 1;
            chipHeap.ScaleTo(1.08f * scale, GrowSeconds).Then(() => chipHeap.ScaleTo(scale, GrowSeconds));
        }
    }

    /// <summary>The bets of a round slide in, all together.</summary>
    /// <param name="bets">Those that lie before the seats.</param>
    /// <param name="total">What the pot holds then, if the server has told it.</param>
    public void CollectBets(IEnumerable<Bet> bets, long? total = null)
    {
        Bet[] staked = [.. bets.Where(bet => bet.Amount > 0)];
        Amount = total ?? Amount + staked.Sum(bet => bet.Amount);
        if (staked.Length == 0)
        {
            if (Host.Now >= betsLandTime)
            {
                ShowAmount(isAnimated: false);
            }

            return;
        }

        betsLandTime = Host.Now + Bet.FlySeconds;
        PlaySound("raise", SoundChannel.Interface);
        foreach (Bet bet in staked)
        {
            bet.FlyAway(chipHeap.CanvasPosition, () => ShowAmount(isAnimated: true));
        }
    }

    /// <summary>A share of the pot, or all of it, flies to a winner and stays there until the table is cleared.</summary>
    /// <param name="to">On the canvas, from the lower left corner upwards.</param>
    /// <param name="avoidOwnCards">To the own place: sideways first, so that it does not cross the own cards.</param>
    /// <param name="scale">Of the heap that lies there, where there is little room.</param>
    public void PayWinner(long amount, Vector2 to, bool avoidOwnCards = false, float scale = 1)
    {
        ThrowChips(to, avoidOwnCards);
        Node won = MakeChipHeap(Centre.X, Centre.Y, fullHeap);
        Node.Add(won);
        SetAmount(won, amount);
        Show(Math.Max(0, Amount - amount));
        Node trail = new("trail", FillParent, new LightTrail { Target = won, Width = 95 });
        Node.Add(trail);
        trail.SendToBack();
        PlaySound("raise", SoundChannel.Interface);

        won.ScaleTo(scale, FlySeconds);
        Fly(won, to, avoidOwnCards).Then(() =>
        {
            PlaySound("bet", SoundChannel.Interface);
            won.ScaleTo(1.15f * scale, 0.1).Then(() => won.ScaleTo(scale, 0.1));
        });
    }

    private static Tween Fly(Node money, Vector2 to, bool avoidOwnCards, double delay = 0)
    {
        Vector2 from = money.CanvasPosition;
        return money.Animate("position", 0, 1, FlySeconds, t =>
        {
            float slow = 1 - (1 - t) * (1 - t) * (1 - t), late = t * t * t;
            money.CanvasPosition = new(float.Lerp(from.X, to.X, slow), float.Lerp(from.Y, to.Y, avoidOwnCards ? late : slow));
        }).With(Ease.Linear, delay);
    }

    // Loose ones run after the heap.
    private void ThrowChips(Vector2 to, bool avoidOwnCards)
    {
        for (int i = 0; i < looseChips.Length; i++)
        {
            Node chip = new("loose chip", AroundPointInParent(Centre.X, Centre.Y - 40, 26 - 2 * i), new Picture("chips/chip-" + looseChips[i])) { AcceptsPointer = false };
            Node.Add(chip);
            chip.RotateBy(200, FlySeconds);
            Fly(chip, to + new Vector2(0, 40), avoidOwnCards, delay: 0.05 * (i + 1)).Then(chip.Destroy);
        }
    }

    /// <summary>The table is empty again, the money of the winners gone too.</summary>
    public void Clear()
    {
        foreach (Node won in Node.Children.Where(child => child != chipHeap).ToArray())
        {
            won.FadeFromTable().Then(won.Destroy);
        }

        IsFull = false;
        Show(0);
    }
}
