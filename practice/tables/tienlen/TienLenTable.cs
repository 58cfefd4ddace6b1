/*
 * Runs Tiến Lên matches at a table and connects the rules in Match with seats, clients, bots and
 * Gold. Deal creates the match, and ContinueMatch then either gives the next turn or settles the
 * result. Requests from people and the moves from MakeMoveFor both end in the private Play and
 * Pass methods, which change the match, tell the clients and call ContinueMatch again. The seats,
 * the hands in Match and the bot strategies share one player index, which is not the seat's slot
 * number.
 */
using Korval.Net;

namespace Korval.Practice.TienLen;

/// <summary>A table for Tiến Lên with two or four seats.</summary>
public sealed class TienLenTable : CardTable
{
    public static readonly CardGame Info = new("1", "Tiến Lên Miền Nam", 4, 5, static settings => new TienLenTable(settings))
    {
        States = [new(2, "turn"), new(3, "wait")],
    };

    private const double DealSeconds = 1.2; // clients need this time to show the dealt cards
    private const double ShowLastPlaySeconds = 0.9; // clients show the last combo before the other hands are revealed

    private Match match = null!; // set when the first match begins
    private Seat[] players = [];
    private BotStrategy[] strategies = [];
    /// <summary>
    /// Kept as an account and not as an index, because a player's index can differ from match to
    /// match.
    /// </summary>
    private Account? lastWinner;

    public TienLenTable(TableSettings settings)
        : base(settings, settings.GetNumber("maxNumberOfSlot", 4, 2, 4))
    {
        OnCommand("FIRE_CARD", PlayCards);
        OnCommand("PASS_TURN", Pass);
        OnCommand("SORT_CARD", SortHand);
    }

    // Ten bets cover every loss, even that of a player who has played no card and holds many twos and bombs.
    protected override long InitialReservedGold => 10 * Settings.Bet;

    // ---- the match

    protected override void Deal()
    {
        players = [.. PlayingSeats];
        Card[] deck = ArrangeDeckForTests(Card.CreateShuffledDeck(Random));
        // The index is -1 if the last winner is not in this match. Match then gets null, so the
        // holder of the lowest card opens and must play that card.
        int winner = Array.FindIndex(players, seat => seat.Player == lastWinner);
        match = new(players.Select((_, i) => deck.Skip(13 * i).Take(13)), winner < 0 ? null : winner);
        strategies = [.. match.Hands.Select(hand => new BotStrategy(hand.Cards))];
        BroadcastMatchStart();
        // A white win is already known here, but it also waits until the deal has been shown.
        MatchTimers.After(DealSeconds, ContinueMatch);
    }

    private void ContinueMatch()
    {
        if (match.Winner < 0)
        {
            GiveTurn(players[match.CurrentPlayer], "turn");
        }
        else
        {
            EndTurns();
            // This query runs when the sorted list is built, so all amounts are computed before
            // PayResults is called.
            IEnumerable<SeatResult> results = players.Select((seat, i) => new SeatResult(seat, GradeOf(i), GoldWonBy(i)));
            Gold.PayResults([.. results.OrderBy(static result => result.Grade)]);
            MatchTimers.After(match.WhiteWinner < 0 ? ShowLastPlaySeconds : 0, ShowHands);
        }
    }

    protected override void MakeMoveFor(Seat seat)
    {
        int player = match.CurrentPlayer;
        bool isLate = !seat.IsPlayedByBot; // a person who misses a turn passes or plays their lowest card
        if (isLate && match.CanPass(player))
        {
            Pass(player);
        }
        else if (isLate)
        {
            // Passing is impossible only when opening a trick, where any single card is valid. The
            // hand is sorted, so its first card is also the required one if this player must open
            // with the lowest card.
            Play(player, [match.Hands[player].Cards[0]]);
        }
        else if (strategies[player].SelectCombo(match) is { } combo)
        {
            Play(player, combo.Cards);
        }
        else
        {
            Pass(player);
        }
    }

    // Bots make simple moves quickly. They take longer to play a two or a bomb, to pass although they could play, and after a bomb.
    protected override double GetThinkSeconds(Seat seat)
    {
        double randomness = Random.NextDouble();
        // Squaring the random number makes long waits rarer. With randomness 0.5 and difficulty 2,
        // the extra time is 2 * 0.475 = 0.95 seconds and the total 1.85, or 2.65 after a bomb.
        double extraSeconds = strategies[match.CurrentPlayer].GetDifficulty(match) * (0.25 + 0.9 * randomness * randomness);
        return 0.7 + 0.4 * randomness + extraSeconds + (match.TopCombo is { IsBomb: true } ? 0.8 : 0);
    }

    /// <summary>
    /// Does not check the cards: callers must pass a combo that is allowed now.
    /// </summary>
    private void Play(int player, IReadOnlyCollection<Card> cards)
    {
        // Must be read before match.Play, which makes this player the owner of the top combo.
        Seat? beatenSeat = match.TopCombo == null ? null : players[match.TopComboPlayer];
        Combo combo = match.Play(player, cards);
        Broadcast("MOVE", message => message.WriteMove(GetCodes(combo.Cards), players[player].Slot));
        if (combo.IsBomb)
        {
            Announce(player, combo switch
            {
                { Kind: ComboKind.FourOfAKind } => "quad_pair",
                { Count: 6 } => "3_sequence_pair",
                _ => "4_sequence_pair",
            });
            // A bomb that opens a trick has beaten nobody, so there is no chat about it.
            if (beatenSeat != null)
            {
                ChatAsBot(players[player], "Chặt nè!", "Chờ mãi mới có dịp!", "Xin lỗi nha!");
                ChatAsBot(beatenSeat, "Trời ơi!", "Đau quá!", "Ác ghê!");
            }
        }

        ContinueMatch();
    }

    private void Pass(int player)
    {
        match.Pass(player);
        // Match clears the top combo when the turn returns to its owner. Only a pass can cause
        // this: after a play, the player just beaten has not passed and still gets a turn.
        if (match.TopCombo == null)
        {
            Broadcast("CLEAR_CARDS");
        }

        ContinueMatch();
    }

    // ---- end of the match

    private void ShowHands()
    {
        if (match.WhiteWinner >= 0)
        {
            Announce(match.Winner, "white_win");
        }
        else if (match.IsWonWithThreeOfSpades)
        {
            Announce(match.Winner, "finish_by_3_of_spade_success");
        }

        for (int player = 0; player < players.Length; player++)
        {
            // The two cases exclude each other, since a player who has played nothing still holds
            // all thirteen cards. Both are false for everyone after a white win.
            if (match.HasLostWithoutPlaying(player))
            {
                Announce(player, "freeze");
            }
            else if (match.IsLeftWithThreeOfSpades(player))
            {
                Announce(player, "finish_by_3_of_spade_fail");
            }

            List<Card> remainingCards = match.Hands[player].Cards;
            // Only a winner who has played every card is skipped; a white winner still shows a
            // full hand.
            if (remainingCards.Count > 0)
            {
                Broadcast("SHOW_PLAYER_CARD", message => message.WriteByte(players[player].Slot).WriteByteList(GetCodes(remainingCards)));
            }
        }

        ChatAsBot(players[match.Winner], "Hên quá!", "Ván nữa nha!", "Bài đẹp ghê!", "Cảm ơn cả nhà!");
        // Read by the next Deal to decide who opens.
        lastWinner = players[match.Winner].Player;
        EndMatch();
    }

    /// <summary>
    /// Adds up the results against each opponent, each limited separately. At a bet of 100, 13
    /// tenths are 1300 / 10 = 130 gold. The cast to long comes first so that the product cannot
    /// overflow an int.
    /// </summary>
    private long GoldWonBy(int player) => players
        .Select((other, i) =>
            Gold.LimitToRisk(players[player], other, (long)match.GetNetWinInTenthsOfBet(player, i) * Settings.Bet / 10))
        .Sum();

    // Clients show grade 1 as a win, 4 as a loss, and any other grade as a draw.
    private int GradeOf(int player)
    {
        if (player == match.Winner)
        {
            return 1;
        }

        // A player who did not win can still avoid a loss: someone who owes 5 tenths for cards but
        // earned 6 by bombing a red two ends at +1 and gets grade 2.
        return GoldWonBy(player) < 0 ? 4 : 2;
    }

    private void Announce(int player, string eventName) => BroadcastPlayerAttribute(players[player], eventName);

    // ---- requests

    private void PlayCards(Seat seat, IncomingMessage request)
    {
        Card[] cards = [.. request.ReadByteList().Select(code => new Card(code))];
        int player = RequireTurn(seat);
        // Match.Play does not validate, so ownership, duplicates and strength must be checked
        // here, before anything changes.
        if (match.GetPlayError(player, cards) is { } error)
        {
            throw new RefusedException(error);
        }

        seat.Session!.Reply("FIRE_CARD");
        Play(player, cards);
    }

    private void Pass(Seat seat, IncomingMessage request)
    {
        int player = RequireTurn(seat);
        if (!match.CanPass(player))
        {
            throw new RefusedException("Bạn mở vòng mới, hãy đánh bài.");
        }

        seat.Session!.Reply("PASS_TURN");
        Pass(player);
    }

    /// <summary>
    /// Turns a seat into its player index, and refuses the request if the seat does not have the
    /// turn.
    /// </summary>
    private int RequireTurn(Seat seat) => seat.State == "turn"
        ? Array.IndexOf(players, seat)
        : throw new RefusedException(GetTurnError(seat));

    /// <summary>
    /// Needs no turn and changes nothing: Match keeps each hand sorted, so this only sends the
    /// cards back in that order to the player who asked.
    /// </summary>
    private void SortHand(Seat seat, IncomingMessage request)
    {
        seat.Session!.Reply("SORT_CARD");
        seat.Session.SendEvent("SET_CARDS", message => message.WriteByte(seat.Slot).WriteByte(1).WriteByte(-1)
            .WriteByteList(GetCodes(match.Hands[Array.IndexOf(players, seat)].Cards)));
    }

    /// <summary>
    /// Returns a copy, so that callers cannot change the hand in Match, and an empty array for a
    /// seat outside the match.
    /// </summary>
    protected override Card[] HandOf(Seat seat) =>
        Array.IndexOf(players, seat) is >= 0 and int player ? [.. match.Hands[player].Cards] : [];

    // ---- messages

    protected override void SendAdditionalTableData(Session session)
    {
        // A player who has passed can have the turn again: four consecutive pairs can still beat a two.
        foreach (Seat seat in players.Where((seat, player) => seat is { IsPlaying: true, HasTurn: false } && match.Hands[player].HasPassed))
        {
            BroadcastPlayerAttribute(seat, "pass_turn", recipients: [session]);
        }
    }

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int TableSlot = -1, HandCardGroup = 1, FaceUp = -1;
        // The number of card groups comes first: one for each player, and one more if a combo lies
        // on the table.
        message.WriteByte(players.Length + (match.TopCombo == null ? 0 : 1));
        for (int player = 0; player < players.Length; player++)
        {
            List<Card> hand = match.Hands[player].Cards;
            message.WriteByte(players[player].Slot).WriteByte(1).WriteByte(HandCardGroup);
            // Only the viewer's own cards are written out. For the others, and for all hands if
            // the viewer is null, clients get just the number of cards.
            if (players[player] == viewer)
            {
                message.WriteByte(FaceUp).WriteByteList(GetCodes(hand));
            }
            else
            {
                message.WriteByte(hand.Count);
            }
        }

        if (match.TopCombo != null)
        {
            message.WriteByte(TableSlot).WriteByte(1).WriteByte(HandCardGroup).WriteByte(FaceUp)
                .WriteByteList(GetCodes(match.TopCombo.Cards));
        }
    }
}
