using Korval.CardTable;
using Korval.MiniGames;
using SkiaSharp;

namespace Korval.Games.CaoThap;

/// <summary>
/// The window of Cao Thấp. Every card and every prize comes from the server; after an answer that has failed it is asked
/// how the round stands, so that no guess can begin a round that nobody wanted.
/// </summary>
internal sealed partial class CaoThapControl : MiniGame
{
    /// <summary>What a press sends: a guess, or the wish for a new round.</summary>
    public const int GuessHigher = 0, GuessLower = 1, NewRound = 2;

    /// <summary>Only the question for this one is sure to be told of a running round as well.</summary>
    private const int FirstBet = 1_000;
    private const double RetrySeconds = 3, StartTimeoutSeconds = 10;
    private static readonly SKColor urgentColour = Palette.Red1;

    // Its parts, filled in by the look: arrows and what they pay by guesses.
    internal readonly Button[] guessButtons = new Button[2];
    internal readonly Label[] prizeLabels = new Label[2];
    internal BetTabs bets = null!;
    internal PotLabel pot = null!;
    internal CountUp prize = null!;
    internal CardView card = null!;
    internal CardRow row = null!, aces = null!;
    internal WinCelebration winCelebration = null!;
    internal Button start = null!, collect = null!;
    internal Label time = null!, number = null!, betsLabel = null!;

    private readonly List<DealtCard> dealt = [];
    private Routine? turnRoutine, countdown, celebrationRoutine, balanceDelayRoutine;

    /// <summary>A round of the player's runs, at this bet.</summary>
    private bool roundActive;
    private int bet;

    /// <summary>An answer is awaited, or is being shown. Until then his Gold does not tell it.</summary>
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

    private bool canGuess, canCollect;
    private int autoGuessCount;

    /// <summary>The number of the round that has ended last.</summary>
    private long? lastEndedRound;

    /// <summary>The jackpot of this bet has been asked for.</summary>
    private int jackpotBet;

    public override string Key => CaoThapGame.Info.ServerKey;
    public override string CannotLeaveReason => roundActive ? "Không thể đóng khi chưa kết thúc phiên" : "";

    public static string Money(long gold) => gold <= 0 ? "0" : AppUtil.FormatGrouped(gold, plainBelowTen: false);

    protected override void OnCreated()
    {
        bets.PressedWhileLocked = () => ShowToast("Không thể đổi mức cược khi phiên chưa kết thúc");
        bets.RequestBets = () =>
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

    // ---- how things stand

    protected override void Join()
    {
        this.ListenWhileEnabled("CAOTHAP.END_GAME", OnEndGamePush);
        ResetRound();
        prize.Clear(); // a round of his may be running
        prizeLabels[GuessHigher].Text = prizeLabels[GuessLower].Text = time.Text = "";
        jackpotBet = FirstBet;
        bets.SelectBet();
        GetInfo();
    }

    private void GetInfo() => GetInfo(hidesErrors: false);

    /// <param name="hidesErrors">He has been told already that it is refused.</param>
    private void GetInfo(bool hidesErrors)
    {
        (isBusy, bets.IsLoading) = (true, !hidesErrors);
        UpdateControls();
        this.SendAndWait(new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(FirstBet), answer => OnInfo(CaoThapInfo.Read(answer)), () =>
        {
            // As it was seen last; the next press will find out.
            roundActive = canGuess = canCollect = dealt.Count > 0;
            bets.IsLoading = false;
            UnlockControls();
            UntilDisabled.After(RetrySeconds, () =>
            {
                if (bets.Bet == 0 && !isBusy)
                {
                    GetInfo(hidesErrors: true); // without stakes there is nothing to press
                }
            });
        }, hidesErrors: hidesErrors);
    }

    private void OnInfo(CaoThapInfo info)
    {
        bets.IsLoading = false;
        ShowBets(info, FirstBet);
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
        bets.Show(info.Bets);
        betsLabel.Text = info.Bets.Count == 0 ? "" : $"Mức cược: {string.Join(", ", info.Bets.Select(static level => AppUtil.FormatExactMoney(level)))}.";
    }

    private void ResumeRound(RunningRound round)
    {
        (roundActive, canGuess, canCollect, bet) = (true, true, true, round.Bet);
        bets.SelectBet(bet);
        if (dealt.Count == 0 || dealt[^1].Card != round.Card)
        {
            AddDealtCard(round.Card, null);
        }

        Show(round.Prizes);
        prize.Show(round.Prizes.Current, immediately: true);
        ShowRemainingTime("0:00", isUrgent: false); // where none is left
        StartCountdown(round.RemainingSeconds);
    }

    /// <summary>The player has chosen another bet, or the server offers others.</summary>
    public void ChangeBet(int level)
    {
        pot.Bet = level;
        if (level > 0 && level != jackpotBet)
        {
            jackpotBet = level;
            this.SendAndWait(new OutgoingRequest("CAOTHAP.GET_INFO").WriteInt(level), answer => ShowBets(CaoThapInfo.ReadBets(answer), level));
        }
    }

    // ---- what the player does

    public void Spin(int choice)
    {
        if (isBusy)
        {
            return;
        }

        if (choice == NewRound)
        {
            celebrationRoutine?.Stop();
            ResetRound();
            (roundActive, bet) = (true, bets.Bet);
        }

        isBusy = true;
        UpdateControls();
        this.SendAndWait(
            new OutgoingRequest("CAOTHAP.START").WriteInt(bet).WriteByte(choice),
            answer => OnStart(TurnResult.Read(answer), choice),
            GetInfo,
            choice == NewRound ? null : guessButtons[choice],
            isStillWanted: () => choice != NewRound || GameWindow.IsVisible(this),
            timeoutSeconds: choice == NewRound ? StartTimeoutSeconds : double.PositiveInfinity);
    }

    public void CollectPrize()
    {
        if (canCollect)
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
            this.SendAndWait(new("CAOTHAP.END_GAME"), answer => OnEndGame(RoundOutcome.Read(answer)), GetInfo, collect);
        }
    }

    // ---- the time for a guess

    private void StartCountdown(int seconds)
    {
        countdown?.Stop();
        countdown = seconds > 0 ? UntilDisabled.Run(TurnCountdown(seconds)) : null;
    }

    /// <summary>When it is over, the first time a guess is made for the player; the next time he gets his prize.</summary>
    private IEnumerator<Wait> TurnCountdown(int seconds)
    {
        const int SeenAgain = 10; // at least, for whoever comes back
        const double LastMoment = 0.5; // a press on its way when the clock runs out still counts
        bool wasAway = false;
        for (int left = seconds; left > 0;)
        {
            ShowRemainingTime($"{left / 60:00}:{left % 60:00}", left <= seconds / 4);
            yield return 1;
            if (--left == 0)
            {
                ShowRemainingTime("00:00", isUrgent: true);
                yield return LastMoment;
            }

            wasAway |= !GameWindow.IsVisible(this);
            if (left == 0)
            {
                yield return Wait.Until(() => GameWindow.IsVisible(this));
            }

            if (wasAway && GameWindow.IsVisible(this))
            {
                (wasAway, left) = (false, Math.Max(left, SeenAgain));
            }
        }

        if (isBusy)
        {
            yield break;
        }

        if (canGuess && autoGuessCount++ == 0)
        {
            int[] open = [.. new[] { GuessHigher, GuessLower }.Where(guess => guessButtons[guess].Usable)];
            Spin(open[Host.Random.Next(open.Length)]);
        }
        else
        {
            EndGame();
        }
    }

    private void ShowRemainingTime(string text, bool isUrgent) => (time.Text, time.Colour) = (text, isUrgent ? urgentColour : SKColors.White);

    // ---- the controls

    private void UnlockControls()
    {
        isBusy = false;
        UpdateControls();
    }

    private void UpdateControls()
    {
        start.Node.Active = !roundActive || dealt.Count == 0;
        collect.Node.Active = !start.Node.Active;
        (start.Waiting, start.Usable) = (isBusy, bets.Bet > 0);
        (collect.Usable, collect.LooksDisabled) = (!isBusy, !canCollect || prize.Amount == bet); // it still answers then: nothing but the stake lies there
        bets.IsLocked = roundActive;
        foreach (Button arrow in guessButtons)
        {
            arrow.Usable = roundActive && !isBusy && canGuess && arrow != impossibleGuess;
        }
    }

    /// <summary>The guess that no card can make right, as a higher one than an ace.</summary>
    private Button? impossibleGuess;

    private void Show(Prizes prizes)
    {
        (prizeLabels[GuessHigher].Text, prizeLabels[GuessLower].Text) = (Money(prizes.ForHigher), Money(prizes.ForLower));
        impossibleGuess = prizes switch { { ForHigher: <= 0, ForLower: > 0 } => guessButtons[GuessHigher], { ForHigher: > 0, ForLower: <= 0 } => guessButtons[GuessLower], _ => null };
    }

    /// <summary>Nothing is left of a round.</summary>
    private void ResetRound()
    {
        turnRoutine?.Stop();
        countdown?.Stop();
        (roundActive, isBusy, canGuess, canCollect, autoGuessCount) = (false, false, false, false, 0);
        dealt.Clear();
        row.Clear();
        aces.Clear();
        card.Code = Cards.FaceDownCard;
        card.ShadeTo(0, 0);
        prize.Show(0, immediately: true);
        prizeLabels[GuessHigher].Text = prizeLabels[GuessLower].Text = "0";
        ShowRemainingTime("0:00", isUrgent: false);
        UpdateControls();
    }
}
