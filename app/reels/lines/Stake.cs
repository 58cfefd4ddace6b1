namespace Korval.Reels;

/// <summary>Free spins. They use the bet and the lines of the spin that has won them.</summary>
public sealed record FreeSpins(int Remaining, int Bet, IReadOnlyList<int> Lines);

/// <summary>What the player bets on a slot machine: an amount on each selected line. Lines are numbered from 0.</summary>
/// <param name="lineCount">The number of lines of the machine. At first all of them are selected.</param>
public sealed class Stake(int lineCount = 20)
{
    /// <summary>Raised after every change, whether the player or the server has caused it.</summary>
    public Signal<Stake> Changed { get; } = new();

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
            Bet = field.Contains(Bet) || IsTrial ? Bet : field.FirstOrDefault();
            Changed.Raise(this);
        }
    }
    = [];

    /// <summary>The bet on each line. 0 until the server has sent the available bets.</summary>
    public int Bet { get; set => SetAndNotify(ref field, value); }

    /// <summary>The selected lines in ascending order.</summary>
    public IReadOnlyList<int> Lines { get; private set; } = [.. Enumerable.Range(0, lineCount)];

    /// <summary>Whether the player plays in trial mode, in which spins cost and win nothing.</summary>
    public bool IsTrial { get; set => SetAndNotify(ref field, value); }

    /// <summary>The remaining free spins, or null. If there are any, they are played instead of the selected bet and lines.</summary>
    public FreeSpins? FreeSpins { get; private set => SetAndNotify(ref field, value); }

    /// <summary>Whether the server has reported the number of free spins.</summary>
    public bool AreFreeSpinsKnown { get; private set; }

    /// <summary>The price of the next spin.</summary>
    public long Total => IsTrial || FreeSpins != null ? 0 : FullPrice;

    /// <summary>The price of the next spin if it were neither a free spin nor played in trial mode.</summary>
    public long FullPrice => (long)(FreeSpins?.Bet ?? Bet) * (FreeSpins?.Lines ?? Lines).Count;

    /// <summary>Whether no spin is possible, because there are no free spins and the bet or the lines are missing.</summary>
    public bool IsEmpty => FreeSpins == null && (Bet == 0 || Lines.Count == 0);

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

    /// <summary>
    /// Switches to trial mode with the given bet. The selected lines stay selected. If no line is selected, this method selects all
    /// lines, because the player cannot select lines in trial mode.
    /// </summary>
    public void StartTrial(int bet)
    {
        IsTrial = true; // set before the bet, so that the trial bet is never played for Gold
        Bet = bet;
        if (Lines.Count == 0)
        {
            SelectAllLines();
        }
    }

    /// <summary>Sets the number of remaining free spins, as reported by the server.</summary>
    public void SetRemainingFreeSpins(int remaining) =>
        SetFreeSpins(remaining > 0 ? (FreeSpins ?? new(remaining, Bet, Lines)) with { Remaining = remaining } : null);

    /// <summary>Sets the remaining free spins. Null means that the player has none.</summary>
    public void SetFreeSpins(FreeSpins? freeSpins)
    {
        AreFreeSpinsKnown = true;
        FreeSpins = freeSpins;
    }

    /// <summary>Called when the client no longer knows whether the player has free spins.</summary>
    public void ForgetFreeSpins()
    {
        AreFreeSpinsKnown = false;
        FreeSpins = null;
    }

    /// <summary>
    /// Called when no reply to a free spin has arrived, because the server may have played it. The other free spins remain.
    /// </summary>
    public void RemoveOneFreeSpin()
    {
        if (!IsTrial)
        {
            AreFreeSpinsKnown = false;
            FreeSpins = FreeSpins is { Remaining: > 1 } freeSpins ? freeSpins with { Remaining = freeSpins.Remaining - 1 } : null;
        }
    }

    /// <summary>Writes the bet and the lines of the next spin to a request.</summary>
    public OutgoingRequest WriteTo(OutgoingRequest request)
    {
        (int bet, IReadOnlyList<int> linesToPlay) = FreeSpins is { } freeSpins ? (freeSpins.Bet, freeSpins.Lines) : (Bet, Lines);
        return request.WriteInt(bet).WriteList(linesToPlay, static (row, line) => row.WriteByte(line));
    }

    private void SetAndNotify<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            Changed.Raise(this);
        }
    }
}
