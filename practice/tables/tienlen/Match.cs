namespace Korval.Practice.TienLen;

/// <summary>A player in a match. He is known by his place among the players, from 0 up.</summary>
public sealed class Hand(IEnumerable<Card> cards)
{
    /// <summary>Lowest first.</summary>
    public List<Card> Cards { get; } = [.. cards.OrderBy(card => card.Strength)];

    /// <summary>He has let the others go on; only four pairs in a row bring him back into the trick.</summary>
    public bool HasPassed { get; internal set; }

    /// <summary>Who never plays a card is "frozen" and pays double.</summary>
    public bool HasPlayed { get; internal set; }
}

/// <summary>One match: whose turn it is, what lies on the table, who owes what. It knows no clock and no money.</summary>
public sealed class Match
{
    private readonly List<Hand> hands;
    private readonly int[,] debts; // of each player to each other, for twos and bombs that were beaten
    private readonly Card? firstCard;

    /// <summary>Who was beaten on the table's latest bomb, and what it is worth up to now.</summary>
    private (int Payer, int Payee, int Price)? bombDebt;

    /// <param name="dealtHands">Two to four hands.</param>
    /// <param name="lastWinner">Who won the match before and opens this one; none in the first, which the lowest card opens.</param>
    public Match(IEnumerable<IEnumerable<Card>> dealtHands, int? lastWinner = null)
    {
        hands = [.. dealtHands.Select(cards => new Hand(cards))];
        debts = new int[hands.Count, hands.Count];
        if (lastWinner == null)
        {
            firstCard = hands.Select(hand => hand.Cards[0]).MinBy(card => card.Strength);
        }

        CurrentPlayer = lastWinner ?? hands.FindIndex(hand => hand.Cards[0] == firstCard);
        WhiteWinner = hands.FindIndex(hand => WhiteWins.IsWhiteWin(hand.Cards, isFirstMatch: lastWinner == null));
    }

    public IReadOnlyList<Hand> Hands => hands;
    public int CurrentPlayer { get; private set; }

    /// <summary>The play to beat; none when a new trick is opened.</summary>
    public Combo? TopCombo { get; private set; }
    public int TopPlayer { get; private set; }

    /// <summary>Somebody whose hand has won as it was dealt, or -1.</summary>
    public int WhiteWinner { get; }

    /// <summary>Somebody who has played his last card, or -1.</summary>
    public int Winner => WhiteWinner >= 0 ? WhiteWinner : hands.FindIndex(hand => hand.Cards.Count == 0);

    // ---- plays

    /// <summary>Why these cards may not be played now; none if they may.</summary>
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

        if (firstCard is { } first && hand.Cards.Contains(first) && !cards.Contains(first))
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

    /// <summary>Plays cards that meet no <see cref="GetPlayError"/>.</summary>
    public Combo Play(int player, IReadOnlyCollection<Card> cards)
    {
        Combo combo = Combo.Of(cards)!;
        if (TopCombo != null && combo.IsBomb)
        {
            // Who beats a bomb is paid for all that lies below it, by the last one who was beaten.
            bombDebt = (TopPlayer, player, Penalties.Of(TopCombo) + (bombDebt?.Price ?? 0));
        }

        Hand hand = hands[player];
        hand.Cards.RemoveAll(cards.Contains);
        (hand.HasPlayed, hand.HasPassed) = (true, false);
        (TopCombo, TopPlayer) = (combo, player);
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

    /// <summary>Who opens a trick has to play something.</summary>
    public bool CanPass(int player) => player == CurrentPlayer && TopCombo != null && Winner < 0;

    public void Pass(int player)
    {
        hands[player].HasPassed = true;
        AdvanceTurn();
    }

    // To the next who may still play. When it comes back to the last who did, he has the trick and opens the next.
    private void AdvanceTurn()
    {
        do
        {
            CurrentPlayer = (CurrentPlayer + 1) % hands.Count;
        }
        while (CurrentPlayer != TopPlayer && hands[CurrentPlayer].HasPassed && !CanPlayAfterPass(hands[CurrentPlayer]));

        if (CurrentPlayer == TopPlayer)
        {
            RecordBombDebt();
            TopCombo = null;
            hands.ForEach(hand => hand.HasPassed = false);
        }
    }

    private bool CanPlayAfterPass(Hand hand) => TopCombo is { HasOnlyTwos: true } or { IsBomb: true } && hand.Cards.Count >= 8 && ComboFinder.FindAll(hand.Cards).Any(combo => IsAllowedAfterPass(combo) && combo.Beats(TopCombo));

    // ---- what is owed

    private void RecordBombDebt()
    {
        if (bombDebt is { } debt)
        {
            debts[debt.Payer, debt.Payee] += debt.Price;
            bombDebt = null;
        }
    }

    /// <summary>The winner's last card was the 3♠, the lowest of all.</summary>
    public bool IsWonWithThreeOfSpades => WhiteWinner < 0 && TopCombo is { Kind: ComboKind.Single, TopCard: { RankValue: 0, Suit: 0 } };

    /// <summary>Somebody kept nothing but the 3♠ and never got to play it.</summary>
    public bool IsLeftWithThreeOfSpades(int player) => WhiteWinner < 0 && hands[player].Cards is [{ RankValue: 0, Suit: 0 }];

    public bool IsFrozen(int player) => WhiteWinner < 0 && player != Winner && !hands[player].HasPlayed;

    /// <summary>What one has won from another, in tenths of the bet.</summary>
    public int TenthsOfBetWon(int player, int other) =>
        debts[other, player] - debts[player, other] + (player == other ? 0 : player == Winner ? TenthsOfBetOwedToWinner(other) : other == Winner ? -TenthsOfBetOwedToWinner(player) : 0);

    /// <summary>What each has won or lost, in tenths of the bet; it adds up to zero.</summary>
    public int[] GetNetWinsInTenths() => [.. hands.Select((_, player) => hands.Select((_, other) => TenthsOfBetWon(player, other)).Sum())];

    private int TenthsOfBetOwedToWinner(int player)
    {
        if (WhiteWinner >= 0)
        {
            return Penalties.WhiteWin;
        }

        IReadOnlyList<Card> remainingCards = hands[player].Cards;
        int cardPenalty = IsLeftWithThreeOfSpades(player) ? Penalties.LeftWithThreeOfSpades : remainingCards.Count * (IsFrozen(player) ? Penalties.FrozenCard : Penalties.RemainingCard);
        return (IsWonWithThreeOfSpades ? 2 : 1) * cardPenalty + Penalties.OfRemainingTwosAndBombs(remainingCards);
    }
}
