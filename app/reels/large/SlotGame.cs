using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// A large slot: five reels, twenty lines, free spins and a bonus game, on a screen of its own. The games differ in the
/// room around the machine, in their bonus, and in some times.
/// </summary>
public abstract partial class SlotGame : MiniGame
{
    private readonly FreeSpinCounter freeSpins;
    private Routine? showRoutine, requestRoutine, leaving;
    private bool hasBonus;
    private LoadingIndicator loadingIndicator = null!;

    /// <param name="requestDelaySeconds">Seconds from the press to the request, while the reels already turn.</param>
    protected SlotGame(double requestDelaySeconds = 0)
    {
        freeSpins = new(Stake);
        Turns = new()
        {
            RequestDelaySeconds = requestDelaySeconds,
            Request = TryCreateRequest,
            Read = SlotSpin.Read,
            BeginTurn = BeginSpin,
            Show = Show,
            EndTurn = EndSpin,
            PauseSeconds = spin => Math.Max(0, Math.Max(SecondsToNextSpin(spin) - SecondsToUnlockControls(spin), Math.Max(WinTotal.ReadingEndTime, BonusTotal.ReadingEndTime) - Host.Now)),
            StopsAutoplay = static spin => spin.IsJackpot,
            AutoplayChanged = OnAutoplayChanged,
        };
    }

    /// <summary>What the player plays for.</summary>
    public Stake Stake { get; } = new(PayLines.Count);

    /// <summary>What the server pays for, as it says it.</summary>
    public IReadOnlyList<SlotPrize> Prizes { get; private set; } = [];

    /// <summary>Five of it bring the jackpot; none while the server has not said so.</summary>
    public int? JackpotSymbol => Prizes.FirstOrDefault(static prize => prize.IsJackpot)?.Symbol;

    public TurnRunner<SlotSpin> Turns { get; }

    // The machine, filled in by its look.
    public ReelSet Reels { get; internal set; } = null!;
    internal SlotControlBar ControlBar { get; set; } = null!;
    internal LineMarks LineMarks { get; set; } = null!;
    internal LineColours LineColours { get; set; } = null!;
    internal Action OpenBetPicker { get; set; } = null!;
    internal LineChoice LineChoice { get; set; } = null!;
    internal WinTotalView WinTotal { get; set; } = null!;
    internal BonusTotalView BonusTotal { get; set; } = null!;
    internal PotLabel Pot { get; set; } = null!;

    // ---- what a game says of itself

    /// <summary>Its commands begin with it.</summary>
    protected abstract string CommandPrefix { get; }

    protected abstract string Music { get; }

    protected virtual string WinSound => "win_3";

    /// <summary>How long all winning lines are shown, and then each of them alone.</summary>
    protected virtual double AllLinesSeconds => 2;
    protected virtual double EachLineSeconds => 1.2;

    /// <summary>Seconds from the result to the bonus that it has brought.</summary>
    protected virtual double BonusDelaySeconds => 2.2;

    /// <summary>Seconds from the result to the next automatic spin.</summary>
    protected virtual double SecondsToNextSpin(SlotSpin spin) => spin.IsBigWin || spin.IsJackpot ? 5.4 : spin.Lines.Count > 0 ? 2.4 : 0.5;

    /// <summary>Seconds from the result until the player can go on; a press on the button makes them shorter.</summary>
    protected virtual double SecondsToUnlockControls(SlotSpin spin) =>
        spin.Lines.Count == 0 || spin.RemainingFreeSpins > 0 ? 0 : spin.IsBigWin || spin.IsJackpot ? 0.5 : WinTotalView.ShownSeconds;

    /// <summary>Another stake has been chosen, or trial play: how many free spins he has there goes into the stake.</summary>
    protected virtual void OnBetOrTrialChanged() { }

    /// <summary>Whether he can play for this stake. If not, he has been told why.</summary>
    protected virtual bool CanPlay() => true;

    /// <summary>Hides the symbols until the answer is there: the reels turn.</summary>
    protected virtual void SpinReels() => Reels.Spin();

    /// <summary>Shows the new symbols.</summary>
    protected virtual IEnumerator<Wait> StopReels(SlotSpin spin)
    {
        yield return Reels.Stop(spin.Symbols);
    }

    /// <summary>There was no answer: the old symbols come back. Nothing may be started here.</summary>
    protected virtual void RestoreSymbols() => Reels.Stop();

    /// <summary>The reels set out.</summary>
    protected virtual void OnSpin() { }

    /// <summary>The last win is forgotten: whoever was glad of it looks on again.</summary>
    protected virtual void EndCelebration() { }

    /// <summary>A reel has stopped.</summary>
    /// <param name="reel">From 0.</param>
    protected virtual void OnReelStopped(int reel) => PlaySound("card_drop");

    /// <summary>The reels rest.</summary>
    protected virtual void OnResult(SlotSpin spin) { }

    /// <summary>Shows a jackpot or a big win until the next spin stops it. If it ends before, the lines are shown one by one.</summary>
    protected abstract IEnumerator<Wait> Celebrate(GreatWin win);

    /// <summary>The key of the game that a spin can bring.</summary>
    protected abstract string BonusKey { get; }

    /// <summary>What its bonus is called.</summary>
    protected abstract string BonusName { get; }

    protected virtual bool HasBonus(SlotSpin spin) => spin.BonusMultiplier > 0;

    /// <summary>Plays the bonus that a spin has brought.</summary>
    protected virtual IEnumerator<Wait> PlayBonus(BonusRound round) => Host.Get<BonusGameRegistry>().Play(Node, BonusKey, round);

    // ---- coming and going

    /// <summary>The server has changed something: the next choice of a stake begins the game anew.</summary>
    protected internal bool NeedsReload { get; protected set; }

    /// <summary>Opens the choice of stakes.</summary>
    internal void ChooseBet()
    {
        if (NeedsReload)
        {
            RunAfterSpin(() => Host.Scenes.Load(Host.Scenes.CurrentName), "Trò chơi sẽ mở lại khi lượt quay này kết thúc.");
        }
        else
        {
            leaving?.Stop(); // he stays after all
            if (TrySkipCountUp())
            {
                return;
            }

            if (Stake.Bets.Count == 0)
            {
                RequestBets();
            }

            OpenBetPicker();
        }
    }

    /// <summary>Opens the choice of lines, which has the marks for itself.</summary>
    internal void ChooseLines()
    {
        leaving?.Stop();
        if (TrySkipCountUp())
        {
            return;
        }

        showRoutine?.Stop();
        Reels.Light(null);
        LineMarks.WinningLines = [];
        LineChoice.Open();
    }

    protected override void OnCreated()
    {
        (int Bet, bool IsTrial) before = default;
        Stake.Changed.Listen(UntilDestroyed, stake =>
        {
            if (before != (stake.Bet, stake.IsTrial))
            {
                before = (stake.Bet, stake.IsTrial);
                Turns.IsAutoplayOn = false; // he has said yes to another stake
                Pot.Bet = stake.Bet;
                if (!Turns.IsBusy)
                {
                    HideLastWin(); // it was won with another one
                }

                OnBetOrTrialChanged();
            }
        });
    }

    protected override void OnStart()
    {
        Host.Get<SoundManager>().PlayBackgroundSound(Music);
        Reels.Show([.. Enumerable.Range(0, PayLines.ReelCount * PayLines.RowCount).Select(cell => 4 * (cell / PayLines.RowCount) + cell % PayLines.RowCount).Select(mixed => mixed % Reels.SymbolKindCount)]);
        Reels.ReelStopped = OnReelStopped;
        foreach (WinBoard board in Node.FindAll<WinBoard>(includeHidden: true))
        {
            board.PreparePictures();
        }

        OpenBetPicker(); // nobody plays for a sum that he has not seen
    }

    protected override void Join() => RequestBets();

    /// <summary>Asks for the stakes, unless they are on their way.</summary>
    public void RequestBets()
    {
        if (requestRoutine is not { Done: false })
        {
            loadingIndicator.Show(Stake.Bets.Count == 0);
            requestRoutine = RequestInfo();
        }
    }

    /// <summary>What stands in the place of the stakes until they are known, by its middle.</summary>
    public Node MakeLoadingIndicator(float x, float y) => LoadingIndicator.Make(Box.AroundPointInParent(x, y, 30)).AssignTo(out loadingIndicator);

    private void EndLoading() => loadingIndicator.ShowRetry(Stake.Bets.Count == 0 ? RequestBets : null);

    /// <summary>Which stakes there are, and what the symbols bring.</summary>
    public Routine RequestInfo(Action? onUpdated = null) => this.SendAndWait(new OutgoingRequest(CommandPrefix + ".GET_INFO"), answer =>
    {
        List<int> bets = answer.ReadList(static bet => bet.ReadInt());
        Prizes = answer.RemainingBytes > 0 ? answer.ReadList(SlotPrize.Read) : []; // some servers tell of stakes alone
        UntilDisabled.Run(SetBetOptionsAfterSpin(bets));
        EndLoading();
        onUpdated?.Invoke();
    }, EndLoading);

    // What a spin brings belongs to its own stake.
    private IEnumerator<Wait> SetBetOptionsAfterSpin(IReadOnlyList<int> bets)
    {
        while (Turns.IsBusy)
        {
            yield return Wait.NextFrame;
        }

        SetBetOptions(bets);
    }

    /// <summary>The server has said for what one can play.</summary>
    protected virtual void SetBetOptions(IReadOnlyList<int> bets) => Stake.Bets = bets;

    /// <summary>Plays for nothing from now on.</summary>
    public virtual void StartTrial() => StartTrial(Stake.Bets[^1]);

    /// <summary>The same at this bet. His lines stay his, also for later; without any he could not choose one now.</summary>
    protected void StartTrial(int bet)
    {
        Stake.IsTrial = true; // first: the bet is never played for Gold
        Stake.Bet = bet;
        if (Stake.Lines.Count == 0)
        {
            SelectAllLines();
        }
    }

    protected void SelectAllLines() => Stake.SelectLines(Enumerable.Range(0, PayLines.Count));

    /// <summary>A bonus has been won and not yet been played, or may still be: who went now would lose it.</summary>
    protected virtual bool IsLeavingBlocked => hasBonus || Turns.IsBusy && !Reels.IsStopped;

    /// <summary>The player wants to go.</summary>
    internal void Back() => RunAfterSpin(Leave, "Bạn sẽ thoát khi lượt quay này kết thúc.");

    /// <summary>Back leads there.</summary>
    protected virtual void Leave() => Close();

    /// <summary>He wants more Gold, on a screen that comes over this one.</summary>
    internal void OpenRecharge() => RunAfterSpin(() => Host.Get<ScreenOpener>().Open(Door.Recharge), "Trang nạp sẽ mở khi lượt quay này kết thúc.");

    // Nobody has to stop the automatic play first: it ends with the running spin.
    private void RunAfterSpin(Action action, string waitMessage)
    {
        leaving?.Stop();
        Turns.IsAutoplayOn = false;
        if (!IsLeavingBlocked && IsGreatWinRead)
        {
            action();
            return;
        }

        ShowToast(waitMessage);
        leaving = UntilDisabled.Run(RunWhenSpinEnds());

        IEnumerator<Wait> RunWhenSpinEnds()
        {
            yield return Wait.Until(() => !Turns.IsBusy && IsGreatWinRead);
            action();
        }
    }
}
