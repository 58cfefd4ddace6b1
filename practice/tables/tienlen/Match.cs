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
    private (int Payer, int Payee, int Price)? chop;

    /// <param name="dealt">Two to four hands.</param>
    /// <param name="winner">Who won the match before and opens this one; none in the first, which the lowest card opens.</param>
    public Match(IEnumerable<IEnumerable<Card>> dealt, int? winner = null)
    {
        hands = [.. dealt.Select(cards => new Hand(cards))];
        debts = new int[hands.Count, hands.Count];
        if (winner == null)
        {
            firstCard = hands.Select(hand => hand.Cards[0]).MinBy(card => card.Strength);
        }

        Turn = winner ?? hands.FindIndex(hand => hand.Cards[0] == firstCard);
        WhiteWinner = hands.FindIndex(hand => WhiteWins.Has(hand.Cards, isOpening: winner == null));
    }

    public IReadOnlyList<Hand> Hands => hands;
    public int Turn { get; private set; }

    /// <summary>The play to beat; none when a new trick is opened.</summary>
    public Combo? Top { get; private set; }
    public int TopPlayer { get; private set; }

    /// <summary>Somebody whose hand has won as it was dealt, or -1.</summary>
    public int WhiteWinner { get; }

    /// <summary>Somebody who has played his last card, or -1.</summary>
    public int Winner => WhiteWinner >= 0 ? WhiteWinner : hands.FindIndex(hand => hand.Cards.Count == 0);

    // ---- plays

    /// <summary>Why these cards may not be played now; none if they may.</summary>
    public string? Objection(int player, IReadOnlyCollection<Card> cards)
    {
        Hand hand = hands[player];
        if (player != Turn || Winner >= 0)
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

        if (Top != null && !combo.Beats(Top))
        {
            return "Bài của bạn chưa chặn được bài trên bàn.";
        }

        return hand.HasPassed && !ReturnsWith(combo) ? "Bạn đã bỏ lượt, chỉ 4 đôi thông mới được chặt tiếp." : null;
    }

    private static bool ReturnsWith(Combo combo) => combo is { Shape: Shape.PairRow, Count: >= 8 };

    /// <summary>Plays cards that meet no <see cref="Objection"/>.</summary>
    public Combo Play(int player, IReadOnlyCollection<Card> cards)
    {
        Combo combo = Combo.Of(cards)!;
        if (Top != null && combo.IsBomb)
        {
            // Who beats a bomb is paid for all that lies below it, by the last one who was beaten.
            chop = (TopPlayer, player, Stakes.Of(Top) + (chop?.Price ?? 0));
        }

        Hand hand = hands[player];
        hand.Cards.RemoveAll(cards.Contains);
        (hand.HasPlayed, hand.HasPassed) = (true, false);
        (Top, TopPlayer) = (combo, player);
        if (Winner >= 0)
        {
            SettleChop();
        }
        else
        {
            PassTurnOn();
        }

        return combo;
    }

    /// <summary>Who opens a trick has to play something.</summary>
    public bool MayPass(int player) => player == Turn && Top != null && Winner < 0;

    public void Pass(int player)
    {
        hands[player].HasPassed = true;
        PassTurnOn();
    }

    // To the next who may still play. When it comes back to the last who did, he has the trick and opens the next.
    private void PassTurnOn()
    {
        do
        {
            Turn = (Turn + 1) % hands.Count;
        }
        while (Turn != TopPlayer && hands[Turn].HasPassed && !CanReturn(hands[Turn]));

        if (Turn == TopPlayer)
        {
            SettleChop();
            Top = null;
            hands.ForEach(hand => hand.HasPassed = false);
        }
    }

    private bool CanReturn(Hand hand) => Top is { IsTwos: true } or { IsBomb: true } && hand.Cards.Count >= 8 && Moves.Of(hand.Cards).Any(combo => ReturnsWith(combo) && combo.Beats(Top));

    // ---- what is owed

    private void SettleChop()
    {
        if (chop is { } due)
        {
            debts[due.Payer, due.Payee] += due.Price;
            chop = null;
        }
    }

    /// <summary>The winner's last card was the 3♠, the lowest of all.</summary>
    public bool EndsWithThree => WhiteWinner < 0 && Top is { Shape: Shape.Single, Top: { Height: 0, Suit: 0 } };

    /// <summary>Somebody kept nothing but the 3♠ and never got to play it.</summary>
    public bool IsBlocked(int player) => WhiteWinner < 0 && hands[player].Cards is [{ Height: 0, Suit: 0 }];

    public bool IsFrozen(int player) => WhiteWinner < 0 && player != Winner && !hands[player].HasPlayed;

    /// <summary>What one has won from another, in tenths of the bet.</summary>
    public int Won(int player, int other) =>
        debts[other, player] - debts[player, other] + (player == other ? 0 : player == Winner ? Loss(other) : other == Winner ? -Loss(player) : 0);

    /// <summary>What each has won or lost, in tenths of the bet; it adds up to zero.</summary>
    public int[] Results() => [.. hands.Select((_, player) => hands.Select((_, other) => Won(player, other)).Sum())];

    private int Loss(int player)
    {
        if (WhiteWinner >= 0)
        {
            return Stakes.WhiteWin;
        }

        IReadOnlyList<Card> left = hands[player].Cards;
        int cards = IsBlocked(player) ? Stakes.BlockedThree : left.Count * (IsFrozen(player) ? Stakes.FrozenCard : Stakes.Card);
        return (EndsWithThree ? 2 : 1) * cards + Stakes.OfRemains(left);
    }
}
