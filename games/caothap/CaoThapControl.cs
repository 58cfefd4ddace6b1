using Korval.CardTable;
using Korval.MiniGames;
using static Korval.Engine.Box;

namespace Korval.Games.CaoThap;

/// <summary>
/// The window of Cao Thấp. The server deals every card and calculates every prize. After a failed request, the client first
/// requests the state of the round, because the round may have changed on the server.
/// </summary>
internal sealed class CaoThapControl : MiniGame
{
    public const float Width = 760, Height = 600;

    /// <summary>The client requests the running round with this bet. Replies for other bets sometimes do not contain the round.</summary>
    private const int LowestBet = 1_000;
    private const double RetryDelaySeconds = 3, StartTimeoutSeconds = 10, RoundEndTimeoutSeconds = 5;

    private readonly CardArea cards = new();
    private readonly RoundControls controls;
    private readonly GuessClock clock;

    // Parts of the window, assigned in MakeNode.
    private BetTabs betTabs = null!;
    private JackpotLabel jackpotLabel = null!;
    private Label roundNumberLabel = null!, availableBetsLabel = null!;
    private WinCelebration winCelebration = null!;

    /// <summary>The player's running round; null if there is none. The cards of a lost round stay visible for a moment.</summary>
    private Round? round;
    private Routine? turnRoutine, celebrationRoutine;

    /// <summary>Counts down the time for a guess, or waits for the server to end the round.</summary>
    private Routine? countdownRoutine;

    /// <summary>Whether a request is pending or its result is being shown.</summary>
    private bool isBusy;

    /// <summary>Delays a higher balance while the game is busy, because it would reveal the result.</summary>
    private Routine? balanceDelayRoutine;

    /// <summary>The number of the last round that ended. The server can report the end of a round twice.</summary>
    private long? lastEndedRoundNumber;

    /// <summary>The bet whose jackpot was requested last.</summary>
    private int requestedJackpotBet;

    private CaoThapControl()
    {
        clock = new(this);
        controls = new(Spin, CollectPrize);
    }

    public override string Key => CaoThapGame.Info.ServerKey;
    public override string CannotLeaveReason => roundActive ? "Không thể đóng khi chưa kết thúc phiên" : "";

    private bool roundActive => round != null;

    public static string Money(long gold) => gold <= 0 ? "0" : AppUtil.FormatGrouped(gold, plainBelowTen: false);

    // ---- creation

    /// <summary>Creates the window. Positions are relative to its top left corner.</summary>
    public static Node MakeNode()
    {
        CaoThapControl game = new();
        return GameWindow.MakeNode(game, new()
        {
            Title = "Cao Thấp",
            Box = OnCanvas(473, 180, Width, Height),
            Picture = "high-low/window",
            ToastOffset = 69, // messages appear between the current card and the row of the round's cards
            Panels = [CaoThapGuide.MakePanel(out game.availableBetsLabel), GamePanels.History(CaoThapGame.Info.ServerKey)],
            Content =
            [
                JackpotLabel.MakeNode(InParent(230, 44, 300, 46), CaoThapGame.Info.ServerKey, 28, out game.jackpotLabel),
                game.clock.MakeNode(),
                game.cards.Aces,
                .. game.controls.GuessButtons,
                game.cards.CurrentCard,
                Ui.Text("number", TextPosition.Centre(380, 385).InParent, "", new(16, FontWeight.SemiBold, Palette.Rose))
                    .With(new HiddenInSmallWindow())
                    .AssignTo(out game.roundNumberLabel),
                game.cards.Row,
                BetTabs.MakeNode(InParent(34, 502, 246, 52), CaoThapInfo.MaxBets, game.ChangeBet, out game.betTabs),
                .. game.controls.PrizeAndButtons,
                WinCelebration.MakeNode().AssignTo(out game.winCelebration),
            ],
        });
    }

    protected override void OnCreated()
    {
        betTabs.PressedWhileLocked = () => ShowToast("Không thể đổi mức cược khi phiên chưa kết thúc");
        CardDeck.Standard.PreparePictures(Host, 160, 52);
        this.RefreshAfterResume(() =>
        {
            if (IsActive && roundActive)
            {
                GetInfoUnlessBusy();
            }
        });
    }

    // ---- bets and the state of the round

    protected override void JoinGame()
    {
        this.ListenWhileEnabled("CAOTHAP.END_GAME", OnEndGamePush);
        ResetRound();
        controls.ClearPrizes(); // the prizes and the time are unknown until the server has replied
        clock.Clear();
        requestedJackpotBet = LowestBet;
        betTabs.SelectBet();
        GetInfo();
    }

    private void GetInfoUnlessBusy()
    {
        if (!isBusy)
        {
            GetInfo();
        }
    }

    private void GetInfo() => GetInfo(hidesErrors: false);

    /// <param name="hidesErrors">True if a refusal shows no message. Used when the client repeats a request that has been refused.</param>
    private void GetInfo(bool hidesErrors)
    {
        if (!hidesErrors)
        {
            betTabs.OnBetsRequested();
        }

        SetBusy(true);
        this.SendAndWait(
            new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(LowestBet),
            reply => OnInfo(CaoThapInfo.Read(reply)),
            OnInfoRefused,
            hidesErrors: hidesErrors);
    }

    private void OnInfo(CaoThapInfo info)
    {
        betTabs.OnRequestEnded(GetInfoUnlessBusy);
        ShowBets(info, LowestBet);
        if (info.Round is not { } runningRound)
        {
            ResetRound();
            return;
        }

        Round resumedRound = round ?? new(runningRound.Bet);
        resumedRound.Resume(runningRound);
        betTabs.SelectBet(runningRound.Bet);
        cards.ShowDealtCards(resumedRound.DealtCards);
        controls.ShowPrizes(runningRound.Prizes);
        StartCountdown(TurnCountdown(runningRound.RemainingSeconds));
        SetRound(resumedRound, busy: false);
    }

    // The controls return to the last known state of the round. A later reply can still correct them.
    private void OnInfoRefused()
    {
        betTabs.OnRequestEnded(GetInfoUnlessBusy);
        round?.AllowAllActions();
        SetRound(round is { DealtCards.Count: 0 } ? null : round, busy: false);
        UntilDisabled.After(RetryDelaySeconds, () =>
        {
            if (betTabs.Bet == 0 && !isBusy)
            {
                GetInfo(hidesErrors: true); // without bets the player cannot do anything
            }
        });
    }

    private void ShowBets(CaoThapInfo info, int betLevel)
    {
        Host.Get<Jackpots>().Update(Key, betLevel, info.Jackpot);
        betTabs.Show(info.Bets);
        string betList = string.Join(", ", info.Bets.Select(static level => AppUtil.FormatExactMoney(level)));
        availableBetsLabel.Text = info.Bets.Count == 0 ? "" : $"Mức cược: {betList}.";
    }

    /// <summary>Called when the player selects another bet, and when the server offers different bets.</summary>
    private void ChangeBet(int level)
    {
        jackpotLabel.Bet = level;
        if (level > 0 && level != requestedJackpotBet)
        {
            requestedJackpotBet = level;
            this.SendAndWait(
                new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(level),
                reply => ShowBets(CaoThapInfo.ReadBets(reply), level));
        }
    }

    // ---- player actions

    private void Spin(Choice choice)
    {
        if (isBusy)
        {
            return;
        }

        bool startsRound = choice == Choice.NewRound;
        if (startsRound)
        {
            celebrationRoutine?.Stop();
            ResetRound();
        }

        Round playedRound = round ?? new(betTabs.Bet);
        SetRound(playedRound, busy: true);
        if (!startsRound)
        {
            controls.ShowPendingGuess(choice);
        }

        this.SendAndWait(
            new OutgoingRequest("CAOTHAP.START").WriteInt(playedRound.Bet).WriteByte((int)choice),
            reply => OnStart(TurnResult.Read(reply), choice),
            GetInfo,
            isStillWanted: () => !startsRound || GameWindow.IsVisible(this),
            timeoutSeconds: startsRound ? StartTimeoutSeconds : double.PositiveInfinity);
    }

    private void CollectPrize()
    {
        if (round is { CanCollectPrize: true })
        {
            EndGame();
        }
        else
        {
            ShowToast("Đoán đúng ít nhất một lần mới được nhận thưởng", ToastKind.Hint);
        }
    }

    private void EndGame()
    {
        if (!isBusy)
        {
            SetBusy(true);
            this.SendAndWait(new("CAOTHAP.END_GAME"), reply => OnEndGame(RoundOutcome.Read(reply)), GetInfo, controls.CollectButton);
        }
    }

    private void StartCountdown(IEnumerator<Wait> countdown)
    {
        countdownRoutine?.Stop();
        countdownRoutine = UntilDisabled.Run(countdown);
    }

    private IEnumerator<Wait> TurnCountdown(int seconds) => clock.CountDown(seconds, WarnOfGuess, OnGuessTimeout);

    private void WarnOfGuess()
    {
        if (!isBusy && round?.WillGuessForPlayer == true)
        {
            ShowToast("Sắp hết giờ, hệ thống sẽ đoán giúp bạn.", ToastKind.Hint);
        }
    }

    /// <summary>Called when the time for a guess has run out. At the first time in a round, the client guesses for the player.</summary>
    private void OnGuessTimeout()
    {
        if (!isBusy && round?.GuessForPlayer(Host.Random) is { } guess)
        {
            Spin(guess);
        }
        else
        {
            EndGame();
        }
    }

    // ---- result of a turn

    private void OnStart(TurnResult turn, Choice choice) => turnRoutine = UntilDisabled.Run(PlayTurnResult(turn, choice));

    private IEnumerator<Wait> PlayTurnResult(TurnResult turn, Choice choice)
    {
        const double LockedAfterLossSeconds = 0.5, LossShownSeconds = 1.5;
        if (round is not { } playedRound)
        {
            yield break; // the server has ended the round before it replied to the guess
        }

        yield return UntilDisabled.Run(cards.PlayShuffleAnimation(turn.ShuffleAnimationCards));
        cards.TurnUp(turn.Card);
        yield return AnimationSeconds.FlipCard; // the changes below would reveal the card before the player can see it

        playedRound.Continue(turn, choice);
        cards.ShowDealtCards(playedRound.DealtCards);
        cards.ShowAces(turn.CollectedAces);
        controls.ShowPrizes(turn.Prizes, countsUp: true);
        if (turn.IsRoundLost)
        {
            countdownRoutine?.Stop();
            cards.DarkenCurrentCard();
            PlaySound("lost");
            ShowToast("Bạn đã thua. Chúc bạn may mắn lần sau.", ToastKind.Error);
            yield return LockedAfterLossSeconds; // a click that was meant to collect the prize must not pay for a new round
            SetRound(null, busy: false);
            yield return this.WaitForVisibleSeconds(LossShownSeconds);
            ResetRound();
            yield break;
        }

        // The melody rises with each right guess.
        PlaySound(choice == Choice.NewRound ? "card_start" : $"win_line_{Math.Clamp(playedRound.DealtCards.Count - 1, 1, 5)}");
        StartCountdown(turn.CanGuessAgain ? TurnCountdown(turn.SecondsForNextGuess) : WaitForRoundEnd());
        SetBusy(false);
        controls.BlockGuesses();
    }

    // Called when no further guess is possible. If the server does not end the round, the client requests its state.
    private IEnumerator<Wait> WaitForRoundEnd()
    {
        yield return RoundEndTimeoutSeconds;
        GetInfoUnlessBusy();
    }

    // ---- end of a round

    /// <summary>Called when the server ends a round by itself, after the last card.</summary>
    private void OnEndGamePush(IncomingMessage message)
    {
        message.ReadByte(); // unused
        if (message.RemainingBytes != RoundOutcome.ByteCount)
        {
            return; // this is a late refusal, which has another size
        }

        RoundOutcome outcome = RoundOutcome.Read(message);
        if (outcome.RoundNumber != lastEndedRoundNumber) // the server can report the same end twice
        {
            UntilDisabled.Run(EndRoundAfterTurn(outcome));
        }
    }

    private IEnumerator<Wait> EndRoundAfterTurn(RoundOutcome outcome)
    {
        Round? endedRound = round;
        if (turnRoutine is { Done: false })
        {
            yield return turnRoutine;
        }

        // The player can start the next round before the server reports the end of the last one.
        bool hasNextRoundStarted = round != null && (round != endedRound || round.DealtCards.Count == 0);
        if (hasNextRoundStarted)
        {
            ShowRoundNumber(outcome);
        }
        else
        {
            OnEndGame(outcome);
        }
    }

    private void OnEndGame(RoundOutcome outcome)
    {
        IReadOnlyList<DealtCard> dealtCards = round?.DealtCards ?? [];
        ShowRoundNumber(outcome);
        ResetRound();
        controls.BlockStart();
        if (outcome.WinAmount > 0 || outcome.IsBigWin || outcome.IsJackpot)
        {
            celebrationRoutine?.Stop();
            celebrationRoutine = UntilDisabled.Run(winCelebration.Show(dealtCards, outcome));
        }
    }

    private void ShowRoundNumber(RoundOutcome outcome)
    {
        lastEndedRoundNumber = outcome.RoundNumber;
        roundNumberLabel.Text = $"#{lastEndedRoundNumber}";
    }

    /// <summary>Ends the running round, if there is one, and clears everything that belongs to a round.</summary>
    private void ResetRound()
    {
        turnRoutine?.Stop();
        countdownRoutine?.Stop();
        cards.Clear();
        controls.ShowPrizes(GuessPrizes.None);
        clock.ShowZero();
        SetRound(null, busy: false);
    }

    /// <summary>Locks or unlocks the controls while the round stays the same.</summary>
    private void SetBusy(bool busy) => SetRound(round, busy);

    /// <summary>Updates the controls to the round and locks them while the game is busy. Only this method changes these two values.</summary>
    private void SetRound(Round? newRound, bool busy)
    {
        round = newRound;
        if (busy && !isBusy)
        {
            balanceDelayRoutine = this.DelayBalance();
        }
        else if (!busy)
        {
            balanceDelayRoutine?.Stop();
        }

        isBusy = busy;
        controls.Update(round, busy, canStart: betTabs.Bet > 0);
        betTabs.IsLocked = roundActive;
    }
}
