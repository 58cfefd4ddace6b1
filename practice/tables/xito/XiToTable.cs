using Korval.Practice.Bets;

namespace Korval.Practice.XiTo;

/// <summary>
/// A table for Xì Tố. Each player gets five cards, the first one face down. The players bet after the second card and after each further
/// card.
/// </summary>
public sealed class XiToTable(TableSettings settings) : BettingTable(settings, settings.Game.MaxSeats)
{
    public static readonly CardGame Info = new("xito", "Xì Tố", 5, 1, static settings => new XiToTable(settings))
    {
        States = BettingStates,
    };

    private const int FaceDownCard = 52, HandSize = 5;
    private Stack<Card> deck = [];
    private List<Card>[] playerCards = []; // the first card of each player is face down

    protected override int MaxRaiseCount => 3;

    /// <summary>The creator of a table can limit how much a player can lose in one match.</summary>
    protected override long MaxStake => Math.Min(
        base.MaxStake,
        Settings.GetNumber("maxBet", int.MaxValue, 10, 50, 100, 200, 500, 1000) * (long)Settings.Bet);

    protected override double DealSeconds => 0.6 + 0.18 * Players.Length;

    // ---- dealing

    protected override void DealAndPostForcedBets()
    {
        deck = new(ArrangeDeckForTests(Card.CreateShuffledDeck(Random)));
        playerCards = [.. Players.Select(_ => new List<Card> { deck.Pop(), deck.Pop() })];
        for (int player = 0; player < Players.Length; player++)
        {
            PostForcedBet(player, Settings.Bet);
        }

        Betting.MoveBetsToPot();
    }

    protected override double DealNextCards(int round)
    {
        for (int i = 0, firstPlayer = GetFirstPlayer(round); i < Players.Length; i++)
        {
            int player = (firstPlayer + i) % Players.Length;
            if (!Betting.Stakes[player].HasFolded)
            {
                Card card = deck.Pop();
                playerCards[player].Add(card);
                int index = playerCards[player].Count - 1;
                Broadcast("MOVE", message => message.WriteMove([card.Code], -1, toSlot: Players[player].Slot, index: index)
                    .WriteInt((int)Betting.Pot));
            }
        }

        return 1.2 + 0.1 * Players.Length;
    }

    /// <summary>Returns the player with the best face-up cards. If they are equal, the suit of the highest card decides.</summary>
    protected override int GetFirstPlayer(int round) => Enumerable.Range(0, Players.Length)
        .Where(player => !Betting.Stakes[player].HasFolded)
        .MaxBy(player =>
        {
            Card[] faceUpCards = FaceUpCardsOf(player);
            int highestCard = faceUpCards.Max(static card => (card.Rank + 12) % 13 * 4 + card.Suit);
            return (HandRank.Of(faceUpCards).Value, highestCard);
        });

    private Card[] FaceUpCardsOf(int player) => [.. playerCards[player].Skip(1)];

    // ---- end of the match

    protected override HandRank RankOf(int player) => HandRank.Of([.. playerCards[player]], StraightRules.NoLowStraightFlush);

    protected override double ShowHands(HandRank[] hands)
    {
        int shownHands = 0;
        for (int player = 0; player < Players.Length; player++)
        {
            if (!Betting.Stakes[player].HasFolded)
            {
                shownHands++;
                Broadcast("SHOW_PLAYER_CARD", message => message
                    .WriteByte(Players[player].Slot).WriteByteList(GetCodes(playerCards[player])).WriteString(hands[player].Name));
            }
        }

        return 3.4 + 0.25 * shownHands;
    }

    // ---- visible cards

    protected override Card[] HandOf(Seat seat) => Array.IndexOf(Players, seat) is >= 0 and int player ? [.. playerCards[player]] : [];

    protected override IEnumerable<int> CardCodesOf(int player, bool isFaceUp) =>
        isFaceUp ? GetCodes(playerCards[player]) : [FaceDownCard, .. GetCodes(FaceUpCardsOf(player))];

    // After a high raise, the estimate includes only opponents who have matched it or have bet all their Gold.
    protected override (double, int) EstimateWinChance(int player)
    {
        long minTotalBet = Betting.AmountToCall > 0.6 * Betting.Pot ? Betting.HighestBet : 0;
        Card[][] opponentCards =
        [
            .. Enumerable.Range(0, Players.Length)
                .Where(other => other != player && !Betting.Stakes[other].HasFolded)
                .Where(other => Betting.Stakes[other].TotalBet >= minTotalBet || Betting.Stakes[other].RemainingGold == 0)
                .Select(FaceUpCardsOf),
        ];
        return (Odds.EstimateWinChance(Random, HandSize, playerCards[player], opponentCards), opponentCards.Length);
    }
}
