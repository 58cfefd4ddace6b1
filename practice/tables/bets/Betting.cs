namespace Korval.Practice.Bets;

/// <summary>A player's money in a match.</summary>
public sealed class Stake(long stack)
{
    /// <summary>All that he may lose in it: what he had when it began, as far as he still has it.</summary>
    public long Stack => Math.Min(stack, Limit);

    internal long Limit { get; set; } = long.MaxValue;

    /// <summary>All that he has put in.</summary>
    public long Paid { get; internal set; }

    /// <summary>The part of it that lies in the pot, from earlier rounds.</summary>
    public long Gathered { get; internal set; }

    public long Left => Stack - Paid;
    public bool HasFolded { get; internal set; }

    /// <summary>Nobody has raised since he acted.</summary>
    internal bool HasAnswered { get; set; }
}

/// <summary>
/// The bets of a match: whose turn it is, what he may do, what lies in the pot, and who gets it. It knows no cards. Players
/// are known by their places, from 0 up.
/// </summary>
public sealed class Betting
{
    private readonly Stake[] stakes;
    private bool isLastRound;

    /// <param name="stacks">What each may lose.</param>
    /// <param name="unit">The least raise, unless somebody has less.</param>
    public Betting(IEnumerable<long> stacks, long unit)
    {
        stakes = [.. stacks.Select(stack => new Stake(stack))];
        Unit = unit;
    }

    public IReadOnlyList<Stake> Stakes => stakes;
    public long Unit { get; }

    /// <summary>How much over the highest bet a raise may go.</summary>
    public long MostRaise { get; init; } = long.MaxValue;

    /// <summary>How often a round may be raised.</summary>
    public int MostRaises { get; init; } = int.MaxValue;

    /// <summary>Who is to act; -1 when the round is over.</summary>
    public int Turn { get; private set; } = -1;

    /// <summary>What whoever stays in has to match, earlier rounds included.</summary>
    public long Highest { get; private set; }

    /// <summary>In the round that runs.</summary>
    public int Raises { get; private set; }

    public long Pot => stakes.Sum(stake => stake.Paid);

    /// <summary>All but one have folded.</summary>
    public bool IsDecided => stakes.Count(stake => !stake.HasFolded) == 1;

    // ---- a round

    /// <summary>An ante or a blind, as far as the money goes.</summary>
    public long Post(int player, long amount)
    {
        Highest = Math.Max(Highest, amount);
        return Put(player, amount);
    }

    private long Put(int player, long total)
    {
        Stake stake = stakes[player];
        long more = Math.Min(total, stake.Stack) - stake.Paid;
        stake.Paid += more;
        return more;
    }

    /// <param name="first">Speaks first, if he can.</param>
    /// <param name="isLast">After it the cards are shown.</param>
    public void BeginRound(int first, bool isLast = false)
    {
        (Raises, isLastRound) = (0, isLast);
        foreach (Stake stake in stakes)
        {
            stake.HasAnswered = false;
        }

        FindTurn(first);
    }

    private void FindTurn(int from)
    {
        Turn = -1;
        for (int i = 0; i < stakes.Length && !IsDecided; i++)
        {
            int player = (from + i) % stakes.Length;
            Stake stake = stakes[player];
            if (!stake.HasFolded && stake.Left > 0 && (stake.Paid < Highest || (!stake.HasAnswered && OthersCanAnswer(player))))
            {
                Turn = player;
                return;
            }
        }
    }

    private bool OthersCanAnswer(int player) => stakes.Where((stake, other) => other != player && !stake.HasFolded && stake.Left > 0).Any();

    /// <summary>Who has bet more than anybody else has matched gets the rest back.</summary>
    public (int Player, long Amount) TakeBack()
    {
        int top = Array.IndexOf(stakes, stakes.MaxBy(stake => stake.Paid));
        long matched = stakes.Where((_, player) => player != top).Max(stake => stake.Paid), back = stakes[top].Paid - matched;
        stakes[top].Paid = Highest = matched;
        return (top, back);
    }

    /// <summary>The bets of the round go into the pot.</summary>
    public void Gather()
    {
        foreach (Stake stake in stakes)
        {
            stake.Gathered = stake.Paid;
        }
    }

    // ---- what a player may do

    /// <summary>Meanwhile whoever is to act can have lost Gold elsewhere.</summary>
    /// <param name="purse">All that he can still put in.</param>
    public void Limit(long purse) => stakes[Turn].Limit = stakes[Turn].Paid + purse;

    public long ToCall => Highest - stakes[Turn].Paid;

    /// <summary>What he would put in with a raise by so much, or without one to match the bet.</summary>
    public long CostOf(long raise = 0) => Math.Min(stakes[Turn].Left, ToCall + raise);

    public bool MayRaise => stakes[Turn].Left > ToCall && Raises < MostRaises && OthersCanAnswer(Turn);

    /// <summary>By so much he would raise with all that he may lose.</summary>
    public long MostPossible => stakes[Turn].Left - ToCall;

    /// <summary>Once he has matched the bet he has nothing more to decide in this match.</summary>
    public bool IsLastWord => stakes[Turn].Left <= ToCall || !OthersCanAnswer(Turn) || (isLastRound && !MayRaise);

    /// <summary>Why a raise by so much is not possible; none if it is.</summary>
    public string? Objection(long raise)
    {
        long most = MostPossible;
        return !MayRaise ? "Bạn không thể tố thêm trong vòng này."
            : raise > most ? "Bạn không đủ Gold để tố như vậy."
            : raise < Math.Min(Unit, most) ? "Mức tố quá thấp."
            : raise > MostRaise ? $"Mỗi lần được tố nhiều nhất {MostRaise:N0} Gold."
            : null;
    }

    // ---- what he does

    /// <summary>Matches the highest bet, as far as his money goes. Where there is none he only lets the next one speak.</summary>
    public void Call()
    {
        Put(Turn, Highest);
        GoOn();
    }

    /// <summary>By an amount that meets no <see cref="Objection"/>.</summary>
    public void Raise(long amount)
    {
        foreach (Stake stake in stakes)
        {
            stake.HasAnswered = false;
        }

        Raises++;
        Put(Turn, Highest += amount);
        GoOn();
    }

    public void Fold()
    {
        stakes[Turn].HasFolded = true;
        GoOn();
    }

    private void GoOn()
    {
        stakes[Turn].HasAnswered = true;
        FindTurn(Turn + 1);
    }

    // ---- the end

    /// <summary>
    /// What each gets of the pot. Nobody wins more from another than he has put in himself: what is over is played for by those
    /// who have matched it.
    /// </summary>
    /// <param name="hands">How good they are; equal ones share, and an odd coin goes to the first of them.</param>
    public long[] Divide(IReadOnlyList<HandRank> hands)
    {
        long[] shares = new long[stakes.Length];
        int[] winners = [];
        long below = 0;
        foreach (long level in stakes.Select(stake => stake.Paid).Where(paid => paid > 0).Distinct().Order())
        {
            int[] playing = [.. Enumerable.Range(0, stakes.Length).Where(player => !stakes[player].HasFolded && stakes[player].Paid >= level)];
            if (playing.Length > 0)
            {
                HandRank best = playing.Max(player => hands[player]);
                winners = [.. playing.Where(player => hands[player] == best)];
            }

            long left = stakes.Count(stake => stake.Paid >= level) * (level - below);
            for (int i = 0; i < winners.Length; i++)
            {
                long share = (left + winners.Length - i - 1) / (winners.Length - i);
                shares[winners[i]] += share;
                left -= share;
            }

            below = level;
        }

        return shares;
    }
}
