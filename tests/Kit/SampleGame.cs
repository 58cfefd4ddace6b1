using Korval.Common;
using Korval.Engine;
using Korval.Look;
using Korval.MiniGames;
using Korval.Net;
using Korval.Practice;
using static Korval.Engine.Box;

namespace Korval.Kit;

/// <summary>
/// A whole small game, to show how one is written and to test what all share: a number is drawn, and three equal digits
/// win the jackpot.
/// </summary>
public sealed class SampleGame : MiniGame
{
    public const string Code = "war";
    public static readonly GameInfo Info = new(Code, "War", "launcher/game-war", "#B8A0FF #604ED2 #28186C");

    /// <summary>An answer is read whole, before anything of it is shown.</summary>
    private sealed record Drawn(int Number, int Won, bool IsBig, bool IsJackpot)
    {
        public static Drawn Read(IncomingMessage answer) => new(answer.ReadInt(), answer.ReadInt(), answer.ReadBool(), answer.ReadBool());
    }

    private readonly TurnRunner<Drawn> turns;
    private BetTabs bets = null!;
    private PotLabel pot = null!;
    private WinBanner banner = null!;
    private Label number = null!;
    private CountUp won = null!;
    private Button spin = null!, automatic = null!;
    private Routine? rolling;

    public SampleGame() => turns = new()
    {
        Request = () => bets.Bet == 0 ? null : new OutgoingRequest("GUMMY.START").WriteInt(bets.Bet).WriteString(Code),
        Read = Drawn.Read,
        BeginTurn = Begin,
        Show = Show,
        EndTurn = End,
        RequestDelaySeconds = 0.5,
        PauseSeconds = static drawn => drawn.IsBig ? 3 : 1,
        StopsAutoplay = static drawn => drawn.IsJackpot,
        AutoplayChanged = on => automatic.Node.Get<ButtonLook>().Colour = on ? ButtonColour.Jade : ButtonColour.Blue,
    };

    public override string Key => Code;
    public override string CannotLeaveReason => turns.IsBusy ? "Chờ có kết quả đã." : "";

    // ---- the look

    public static Node Make()
    {
        SampleGame game = new();
        return GameWindow.Make(game, new()
        {
            Title = "Số may mắn",
            Box = On(473, 245, 760, 470),
            Picture = "war/window",
            Panels =
            [
                GamePanels.Guide("# Cách chơi", "Ba chữ số giống nhau là nổ hũ."),
                GamePanels.History(Code),
                GamePanels.BestWins("GUMMY.GLORY_BOARD"),
            ],
            Parts =
            [
                PotLabel.Make(InParent(220, 42, 320, 48), Code, 29, out game.pot),
                Ui.Text("number", TextPosition.Centre(380, 240).InParent, "000", TextStyles.Jackpot.WithSize(120)).AssignTo(out game.number),
                Ui.Text("won", TextPosition.Centre(380, 352).InParent, "", TextStyles.Money.WithSize(28)).With(new CountUp()).AssignTo(out game.won),
                BetTabs.Make(InParent(34, 383, 230, 52), 3, game.ChangeBet, out game.bets),
                Ui.Button("automatic", InParent(280, 382, 186, 54), "Tự quay", ButtonColour.Blue, () => game.turns.IsAutoplayOn = !game.turns.IsAutoplayOn).AssignTo(out game.automatic),
                Ui.Button("spin", InParent(482, 382, 244, 54), "Quay", clicked: game.turns.Start).AssignTo(out game.spin),
                WinBanner.Make(760, 470, out game.banner),
            ],
        }).With(game.turns);
    }

    // ---- the behaviour

    protected override void Join() => this.SendAndWait(new("GUMMY.GET_INFO"), answer => bets.Show(answer.ReadList(static bet => bet.ReadInt())));

    private void ChangeBet(int bet)
    {
        turns.IsAutoplayOn = false; // he has said yes to another stake
        pot.Bet = bet;
    }

    private void Begin()
    {
        spin.Waiting = bets.IsLocked = true;
        rolling = UntilDisabled.Every(0.05, () => number.Text = $"{Host.Random.Next(1000):000}");
    }

    private IEnumerator<Wait> Show(Drawn drawn)
    {
        yield return 1;
        rolling?.Stop();
        number.Text = $"{drawn.Number:000}";
        won.Show(0, immediately: true);
        won.Show(drawn.Won);
        if (drawn.IsJackpot || drawn.IsBig)
        {
            yield return UntilDisabled.Run(banner.Show(drawn.IsJackpot ? WinBanner.JackpotTitle : WinBanner.BigWinTitle, drawn.Won));
        }
    }

    private void End(Drawn? drawn)
    {
        rolling?.Stop();
        spin.Waiting = bets.IsLocked = false;
    }

    // ---- its server

    /// <param name="server">Answers for it from now on.</param>
    /// <param name="draw">The number of each turn, from 1 on; below 0 refuses.</param>
    public static void Serve(PracticeServer server, Func<int, int> draw)
    {
        int turn = 0;
        server.OnPlayerCommand("GUMMY.GET_INFO", static (player, _) => player.Reply("GUMMY.GET_INFO", reply => reply.WriteList([100, 1_000, 10_000], static (row, bet) => row.WriteInt(bet))));
        server.OnPlayerCommand("GUMMY.GLORY_BOARD", static (player, _) => player.Reply("GUMMY.GLORY_BOARD", reply => reply
            .WriteList(["15-08 20:12|haiau_vungtau|10000|98206844|true|false", "14-08 23:40|banhbao|1000|9845120|true|true"], static (row, win) => row.WriteString(win))));
        server.OnPlayerCommand("GUMMY.START", (player, request) =>
        {
            int bet = request.ReadInt(), number = draw(++turn);
            if (number < 0)
            {
                throw new RefusedException("Hệ thống đang bận.");
            }

            bool jackpot = number % 111 == 0, big = number >= 900;
            server.Take(player.Player, bet);
            server.Pay(player.Player, jackpot ? 500L * bet : big ? 20L * bet : 0);
            player.Reply("GUMMY.START", reply => reply.WriteInt(number).WriteInt(jackpot ? 500 * bet : big ? 20 * bet : 0).WriteBool(big).WriteBool(jackpot));
        });
    }
}
