using Korval.Net;

namespace Korval.Practice.Chan;

/// <summary>
/// A table for Chắn, at which the server plays all four hands. Bots play for their own Gold. People sit at the table to watch, and
/// bet nothing.
/// </summary>
public sealed class ChanTable(TableSettings settings) : CardTable(settings, Match.PlayerCount)
{
    public static readonly CardGame Info = new("chan", "Chắn", Match.PlayerCount, 0, static settings => new ChanTable(settings))
    {
        States = [new(2, "play")],
        MinPlayers = Match.PlayerCount,
        PauseSeconds = 6,
    };

    private const int DeckSlot = -1;
    private Seat[] players = []; // the match identifies a player by the index in this array
    private Match match = null!; // set when the first match begins
    private Account? lastWinner;

    protected override void MakeMoveFor(Seat seat) { } // no turn at this table has a time limit

    // ---- the match

    protected override void Deal()
    {
        players = [.. PlayingSeats];
        foreach (Seat seat in players.Where(static seat => seat.IsBot))
        {
            Gold.Reserve(seat, Gold.GetAvailable(seat));
        }

        int firstPlayer = Math.Max(0, Array.FindIndex(players, seat => seat.Player == lastWinner));
        match = new(ArrangeDeckForTests(ChanCard.CreateShuffledDeck(Random)), firstPlayer);
        BroadcastMatchStart();
        MatchTimers.After(2, () =>
        {
            if (match.Hands[firstPlayer].IsComplete)
            {
                DeclareWinner(firstPlayer);
            }
            else
            {
                StartDiscard(firstPlayer);
            }
        });
    }

    private void StartDiscard(int player) => StartAction(player, () => Discard(player));

    // Shows whose turn it is. The action follows after a delay, so that people can follow the match.
    private void StartAction(int player, Action action)
    {
        const int TurnSeconds = 20;
        ShowCountdown(players[player], TurnSeconds, "play");
        MatchTimers.After(0.7 + 0.7 * Random.NextDouble(), action);
    }

    // The current player eats the free card or draws a card. If they have already drawn one, the next player's turn begins.
    private void ContinueTurn()
    {
        if (match.SelectPartner() is { } partner)
        {
            BroadcastMove(match.Eat(partner));
            StartDiscard(match.CurrentPlayer);
        }
        else if (match.HasDrawn)
        {
            match.EndTurn();
            StartAction(match.CurrentPlayer, ContinueTurn);
        }
        else if (match.IsDeckEmpty)
        {
            lastWinner = null;
            EndMatch([], "Hết nọc, ván này hòa");
        }
        else
        {
            Draw();
        }
    }

    private void Draw()
    {
        BroadcastMove(match.Draw());
        if (match.FindWinner() is { } winner)
        {
            MatchTimers.After(1.4, () => DeclareWinner(winner));
        }
        else if (!TryClaimCard())
        {
            MatchTimers.After(0.8 + 0.6 * Random.NextDouble(), ContinueTurn);
        }
    }

    private void Discard(int player)
    {
        BroadcastMove(match.Discard(player));
        if (TryClaimCard())
        {
            return;
        }

        // A discard ends the turn, unless it replaces a drawn card that the player has taken out of turn. Then the turn goes on.
        if (!match.HasDrawn)
        {
            match.EndTurn();
        }

        StartAction(match.CurrentPlayer, ContinueTurn);
    }

    private bool TryClaimCard()
    {
        if (match.FindClaimant() is not { } player)
        {
            return false;
        }

        MatchTimers.After(0.9, () =>
        {
            ChatAsBot(players[player], "Chíu!", "Chíu nhé!");
            BroadcastMove(match.Claim(player));
            StartDiscard(player);
        });
        return true;
    }

    // ---- end of the match

    private void DeclareWinner(int player)
    {
        Seat winner = players[player];
        HandScore score = match.CompleteHand(player, wonPreviousMatch: lastWinner == winner.Player);
        lastWinner = winner.Player;

        Broadcast("SPREAD", message => message.WriteByte(winner.Slot).WriteByte(0).WriteString(score.Title).WriteString(""));
        Broadcast("SHOW_PLAYER_CARD", message => message
            .WriteByte(winner.Slot).WriteByteList(GetCodes(match.Hands[player].SortIntoPairs())));
        ChatAsBot(winner, "Ù!", "Ù rồi nhé!", "Cảm ơn cả nhà!");
        EndMatch(winner.IsBot ? CreateResults(winner, (long)score.Points * Settings.Bet) : [], score.PointsText);
    }

    private SeatResult[] CreateResults(Seat winner, long amount)
    {
        Seat[] payers = [.. players.Where(seat => seat.IsBot && seat != winner)];
        return [new(winner, 1, amount * payers.Length), .. payers.Select(seat => new SeatResult(seat, 4, -amount))];
    }

    // ---- messages

    private void BroadcastMove(CardMove move)
    {
        int fromSlot = move.FromPlayer is { } player ? players[player].Slot : DeckSlot;
        int toSlot = players[move.ToPlayer].Slot;
        Broadcast("MOVE", message => message.WriteMove(GetCodes(move.Cards), fromSlot, (int)move.From, toSlot, (int)move.To));
    }

    private static int[] GetCodes(IEnumerable<ChanCard> cards) => [.. cards.Select(static card => card.Code)];

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        message.WriteByte(players.Length);
        for (int player = 0; player < players.Length; player++)
        {
            Hand hand = match.Hands[player];
            message.WriteByte(players[player].Slot).WriteByte(3).WriteByte((int)CardGroup.Hand);
            if (players[player] == viewer)
            {
                WriteFaceUpCards(hand.Cards);
            }
            else
            {
                message.WriteByte(hand.Cards.Count);
            }

            message.WriteByte((int)CardGroup.EatenCards);
            WriteFaceUpCards(hand.EatenCards);
            message.WriteByte((int)CardGroup.Discards);
            WriteFaceUpCards(match.Discards[player]);
        }

        void WriteFaceUpCards(IEnumerable<ChanCard> cards) => message.WriteByte(-1).WriteByteList(GetCodes(cards));
    }
}
