namespace Korval.Practice.Bets;

/// <summary>A player's money in a match.</summary>
public sealed class Stake(long stack)
{
    /// <summary>All that he may lose in it: what he had when it began, as far as he still has it.</summary>
    public long Stack => Math.Min(stack, MaxStack);

    internal long MaxStack { get; set; } = long.MaxValue;

    /// <summary>All that he has put in.</summary>
    public long Paid { get; internal set; }

    /// <summary>The part of it that lies in the pot, from earlier rounds.</summary>
    public long AmountInPot { get; internal set; }

    public long Remaining => Stack - Paid;
    public bool HasFolded { get; internal set; }

    /// <summary>Nobody has raised since he acted.</summary>
    internal bool HasActed { get; set; }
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
    /// <param name="minRaise">The least raise, unless somebody has less.</param>
    public Betting(IEnumerable<long> stacks, long minRaise)
    {
        stakes = [.. stacks.Select(stack => new Stake(stack))];
        MinRaise = minRaise;
    }

    public IReadOnlyList<Stake> Stakes => stakes;
    public long MinRaise { get; }

    /// <summary>How much over the highest bet a raise may go.</summary>
    public long MaxRaise { get; init; } = long.MaxValue;

    /// <summary>How often a round may be raised.</summary>
    public int MaxRaiseCount { get; init; } = int.MaxValue;

    /// <summary>Who is to act; -1 when the round is over.</summary>
    public int CurrentPlayer { get; private set; } = -1;

    /// <summary>What whoever stays in has to match, earlier rounds included.</summary>
    public long HighestBet { get; private set; }

    /// <summary>In the round that runs.</summary>
    public int RaiseCount { get; private set; }

    public long Pot => stakes.Sum(stake => stake.Paid);

    /// <summary>All but one have folded.</summary>
    public bool IsDecided => stakes.Count(stake => !stake.HasFolded) == 1;

    // ---- a round

    /// <summary>An ante or a blind, as far as the money goes.</summary>
    public long PostForcedBet(int player, long amount)
    {
        HighestBet = Math.Max(HighestBet, amount);
        return PayUpTo(player, amount);
    }

    private long PayUpTo(int player, long total)
    {
        Stake stake = stakes[player];
        long payment = Math.Min(total, stake.Stack) - stake.Paid;
        stake.Paid += payment;
        return payment;
    }

    /// <param name="firstPlayer">Speaks first, if he can.</param>
    /// <param name="isLast">After it the cards are shown.</param>
    public void BeginRound(int firstPlayer, bool isLast = false)
    {
        (RaiseCount, isLastRound) = (0, isLast);
        foreach (Stake stake in stakes)
        {
            stake.HasActed = false;
        }

        FindNextPlayer(firstPlayer);
    }

    private void FindNextPlayer(int firstPlayer)
    {
        CurrentPlayer = -1;
        for (int i = 0; i < stakes.Length && !IsDecided; i++)
        {
            int player = (firstPlayer + i) % stakes.Length;
            Stake stake = stakes[player];
            if (!stake.HasFolded && stake.Remaining > 0 && (stake.Paid < HighestBet || (!stake.HasActed && CanOthersAct(player))))
            {
                CurrentPlayer = player;
                return;
            }
        }
    }

    private bool CanOthersAct(int player) => stakes.Where((stake, other) => other != player && !stake.HasFolded && stake.Remaining > 0).Any();

    /// <summary>Who has bet more than anybody else has matched gets the rest back.</summary>
    public (int Player, long Amount) ReturnUncalledBet()
    {
        int topPlayer = Array.IndexOf(stakes, stakes.MaxBy(stake => stake.Paid));
        long matched = stakes.Where((_, player) => player != topPlayer).Max(stake => stake.Paid), refund = stakes[topPlayer].Paid - matched;
        stakes[topPlayer].Paid = HighestBet = matched;
        return (topPlayer, refund);
    }

    /// <summary>The bets of the round go into the pot.</summary>
    public void CollectBets()
    {
        foreach (Stake stake in stakes)
        {
            stake.AmountInPot = stake.Paid;
        }
    }

    // ---- what a player may do

    /// <summary>Meanwhile whoever is to act can have lost Gold elsewhere.</summary>
    /// <param name="availableGold">All that he can still put in.</param>
    public void LimitStack(long availableGold) => stakes[CurrentPlayer].MaxStack = stakes[CurrentPlayer].Paid + availableGold;

    public long AmountToCall => HighestBet - stakes[CurrentPlayer].Paid;

    /// <summary>What he would put in with a raise by so much, or without one to match the bet.</summary>
    public long CostToContinue(long raise = 0) => Math.Min(stakes[CurrentPlayer].Remaining, AmountToCall + raise);

    public bool CanRaise => stakes[CurrentPlayer].Remaining > AmountToCall && RaiseCount < MaxRaiseCount && CanOthersAct(CurrentPlayer);

    /// <summary>By so much he would raise with all that he may lose.</summary>
    public long AllInRaise => stakes[CurrentPlayer].Remaining - AmountToCall;

    /// <summary>Once he has matched the bet he has nothing more to decide in this match.</summary>
    public bool IsLastDecision => stakes[CurrentPlayer].Remaining <= AmountToCall || !CanOthersAct(CurrentPlayer) || (isLastRound && !CanRaise);

    /// <summary>Why a raise by so much is not possible; none if it is.</summary>
    public string? GetRaiseError(long raise)
    {
        long allInRaise = AllInRaise;
        return !CanRaise ? "Bạn không thể tố thêm trong vòng này."
            : raise > allInRaise ? "Bạn không đủ Gold để tố như vậy."
            : raise < Math.Min(MinRaise, allInRaise) ? "Mức tố quá thấp."
            : raise > MaxRaise ? $"Mỗi lần được tố nhiều nhất {MaxRaise:N0} Gold."
            : null;
    }

    // ---- what he does

    /// <summary>Matches the highest bet, as far as his money goes. Where there is none he only lets the next one speak.</summary>
    public void Call()
    {
        PayUpTo(CurrentPlayer, HighestBet);
        AdvanceTurn();
    }

    /// <summary>By an amount that meets no <see cref="GetRaiseError"/>.</summary>
    public void Raise(long amount)
    {
        foreach (Stake stake in stakes)
        {
            stake.HasActed = false;
        }

        RaiseCount++;
        PayUpTo(CurrentPlayer, HighestBet += amount);
        AdvanceTurn();
    }

    public void Fold()
    {
        stakes[CurrentPlayer].HasFolded = true;
        AdvanceTurn();
    }

    private void AdvanceTurn()
    {
        stakes[CurrentPlayer].HasActed = true;
        FindNextPlayer(CurrentPlayer + 1);
    }

    // ---- the end

    /// <summary>
    /// What each gets of the pot. Nobody wins more from another than he has put in himself: what is over is played for by those
    /// who have matched it.
    /// </summary>
    /// <param name="hands">How good they are; equal ones share, and an odd coin goes to the first of them.</param>
    public long[] DividePot(IReadOnlyList<HandRank> hands)
    {
        long[] shares = new long[stakes.Length];
        int[] winners = [];
        long previousLevel = 0;
        foreach (long level in stakes.Select(stake => stake.Paid).Where(paid => paid > 0).Distinct().Order())
        {
            int[] contenders = [.. Enumerable.Range(0, stakes.Length).Where(player => !stakes[player].HasFolded && stakes[player].Paid >= level)];
            if (contenders.Length > 0)
            {
                HandRank bestHand = contenders.Max(player => hands[player]);
                winners = [.. contenders.Where(player => hands[player] == bestHand)];
            }

            long remainingGold = stakes.Count(stake => stake.Paid >= level) * (level - previousLevel);
            for (int i = 0; i < winners.Length; i++)
            {
                long share = (remainingGold + winners.Length - i - 1) / (winners.Length - i);
                shares[winners[i]] += share;
                remainingGold -= share;
            }

            previousLevel = level;
        }

        return shares;
    }
}
