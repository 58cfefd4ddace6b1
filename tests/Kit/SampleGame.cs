/*
 * Plays a mini game at both ends: a window whose turns are driven by a TurnRunner, and the
 * practice-server commands that answer it. JoinGame fetches the possible bets; a turn sends the
 * chosen bet, reads the reply into a DrawResult, and locks the controls, shows the number and
 * unlocks them through callbacks. MakeNode fills the control fields that these callbacks use, so a
 * game has to be created there.
 */
using Korval.Common;
using Korval.Engine;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;
using static Korval.Engine.Box;

namespace Korval.Kit;

/// <summary>
/// A small but complete mini game: an example for new games, and a means to test the code that all mini games share. Each turn draws
/// a number from 0 to 999. Three equal digits win the jackpot.
/// </summary>
public sealed class SampleGame : MiniGame
{
    public const string ServerKey = "war";
    public static readonly GameInfo Info = new(ServerKey, "War", "launcher/game-war", "#B8A0FF #604ED2 #28186C");

    /// <summary>The server's reply to a turn. The whole reply is read before the game shows any of it.</summary>
    private sealed record DrawResult(int Number, int WinAmount, bool IsBigWin, bool IsJackpot)
    {
        /// <summary>
        /// The arguments are evaluated from left to right, so this order must match the order in
        /// which the GUMMY.START handler writes the reply.
        /// </summary>
        public static DrawResult Read(IncomingMessage reply) => new(reply.ReadInt(), reply.ReadInt(), reply.ReadBool(), reply.ReadBool());
    }

    private readonly TurnRunner<DrawResult> turns;
    private BetTabs betTabs = null!;
    private JackpotLabel jackpotLabel = null!;
    private WinBanner banner = null!;
    private Label numberLabel = null!;
    private CountUp winAmount = null!;
    private Button spinButton = null!, autoplayButton = null!;
    private Routine? rollRoutine;

    /// <summary>
    /// The callbacks look up the controls when they run, so they can be created before MakeNode
    /// assigns those fields. Without a bet, CreateRequest returns null. A jackpot need not be a big
    /// win: 777 stops autoplay but gets the pause of 1, not 3.
    /// </summary>
    public SampleGame() => turns = new()
    {
        CreateRequest = () => betTabs.Bet == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(betTabs.Bet).WriteString(ServerKey),
        ReadResult = DrawResult.Read,
        BeginTurn = OnTurnBegan,
        Show = ShowResult,
        EndTurn = OnTurnEnded,
        RequestDelaySeconds = 0.5,
        GetPauseSeconds = static result => result.IsBigWin ? 3 : 1,
        ShouldStopAutoplay = static result => result.IsJackpot,
        AutoplayChanged = isOn => autoplayButton.Node.Get<ButtonLook>().Colour = isOn ? ButtonColour.Jade : ButtonColour.Blue,
    };

    public override string Key => ServerKey;
    public override string CannotLeaveReason => turns.IsBusy ? "Chờ có kết quả đã." : "";

    // ---- nodes

    public static Node MakeNode()
    {
        // Created before the window, because the content captures the game in its handlers and
        // stores controls in its fields.
        SampleGame game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Số may mắn",
            Box = OnCanvas(473, 245, 760, 470),
            Picture = "war/window",
            Panels =
            [
                GamePanels.Guide("# Cách chơi", "Ba chữ số giống nhau là nổ hũ."),
                GamePanels.History(ServerKey),
                GamePanels.BestWins("GUMMY.GLORY_BOARD"),
            ],
            Content =
            [
                JackpotLabel.MakeNode(InParent(220, 42, 320, 48), ServerKey, 29, out game.jackpotLabel),
                Ui.Text("number", TextPosition.Centre(380, 240).InParent, "000", TextStyles.Jackpot.WithSize(120)).AssignTo(out game.numberLabel),
                Ui.Text("won", TextPosition.Centre(380, 352).InParent, "", TextStyles.Money.WithSize(28)).With(new CountUp()).AssignTo(out game.winAmount),
                BetTabs.MakeNode(InParent(34, 383, 230, 52), 3, game.ChangeBet, out game.betTabs),
                Ui.Button("automatic", InParent(280, 382, 186, 54), "Tự quay", ButtonColour.Blue, () => game.turns.IsAutoplayOn = !game.turns.IsAutoplayOn).AssignTo(out game.autoplayButton),
                Ui.Button("spin", InParent(482, 382, 244, 54), "Quay", clicked: game.turns.Start).AssignTo(out game.spinButton),
                WinBanner.MakeNode(760, 470, out game.banner),
            ],
        }).With(game.turns);
    }

    // ---- behaviour

    protected override void JoinGame() => this.SendAndWait(new("GUMMY.GET_INFO"), reply => betTabs.Show(reply.ReadList(static bet => bet.ReadInt())));

    private void ChangeBet(int bet)
    {
        turns.IsAutoplayOn = false; // autoplay was started with the previous bet and must not continue with the new one
        jackpotLabel.Bet = bet;
    }

    private void OnTurnBegan()
    {
        // Both stay locked until OnTurnEnded, so that the bet can't change during a turn.
        spinButton.Waiting = betTabs.IsLocked = true;
        // Numbers are padded to three digits, so 7 appears as 007.
        rollRoutine = UntilDisabled.Every(0.05, () => numberLabel.Text = $"{Host.Random.Next(1000):000}");
    }

    private IEnumerator<Wait> ShowResult(DrawResult result)
    {
        yield return 1;
        // The roll must stop before the result is written, or the next random number would replace
        // it.
        rollRoutine?.Stop();
        numberLabel.Text = $"{result.Number:000}";
        // Resets the amount at once, so that it counts up from 0 and not from the previous win.
        winAmount.Show(0, immediately: true);
        winAmount.Show(result.WinAmount);
        if (result.IsJackpot || result.IsBigWin)
        {
            yield return UntilDisabled.Run(banner.Show(result.IsJackpot, result.WinAmount));
        }
    }

    private void OnTurnEnded(DrawResult? result)
    {
        // Also needed here, because a turn that ends without ShowResult would otherwise leave the
        // digits rolling.
        rollRoutine?.Stop();
        spinButton.Waiting = betTabs.IsLocked = false;
    }

    // ---- server side

    /// <param name="server">The server that handles the requests of this game from now on.</param>
    /// <param name="drawNumber">Returns the number to draw in a turn, given the number of turns so far. The server refuses the turn if it is negative.</param>
    public static void RegisterCommands(PracticeServer server, Func<int, int> drawNumber)
    {
        // The handler below captures this count, so it covers the turns of all players, including
        // refused ones. The first turn gets 1.
        int turnCount = 0;
        server.OnPlayerCommand("GUMMY.GET_INFO", static (player, _) => player.Reply("GUMMY.GET_INFO", reply => reply.WriteList([100, 1_000, 10_000], static (row, bet) => row.WriteInt(bet))));
        server.OnPlayerCommand("GUMMY.GLORY_BOARD", static (player, _) => player.Reply("GUMMY.GLORY_BOARD", reply => reply
            .WriteList(["15-08 20:12|haiau_vungtau|10000|98206844|true|false", "14-08 23:40|banhbao|1000|9845120|true|true"], static (row, win) => row.WriteString(win))));
        server.OnPlayerCommand("GUMMY.START", (player, request) =>
        {
            int bet = request.ReadInt(), number = drawNumber(++turnCount);
            // Refuses before the cashier is called, so that no bet is taken.
            if (number < 0)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            // Multiples of 111 have three equal digits, and 0 counts as 000. 999 is both a jackpot
            // and a big win, and pays the jackpot.
            bool isJackpot = number % 111 == 0, isBigWin = number >= 900;
            server.Cashier.Take(player.Player, bet);
            // With a bet of 1,000, 777 pays 500,000, 950 pays 20,000 and 500 pays nothing.
            server.Cashier.Pay(player.Player, isJackpot ? 500L * bet : isBigWin ? 20L * bet : 0);
            // Repeats the payout rule of the cashier call, so the two must change together.
            player.Reply("GUMMY.START", reply => reply.WriteInt(number).WriteInt(isJackpot ? 500 * bet : isBigWin ? 20 * bet : 0).WriteBool(isBigWin).WriteBool(isJackpot));
        });
    }
}
