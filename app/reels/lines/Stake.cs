namespace Korval.Reels;

/// <summary>Free spins. They use the bet and the lines of the spin that has won them.</summary>
public sealed record FreeSpins(int Remaining, int Bet, IReadOnlyList<int> Lines)
{
    /// <summary>The free spins that remain after the next one. Null if there are none.</summary>
    public FreeSpins? AfterNextSpin => Remaining > 1 ? this with { Remaining = Remaining - 1 } : null;
}

/// <summary>What the player bets on a slot machine: an amount on each selected line. Lines are numbered from 0.</summary>
/// <param name="lineCount">The number of lines of the machine. At first all of them are selected.</param>
/// <param name="areFreeSpinsTiedToBet">
/// Whether free spins are available only while the bet that has won them is selected. Otherwise they are played before any other bet.
/// </param>
public sealed class Stake(int lineCount = 20, bool areFreeSpinsTiedToBet = false)
{
    private int betBeforeTrial;

    /// <summary>Raised after every change, whether the player or the server has caused it.</summary>
    public Signal<Stake> Changed { get; } = new();

    /// <summary>
    /// Raised when the bet or the trial mode has changed, after <see cref="Changed"/>. The value is the free spins that the player has left
    /// behind, or null. Free spins of the trial mode do not count, because they are lost.
    /// </summary>
    public Signal<FreeSpins?> BetChanged { get; } = new();

    /// <summary>
    /// The bets that the server offers. If new bets do not include the current bet, the first new bet is selected. In trial mode, the
    /// current bet stays selected.
    /// </summary>
    public IReadOnlyList<int> Bets
    {
        get;
        set
        {
            field = [.. value.Where(static bet => bet > 0)];
            if (!IsTrial && !field.Contains(Bet))
            {
                SelectBet(field.FirstOrDefault());
            }
            else
            {
                Changed.Raise(this);
            }
        }
    }
    = [];

    /// <summary>The bet on each line. 0 until the server has sent the available bets.</summary>
    public int Bet { get; private set; }

    /// <summary>The selected lines in ascending order.</summary>
    public IReadOnlyList<int> Lines { get; private set; } = [.. Enumerable.Range(0, lineCount)];

    /// <summary>Whether the player plays in trial mode, in which spins cost and win nothing.</summary>
    public bool IsTrial { get; private set; }

    /// <summary>The remaining free spins, or null. If there are any, they are played instead of the selected bet and lines.</summary>
    public FreeSpins? FreeSpins { get; private set; }

    /// <summary>Whether the server has reported the number of free spins.</summary>
    public bool AreFreeSpinsKnown { get; private set; }

    /// <summary>The price of the next spin.</summary>
    public long Total => IsTrial || FreeSpins != null ? 0 : FullPrice;

    /// <summary>The price of the next spin if it were neither a free spin nor played in trial mode.</summary>
    public long FullPrice => (long)(FreeSpins?.Bet ?? Bet) * (FreeSpins?.Lines ?? Lines).Count;

    /// <summary>Whether no spin is possible, because there are no free spins and the bet or the lines are missing.</summary>
    public bool IsEmpty => FreeSpins == null && (Bet == 0 || Lines.Count == 0);

    /// <summary>Selects a bet that the player pays with Gold. Trial mode ends.</summary>
    public void SelectBet(int bet) => SetBet(bet, isTrial: false);

    /// <summary>
    /// Switches to trial mode with the given bet. The selected lines stay selected. If no line is selected, this method selects all
    /// lines, because the player cannot select lines in trial mode.
    /// </summary>
    public void StartTrial(int bet)
    {
        if (!IsTrial)
        {
            betBeforeTrial = Bet;
        }

        SetBet(bet, isTrial: true);
        if (Lines.Count == 0)
        {
            SelectAllLines();
        }
    }

    /// <summary>Ends trial mode. If its bet exists only in trial mode, the bet from before the trial is selected again.</summary>
    public void EndTrial() => SelectBet(Bets.Contains(Bet) ? Bet : betBeforeTrial);

    private void SetBet(int bet, bool isTrial)
    {
        if (Bet == bet && IsTrial == isTrial)
        {
            return;
        }

        FreeSpins? leftFreeSpins = null;
        if (areFreeSpinsTiedToBet || IsTrial != isTrial) // trial mode has its own free spins
        {
            leftFreeSpins = IsTrial ? null : FreeSpins;
            FreeSpins = null;
            AreFreeSpinsKnown = false;
        }

        Bet = bet;
        IsTrial = isTrial;
        Changed.Raise(this);
        BetChanged.Raise(leftFreeSpins);
    }

    /// <summary>Selects lines. Numbers of lines that do not exist are ignored.</summary>
    public void SelectLines(IEnumerable<int> selectedLines)
    {
        int[] validLines = [.. selectedLines.Where(line => line >= 0 && line < lineCount).Distinct().Order()];
        if (!validLines.SequenceEqual(Lines))
        {
            Lines = validLines;
            Changed.Raise(this);
        }
    }

    public void SelectAllLines() => SelectLines(Enumerable.Range(0, lineCount));

    /// <summary>Sets the number of remaining free spins, as reported by the server.</summary>
    public void SetRemainingFreeSpins(int remaining) =>
        SetFreeSpins(remaining > 0 ? (FreeSpins ?? new(remaining, Bet, Lines)) with { Remaining = remaining } : null);

    /// <summary>Sets the remaining free spins. Null means that the player has none.</summary>
    public void SetFreeSpins(FreeSpins? freeSpins) => SetFreeSpins(freeSpins, areKnown: true);

    /// <summary>Called when the client no longer knows whether the player has free spins.</summary>
    public void ForgetFreeSpins() => SetFreeSpins(null, areKnown: false);

    /// <summary>
    /// Called when no reply to a free spin has arrived, because the server may have played it. The other free spins remain.
    /// </summary>
    public void RemoveOneFreeSpin()
    {
        if (!IsTrial)
        {
            SetFreeSpins(FreeSpins?.AfterNextSpin, areKnown: false);
        }
    }

    private void SetFreeSpins(FreeSpins? freeSpins, bool areKnown)
    {
        AreFreeSpinsKnown = areKnown;
        if (FreeSpins != freeSpins)
        {
            FreeSpins = freeSpins;
            Changed.Raise(this);
        }
    }

    /// <summary>Writes the bet and the lines of the next spin to a request.</summary>
    public OutgoingRequest WriteTo(OutgoingRequest request)
    {
        (int bet, IReadOnlyList<int> linesToPlay) = FreeSpins is { } freeSpins ? (freeSpins.Bet, freeSpins.Lines) : (Bet, Lines);
        return request.WriteInt(bet).WriteList(linesToPlay, static (row, line) => row.WriteByte(line));
    }
}
