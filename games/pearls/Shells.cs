/*
 * Shows up to four stakes as a row of shells and keeps the right one open. A change of the stake
 * leads to Show, which rebuilds the row if the bets differ, and then to Open, which sets IsOpen on
 * the shells. A shell reports hovering through the callback it got from Make; Point stores the
 * index and runs Open again, so hovering wins over the current stake. A click only passes the bet
 * to the choose action.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Pearls;

/// <summary>The stakes as shells on the ground of the lake, with a moon more for each. One of them is open.</summary>
internal sealed class Shells(TrialSlot game, Action<int> choose) : Component
{
    /// <summary>
    /// A shell's index picks its colours, of which there are four sets, so a higher limit needs
    /// more entries there.
    /// </summary>
    private const int Most = 4;
    private const float Step = 294;

    private int under = -1;
    /// <summary>
    /// Stays set when the stake changes; only OnEnable clears it.
    /// </summary>
    private bool closed;

    /// <summary>Told which one the mouse is over, from 0; -1 is none.</summary>
    public Action<int>? Over { get; init; }

    protected override void OnEnable()
    {
        closed = false;
        game.Stake.Changed.Listen(UntilDisabled, _ => Show());
        Show();
    }

    private void Show()
    {
        int[] bets = [.. game.Stake.Bets.Take(Most)];
        // Equal bets keep their nodes, so a mere change of the stake does not cut off a running
        // zoom or lift.
        if (!Node.Children.Select(static shell => shell.Get<Shell>().Bet).SequenceEqual(bets))
        {
            Node.DestroyChildren();
            // Centres a shorter row: three bets start at (4 - 3) * 294 / 2 = 147, four at 0.
            float first = (Most - bets.Length) * Step / 2;
            Node.Add([.. bets.Select((bet, i) => Shell.Make(In(first + i * Step, 0, 272, 566), i, bet, game.Key, () => choose(bet), over => Point(i, over)))]);
        }

        Open();
    }

    private void Point(int shell, bool over)
    {
        // A leave counts only for the stored shell. If shell 2 reports its enter before shell 1
        // reports its leave, the index stays 2 instead of becoming -1.
        under = over ? shell : under == shell ? -1 : under;
        Open();
        Over?.Invoke(under);
    }

    /// <summary>All shells, until they are shown again.</summary>
    public void Close()
    {
        closed = true;
        Open();
    }

    private void Open()
    {
        foreach (Node shell in Node.Children)
        {
            // With no shell hovered, none is open if the stake is not among the bets shown.
            shell.Get<Shell>().IsOpen = !closed && (under < 0 ? shell.Get<Shell>().Bet == game.Stake.Bet : shell.Index == under);
        }
    }
}

/// <summary>One stake: its shell, what a line costs, and the jackpot.</summary>
internal sealed class Shell : ControlLook
{
    private const double Opens = 0.22;

    private static readonly (string Body, string Dark)[] colours =
    [
        ("#7FF0D0 #17988A #06423F", "#06423F"), ("#8FD0FF #2C68DC #14266E", "#14266E"), ("#D6B0FF #7A42DC #2A1062", "#2A1062"), ("#FFA88A #D8304A #560826", "#560826"),
    ];

    private readonly int kind;
    private readonly Action<bool> over;
    private readonly TextStyle number;
    /// <summary>
    /// Filled in by Make after the constructor has run, so IsOpen must not become true before that.
    /// </summary>
    private Node closed = null!, open = null!;
    private Label bet = null!;

    private Shell(int kind, int stake, Action<bool> over)
    {
        (this.kind, Bet, this.over) = (kind, stake, over);
        number = new TextStyle(74, Weight.ExtraBold, SKColors.White).Outlined(13, colours[kind].Dark);
    }

    public int Bet { get; }

    public bool IsOpen
    {
        get;
        set
        {
            // A new shell has false here, which matches the closed look that Make gives it.
            if (field == value)
            {
                return;
            }

            field = value;
            Node.Get<Skin>().Drawing = Face(value);
            bet.Style = value ? number.In(Palette.GoldText) : number;
            (closed.Active, open.Active) = (!value, value);
            open.ZoomFrom(0.86f, Opens);
            Node.LiftTo(new(0, value ? 6 : 0), Opens);
        }
    }

    private Drawing Face(bool lit) => new TileBody(colours[kind].Body, lit);

    public static Node Make(Box box, int kind, int stake, string game, Action clicked, Action<bool> over)
    {
        Shell shell = new(kind, stake, over);
        Node node = new("bet " + stake, box, new Button { Clicked = clicked, Sound = "sl7_click" }, shell, new Skin(shell.Face(lit: false)), new FocusMark(26),
            Ui.Picture("closed", InDisc(136, 196, 132), $"pearls/room-{kind + 1}").As(out shell.closed),
            Ui.Picture("open", InDisc(136, 188, 146), $"pearls/room-{kind + 1}-open").Hidden().As(out shell.open),
            Ui.Surface("foot", In(4, 322, 264, 240), new TileFoot(colours[kind].Dark)),
            Ui.Text("label", Mid(136, 390).Inside, "Mức cược", new(18, Weight.Bold, SKColors.White)),
            Ui.Text("bet", Mid(136, 460, 240).Inside, AppUtil.FormatExactMoney(stake), shell.number).As(out shell.bet),
            PotLabel.Make(In(18, 490, 236, 50), game, 27, out PotLabel pot, runsIn: true));
        pot.Bet = stake;
        return node;
    }

    protected override void OnState(ControlState state, bool atOnce)
    {
        Node.ZoomTo(state == ControlState.Pressed ? 0.97f : 1, atOnce ? 0 : Motion.ButtonDown);
        // A press still counts as hovering; otherwise the shell could close while it is being
        // clicked.
        over(state is ControlState.Hover or ControlState.Pressed);
    }
}
