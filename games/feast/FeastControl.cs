using Korval.Boot.Chat;
using Korval.MiniGames;

namespace Korval.Games.Feast;

/// <summary>The window of Bầu Cua. It shows the round that all players share, and sends the player's bets.</summary>
internal sealed partial class FeastControl : MiniGame
{
    private const double BetRemovalDelaySeconds = 0.2;

    private FeastRound round = null!;
    private int displayedSeconds = -1;

    // Parts of the window, assigned in FeastLook.
    public readonly BetField[] betFields = new BetField[DieFace.Count];
    public Node clock = null!, smallClock = null!;
    public ProgressRing clockRing = null!;
    public Label number = null!, caption = null!, clockLabel = null!, waitSeconds = null!;
    public ResultStrip resultStrip = null!;

    /// <summary>Animates the current phase. It is stopped when the next phase begins.</summary>
    private Routine? phaseRoutine;

    /// <summary>Hides a win in the balance on screen until the player has seen the result.</summary>
    private Routine? balanceDelayRoutine;

    public override string Key => FeastGame.Info.ServerKey;

    /// <summary>Whether the player has a confirmed bet in this round.</summary>
    public bool HasBet => round.Bets.HasConfirmedBets;

    /// <summary>Formats an amount on the table in short form, such as 5K or 2,500K.</summary>
    public static string FormatShort(long gold) =>
        gold is < 10_000 or >= 1_000_000_000 ? AppUtil.FormatShortMoney(gold) : AppUtil.FormatShortThousands(gold);

    /// <summary>Formats the player's own Gold. It is never rounded: 2,500 must not become 3K.</summary>
    public static string FormatUnrounded(long gold) =>
        gold % 1_000 != 0 || gold >= 1_000_000_000 ? AppUtil.FormatThousands(gold) : FormatShort(gold);

    protected override void OnCreated()
    {
        round = Host.Get<FeastRound>();
        customChipField.Submitted = _ => SetAnotherBet(clear: false);
        SetBet(1_000);
    }

    protected override void JoinGame()
    {
        unshownPrizeTotal = 0;
        round.EventOccurred.Listen(UntilDisabled, OnRoundEvent);
        round.Enter();
        ShowRound(immediately: true);
    }

    private void OnRoundEvent(RoundEvent roundEvent)
    {
        switch (roundEvent)
        {
            case RoundEvent.StateReceived:
                ShowRound(immediately: true);
                break;
            case RoundEvent.PhaseBegan:
                ShowRound(immediately: false);
                ShowLatePrizes();
                break;
            case RoundEvent.PotsChanged:
                ShowPots();
                ShowBets();
                break;
            case RoundEvent.BetAccepted:
                ShowBets();
                ShowToast("Đặt cửa thành công", ToastKind.Success);
                break;
            case RoundEvent.PrizesReceived:
                unshownPrizeTotal = round.Prizes!.Sum(static prize => prize.Gold);
                ShowPrizes();
                ShowLatePrizes();
                break;
        }
    }

    public void OpenChat()
    {
        GameWindow window = Node.Get<GameWindow>();
        Host.Get<ChatManager>().OpenChat("chatFeast", UntilDisabled, window.Window, window.AssignedPositionChanged);
    }

    // ---- phases

    /// <param name="immediately">True to skip the animations, for example when the player has just opened the window.</param>
    private void ShowRound(bool immediately)
    {
        // The player has not seen yet whether the dice brought a win.
        bool isResultStillShown = !immediately && round.Phase == RoundPhase.Preparation && isOutcomeSoundPending;
        if (!isResultStillShown)
        {
            phaseRoutine?.Stop();
            balanceDelayRoutine?.Stop();
        }

        displayedSeconds = -1;
        number.Text = round.Number > 0 ? $"#{round.Number}" : "";
        ShowPots();
        if (immediately || round.Phase != RoundPhase.Result)
        {
            resultStrip.Show(round.Results); // the result of this round is added only when the lid is off
        }

        resultStrip.IsLidBehind = round.Dice != null;
        bool isBowlVisible = round.Dice != null || round.Phase == RoundPhase.Shaking;
        clock.Active = !isBowlVisible;
        bowl.Active = isBowlVisible;
        smallClock.Active = isBowlVisible;
        if (!isBowlVisible)
        {
            clockRing.Start(round.PhaseEndTime - Host.Now, round.InitialCountdownSeconds);
            caption.Text = round.Phase switch { RoundPhase.Bet => "Đặt cược", RoundPhase.Preparation => "Chuẩn bị", _ => "Vui lòng chờ" };
        }

        if (immediately || (round.Phase != RoundPhase.Result && !isResultStillShown))
        {
            ClearResult();
        }

        switch (round.Phase)
        {
            case RoundPhase.Shaking:
                statisticsPanel.Close();
                UpdateBetControls();
                if (round.Bets.HasConfirmedOrPendingBets)
                {
                    this.DelayBalanceUntil(() => !round.AreDicePending && balanceDelayRoutine is null or { Done: true });
                }

                phaseRoutine = UntilDisabled.Run(ShakeBowl(immediately));
                break;
            case RoundPhase.Preparation when isResultStillShown:
                ShowBets();
                break;
            case RoundPhase.Result:
                isOutcomeSoundPending = round.Bets.HasConfirmedOrPendingBets;
                hasLost = round.Dice?.All(face => face >= 0 && round.Bets.GetSentBet(face) == 0) == true;
                balanceDelayRoutine = isOutcomeSoundPending ? this.DelayBalance() : null;
                ShowBets();
                phaseRoutine = UntilDisabled.Run(UncoverDice(immediately));
                break;
            default:
                ShowBets();
                ShowDice();
                break;
        }
    }

    private void ShowPots()
    {
        for (int face = 0; face < betFields.Length; face++)
        {
            betFields[face].ShowPot(round.IsStateKnown ? round.Pots[face] : null);
        }
    }

    protected override void OnUpdate(double seconds)
    {
        // The open lid extends beyond the window, where an open panel does not cover it. So the lid is hidden while a panel is open.
        lid.Transparency = lid.DrawOffset != default && Node.Get<GameWindow>().IsPanelOpen ? 1 : 0;

        int secondsLeft = round.RemainingSeconds;
        if (secondsLeft == displayedSeconds)
        {
            return;
        }

        displayedSeconds = secondsLeft;
        clockLabel.Text = round.IsStateKnown ? $"00:{AppUtil.FormatGrouped(secondsLeft, plainBelowTen: false)}" : "";
        waitSeconds.Text = $"{secondsLeft}";
        smallClock.Transparency = secondsLeft == 0 ? 1 : 0;
        if (round.Phase == RoundPhase.Bet && secondsLeft is > 0 and <= 5)
        {
            PlayCountdownTick(clockLabel);
        }
    }
}
