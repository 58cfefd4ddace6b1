/*
 * Shows the stake and the last win, and turns presses on the strip into changes of the stake or
 * calls to the game. Make builds the nodes, fills the label and button fields and registers the
 * strip as game.Strip. While the strip is enabled, Stake.Changed leads to ShowStake, so ChangeBet
 * and ChangeLines write to the stake and leave the labels alone. OnUpdate derives from the state
 * of the game which buttons can be used. The win and the look of the automatic button are set from
 * outside through the Show methods.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Reels;

/// <summary>The strip below the machine: the stake, what was won, automatic play, and the button that turns the reels.</summary>
internal sealed class SlotStrip : Component
{
    private static readonly TextStyle number = new(27, Weight.ExtraBold, Palette.GoldText);

    private readonly SlotGame game;
    /// <summary>
    /// Null until Make has assigned them, so nothing may read them while the nodes are still being
    /// built.
    /// </summary>
    private Label bet = null!, lines = null!, total = null!, won = null!;
    private Button automatic = null!, spin = null!;
    /// <summary>
    /// Filled by Chooser with the buttons of both wells, so that OnUpdate can switch them together.
    /// </summary>
    private readonly List<Button> choices = [];

    private SlotStrip(SlotGame game) => this.game = game;

    private Stake Stake => game.Stake;

    // ---- the look

    public static Node Make(SlotGame game, SlotRoom room)
    {
        SlotStrip strip = game.Strip = new(game);
        return Ui.Surface("strip", On(0, 812, 1706, 148), new Look.Strip(AtBottom: true), strip,
            strip.Chooser("bet", 60, 290, "Mức cược", room.ChoiceIcons?.Bet, strip.ChangeBet, game.ChooseBet, out strip.bet),
            strip.Chooser("lines", 382, 230, "Số dòng", room.ChoiceIcons?.Lines, strip.ChangeLines, game.ChooseLines, out strip.lines),
            Ui.Text("label", Mid(842, 862), "Thắng", Texts.Label),
            Ui.Surface("won", On(644, 870, 396, 56), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 2.5f },
                Ui.Text("amount", Mid(198, 41, 350).Inside, "0", new(36, Weight.ExtraBold, Palette.GoldText)).As(out strip.won)),
            Ui.Button("automatic", On(1074, 861, 200, 66), "Tự quay", ButtonColour.Blue, game.SwitchAutomatic, "auto", 25).As(out strip.automatic),
            SpinButton.Make("spin", OnDisc(1440, 866, 78), "QUAY", game.Spin).As(out strip.spin),
            Ui.Text("label", Mid(1612, 874), "Tổng cược", Texts.Label),
            Ui.Text("total", Mid(1612, 907, 150), "", new(26, Weight.ExtraBold, Palette.Gold2)).As(out strip.total));
    }

    /// <summary>
    /// Without an icon in "only", the well gets plus and minus buttons that step the value. With
    /// one, a single button at the right opens the choice, as the number in the middle does in both
    /// cases. The middle leaves 56 free at either side: in the bet well, 290 wide, it spans 56 to
    /// 234.
    /// </summary>
    private Node Chooser(string name, float x, float width, string label, string? only, Action<int> change, Action open, out Label shown)
    {
        Node well = Ui.Well(name, On(x, 870, width, 56), 99, 0.62f,
            Ui.Text("label", Mid(width / 2, -8).Inside, label, Texts.Label),
            Ui.Pressable("open", In(56, 0, width - 112, 56), open, new PressLook { OffAlpha = 1 },
                Ui.Text("number", Mid((width - 112) / 2, 38, width - 124).Inside, "", number).As(out shown)),
            Ui.RoundButton(only == null ? "more" : "choose", InDisc(width - 28, 27, 24), only ?? "plus", clicked: only == null ? () => change(1) : open));
        if (only == null)
        {
            well.Add(Ui.RoundButton("less", InDisc(28, 27, 24), "minus", clicked: () => change(-1)));
        }

        // Must come after the minus button is added, or that button would be missing from the list
        // and never be switched off.
        choices.AddRange(well.All<Button>());
        return well.Sounding("sl7_click");
    }

    // ---- the stake

    protected override void OnEnable()
    {
        Stake.Changed.Listen(UntilDisabled, _ => ShowStake());
        // Catches up with changes made while the strip was not listening.
        ShowStake();
    }

    /// <summary>
    /// During free spins, their bet and lines are shown instead of the selected ones. Trial play is
    /// tested first, so its wording wins if both apply.
    /// </summary>
    private void ShowStake()
    {
        bet.Text = $"{Stake.Free?.Bet ?? Stake.Bet:#,#}"; // nothing before the server has told of any
        lines.Text = $"{(Stake.Free?.Lines ?? Stake.Lines).Count}";
        (total.Text, total.Colour) =
            Stake.Trial ? ("Chơi thử", Palette.Jade1)
            : Stake.Free != null ? ("Miễn phí", Palette.Jade1)
            : (Stake.Bet > 0 ? $"{Stake.Total:N0}" : "", Palette.Gold2);
    }

    private void ChangeBet(int by)
    {
        // With bets 100, 500 and 1000 and 500 selected, a step of 1 gives index 2, so 1000;
        // another gives 3 and changes nothing. A bet that is not in the list has index -1, so plus
        // selects the first bet and minus does nothing.
        int at = Stake.Bets.ToList().IndexOf(Stake.Bet) + by;
        if (game.IsOutdated)
        {
            game.ChooseBet();
        }
        else if (at >= 0 && at < Stake.Bets.Count && !game.EndsCount())
        {
            Stake.Bet = Stake.Bets[at];
        }
    }

    /// <summary>Drops the last chosen line, or adds the first that is missing.</summary>
    private void ChangeLines(int by) => Stake.Choose(by < 0
        ? Stake.Lines.SkipLast(1)
        : Stake.Lines.Concat(Enumerable.Range(0, PayLines.Count).Except(Stake.Lines).Take(1)));

    protected override void OnUpdate(double seconds)
    {
        bool chooses = !game.Turns.Busy && !game.Turns.Automatic;
        // Delegates are equal if target and method match, which picks out the buttons that open
        // the bet choice. The plus and minus buttons hold lambdas and so follow the stricter rule.
        foreach (Button choice in choices)
        {
            choice.Usable = choice.Clicked == game.ChooseBet
                ? chooses || game.IsOutdated // it leads out of trial play, and away from free spins, which wait for him
                : chooses && !Stake.Trial && Stake.Free == null;
        }

        automatic.Usable = !Stake.Trial;
        // The && binds first: an empty stake dims the button only once a bet is known.
        spin.LooksOff = game.Turns.Busy || game.Turns.Automatic || game.IsMeantForLast || Stake.Bet > 0 && Stake.IsEmpty; // pressed while they turn, it stops the reels
    }

    public bool HandRestsOnSpin => Host.Input.RestsOn(spin);

    public bool HoldsSpin => spin.IsPressed;

    // ---- what was won

    public void ShowWin(long amount) => won.Text = $"{amount:N0}";

    public void ShowAutomatic(bool on) => automatic.ShowOn(on);

    public void HoldOffAutomatic(double seconds) => Host.Input.HoldOff(automatic.Node, seconds);

    /// <summary>Here the floating sum lands.</summary>
    public Node WonPlace => won.Node;
}
