using System.Numerics;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>Where the player chooses how much he bets: a slider, a step less, a step more, and the button that sends it.</summary>
public sealed class BetPanel : Component
{
    private const double HeldBefore = 0.35, Repeats = 1 / 8.0;
    private Label sum = null!, send = null!;
    private Slider slider = null!;
    private Button less = null!, more = null!;
    private long least, most, step = 1;
    private Button? held;
    private double repeatsAt;
    private bool repeated, stays;
    private string word = "";

    /// <summary>The point of the panel, as a share of it, out of which it grows: where the button stands that opens it.</summary>
    public Vector2 GrowsFrom { get; init; } = new(0.8f, 1);

    /// <summary>The player has made up his mind; the panel has closed by then.</summary>
    public Action<long>? Sent { get; set; }

    /// <summary>What its button says where the sum is not all that he pays; else its own word.</summary>
    public Func<long, string?>? Price { get; set; }

    /// <summary>It has opened or closed.</summary>
    public Action? Toggled { get; set; }

    public bool IsOpen { get; private set; }

    /// <summary>What would be sent now.</summary>
    public long Amount
    {
        get;
        private set
        {
            field = Math.Clamp(value, least, Math.Max(least, most));
            sum.Text = AppUtil.FormatThousands(field);
            send.Text = Price?.Invoke(field) ?? word;
            less.Usable = field > least;
            more.Usable = field < most;
        }
    }

    // ---- the look

    /// <summary>Over the lower right corner, with the buttons of the acts above it.</summary>
    /// <param name="name">Of its node.</param>
    /// <param name="send">On its button.</param>
    /// <param name="stays">It is there as long as bets are taken; the player does not close it.</param>
    public static Node Make(string name, string send, bool stays = false) => Make(new() { stays = stays }, name, On(1240, 668, 436, 276), send,
        amount: In(30, 28, 376, 56), size: 30, less: InDisc(54, 124, 24), more: InDisc(382, 124, 24), slider: In(102, 100, 232, 48), button: In(30, 172, 376, 66));

    /// <summary>
    /// A low one over the buttons of the acts. The one that opens it stays free and closes it, and where the player sends his bet
    /// no act lies below.
    /// </summary>
    public static Node MakeLow(string name, string send) => Make(new() { GrowsFrom = new(1, 0.35f) }, name, On(1020, 766, 464, 180), send,
        amount: In(94, 105, 276, 50), size: 27, less: InDisc(54, 130, 24), more: InDisc(410, 130, 24), slider: In(48, 26, 150, 48), button: In(234, 22, 200, 56));

    private static Node Make(BetPanel panel, string name, Box box, string send, Box amount, float size, Box less, Box more, Box slider, Box button) =>
        Ui.Window(name, box, "", null,
            panel,
            Ui.Well("amount", amount, 99, 0.62f,
                Ui.Coin(InDisc(30, amount.Height / 2, 22)),
                Ui.Text("sum", TextPlace.Mid(amount.Width / 2 + 14, amount.Height / 2 + 0.36f * size, amount.Width - 84).Inside, "", new(size, Weight.ExtraBold, Palette.GoldText)).As(out panel.sum)),
            Ui.RoundButton("less", less, "minus", clicked: () => panel.Step(panel.less)).As(out panel.less),
            Ui.RoundButton("more", more, "plus", clicked: () => panel.Step(panel.more)).As(out panel.more),
            Ui.Slider("slider", slider, 0, 1, 0, changed: panel.Slide).As(out panel.slider),
            Ui.Button("send", button, panel.word = send, size: 27, clicked: panel.Send).As(out panel.send)).With(panel.stays ? [] : [new Pane { Closes = panel.Close }]).Hidden();

    protected override void OnCreated() => Node.KeepPlace(() => Node.Pivot = GrowsFrom);

    // ---- the behaviour

    /// <param name="from">The least that may be bet.</param>
    /// <param name="to">The most.</param>
    /// <param name="by">One step, mostly the table's bet.</param>
    /// <param name="amount">What it proposes; the least without it.</param>
    public void Open(long from, long to, long by, long amount = 0)
    {
        (least, most, step) = (from, Math.Max(from, to), Math.Max(1, by));
        Set(amount);
        if (!IsOpen)
        {
            IsOpen = Node.Active = true;
            Node.Locked = false;
            Node.StopTweens("alpha"); // it may just be closing
            Node.Alpha = 1;
            Node.Scale = new(0.2f);
            Node.ScaleTo(1, Motion.WindowOpens).With(Ease.PopOut);
            Toggled?.Invoke();
        }
    }

    /// <summary>The player has had enough of it, or somebody has acted and the sum no longer holds.</summary>
    public void Close()
    {
        if (IsOpen)
        {
            IsOpen = false;
            Node.Locked = true;
            Node.ScaleTo(0.2f, Motion.WindowCloses).With(Ease.QuadIn);
            Node.FadeTo(0, Motion.WindowCloses).With(Ease.QuadIn).Then(() => Node.Active = IsOpen);
            Toggled?.Invoke();
        }
    }

    private void Send()
    {
        if (IsOpen)
        {
            long amount = Amount;
            Close();
            Sent?.Invoke(amount);
        }
    }

    private void Set(long amount)
    {
        Amount = amount;
        Action<float>? told = slider.Changed;
        slider.Changed = null; // a slider is too coarse for large sums: it only shows where this one stands
        slider.Value = most > least ? (float)((double)(Amount - least) / (most - least)) : 0;
        slider.Changed = told;
    }

    // The last step may be a shorter one, all that the player has: only the end of the slider takes it.
    private void Slide(float share)
    {
        long range = most - least;
        Amount = share >= 1 ? most : least + Math.Min((long)Math.Round((double)share * range / step), range / step) * step;
    }

    private void Step(Button by)
    {
        if (!repeated)
        {
            (long steps, long rest) = Math.DivRem(Amount - least, step);
            Set(least + (by == more ? steps + 1 : rest > 0 ? steps : steps - 1) * step);
        }

        repeated = false;
    }

    protected override void OnUpdate(double seconds)
    {
        Button? pressed = IsHeld(less) ? less : IsHeld(more) ? more : null;
        if (pressed != held)
        {
            (held, repeatsAt) = (pressed, Host.Now + HeldBefore);
            repeated = false;
        }
        else if (held is { IsUsable: true } && Host.Now >= repeatsAt)
        {
            repeated = false;
            Step(held);
            (repeated, repeatsAt) = (true, Host.Now + Repeats);
        }
    }

    // The hand may have slid off it.
    private static bool IsHeld(Button button) => button is { IsPressed: true, IsHovered: true };
}
