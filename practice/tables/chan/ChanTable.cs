using Korval.Net;

namespace Korval.Practice.Chan;

/// <summary>
/// A table for Chắn, at which the server plays all four hands. Bots play for their own Gold. People sit at the table to watch, and
/// bet nothing.
/// </summary>
public sealed class ChanTable : CardTable
{
    public static readonly CardGame Info = new("chan", "Chắn", PlayerCount, 0, static settings => new ChanTable(settings))
    {
        States = [new(2, "play")],
        MinPlayers = PlayerCount,
        PauseSeconds = 6,
    };

    private const int PlayerCount = 4, HandSize = 19, TurnSeconds = 20;
    // NoPlayer is also used as the seat number of the deck. The other constants are the numbers of the card groups in messages.
    private const int NoPlayer = -1, DeckCardGroup = 0, HandCardGroup = 1, EatenCardGroup = 2, DiscardCardGroup = 3;

    private Hand[] hands = [];
    // The discards in front of each player. Cards drawn from the deck also become discards. Players can take ("eat") only the latest one.
    private List<ChanCard>[] discards = [];
    private Seat[] players = [];
    private Queue<ChanCard> deck = [];
    // The latest discard, the player in front of whom it lies, and the player who discarded it (NoPlayer if it was drawn).
    private (ChanCard Card, int AtPlayer, int FromPlayer)? latestDiscard;
    private int currentPlayer; // discards are laid in front of this player
    private bool hasDrawn; // after drawing, the current player can only eat the drawn card or end the turn
    private Account? lastWinner;

    public ChanTable(TableSettings settings) : base(settings, PlayerCount) { }

    protected override void MakeMoveFor(Seat seat) { } // no turn at this table has a time limit

    // ---- the match

    protected override void Deal()
    {
        players = [.. PlayingSeats];
        foreach (Seat seat in players.Where(static seat => seat.IsBot))
        {
            Gold.Reserve(seat, Gold.GetAvailable(seat));
        }

        deck = new(ArrangeDeckForTests(ChanCard.CreateShuffledDeck(Random)));
        currentPlayer = Math.Max(0, Array.FindIndex(players, seat => seat.Player == lastWinner));
        hands =
        [
            .. players.Select((_, player) =>
            {
                int cardCount = player == currentPlayer ? HandSize + 1 : HandSize;
                return new Hand([.. Enumerable.Range(0, cardCount).Select(_ => deck.Dequeue())]);
            }),
        ];
        discards = [.. players.Select(static _ => new List<ChanCard>())];
        latestDiscard = null;
        hasDrawn = false;
        BroadcastMatchStart();
        RunLater(2, () =>
        {
            if (hands[currentPlayer].IsComplete)
            {
                DeclareWinner(currentPlayer);
            }
            else
            {
                StartTurn(currentPlayer, () => Discard(currentPlayer));
            }
        });
    }

    // Delays a player's action, so that people can follow the match.
    private void RunLater(double seconds, Action action) => MatchTimers.After(seconds, action);

    private void StartTurn(int player, Action action)
    {
        ShowCountdown(players[player], TurnSeconds, "play");
        RunLater(0.7 + 0.7 * Random.NextDouble(), action);
    }

    private void GiveTurnTo(int player)
    {
        currentPlayer = player;
        hasDrawn = false;
        StartTurn(currentPlayer, PlayTurnStep);
    }

    private void PlayTurnStep()
    {
        if (latestDiscard is { } freeCard
            && freeCard.FromPlayer != currentPlayer
            && hands[currentPlayer].SelectPartner(freeCard.Card) is { } partner)
        {
            hasDrawn = false;
            Eat(currentPlayer, [partner]);
        }
        else if (hasDrawn)
        {
            GiveTurnTo((currentPlayer + 1) % PlayerCount);
        }
        else if (deck.TryDequeue(out ChanCard card))
        {
            Draw(card);
        }
        else
        {
            lastWinner = null;
            EndMatch([], "Hết nọc, ván này hòa");
        }
    }

    private void Draw(ChanCard card)
    {
        hasDrawn = true;
        OfferCard(card, NoPlayer);
        int winner = GetPlayersInTurnOrder().FirstOrDefault(player => hands[player].WinsWith(card), NoPlayer);
        if (winner >= 0)
        {
            RunLater(1.4, () => DeclareWinner(winner));
        }
        else if (!TryClaimCard())
        {
            RunLater(0.8 + 0.6 * Random.NextDouble(), PlayTurnStep);
        }
    }

    // A player who takes a discard out of turn puts their own discard in the same place. The next players can then eat it.
    private void Discard(int player)
    {
        ChanCard card = hands[player].SelectDiscard();
        hands[player].Cards.Remove(card);
        OfferCard(card, player);
        if (TryClaimCard())
        {
            return;
        }

        if (hasDrawn)
        {
            StartTurn(currentPlayer, PlayTurnStep);
        }
        else
        {
            GiveTurnTo((currentPlayer + 1) % PlayerCount);
        }
    }

    private void OfferCard(ChanCard card, int fromPlayer)
    {
        discards[currentPlayer].Add(card);
        latestDiscard = (card, currentPlayer, fromPlayer);
        int fromSlot = fromPlayer == NoPlayer ? NoPlayer : players[fromPlayer].Slot;
        int fromCardGroup = fromPlayer == NoPlayer ? DeckCardGroup : HandCardGroup;
        BroadcastMove([card], fromSlot, fromCardGroup, players[currentPlayer].Slot, DiscardCardGroup);
    }

    private IEnumerable<int> GetPlayersInTurnOrder() => Enumerable.Range(0, PlayerCount).Select(i => (currentPlayer + i) % PlayerCount);

    // Each card exists four times. A player who holds the three other copies of a discard can take it out of turn.
    private bool TryClaimCard()
    {
        ChanCard card = latestDiscard!.Value.Card;
        int player = GetPlayersInTurnOrder().FirstOrDefault(player => hands[player].CanClaim(card), NoPlayer);
        if (player < 0)
        {
            return false;
        }

        RunLater(0.9, () =>
        {
            ChatAsBot(players[player], "Chíu!", "Chíu nhé!");
            Eat(player, [card, card, card]);
        });
        return true;
    }

    private void Eat(int player, ChanCard[] ownCards)
    {
        (ChanCard card, int atPlayer, _) = latestDiscard!.Value;
        discards[atPlayer].RemoveAt(discards[atPlayer].Count - 1);
        latestDiscard = null;
        hands[player].Eat(card, ownCards);
        BroadcastMove([card, .. ownCards], players[atPlayer].Slot, DiscardCardGroup, players[player].Slot, EatenCardGroup);
        StartTurn(player, () => Discard(player));
    }

    // ---- end of the match

    private void DeclareWinner(int player)
    {
        const int DeckCountAfterFirstDraw = 22;
        Seat winner = players[player];
        Hand hand = hands[player];
        if (latestDiscard is { } lastFreeCard)
        {
            hand.Cards.Add(lastFreeCard.Card);
        }

        HandScore score = HandScore.Of(
            hand,
            latestDiscard?.Card,
            wonPreviousMatch: lastWinner == winner.Player,
            drewLastCard: latestDiscard?.AtPlayer == player,
            isFirstDrawnCard: deck.Count == DeckCountAfterFirstDraw);
        lastWinner = winner.Player;

        Broadcast("SPREAD", message => message.WriteByte(winner.Slot).WriteByte(0).WriteString(score.Title).WriteString(""));
        Broadcast("SHOW_PLAYER_CARD", message => message.WriteByte(winner.Slot).WriteByteList(GetCodes(hand.SortIntoPairs())));
        ChatAsBot(winner, "Ù!", "Ù rồi nhé!", "Cảm ơn cả nhà!");
        EndMatch(winner.IsBot ? CreateResults(winner, (long)score.Points * Settings.Bet) : [], score.PointsText);
    }

    private SeatResult[] CreateResults(Seat winner, long amount)
    {
        Seat[] payers = [.. players.Where(seat => seat.IsBot && seat != winner)];
        return [new(winner, 1, amount * payers.Length), .. payers.Select(seat => new SeatResult(seat, 4, -amount))];
    }

    // ---- messages

    private void BroadcastMove(IReadOnlyList<ChanCard> cards, int fromSlot, int fromCardGroup, int toSlot, int toCardGroup) =>
        Broadcast("MOVE", message => message.WriteMove(GetCodes(cards), fromSlot, fromCardGroup, toSlot, toCardGroup));

    private static int[] GetCodes(IEnumerable<ChanCard> cards) => [.. cards.Select(static card => card.Code)];

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteByte(players.Length);
        for (int player = 0; player < players.Length; player++)
        {
            message.WriteByte(players[player].Slot).WriteByte(3).WriteByte(HandCardGroup);
            if (players[player] == viewer)
            {
                WriteFaceUpCards(hands[player].Cards);
            }
            else
            {
                message.WriteByte(hands[player].Cards.Count);
            }

            message.WriteByte(EatenCardGroup);
            WriteFaceUpCards(hands[player].EatenCards);
            message.WriteByte(DiscardCardGroup);
            WriteFaceUpCards(discards[player]);
        }

        void WriteFaceUpCards(IEnumerable<ChanCard> cards) => message.WriteByte(-1).WriteByteList(GetCodes(cards));
    }
}
