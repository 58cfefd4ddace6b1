using Korval.Net;
using Korval.Practice.Bets;

namespace Korval.Practice.Poker;

/// <summary>
/// A table for Poker. Each player gets two cards. Five shared cards follow: three, then one, then another one. Players bet before and
/// after each of these deals.
/// </summary>
public sealed class PokerTable(TableSettings settings) : BettingTable(settings, settings.Game.MaxSeats)
{
    public static readonly CardGame Info = new("poker", "Poker", 9, 1, static settings => new PokerTable(settings))
    {
        States = BettingStates,
        DefaultRules = new Dictionary<string, string> { ["maxBet"] = "1000" },
    };

    private const int FaceDownCard = 52, HandSize = 2, BoardSize = 5;
    private Card[] deck = [];
    private int dealer, smallBlind, bigBlind;
    private int? lastDealerSlot; // null before the first match
    private int boardCardCount;

    /// <summary>The creator of a table can limit raises. Without this rule, clients assume a limit of ten bets.</summary>
    protected override long MaxRaise => Settings.GetNumber("maxBet", 10, 10, 50, 100, 200, 500, 1000) * (long)Settings.Bet;

    protected override double DealSeconds => 0.7 + 0.18 * Players.Length;

    protected override Card[] HandOf(Seat seat) => Array.IndexOf(Players, seat) is >= 0 and int player ? [.. Board, .. HandOf(player)] : [];

    private Card[] HandOf(int player) => deck[(BoardSize + HandSize * player)..][..HandSize];

    protected override IReadOnlyList<Card> Board => deck[..boardCardCount];

    // ---- dealing

    protected override void DealAndPostForcedBets()
    {
        deck = ArrangeDeckForTests(Card.CreateShuffledDeck(Random));
        boardCardCount = 0;
        dealer = Math.Max(0, Array.FindIndex(Players, seat => seat.Slot > lastDealerSlot));
        lastDealerSlot = Players[dealer].Slot;

        // With only two players, the dealer has the small blind.
        smallBlind = Players.Length == 2 ? dealer : (dealer + 1) % Players.Length;
        bigBlind = (smallBlind + 1) % Players.Length;
        PostForcedBet(smallBlind, Settings.Bet / 2);
        PostForcedBet(bigBlind, Settings.Bet);
    }

    protected override int GetFirstPlayer(int round) => ((round == 0 ? bigBlind : dealer) + 1) % Players.Length;

    protected override double DealNextCards(int round)
    {
        int previousCount = boardCardCount;
        boardCardCount = round + 2;
        Broadcast("DEAL", message => message.WriteByteList(GetCodes(Board.Skip(previousCount))).WriteInt((int)Betting.Pot));
        int playersWithGold = Betting.Stakes.Count(static stake => stake is { HasFolded: false, RemainingGold: > 0 });
        bool isLastCardAfterAllIn = boardCardCount == BoardSize && playersWithGold < 2;
        return isLastCardAfterAllIn ? 3.4 : 1.9;
    }

    // ---- end of the match

    private Card[] SevenCardsOf(int player) => [.. deck[..BoardSize], .. HandOf(player)];

    protected override HandRank RankOf(int player) => HandRank.BestOf(SevenCardsOf(player), new Card[5]);

    protected override double ShowHands(HandRank[] hands)
    {
        int[] shownPlayers = [.. Enumerable.Range(0, Players.Length).Where(player => !Betting.Stakes[player].HasFolded)];
        int bestPlayer = shownPlayers.MaxBy(player => hands[player]);
        Broadcast("SHOW_PLAYER_CARD", message => message
            .WriteByte(Players[bestPlayer].Slot)
            .WriteString(hands[bestPlayer].Name)
            .WriteList(shownPlayers, (row, player) =>
            {
                Card[] bestCards = new Card[5];
                HandRank.BestOf(SevenCardsOf(player), bestCards);
                row.WriteByte(Players[player].Slot)
                    .WriteByteList(GetCodes(HandOf(player)))
                    .WriteByteList(GetCodes(bestCards))
                    .WriteString(hands[player].Name);
            }));
        return 3.6;
    }

    // ---- visible cards

    protected override IEnumerable<int> CardCodesOf(int player, bool isFaceUp) =>
        isFaceUp ? GetCodes(HandOf(player)) : [FaceDownCard, FaceDownCard];

    protected override void WriteDealerAndBlinds(OutgoingRequest message) =>
        message.WriteByte(Players[dealer].Slot).WriteByte(Players[smallBlind].Slot).WriteByte(Players[bigBlind].Slot);

    // Before the first shared cards, the bot assumes only two opponents, because most players will fold. After a high raise it assumes only
    // the player who has raised.
    protected override (double, int) EstimateWinChance(int player)
    {
        int maxOpponentCount = Players.Length;
        if (boardCardCount == 0)
        {
            maxOpponentCount = Betting.AmountToCall > 0.8 * Betting.Pot ? 1 : 2;
        }

        int opponentCount = Math.Min(maxOpponentCount, Betting.Stakes.Count(static stake => !stake.HasFolded) - 1);
        Card[][] unknownHands = [.. Enumerable.Repeat<Card[]>([], opponentCount)];
        double winChance = Odds.EstimateWinChance(Random, HandSize, HandOf(player), unknownHands, [.. Board], BoardSize);
        return (winChance, opponentCount);
    }
}
