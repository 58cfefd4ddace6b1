namespace Korval.Reels;

/// <summary>Spins that cost nothing, with the bet and the lines of the spin that has won them.</summary>
public sealed record FreeSpins(int Left, int Bet, IReadOnlyList<int> Lines);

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
            Bet = field.Contains(Bet) || Trial ? Bet : field.FirstOrDefault();
            Changed.Raise(this);
        }
    }
    = [];

    /// <summary>On each line; 0 until the server has told of any.</summary>
    public int Bet { get; set => Set(ref field, value); }

    /// <summary>In rising order.</summary>
    public IReadOnlyList<int> Lines { get; private set; } = [.. Enumerable.Range(0, lines)];

    /// <summary>Nothing is paid, and nothing is won.</summary>
    public bool Trial { get; set => Set(ref field, value); }

    /// <summary>As long as there are any, they are what is played.</summary>
    public FreeSpins? Free { get; private set => Set(ref field, value); }

    /// <summary>The server has told how many free spins there are.</summary>
    public bool KnowsFree { get; private set; }

    /// <summary>What the next spin costs.</summary>
    public long Total => Trial || Free != null ? 0 : Worth;

    /// <summary>What it would cost if nothing were free.</summary>
    public long Worth => (long)(Free?.Bet ?? Bet) * (Free?.Lines ?? Lines).Count;

    /// <summary>There is nothing to be played for.</summary>
    public bool IsEmpty => Free == null && (Bet == 0 || Lines.Count == 0);

    /// <summary>Those that do not exist are left out.</summary>
    public void Choose(IEnumerable<int> chosen)
    {
        int[] now = [.. chosen.Where(line => line >= 0 && line < lines).Distinct().Order()];
        if (!now.SequenceEqual(Lines))
        {
            Lines = now;
            Changed.Raise(this);
        }
    }

    /// <summary>Takes over how many free spins are left, as the server counts them.</summary>
    public void CountFree(int left) => TellFree(left > 0 ? (Free ?? new(left, Bet, Lines)) with { Left = left } : null);

    /// <summary>These are left, or none.</summary>
    public void TellFree(FreeSpins? free)
    {
        KnowsFree = true;
        Free = free;
    }

    /// <summary>Nobody knows whether there are any.</summary>
    public void ForgetFree()
    {
        KnowsFree = false;
        Free = null;
    }

    /// <summary>One may have been played: only those behind it are left for certain.</summary>
    public void LoseFree()
    {
        if (!Trial)
        {
            KnowsFree = false;
            Free = Free is { Left: > 1 } free ? free with { Left = free.Left - 1 } : null;
        }
    }

    /// <summary>The bet and the lines, as every game with lines sends them.</summary>
    public OutgoingRequest Write(OutgoingRequest request)
    {
        (int bet, IReadOnlyList<int> on) = Free is { } free ? (free.Bet, free.Lines) : (Bet, Lines);
        return request.WriteInt(bet).WriteList(on, static (row, line) => row.WriteByte(line));
    }

    private void Set<T>(ref T field, T value)
    {
        if (!EqualityComparer<T>.Default.Equals(field, value))
        {
            field = value;
            Changed.Raise(this);
        }
    }
}
