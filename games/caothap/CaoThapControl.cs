using Korval.CardTable;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.CaoThap;

/// <summary>
/// The window of Cao Thấp. The server deals every card and calculates every prize. After a failed request, the client first
/// requests the state of the round, because the round may have changed on the server.
/// </summary>
internal sealed partial class CaoThapControl : MiniGame
{
    /// <summary>The choices of a START request: one of the two guesses, or a new round.</summary>
    public const int HigherGuess = 0, LowerGuess = 1, NewRoundChoice = 2;

    /// <summary>
    /// The lowest bet. The client uses this bet to request the player's running round, because replies for other bets sometimes do not
    /// contain the round.
    /// </summary>
    private const int LowestBet = 1_000;
    private const double RetryDelaySeconds = 3, StartTimeoutSeconds = 10;
    private static readonly SKColor urgentColour = Palette.Red1;

    // Parts of the window, assigned in CaoThapLook. The arrays are indexed by guess.
    internal readonly Button[] guessButtons = new Button[2];
    internal readonly Label[] prizeLabels = new Label[2];
    internal BetTabs betTabs = null!;
    internal JackpotLabel jackpotLabel = null!;
    internal CountUp prize = null!;
    internal CardView card = null!;
    internal CardRow row = null!, aces = null!;
    internal WinCelebration winCelebration = null!;
    internal Button startButton = null!, collectButton = null!;
    internal Label timeLabel = null!, roundNumberLabel = null!, availableBetsLabel = null!;

    private readonly List<DealtCard> roundCards = [];
    private Routine? turnRoutine, countdownRoutine, celebrationRoutine, balanceDelayRoutine;

    /// <summary>Whether the player has a running round. Its bet is <see cref="bet"/>.</summary>
    private bool roundActive;
    private int bet;

    /// <summary>
    /// Whether a request is pending or its result is being shown. Meanwhile the balance on screen does not increase, because
    /// that would reveal the result.
    /// </summary>
    private bool isBusy
    {
        get;
        set
        {
            if (field != value)
            {
                field = value;
                balanceDelayRoutine?.Stop();
                balanceDelayRoutine = value ? this.DelayBalance() : null;
            }
        }
    }

    private bool canGuess, canCollectPrize;
    private int autoGuessCount;

    /// <summary>The number of the last round that ended. The server can report the end of a round twice.</summary>
    private long? lastEndedRoundNumber;

    /// <summary>The bet whose jackpot was requested last.</summary>
    private int requestedJackpotBet;

    public override string Key => CaoThapGame.Info.ServerKey;
    public override string CannotLeaveReason => roundActive ? "Không thể đóng khi chưa kết thúc phiên" : "";

    public static string Money(long gold) => gold <= 0 ? "0" : AppUtil.FormatGrouped(gold, plainBelowTen: false);

    protected override void OnCreated()
    {
        betTabs.PressedWhileLocked = () => ShowToast("Không thể đổi mức cược khi phiên chưa kết thúc");
        betTabs.RequestBets = () =>
        {
            if (!isBusy)
            {
                GetInfo();
            }
        };
        CardDeck.Standard.PreparePictures(Host, 160, 52);
        this.RefreshAfterResume(() =>
        {
            if (IsActive && roundActive && !isBusy)
            {
                GetInfo();
            }
        });
    }

    // ---- state of the round

    protected override void JoinGame()
    {
        this.ListenWhileEnabled("CAOTHAP.END_GAME", OnEndGamePush);
        ResetRound();
        prize.Clear(); // the prize is unknown until the server has said whether a round is running
        prizeLabels[HigherGuess].Text = prizeLabels[LowerGuess].Text = timeLabel.Text = "";
        requestedJackpotBet = LowestBet;
        betTabs.SelectBet();
        GetInfo();
    }

    private void GetInfo() => GetInfo(hidesErrors: false);

    /// <param name="hidesErrors">True if a refusal shows no message. Used when the client repeats a request that has been refused.</param>
    private void GetInfo(bool hidesErrors)
    {
        isBusy = true;
        betTabs.IsLoading = !hidesErrors;
        UpdateControls();
        this.SendAndWait(new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(LowestBet), reply => OnInfo(CaoThapInfo.Read(reply)), () =>
        {
            // The round could not be loaded, so the controls return to its last known state. A later reply can still correct them.
            roundActive = canGuess = canCollectPrize = roundCards.Count > 0;
            betTabs.IsLoading = false;
            UnlockControls();
            UntilDisabled.After(RetryDelaySeconds, () =>
            {
                if (betTabs.Bet == 0 && !isBusy)
                {
                    GetInfo(hidesErrors: true); // without bets the player cannot do anything
                }
            });
        }, hidesErrors: hidesErrors);
    }

    private void OnInfo(CaoThapInfo info)
    {
        betTabs.IsLoading = false;
        ShowBets(info, LowestBet);
        if (info.Round is { } round)
        {
            ResumeRound(round);
        }
        else
        {
            ResetRound();
        }

        UnlockControls();
    }

    private void ShowBets(CaoThapInfo info, int betLevel)
    {
        Host.Get<Jackpots>().Update(Key, betLevel, info.Jackpot);
        betTabs.Show(info.Bets);
        string betList = string.Join(", ", info.Bets.Select(static level => AppUtil.FormatExactMoney(level)));
        availableBetsLabel.Text = info.Bets.Count == 0 ? "" : $"Mức cược: {betList}.";
    }

    private void ResumeRound(RunningRound round)
    {
        roundActive = true;
        canGuess = true;
        canCollectPrize = true;
        bet = round.Bet;
        betTabs.SelectBet(bet);
        if (roundCards.Count == 0 || roundCards[^1].Card != round.Card)
        {
            AddDealtCard(round.Card, null);
        }

        ShowGuessPrizes(round.Prizes);
        prize.Show(round.Prizes.Current, immediately: true);
        ShowRemainingTime("0:00", isUrgent: false); // this text stays if no time is left
        StartCountdown(round.RemainingSeconds);
    }

    /// <summary>Called when the player selects another bet, and when the server offers different bets.</summary>
    public void ChangeBet(int level)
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

    public void Spin(int choice)
    {
        if (isBusy)
        {
            return;
        }

        if (choice == NewRoundChoice)
        {
            celebrationRoutine?.Stop();
            ResetRound();
            roundActive = true;
            bet = betTabs.Bet;
        }

        isBusy = true;
        UpdateControls();
        this.SendAndWait(
            new OutgoingRequest("CAOTHAP.START").WriteInt(bet).WriteByte(choice),
            reply => OnStart(TurnResult.Read(reply), choice),
            GetInfo,
            choice == NewRoundChoice ? null : guessButtons[choice],
            isStillWanted: () => choice != NewRoundChoice || GameWindow.IsVisible(this),
            timeoutSeconds: choice == NewRoundChoice ? StartTimeoutSeconds : double.PositiveInfinity);
    }

    public void CollectPrize()
    {
        if (canCollectPrize)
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
            isBusy = true;
            UpdateControls();
            this.SendAndWait(new("CAOTHAP.END_GAME"), reply => OnEndGame(RoundOutcome.Read(reply)), GetInfo, collectButton);
        }
    }

    // ---- time for a guess

    private void StartCountdown(int seconds)
    {
        countdownRoutine?.Stop();
        countdownRoutine = seconds > 0 ? UntilDisabled.Run(TurnCountdown(seconds)) : null;
    }

    /// <summary>
    /// Counts down the time for a guess. At the first timeout in a round, the client guesses for the player. At the second, it
    /// collects the prize.
    /// </summary>
    private IEnumerator<Wait> TurnCountdown(int seconds)
    {
        const int MinSecondsAfterReturn = 10; // a player who returns to the game gets at least this much time
        const double GraceSeconds = 0.5; // a click made just before the time runs out still counts
        bool wasHidden = false;
        for (int remainingSeconds = seconds; remainingSeconds > 0;)
        {
            ShowRemainingTime($"{remainingSeconds / 60:00}:{remainingSeconds % 60:00}", remainingSeconds <= seconds / 4);
            yield return 1;
            if (--remainingSeconds == 0)
            {
                ShowRemainingTime("00:00", isUrgent: true);
                yield return GraceSeconds;
            }

            wasHidden |= !GameWindow.IsVisible(this);
            if (remainingSeconds == 0)
            {
                yield return Wait.Until(() => GameWindow.IsVisible(this));
            }

            if (wasHidden && GameWindow.IsVisible(this))
            {
                wasHidden = false;
                remainingSeconds = Math.Max(remainingSeconds, MinSecondsAfterReturn);
            }
        }

        if (isBusy)
        {
            yield break;
        }

        if (canGuess && autoGuessCount++ == 0)
        {
            int[] possibleGuesses = [.. new[] { HigherGuess, LowerGuess }.Where(guess => guessButtons[guess].Usable)];
            Spin(possibleGuesses[Host.Random.Next(possibleGuesses.Length)]);
        }
        else
        {
            EndGame();
        }
    }

    private void ShowRemainingTime(string text, bool isUrgent)
    {
        timeLabel.Text = text;
        timeLabel.Colour = isUrgent ? urgentColour : SKColors.White;
    }

    // ---- controls

    private void UnlockControls()
    {
        isBusy = false;
        UpdateControls();
    }

    private void UpdateControls()
    {
        startButton.Node.Active = !roundActive || roundCards.Count == 0;
        collectButton.Node.Active = !startButton.Node.Active;
        startButton.Waiting = isBusy;
        startButton.Usable = betTabs.Bet > 0;
        collectButton.Usable = !isBusy;
        // The button also looks disabled if the player would only get the bet back, but it still works.
        collectButton.LooksDisabled = !canCollectPrize || prize.Amount == bet;
        betTabs.IsLocked = roundActive;
        foreach (Button button in guessButtons)
        {
            button.Usable = roundActive && !isBusy && canGuess && button != impossibleGuessButton;
        }
    }

    /// <summary>The button of a guess that no card can fulfil, such as "higher" after an ace; null if both guesses are possible.</summary>
    private Button? impossibleGuessButton;

    private void ShowGuessPrizes(GuessPrizes prizes)
    {
        prizeLabels[HigherGuess].Text = Money(prizes.PrizeIfHigher);
        prizeLabels[LowerGuess].Text = Money(prizes.PrizeIfLower);
        impossibleGuessButton = prizes switch
        {
            { PrizeIfHigher: <= 0, PrizeIfLower: > 0 } => guessButtons[HigherGuess],
            { PrizeIfHigher: > 0, PrizeIfLower: <= 0 } => guessButtons[LowerGuess],
            _ => null,
        };
    }

    /// <summary>Clears everything that belongs to a round.</summary>
    private void ResetRound()
    {
        turnRoutine?.Stop();
        countdownRoutine?.Stop();
        roundActive = false;
        isBusy = false;
        canGuess = false;
        canCollectPrize = false;
        autoGuessCount = 0;
        roundCards.Clear();
        row.Clear();
        aces.Clear();
        card.Code = Cards.FaceDownCard;
        card.ShadeTo(0, 0);
        prize.Show(0, immediately: true);
        prizeLabels[HigherGuess].Text = prizeLabels[LowerGuess].Text = "0";
        ShowRemainingTime("0:00", isUrgent: false);
        UpdateControls();
    }
}
