using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The pot in the centre of the table. <see cref="Amount"/> changes immediately, its text when the bets have landed.</summary>
public sealed class Pot : Component
{
    private const double FlySeconds = 0.5, GrowSeconds = 0.08;
    private const float LargeHeapScale = 1.15f;
    private static readonly (string Picture, float X, float Y, float Width)[] normalHeap =
    [
        ("100k-stack-3", -31, -48, 62), ("1m-stack-3", 31, -48, 62), ("plain-stack-6", 0, -42, 66),
    ];
    private static readonly (string Picture, float X, float Y, float Width)[] largeHeap =
    [
        ("1m-stack-6", -30, -62, 62), ("100k-stack-6", 30, -62, 62), ("10k-stack-3", -60, -46, 62), ("1k-stack-3", 60, -46, 62),
        ("plain-stack-6", 0, -46, 62),
    ];
    private static readonly string[] looseChips = ["1m", "100k", "10k", "plain", "1k"];
    private Node chipHeap = null!;
    private bool isBettingOver;
    private double betsArrivalTime;

    /// <summary>The centre of the pot, counted from the upper left corner of the canvas.</summary>
    public required (float X, float Y) Centre { get; init; }

    public long Amount { get; private set; }

    public static Node MakeNode(string name, float x, float y) => new(name, FillParent, new Pot { Centre = (x, y) });

    // The chips are behind the capsule with the amount.
    private static Node MakeChipHeap(float x, float y, (string Picture, float X, float Y, float Width)[] chips)
    {
        Surface capsule = new(Palette.JackpotBackground, 999) { Line = Palette.Gold2, LineWidth = 2.5f, Shadow = (4, 4, 0.45f) };
        return new("heap", InParent(x - 95, y - 25, 190, 50),
            Ui.Group("chips", FillParent,
            [
                .. chips.Select(chip =>
                    Ui.Picture("chip", AroundPointInParent(95 + chip.X, 25 + chip.Y, chip.Width / 2), "chips/chip-" + chip.Picture)),
            ]),
            new Node("sum", FillParent, new DrawingView(capsule),
                new Node("amount", FillParent, new Label("", new(27, FontWeight.ExtraBold, Palette.GoldText)))));
    }

    protected override void OnCreated() => BuildChipHeap();

    private void BuildChipHeap()
    {
        chipHeap?.Destroy();
        chipHeap = MakeChipHeap(Centre.X, Centre.Y, isBettingOver ? largeHeap : normalHeap).Hidden();
        chipHeap.Scale = new(isBettingOver ? LargeHeapScale : 1);
        Node.Add(chipHeap);
        chipHeap.SendToBack();
    }

    private static void SetAmount(Node heap, long amount)
    {
        Node capsule = heap.Find("sum")!;
        Label label = capsule.Get<Label>("amount");
        label.Text = AppUtil.FormatThousands(amount);
        float width = Math.Max(190, label.PreferredWidth + 60);
        capsule.Box = InParent(95 - width / 2, 0, width, 50);
    }

    /// <summary>Whether nobody can bet any more. The pot then has a larger heap of chips.</summary>
    public bool IsBettingOver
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

    /// <summary>Sets and shows the amount in the pot; 0 hides the pot.</summary>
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
            float scale = isBettingOver ? LargeHeapScale : 1;
            chipHeap.ScaleTo(1.08f * scale, GrowSeconds).Then(() => chipHeap.ScaleTo(scale, GrowSeconds));
        }
    }

    /// <summary>Moves all bets of a round into the pot at the same time.</summary>
    /// <param name="total">The amount in the pot afterwards, if the server has sent it.</param>
    public void CollectBets(IEnumerable<Bet> bets, long? total = null)
    {
        Bet[] placedBets = [.. bets.Where(bet => bet.Amount > 0)];
        Amount = total ?? Amount + placedBets.Sum(bet => bet.Amount);
        if (placedBets.Length == 0)
        {
            if (Host.Now >= betsArrivalTime)
            {
                ShowAmount(isAnimated: false);
            }

            return;
        }

        betsArrivalTime = Host.Now + Bet.FlySeconds;
        PlaySound("raise", SoundChannel.Interface);
        foreach (Bet bet in placedBets)
        {
            bet.FlyAway(chipHeap.CanvasPosition, () => ShowAmount(isAnimated: true));
        }
    }

    /// <summary>Moves the pot or a part of it to a winner. The chips stay at the winner's seat until the table is cleared.</summary>
    /// <param name="to">The destination on the canvas, counted from the lower left corner.</param>
    /// <param name="avoidOwnCards">Whether the chips first fly sideways, so that they do not cover the local player's cards.</param>
    public void PayWinner(long amount, Vector2 to, bool avoidOwnCards = false, float scale = 1)
    {
        ThrowLooseChips(to, avoidOwnCards);
        Node prize = MakeChipHeap(Centre.X, Centre.Y, largeHeap);
        Node.Add(prize);
        SetAmount(prize, amount);
        Show(Math.Max(0, Amount - amount));
        Node trail = new("trail", FillParent, new LightTrail { FollowedNode = prize, Width = 95 });
        Node.Add(trail);
        trail.SendToBack();
        PlaySound("raise", SoundChannel.Interface);

        prize.ScaleTo(scale, FlySeconds);
        FlyChips(prize, to, avoidOwnCards).Then(() =>
        {
            PlaySound("bet", SoundChannel.Interface);
            prize.ScaleTo(1.15f * scale, 0.1).Then(() => prize.ScaleTo(scale, 0.1));
        });
    }

    private static Tween FlyChips(Node chips, Vector2 to, bool avoidOwnCards, double delay = 0)
    {
        Vector2 from = chips.CanvasPosition;
        return chips.Animate("position", 0, 1, FlySeconds, t =>
        {
            float easeOut = 1 - (1 - t) * (1 - t) * (1 - t);
            float easeIn = t * t * t;
            chips.CanvasPosition = new(float.Lerp(from.X, to.X, easeOut), float.Lerp(from.Y, to.Y, avoidOwnCards ? easeIn : easeOut));
        }).With(Ease.Linear, delay);
    }

    // Some single chips fly to the winner and disappear behind the heap of chips.
    private void ThrowLooseChips(Vector2 to, bool avoidOwnCards)
    {
        for (int i = 0; i < looseChips.Length; i++)
        {
            Picture picture = new("chips/chip-" + looseChips[i]);
            Node chip = new("loose chip", AroundPointInParent(Centre.X, Centre.Y - 40, 26 - 2 * i), picture);
            chip.AcceptsPointer = false;
            Node.Add(chip);
            chip.RotateBy(200, FlySeconds);
            FlyChips(chip, to + new Vector2(0, 40), avoidOwnCards, delay: 0.05 * (i + 1)).Then(chip.Destroy);
        }
    }

    /// <summary>Removes the pot and the chips at the winners' seats.</summary>
    public void Clear()
    {
        foreach (Node prize in Node.Children.Where(child => child != chipHeap).ToArray())
        {
            prize.FadeFromTable().Then(prize.Destroy);
        }

        IsBettingOver = false;
        Show(0);
    }
}
