namespace Korval.Practice.TienLen;

/// <summary>The cards of a player in a match. Players are numbered from 0.</summary>
public sealed class Hand(IEnumerable<Card> cards)
{
    /// <summary>Sorted from low to high.</summary>
    public List<Card> Cards { get; } = [.. cards.OrderBy(card => card.Strength)];

    /// <summary>Whether the player has passed in this trick. After that they can only play four or more consecutive pairs.</summary>
    public bool HasPassed { get; internal set; }

    /// <summary>Whether the player has played any card. A loser who has played none pays double.</summary>
    public bool HasPlayed { get; internal set; }
}

/// <summary>
/// The rules of one match: whose turn it is, which combo must be beaten, and who owes what. Time and Gold are handled elsewhere.
/// </summary>
public sealed class Match
{
    private readonly List<Hand> hands;
    private readonly int[,] debts; // [payer, payee]: the penalties for beaten twos and bombs
    private readonly Card? requiredFirstCard;

    /// <summary>The penalty for the twos and bombs that bombs have beaten in this trick. It becomes final when the trick ends.</summary>
    private (int Payer, int Payee, int Penalty)? bombDebt;

    /// <param name="dealtHands">The cards of two to four players.</param>
    /// <param name="lastWinner">The winner of the previous match, who opens this one. If null, the player with the lowest card opens.</param>
    public Match(IEnumerable<IEnumerable<Card>> dealtHands, int? lastWinner = null)
    {
        hands = [.. dealtHands.Select(cards => new Hand(cards))];
        debts = new int[hands.Count, hands.Count];
        if (lastWinner == null)
        {
            requiredFirstCard = hands.Select(hand => hand.Cards[0]).MinBy(card => card.Strength);
        }

        CurrentPlayer = lastWinner ?? hands.FindIndex(hand => hand.Cards[0] == requiredFirstCard);
        WhiteWinner = hands.FindIndex(hand => WhiteWins.IsWhiteWin(hand.Cards, isFirstMatch: lastWinner == null));
    }

    public IReadOnlyList<Hand> Hands => hands;
    public int CurrentPlayer { get; private set; }

    /// <summary>The combo that must be beaten; null if the current player opens a new trick.</summary>
    public Combo? TopCombo { get; private set; }
    public int TopComboPlayer { get; private set; }

    /// <summary>The player whose hand won as soon as it was dealt, or -1.</summary>
    public int WhiteWinner { get; }

    /// <summary>The player who has won the match, or -1.</summary>
    public int Winner => WhiteWinner >= 0 ? WhiteWinner : hands.FindIndex(hand => hand.Cards.Count == 0);

    // ---- playing cards

    /// <summary>Returns the reason why these cards cannot be played now, or null if they can.</summary>
    public string? GetPlayError(int player, IReadOnlyCollection<Card> cards)
    {
        Hand hand = hands[player];
        if (player != CurrentPlayer || Winner >= 0)
        {
            return "Chưa đến lượt của bạn.";
        }

        if (cards.Distinct().Count() != cards.Count || !cards.All(hand.Cards.Contains))
        {
            return "Bạn không có những lá bài này.";
        }

        if (Combo.Of(cards) is not { } combo)
        {
            return "Bài đánh không hợp lệ.";
        }

        if (requiredFirstCard is { } first && hand.Cards.Contains(first) && !cards.Contains(first))
        {
            return $"Ván đầu phải đánh kèm lá {first}.";
        }

        if (TopCombo != null && !combo.Beats(TopCombo))
        {
            return "Bài của bạn chưa chặn được bài trên bàn.";
        }

        return hand.HasPassed && !IsAllowedAfterPass(combo) ? "Bạn đã bỏ lượt, chỉ 4 đôi thông mới được chặt tiếp." : null;
    }

    private static bool IsAllowedAfterPass(Combo combo) => combo is { Kind: ComboKind.ConsecutivePairs, Count: >= 8 };

    /// <summary>Plays cards that <see cref="GetPlayError"/> has accepted.</summary>
    public Combo Play(int player, IReadOnlyCollection<Card> cards)
    {
        Combo combo = Combo.Of(cards)!;
        if (TopCombo != null && combo.IsBomb)
        {
            // The player who was beaten last pays for all twos and bombs that bombs have beaten in this trick.
            bombDebt = (TopComboPlayer, player, Penalties.Of(TopCombo) + (bombDebt?.Penalty ?? 0));
        }

        Hand hand = hands[player];
        hand.Cards.RemoveAll(cards.Contains);
        hand.HasPlayed = true;
        hand.HasPassed = false;
        TopCombo = combo;
        TopComboPlayer = player;
        if (Winner >= 0)
        {
            RecordBombDebt();
        }
        else
        {
            AdvanceTurn();
        }

        return combo;
    }

    /// <summary>Whether the player can pass. A player who opens a trick cannot.</summary>
    public bool CanPass(int player) => player == CurrentPlayer && TopCombo != null && Winner < 0;

    public void Pass(int player)
    {
        hands[player].HasPassed = true;
        AdvanceTurn();
    }

    // Gives the turn to the next player who can still play. If no other player can, the player of the top combo wins the trick and opens
    // the next one.
    private void AdvanceTurn()
    {
        do
        {
            CurrentPlayer = (CurrentPlayer + 1) % hands.Count;
        }
        while (CurrentPlayer != TopComboPlayer && hands[CurrentPlayer].HasPassed && !CanPlayAfterPass(hands[CurrentPlayer]));

        if (CurrentPlayer == TopComboPlayer)
        {
            RecordBombDebt();
            TopCombo = null;
            hands.ForEach(hand => hand.HasPassed = false);
        }
    }

    private bool CanPlayAfterPass(Hand hand) =>
        TopCombo is { HasOnlyTwos: true } or { IsBomb: true }
        && hand.Cards.Count >= 8
        && ComboFinder.FindAll(hand.Cards).Any(combo => IsAllowedAfterPass(combo) && combo.Beats(TopCombo));

    // ---- penalties

    private void RecordBombDebt()
    {
        if (bombDebt is { } debt)
        {
            debts[debt.Payer, debt.Payee] += debt.Penalty;
            bombDebt = null;
        }
    }

    /// <summary>Whether the winner's last card was the 3♠, the lowest card of all.</summary>
    public bool IsWonWithThreeOfSpades => WhiteWinner < 0 && TopCombo is { Kind: ComboKind.Single, TopCard: { RankValue: 0, Suit: 0 } };

    /// <summary>Whether this player lost with the 3♠ as their only card.</summary>
    public bool IsLeftWithThreeOfSpades(int player) => WhiteWinner < 0 && hands[player].Cards is [{ RankValue: 0, Suit: 0 }];

    public bool HasLostWithoutPlaying(int player) => WhiteWinner < 0 && player != Winner && !hands[player].HasPlayed;

    /// <summary>Returns what a player has won from another player, in tenths of the bet.</summary>
    public int GetNetWinInTenthsOfBet(int player, int opponent)
    {
        if (player == opponent)
        {
            return 0;
        }

        int netWin = debts[opponent, player] - debts[player, opponent];
        if (player == Winner)
        {
            netWin += GetDebtToWinnerInTenthsOfBet(opponent);
        }
        else if (opponent == Winner)
        {
            netWin -= GetDebtToWinnerInTenthsOfBet(player);
        }

        return netWin;
    }

    /// <summary>Returns what each player has won or lost, in tenths of the bet. The sum is zero.</summary>
    public int[] GetNetWinsInTenthsOfBet() =>
        [.. hands.Select((_, player) => hands.Select((_, other) => GetNetWinInTenthsOfBet(player, other)).Sum())];

    private int GetDebtToWinnerInTenthsOfBet(int player)
    {
        if (WhiteWinner >= 0)
        {
            return Penalties.WhiteWin;
        }

        IReadOnlyList<Card> remainingCards = hands[player].Cards;
        int penaltyPerCard = HasLostWithoutPlaying(player) ? Penalties.RemainingCardIfNonePlayed : Penalties.RemainingCard;
        int cardPenalty = IsLeftWithThreeOfSpades(player) ? Penalties.LeftWithThreeOfSpades : remainingCards.Count * penaltyPerCard;
        return (IsWonWithThreeOfSpades ? 2 : 1) * cardPenalty + Penalties.OfRemainingTwosAndBombs(remainingCards);
    }
}
