namespace Korval.Reels;

/// <summary>Spins that cost nothing, with the bet and the lines of the spin that has won them.</summary>
public sealed record FreeSpins(int Remaining, int Bet, IReadOnlyList<int> Lines);

/// <summary>What the player plays for: a bet on each of his lines, which count from 0.</summary>
/// <param name="lines">How many there are; at first all are chosen.</param>
public sealed class Stake(int lines = 20)
{
    /// <summary>Told of every change, whoever makes it.</summary>
    public Signal<Stake> Changed { get; } = new();

    /// <summary>What the server offers. The bet stays what it was, as far as that is among them or played for nothing.</summary>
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

    /// <summary>On each line; 0 until the server has told of any.</summary>
    public int Bet { get; set => SetAndNotify(ref field, value); }

    /// <summary>In rising order.</summary>
    public IReadOnlyList<int> Lines { get; private set; } = [.. Enumerable.Range(0, lines)];

    /// <summary>Nothing is paid, and nothing is won.</summary>
    public bool IsTrial { get; set => SetAndNotify(ref field, value); }

    /// <summary>As long as there are any, they are what is played.</summary>
    public FreeSpins? FreeSpins { get; private set => SetAndNotify(ref field, value); }

    /// <summary>The server has told how many free spins there are.</summary>
    public bool AreFreeSpinsKnown { get; private set; }

    /// <summary>What the next spin costs.</summary>
    public long Total => IsTrial || FreeSpins != null ? 0 : FullPrice;

    /// <summary>What it would cost if nothing were free.</summary>
    public long FullPrice => (long)(FreeSpins?.Bet ?? Bet) * (FreeSpins?.Lines ?? Lines).Count;

    /// <summary>There is nothing to be played for.</summary>
    public bool IsEmpty => FreeSpins == null && (Bet == 0 || Lines.Count == 0);

    /// <summary>Those that do not exist are left out.</summary>
    public void SelectLines(IEnumerable<int> selectedLines)
    {
        int[] now = [.. selectedLines.Where(line => line >= 0 && line < lines).Distinct().Order()];
        if (!now.SequenceEqual(Lines))
        {
            Lines = now;
            Changed.Raise(this);
        }
    }

    /// <summary>Takes over how many free spins are left, as the server counts them.</summary>
    public void SetRemainingFreeSpins(int remaining) => SetFreeSpins(remaining > 0 ? (FreeSpins ?? new(remaining, Bet, Lines)) with { Remaining = remaining } : null);

    /// <summary>These are left, or none.</summary>
    public void SetFreeSpins(FreeSpins? free)
    {
        AreFreeSpinsKnown = true;
        FreeSpins = free;
    }

    /// <summary>Nobody knows whether there are any.</summary>
    public void ForgetFreeSpins()
    {
        AreFreeSpinsKnown = false;
        FreeSpins = null;
    }

    /// <summary>One may have been played: only those behind it are left for certain.</summary>
    public void RemoveOneFreeSpin()
    {
        if (!IsTrial)
        {
            AreFreeSpinsKnown = false;
            FreeSpins = FreeSpins is { Remaining: > 1 } free ? free with { Remaining = free.Remaining - 1 } : null;
        }
    }

    /// <summary>The bet and the lines, as every game with lines sends them.</summary>
    public OutgoingRequest WriteTo(OutgoingRequest request)
    {
        (int bet, IReadOnlyList<int> on) = FreeSpins is { } free ? (free.Bet, free.Lines) : (Bet, Lines);
        return request.WriteInt(bet).WriteList(on, static (row, line) => row.WriteByte(line));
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
