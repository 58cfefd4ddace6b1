/*
 * Runs a match of Phỏm on top of a Match object, which holds the rules and the hands, while the
 * table handles requests, turns, messages and Gold. A client command first reaches a handler that
 * checks the step and the cards and replies. The handler then calls the private method for the
 * move, which changes the match, tells the clients and ends in ContinueMatch. ContinueMatch gives
 * the next turn or pays the results and schedules ShowHands. Automatic moves enter through
 * MakeMoveFor and use the same private methods without those checks. Deal has to set the shared
 * players and match before any of this can run.
 */
using Korval.Net;

namespace Korval.Practice.Phom;

/// <summary>A table for Phỏm with four seats.</summary>
public sealed class PhomTable : CardTable
{
    /// <summary>
    /// ContinueMatch passes the names "take", "eat", "remove" and "drop" to GiveTurn, so a renamed
    /// state must change there too.
    /// </summary>
    public static readonly CardGame Info = new("0", "Phỏm", 4, 3, static settings => new PhomTable(settings))
    {
        States = [new(2, "take"), new(3, "eat"), new(4, "remove", 1), new(5, "drop"), new(6, "wait")],
        PauseSeconds = 7, // clients show the revealed hands before they show the payments
    };

    private const double DealSeconds = 1.2; // clients need this time to show the dealt cards
    private const double ShowLastActionSeconds = 0.9; // clients show the last discard before the hands are revealed
    /// <summary>
    /// The longer time also applies to laying melds and adding cards, not only to discards.
    /// </summary>
    private const int TakeCardSeconds = 12, DiscardSeconds = 20;
    /// <summary>
    /// The group numbers label the cards both in MOVE events and in WriteBoard, so both must use
    /// the same ones.
    /// </summary>
    private const int DeckSlot = -1, HandCardGroup = 1, MeldCardGroup = 2, DiscardCardGroup = 4;

    private Match match = null!; // set when the first match begins
    /// <summary>
    /// An index in this array is the player number that Match uses. It is not the seat's slot,
    /// which is what clients receive.
    /// </summary>
    private Seat[] players = [];
    /// <summary>
    /// Kept as an account rather than a seat, so Deal can look for the same person among the new
    /// players.
    /// </summary>
    private Account? lastWinner;

    public PhomTable(TableSettings settings) : base(settings, 4)
    {
        // Draw, Eat and Discard each have two overloads. The ones registered here take the seat
        // and the request, and they call the others after their checks.
        OnCommand("TAKE", Draw);
        OnCommand("EAT", Eat);
        OnCommand("REMOVE", Discard);
        OnCommand("DROP_AVAILABLE_BAND", LayMeldsOrStopAddingCards);
        OnCommand("DROP_BAND", LaySelectedCards);
        OnCommand("SEND_CARD", AddSelectedCardsToMelds);
    }

    // The highest loss: the winner has a full hand and has eaten three of the player's cards, one of them in the last round.
    protected override long InitialReservedGold => (Match.FullHandCostInBets + 1 + 2 + Match.LastDiscardCostInBets) * Settings.Bet;

    // ---- the match

    protected override void Deal()
    {
        players = [.. PlayingSeats];
        // The index is -1 if the last winner is not among the players or there is none yet. A
        // random player is then passed to the match instead.
        int winner = Array.FindIndex(players, seat => seat.Player == lastWinner);
        Card[] deck = ArrangeDeckForTests(Card.CreateShuffledDeck(Random));
        match = new(deck, players.Length, winner < 0 ? Random.Next(players.Length) : winner);
        BroadcastMatchStart();
        MatchTimers.After(DealSeconds, ContinueMatch);
    }

    /// <summary>
    /// Must run after every change to the match; without it, nobody would get the next turn and a
    /// finished match would not be paid.
    /// </summary>
    private void ContinueMatch()
    {
        if (match.IsOver)
        {
            EndTurns();
            // Gold is paid as soon as the match is over, before the hands are revealed.
            Gold.PayResults(
            [
                .. match.GetResults().Select(result =>
                    new SeatResult(players[result.Player], (int)result.Grade, GoldWonBy(result.Player))),
            ]);
            MatchTimers.After(ShowLastActionSeconds, ShowHands);
            return;
        }

        // "eat" means that the player may eat, not that they must: drawing is still accepted in
        // that state.
        string state = match.Step switch
        {
            TurnStep.TakeCard => match.EdibleCard == null ? "take" : "eat",
            TurnStep.LayMelds => "drop",
            _ => "remove",
        };
        GiveTurn(players[match.CurrentPlayer], state, seconds: match.Step == TurnStep.TakeCard ? TakeCardSeconds : DiscardSeconds);
    }

    /// <summary>
    /// Also covers seats that no bot plays. Those never eat here, but draw instead; their discard
    /// is selected like a bot's.
    /// </summary>
    protected override void MakeMoveFor(Seat seat)
    {
        switch (match.Step)
        {
            case TurnStep.TakeCard when seat.IsPlayedByBot && BotStrategy.WantsToEat(match):
                Eat();
                break;
            case TurnStep.TakeCard:
                Draw();
                break;
            case TurnStep.LayMelds when match.Hands[match.CurrentPlayer].BestSplit.Melds is { Count: > 0 } melds:
                LayMelds(melds);
                break;
            case TurnStep.LayMelds:
                // Adds one card per call, and ContinueMatch then gives a new turn for the next
                // one. First throws if no card fits, so this relies on the match leaving the step
                // when neither a meld nor a fitting card is left.
                AddCardToMeld(match.Hands[match.CurrentPlayer].Cards.First(card => match.FindMeldOwnerFor(card) >= 0));
                break;
            default:
                Discard(BotStrategy.SelectDiscard(match));
                break;
        }
    }

    // Bots take longer for discards than for other moves, most of all towards the end of the match.
    protected override double GetThinkSeconds(Seat seat)
    {
        double randomness = Random.NextDouble();
        if (match.Step != TurnStep.Discard)
        {
            return 0.7 + 0.3 * randomness;
        }

        // Squaring the random number makes short times more frequent. With three discards the
        // range is 0.9 to 2.3 seconds, but a random number of 0.5 gives only 0.9 + 1.4 * 0.25 =
        // 1.25.
        int discardCount = match.Hands[match.CurrentPlayer].Discards.Count;
        return 0.9 + (0.8 + 0.2 * discardCount) * randomness * randomness;
    }

    // If the player takes no card from the deck, the client requests one shortly before the time is up. The request can arrive after the
    // server has already taken the card for them.
    protected override bool IsSentAutomatically(string command, double remainingSeconds) =>
        command == "TAKE" && (remainingSeconds < 1.6 || match.Step != TurnStep.TakeCard);

    private void Draw()
    {
        // Read before the move, because the match may name another current player afterwards. The
        // other move methods do the same.
        int player = match.CurrentPlayer;
        Card card = match.Draw();
        // The position among the sorted cards still in the hand, the same order in which
        // WriteBoard sends them to the owner. If the hand is now 3, 5, 9 and the 5 was drawn, the
        // index is 1.
        int index = match.Hands[player].BestSplit.SortedCards.Where(match.Hands[player].Cards.Contains).ToList().IndexOf(card);
        // Loops over a copy, so a change to the list of sessions while sending cannot break the
        // loop.
        foreach (Session session in Seats.Sessions.ToArray())
        {
            bool isOwner = session == players[player].Session; // only the owner may know the card and its position
            session.SendEvent("MOVE", message =>
                message.WriteMove(isOwner ? [card.Code] : [], DeckSlot, 0, players[player].Slot, HandCardGroup, isOwner ? index : 0));
        }

        ContinueMatch();
    }

    /// <summary>
    /// Requires an edible card, which both callers check through the match or the bot's decision.
    /// </summary>
    private void Eat()
    {
        int eater = match.CurrentPlayer;
        // The player before the eater. Adding the length first avoids a negative index: with four
        // players, eater 0 gives (0 + 3) % 4 = 3.
        int giver = (eater + players.Length - 1) % players.Length;
        // Must be read before match.Eat, which can change it. The old value tells whose discard
        // moves to the giver to replace the eaten card.
        int firstToLay = match.FirstPlayerToLayMelds;
        Card card = match.Eat();
        BroadcastMove([card], giver, DiscardCardGroup, eater, MeldCardGroup);
        if (firstToLay != giver)
        {
            BroadcastMove([match.Hands[giver].Discards[^1]], firstToLay, DiscardCardGroup, giver, DiscardCardGroup);
        }

        ChatAsBot(players[eater], "Ngon!", "Cảm ơn nha!", "Đúng lá mình chờ!");
        ChatAsBot(players[giver], "Trời, lỡ tay!", "Biết vậy giữ lại!");
        ContinueMatch();
    }

    private void LayMelds(IReadOnlyList<Card[]> melds)
    {
        int player = match.CurrentPlayer;
        match.LayMelds(melds);
        BroadcastMove([.. melds.SelectMany(meld => meld)], player, HandCardGroup, player, MeldCardGroup);
        ContinueMatch();
    }

    private void AddCardToMeld(Card card)
    {
        int player = match.CurrentPlayer;
        // Looked up before the card is added. It must not be negative, or the broadcast would fail
        // on the player index; callers pass only cards that fit.
        int target = match.FindMeldOwnerFor(card);
        match.AddCardToMeld(card);
        BroadcastMove([card], player, HandCardGroup, target, MeldCardGroup);
        ContinueMatch();
    }

    private void Discard(Card card)
    {
        int player = match.CurrentPlayer;
        match.Discard(card);
        BroadcastMove([card], player, HandCardGroup, player, DiscardCardGroup);
        ContinueMatch();
    }

    /// <summary>
    /// Takes player numbers and translates them into slots. Everyone receives the card codes, so it
    /// suits only cards that lie open after the move; Draw sends its own events for that reason.
    /// </summary>
    private void BroadcastMove(Card[] cards, int fromPlayer, int fromCardGroup, int toPlayer, int toCardGroup) =>
        Broadcast("MOVE", message =>
            message.WriteMove(GetCodes(cards), players[fromPlayer].Slot, fromCardGroup, players[toPlayer].Slot, toCardGroup));

    // ---- end of the match

    private void ShowHands()
    {
        if (match.FullHandPlayer >= 0)
        {
            BroadcastPlayerAttribute(players[match.FullHandPlayer], "full_band");
        }

        for (int player = 0; player < players.Length; player++)
        {
            int[] cards = GetCodes(match.Hands[player].Cards.OrderBy(card => card.Rank));
            Broadcast("SHOW_PLAYER_CARD", message => message.WriteByte(players[player].Slot).WriteByteList(cards));
        }

        Seat winner = players[match.GetResults()[0].Player];
        // The first result is the winner's. Deal reads this account when the next match starts.
        lastWinner = winner.Player;
        ChatAsBot(winner, "Hên quá!", "Ván nữa nha!", "Bài đẹp ghê!");
        EndMatch();
    }

    /// <summary>
    /// Settles with each player separately, so the limit applies to each pair and not to the total.
    /// The cast makes the multiplication run in 64 bits.
    /// </summary>
    private long GoldWonBy(int player) => players
        .Select((other, i) => Gold.LimitToRisk(players[player], other, (long)match.GetNetWinInBets(player, i) * Settings.Bet))
        .Sum();

    // ---- requests

    private void Draw(Seat seat, IncomingMessage request)
    {
        RequireStep(seat, TurnStep.TakeCard);
        // Replies only after the checks have passed and before the move, so the reply goes out
        // ahead of the events that the move causes.
        seat.Session!.Reply("TAKE");
        Draw();
    }

    private void Eat(Seat seat, IncomingMessage request)
    {
        RequireStep(seat, TurnStep.TakeCard);
        if (match.EdibleCard == null)
        {
            throw new RefusedException("Lá này không ghép được phỏm.");
        }

        seat.Session!.Reply("EAT");
        Eat();
    }

    private void Discard(Seat seat, IncomingMessage request)
    {
        Card card = new(request.ReadByte());
        // Refusals come before any change, so a refused request leaves the match and the turn as
        // they were.
        Hand hand = RequireStep(seat, TurnStep.Discard);
        if (!hand.Cards.Contains(card))
        {
            throw new RefusedException("Bạn không có lá bài này.");
        }

        if (!match.CanDiscard(card))
        {
            throw new RefusedException("Bạn phải giữ phỏm có lá đã ăn.");
        }

        seat.Session!.Reply("REMOVE");
        Discard(card);
    }

    // If the player has no melds left to lay down, this request means that they do not want to add cards to the melds on the table.
    private void LayMeldsOrStopAddingCards(Seat seat, IncomingMessage request)
    {
        Hand hand = RequireStep(seat, TurnStep.LayMelds);
        seat.Session!.Reply("DROP_AVAILABLE_BAND");
        // Lays the melds of the best split, whatever the request contains. LaySelectedCards lets
        // the player choose instead.
        if (hand.BestSplit.Melds is { Count: > 0 } melds)
        {
            LayMelds(melds);
        }
        else
        {
            match.StopAddingCards();
            ContinueMatch();
        }
    }

    private void LaySelectedCards(Seat seat, IncomingMessage request)
    {
        Card[] selectedCards = ReadCards(request);
        RequireStep(seat, TurnStep.LayMelds);
        if (match.FindMelds(selectedCards) is not { Count: > 0 } melds)
        {
            throw new RefusedException("Bài bạn chọn chưa thành phỏm.");
        }

        seat.Session!.Reply("DROP_BAND");
        LayMelds(melds);
    }

    // Adds all selected cards that fit into melds on the table. After each card, the rest is tried again, because the meld is longer now.
    private void AddSelectedCardsToMelds(Seat seat, IncomingMessage request)
    {
        List<Card> selectedCards = [.. ReadCards(request)];
        Hand hand = RequireStep(seat, TurnStep.LayMelds);
        if (hand.HasNoMeld)
        {
            throw new RefusedException("Bạn phải hạ phỏm trước khi gửi bài.");
        }

        // Refuses before the reply if nothing fits, so the loop below adds at least one card.
        if (!selectedCards.Exists(FitsMeld))
        {
            throw new RefusedException("Bài bạn chọn không gửi được.");
        }

        seat.Session!.Reply("SEND_CARD");
        // The search restarts at the first card each time. With 5-6-7 of a suit on the table and
        // its 9 and 8 selected, the 9 fails at first, the 8 fits, and then the 9 fits too.
        while (selectedCards.FindIndex(FitsMeld) is >= 0 and int index)
        {
            AddCardToMeld(selectedCards[index]);
            selectedCards.RemoveAt(index);
        }

        bool FitsMeld(Card card) => match.FindMeldOwnerFor(card) >= 0;
    }

    /// <summary>
    /// Duplicates are dropped, so a code that is sent twice counts as one card.
    /// </summary>
    private static Card[] ReadCards(IncomingMessage request) => [.. request.ReadByteList().Distinct().Select(code => new Card(code))];

    /// <summary>
    /// Returns the hand of the current player, which is the seat's own once the check has passed.
    /// Some callers need only the exception.
    /// </summary>
    private Hand RequireStep(Seat seat, TurnStep step) => !match.IsOver && players[match.CurrentPlayer] == seat && match.Step == step
        ? match.Hands[match.CurrentPlayer]
        : throw new RefusedException(GetTurnError(seat));

    /// <summary>
    /// Empty for a seat that is not part of the current match.
    /// </summary>
    protected override Card[] HandOf(Seat seat) =>
        Array.IndexOf(players, seat) is >= 0 and int player ? [.. match.Hands[player].Cards] : [];

    // ---- messages

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer) => message.WriteList(players, (row, seat) =>
    {
        Hand hand = match.Hands[Array.IndexOf(players, seat)];
        row.WriteByte(seat.Slot).WriteByte(3).WriteByte(HandCardGroup);
        // Only the viewer's own row shows the cards in the hand; the others get a count. A null
        // viewer equals no seat, so all hands stay hidden.
        if (seat == viewer)
        {
            WriteFaceUpCards(row, hand.BestSplit.SortedCards.Where(hand.Cards.Contains));
        }
        else
        {
            row.WriteByte(hand.Cards.Count);
        }

        // Eaten cards belong to this group even before they are laid down, because Eat moves them
        // there on the clients.
        WriteFaceUpCards(row.WriteByte(MeldCardGroup), [.. hand.Melds.SelectMany(meld => meld), .. hand.EatenCards]);
        WriteFaceUpCards(row.WriteByte(DiscardCardGroup), hand.Discards);
    });

    /// <summary>
    /// The -1 stands where a hidden hand has its card count, and the codes follow it.
    /// </summary>
    private static void WriteFaceUpCards(OutgoingRequest row, IEnumerable<Card> cards) => row.WriteByte(-1).WriteByteList(GetCodes(cards));
}
