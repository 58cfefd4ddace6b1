namespace Korval.Practice.Bets;

/// <summary>What a player has bet in a match, and the limit for further bets.</summary>
public sealed class Stake(long initialMaxBet)
{
    private long maxBetAfterLosses = long.MaxValue;

    /// <summary>The most that the player can lose in the match. It decreases if the player loses Gold elsewhere meanwhile.</summary>
    public long Stack => Math.Min(initialMaxBet, maxBetAfterLosses);

    /// <summary>Everything that the player has bet in this match.</summary>
    public long TotalBet { get; private set; }

    /// <summary>The part of <see cref="TotalBet"/> that is already in the pot, from earlier rounds.</summary>
    public long AmountInPot { get; private set; }

    public long RemainingGold => Stack - TotalBet;
    public bool HasFolded { get; private set; }

    /// <summary>Increases the total bet to this amount, as far as the player's Gold allows. Returns what the player pays.</summary>
    internal long PayUpTo(long total)
    {
        long payment = Math.Min(total, Stack) - TotalBet;
        TotalBet += payment;
        return payment;
    }

    internal void TakeBack(long refund) => TotalBet -= refund;
    internal void MoveToPot() => AmountInPot = TotalBet;
    internal void Fold() => HasFolded = true;
    internal void LimitFurtherBets(long availableGold) => maxBetAfterLosses = TotalBet + availableGold;
}

/// <summary>
/// The bets of a match: who acts next, which actions are possible, and who wins the pot. Cards are handled elsewhere. Players
/// are numbered from 0.
/// </summary>
public sealed class Betting
{
    private readonly Stake[] stakes;

    /// <summary>The players who have acted since the start of the round and since the last raise.</summary>
    private readonly HashSet<int> actedPlayers = [];
    private bool isLastRound;

    /// <param name="maxBets">The most that each player can lose.</param>
    /// <param name="minRaise">The lowest raise. Only a player with less Gold can raise by less.</param>
    public Betting(IEnumerable<long> maxBets, long minRaise)
    {
        stakes = [.. maxBets.Select(maxBet => new Stake(maxBet))];
        MinRaise = minRaise;
    }

    public IReadOnlyList<Stake> Stakes => stakes;
    public long MinRaise { get; }

    /// <summary>The highest amount by which a player can raise the bet.</summary>
    public long MaxRaise { get; init; } = long.MaxValue;

    /// <summary>The highest number of raises in a round.</summary>
    public int MaxRaiseCount { get; init; } = int.MaxValue;

    /// <summary>The player who acts next; -1 if the round is over.</summary>
    public int CurrentPlayer { get; private set; } = -1;

    /// <summary>The amount that a player must have bet in the whole match to stay in it.</summary>
    public long HighestBet { get; private set; }

    /// <summary>The number of raises in the current round.</summary>
    public int RaiseCount { get; private set; }

    public long Pot => stakes.Sum(stake => stake.TotalBet);

    /// <summary>Whether all players but one have folded.</summary>
    public bool IsDecided => stakes.Count(stake => !stake.HasFolded) == 1;

    // ---- rounds

    /// <summary>Takes an ante or a blind from a player. Returns the amount, which is lower if the player does not have enough Gold.</summary>
    public long PostForcedBet(int player, long amount)
    {
        HighestBet = Math.Max(HighestBet, amount);
        return stakes[player].PayUpTo(amount);
    }

    /// <param name="firstPlayer">The player who acts first. If they cannot act, the next player does.</param>
    /// <param name="isLast">Whether the cards are shown after this round.</param>
    public void BeginRound(int firstPlayer, bool isLast = false)
    {
        RaiseCount = 0;
        isLastRound = isLast;
        actedPlayers.Clear();
        SelectNextPlayer(firstPlayer);
    }

    private void SelectNextPlayer(int firstPlayer)
    {
        CurrentPlayer = -1;
        for (int i = 0; i < stakes.Length && !IsDecided; i++)
        {
            int player = (firstPlayer + i) % stakes.Length;
            Stake stake = stakes[player];
            bool canAct = !stake.HasFolded && stake.RemainingGold > 0;
            if (canAct && (stake.TotalBet < HighestBet || (!actedPlayers.Contains(player) && CanOthersAct(player))))
            {
                CurrentPlayer = player;
                return;
            }
        }
    }

    private bool CanOthersAct(int player) => stakes
        .Where((stake, other) => other != player && !stake.HasFolded && stake.RemainingGold > 0)
        .Any();

    /// <summary>Removes the part of the highest bet that no other player has matched. Returns who gets it back, and how much.</summary>
    public (int Player, long Amount) ReturnUncalledBet()
    {
        int topPlayer = Array.IndexOf(stakes, stakes.MaxBy(stake => stake.TotalBet));
        long matchedBet = stakes.Where((_, player) => player != topPlayer).Max(stake => stake.TotalBet);
        long refund = stakes[topPlayer].TotalBet - matchedBet;
        stakes[topPlayer].TakeBack(refund);
        HighestBet = matchedBet;
        return (topPlayer, refund);
    }

    /// <summary>Moves the bets of this round into the pot.</summary>
    public void MoveBetsToPot() => Array.ForEach(stakes, static stake => stake.MoveToPot());

    // ---- possible actions

    /// <summary>Lowers what the current player can lose if they have lost Gold elsewhere during the match.</summary>
    /// <param name="availableGold">All that the player can still bet.</param>
    public void UpdateMaxBet(long availableGold) => stakes[CurrentPlayer].LimitFurtherBets(availableGold);

    public long AmountToCall => HighestBet - stakes[CurrentPlayer].TotalBet;

    /// <summary>Returns what the current player must pay to match the highest bet and to raise it by this amount.</summary>
    public long CostToContinue(long raise = 0) => Math.Min(stakes[CurrentPlayer].RemainingGold, AmountToCall + raise);

    /// <summary>What the current player does if they stay in the match without a raise.</summary>
    public BetAction ActionWithoutRaise => AmountToCall == 0 ? BetAction.Check : BetAction.Call;

    public bool CanRaise => stakes[CurrentPlayer].RemainingGold > AmountToCall && RaiseCount < MaxRaiseCount && CanOthersAct(CurrentPlayer);

    /// <summary>The raise with which the current player bets everything that they can lose.</summary>
    public long AllInRaise => stakes[CurrentPlayer].RemainingGold - AmountToCall;

    /// <summary>Whether the current player will have nothing more to decide in this match after a call.</summary>
    public bool IsLastDecision =>
        stakes[CurrentPlayer].RemainingGold <= AmountToCall
        || !CanOthersAct(CurrentPlayer)
        || (isLastRound && !CanRaise);

    /// <summary>Returns the reason why the current player cannot raise by this amount, or null if they can.</summary>
    public string? GetRaiseError(long raise)
    {
        if (!CanRaise)
        {
            return "Bạn không thể tố thêm trong vòng này.";
        }

        if (raise > AllInRaise)
        {
            return "Bạn không đủ Gold để tố như vậy.";
        }

        if (raise < Math.Min(MinRaise, AllInRaise))
        {
            return "Mức tố quá thấp.";
        }

        return raise > MaxRaise ? $"Mỗi lần được tố nhiều nhất {MaxRaise:N0} Gold." : null;
    }

    // ---- actions of the current player

    /// <summary>Matches the highest bet, as far as the player's Gold allows. If the player has already matched it, they pay nothing.</summary>
    public void Call()
    {
        stakes[CurrentPlayer].PayUpTo(HighestBet);
        AdvanceTurn();
    }

    /// <summary>Raises the bet. <see cref="GetRaiseError"/> must have accepted the amount.</summary>
    public void Raise(long amount)
    {
        actedPlayers.Clear();
        RaiseCount++;
        HighestBet += amount;
        stakes[CurrentPlayer].PayUpTo(HighestBet);
        AdvanceTurn();
    }

    public void Fold()
    {
        stakes[CurrentPlayer].Fold();
        AdvanceTurn();
    }

    private void AdvanceTurn()
    {
        actedPlayers.Add(CurrentPlayer);
        SelectNextPlayer(CurrentPlayer + 1);
    }

    // ---- dividing the pot

    /// <summary>
    /// Returns what each player gets from the pot. A player wins no more from another than they have bet themselves. Higher bets are
    /// divided among the players who have matched them.
    /// </summary>
    /// <param name="hands">
    /// The value of each player's hand. Equal hands share; if this leaves a remainder, the first of them get one Gold more.
    /// </param>
    public long[] DividePot(IReadOnlyList<HandRank> hands)
    {
        long[] shares = new long[stakes.Length];
        int[] winners = [];
        long previousLevel = 0;
        foreach (long level in stakes.Select(stake => stake.TotalBet).Where(totalBet => totalBet > 0).Distinct().Order())
        {
            int[] contenders =
            [
                .. Enumerable.Range(0, stakes.Length)
                    .Where(player => !stakes[player].HasFolded && stakes[player].TotalBet >= level),
            ];
            if (contenders.Length > 0)
            {
                HandRank bestHand = contenders.Max(player => hands[player]);
                winners = [.. contenders.Where(player => hands[player] == bestHand)];
            }

            long remainingGold = stakes.Count(stake => stake.TotalBet >= level) * (level - previousLevel);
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

    /// <summary>Whether the player shares everything they win, because another player with an equal hand has bet at least as much.</summary>
    public bool IsTied(int player, IReadOnlyList<HandRank> hands) => stakes
        .Where((stake, other) =>
            other != player && !stake.HasFolded && hands[other] == hands[player] && stake.TotalBet >= stakes[player].TotalBet)
        .Any();
}
