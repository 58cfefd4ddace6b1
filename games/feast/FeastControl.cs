using Korval.Boot.Chat;
using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>The window of Bầu Cua: it shows the round that all players share, and sends the player's bets.</summary>
internal sealed partial class FeastControl : MiniGame
{
    private const double RestoresAfter = 0.2;

    private FeastRound round = null!;
    private int secondsShown = -1;

    // Its parts, filled in by the look.
    public readonly Field[] fields = new Field[Face.Count];
    public Node clock = null!, wait = null!;
    public Ring clockRing = null!;
    public Label number = null!, caption = null!, clockSeconds = null!, waitSeconds = null!;
    public ResultStrip strip = null!;

    /// <summary>What is being shown of the present stage; the next one takes its place.</summary>
    private Routine? scene;

    /// <summary>The dice are out, and he does not know yet what they have brought him.</summary>
    private Routine? untold;

    public override string Key => FeastGame.Info.Key;

    /// <summary>The player has, in this round.</summary>
    public bool HasBet => round.Bets.HasConfirmed;

    /// <summary>Amounts on the table are short: 5K, 2,500K.</summary>
    public static string Short(long gold) => gold is < 10_000 or >= 1_000_000_000 ? AppUtil.FormatShortMoney(gold) : AppUtil.FormatShortThousands(gold);

    /// <summary>The player's own money is not rounded: 2,500 is not 3K.</summary>
    public static string Own(long gold) => gold % 1_000 != 0 || gold >= 1_000_000_000 ? AppUtil.FormatThousands(gold) : Short(gold);

    protected override void OnCreated()
    {
        round = Host.Get<FeastRound>();
        value.Submitted = _ => SetAnotherBet(clear: false);
        SetBet(1_000);
    }

    protected override void Join()
    {
        latePrizes = 0;
        round.News.Listen(UntilDisabled, Hear);
        round.Enter();
        ShowStage(atOnce: true);
    }

    private void Hear(Step step)
    {
        switch (step)
        {
            case Step.Entered:
                ShowStage(atOnce: true);
                break;
            case Step.Began:
                ShowStage(atOnce: false);
                TellLatePrizes();
                break;
            case Step.PotsChanged:
                ShowPots();
                ShowBets();
                break;
            case Step.BetTaken:
                ShowBets();
                Say("Đặt cửa thành công", Toast.Good);
                break;
            case Step.Paid:
                latePrizes = round.Prizes!.Sum(static prize => prize.Gold);
                ShowPrizes();
                TellLatePrizes();
                break;
        }
    }

    public void OpenChat() => Host.Get<ChatManager>().OpenChat("chatFeast", UntilDisabled, Node.Get<GameWindow>().Window, Node.Get<GameWindow>().Moves);

    // ---- the stages

    /// <param name="atOnce">The player has just come: nothing is on its way.</param>
    private void ShowStage(bool atOnce)
    {
        bool goesOn = !atOnce && round.Stage == Stage.Prepare && awaitsPrizes; // he has not seen yet what the dice have brought him
        if (!goesOn)
        {
            scene?.Stop();
            untold?.Stop();
        }

        secondsShown = -1;
        number.Text = round.Number > 0 ? $"#{round.Number}" : "";
        ShowPots();
        if (atOnce || round.Stage != Stage.Result)
        {
            strip.Show(round.Results); // else only when the lid is off
        }

        strip.IsOverLid = round.Dice != null;
        bool bowlIsThere = round.Dice != null || round.Stage == Stage.Shake;
        (clock.Active, bowl.Active, wait.Active) = (!bowlIsThere, bowlIsThere, bowlIsThere);
        if (!bowlIsThere)
        {
            clockRing.Start(round.Ends - Host.Now, round.Length);
            caption.Text = round.Stage switch { Stage.Bet => "Đặt cược", Stage.Prepare => "Chuẩn bị", _ => "Vui lòng chờ" };
        }

        if (atOnce || (round.Stage != Stage.Result && !goesOn))
        {
            ClearResult();
        }

        switch (round.Stage)
        {
            case Stage.Shake:
                report.Close();
                ShowActions();
                if (round.Bets.CanWin)
                {
                    this.HoldEarlyGold(() => !round.AwaitsDice && untold is null or { Done: true });
                }

                scene = UntilDisabled.Run(Shake(atOnce));
                break;
            case Stage.Prepare when goesOn:
                ShowBets();
                break;
            case Stage.Result:
                awaitsPrizes = round.Bets.CanWin;
                hasLost = round.Dice?.All(face => face >= 0 && round.Bets.Taken(face) == 0) == true;
                untold = awaitsPrizes ? this.HoldGold() : null;
                ShowBets();
                scene = UntilDisabled.Run(Uncover(atOnce));
                break;
            default:
                ShowBets();
                ShowDice();
                break;
        }
    }

    private void ShowPots()
    {
        for (int face = 0; face < fields.Length; face++)
        {
            fields[face].ShowPot(round.IsKnown ? round.Pots[face] : null);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        // It lies half beside the window, where no shade of a panel covers it.
        lid.Veil = lid.Lift != default && Node.Get<GameWindow>().ShowsPanel ? 1 : 0;

        int left = round.SecondsLeft;
        if (left == secondsShown)
        {
            return;
        }

        secondsShown = left;
        clockSeconds.Text = round.IsKnown ? $"00:{AppUtil.FormatGrouped(left, plainBelowTen: false)}" : "";
        waitSeconds.Text = $"{left}";
        wait.Veil = left == 0 ? 1 : 0;
        if (round.Stage == Stage.Bet && left is > 0 and <= 5)
        {
            Tick(clockSeconds);
        }
    }
}
