using Korval.MiniGames;

namespace Korval.Reels;

/// <summary>
/// A slot machine in a game window. One press spins the reels once; autoplay repeats the spin. Derived classes stop the reels,
/// show the result and define what a spin costs.
/// </summary>
/// <typeparam name="T">The result of a spin, as sent by the server.</typeparam>
public abstract class SmallSlot<T> : MiniGame where T : class
{
    private readonly TurnRunner<T> turns;

    // Parts of the window, assigned when a derived class creates them.
    private ReelSet reels = null!;
    private BetTabs betTabs = null!;
    private JackpotLabel jackpotLabel = null!;
    private TurnResultLabel result = null!;
    private WinBanner banner = null!;
    private Button spinButton = null!, autoplayButton = null!;

    /// <summary>The last win amount, or 0 if the server has already added that amount to the balance.</summary>
    private long uncreditedWin;

    /// <summary>The balance after the cost of the current spin has been deducted.</summary>
    private long balanceAfterBet;

    /// <param name="read">Reads the result from the server's reply.</param>
    /// <param name="requestDelaySeconds">The time between the press and the request. The reels already spin during this time.</param>
    protected SmallSlot(Func<IncomingMessage, T> read, double requestDelaySeconds = 0) => turns = new()
    {
        CreateRequest = TryCreateRequest,
        ReadResult = reply =>
        {
            T spin = read(reply);
            long winAmount = GetWin(spin).Gold;

            // The server may send the new balance before or after this reply.
            uncreditedWin = Balance < balanceAfterBet + winAmount ? winAmount : 0;
            return spin;
        },
        BeginTurn = BeginSpin,
        Show = Show,
        EndTurn = EndSpin,
        ShowBetweenTurns = ShowLinesBetweenSpins,
        RequestDelaySeconds = requestDelaySeconds,
        GetPauseSeconds = GetAutoplayPauseSeconds,
        ShouldStopAutoplay = spin => GetWin(spin).IsJackpot,
        AutoplayChanged = isOn => autoplayButton.ShowToggleState(isOn),
    };

    protected TurnRunner<T> Turns => turns;
    protected ReelSet Reels => reels;
    protected BetTabs BetTabs => betTabs;
    protected TurnResultLabel Result => result;
    protected WinBanner Banner => banner;

    /// <summary>Whether the server allows the player to leave, even during a spin.</summary>
    protected bool IsExitAllowed { get; set; }

    public override string CannotLeaveReason
    {
        get
        {
            if (IsExitAllowed)
            {
                return "";
            }

            if (turns.IsAutoplayOn)
            {
                return "Vui lòng tắt tự quay trước.";
            }

            return turns.IsBusy ? CannotLeaveDuringSpinReason : "";
        }
    }

    /// <summary>Whether the player can switch on autoplay.</summary>
    protected virtual bool CanStartAutoplay => betTabs.Bet > 0;

    // ---- creation of the window

    protected Node MakeJackpotLabel(Box box, float textSize) => JackpotLabel.MakeNode(box, Key, textSize, out jackpotLabel);
    protected Node MakeReels(ReelSettings settings) => ReelSet.MakeNode(Box.FillParent, settings, out reels);
    protected Node MakeResultLabel(Box box, float textSize = 22) => TurnResultLabel.MakeNode(box, out result, textSize);
    protected Node MakeBetTabs(Box box, int tabCount) => BetTabs.MakeNode(box, tabCount, ChangeBet, out betTabs);

    protected Node MakeAutoplayButton(Box box, bool isRound = false) =>
        (isRound
            ? Ui.RoundButton("automatic", box, "auto", clicked: ToggleAutoplay)
            : Ui.Button("automatic", box, "Tự quay", ButtonColour.Blue, ToggleAutoplay, "auto"))
        .AssignTo(out autoplayButton);

    protected Node MakeSpinButton(Box box) => Ui.Button("spin", box, "QUAY", clicked: turns.Start).AssignTo(out spinButton);

    /// <summary>
    /// Creates the banner for big wins. The result label must exist already. Controls that the player can use meanwhile come after the banner.
    /// </summary>
    protected Node MakeBanner(float windowWidth, float windowHeight, float centreY) =>
        WinBanner.MakeNode(windowWidth, windowHeight, out banner, centreY, result);

    // ---- game-specific behaviour

    /// <summary>The message for a player who tries to leave during a spin. Empty if leaving is allowed.</summary>
    protected abstract string CannotLeaveDuringSpinReason { get; }

    /// <summary>The price of the next spin.</summary>
    protected virtual long SpinCost => betTabs.Bet;

    /// <summary>Creates the request for the next spin, or returns null if the player cannot spin, for example without a bet.</summary>
    protected abstract OutgoingRequest? CreateRequest();

    protected abstract (long Gold, bool IsJackpot) GetWin(T spin);

    /// <summary>Called when the reels start. Overrides also hide the last win.</summary>
    protected virtual void OnSpinStarted() => PlaySound("spin");

    /// <summary>Stops the reels on the symbols of the result.</summary>
    protected abstract IEnumerator<Wait> StopReels(T spin);

    /// <summary>Shows the winning lines and counts up the win amount.</summary>
    protected abstract IEnumerator<Wait> ShowWin(T spin);

    /// <summary>Runs between the end of a spin and the start of the next one, for example to show the winning lines one by one.</summary>
    protected virtual IEnumerator<Wait> ShowLinesBetweenSpins(T spin)
    {
        yield break;
    }

    /// <summary>Returns the pause before the next autoplay spin, in seconds.</summary>
    protected virtual double GetAutoplayPauseSeconds(T spin) => 1;

    /// <summary>Whether the player can select the bet for the next spin during a spin.</summary>
    protected virtual bool CanChangeBetDuringSpin => false;

    protected virtual void SetControlsLocked(bool locked)
    {
        betTabs.IsLocked = locked && !CanChangeBetDuringSpin;
        spinButton.Waiting = locked;
    }

    // ---- player actions

    public virtual void ChangeBet(int bet)
    {
        turns.IsAutoplayOn = false; // the player switched on autoplay for the previous bet only
        jackpotLabel.Bet = bet;
    }

    protected virtual void ToggleAutoplay() => turns.IsAutoplayOn = !turns.IsAutoplayOn;

    protected override void JoinGame()
    {
        IsExitAllowed = false;
        uncreditedWin = 0;
        Host.Get<SessionData>().BalanceChanged.Listen(UntilDisabled, _ => uncreditedWin = 0);
    }

    protected override void OnExitAllowed() => IsExitAllowed = true;

    protected override void OnUpdate(double seconds)
    {
        spinButton.Usable = betTabs.Bet > 0;
        autoplayButton.Usable = CanStartAutoplay;
    }

    // ---- spin

    private long Balance => Host.Get<SessionData>().chipBalance;

    private OutgoingRequest? TryCreateRequest()
    {
        OutgoingRequest? request = CreateRequest();
        balanceAfterBet = Balance - SpinCost;
        if (request != null && balanceAfterBet + uncreditedWin < 0)
        {
            Host.Get<AppUtil>().ShowMessage("Không đủ tiền cược.");
            return null;
        }

        return request;
    }

    private void BeginSpin()
    {
        SetControlsLocked(true);
        result.ShowText();
        OnSpinStarted();
        reels.Spin();
    }

    private IEnumerator<Wait> Show(T spin)
    {
        yield return UntilDisabled.Run(StopReels(spin));
        turns.MarkResultShown();
        yield return UntilDisabled.Run(ShowWin(spin));
    }

    // The result is null if the request was refused or lost. The previous symbols then return to the reels.
    private void EndSpin(T? spin)
    {
        SetControlsLocked(false);
        if (spin == null)
        {
            reels.Stop();
        }
    }
}
