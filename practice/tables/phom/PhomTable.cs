using Korval.Net;

namespace Korval.Practice.Phom;

/// <summary>A table for four at which Phom is played.</summary>
public sealed class PhomTable : CardTable
{
    public static readonly CardGame Info = new("0", "Phỏm", 4, 3, static order => new PhomTable(order));

    private const double DealSeconds = 1.2; // until the last card lies open in the hand
    private const double ShowSeconds = 0.9; // for the last discard, before the hands are opened
    private const int TakeSeconds = 12, DiscardSeconds = 20;
    private const int Deck = -1, InHand = 1, InMelds = 2, InDiscards = 4;

    private Match match = null!; // from the first deal on
    private Seat[] players = [];
    private Account? lastWinner;

    public PhomTable(TableOrder order) : base(order, 4)
    {
        On("TAKE", Take);
        On("EAT", Eat);
        On("REMOVE", Discard);
        On("DROP_AVAILABLE_BAND", LayAll);
        On("DROP_BAND", LayChosen);
        On("SEND_CARD", Send);
    }

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "take"), new(3, "eat"), new(4, "remove", 1), new(5, "drop"), new(6, "wait")];

    // Somebody has all in melds and has eaten three of his cards, one of them in the last round.
    protected override long MostLoss => (Match.FullPays + 1 + 2 + Match.LastCardPays) * Order.Bet;

    // Clients look at the open hands before they pay out.
    protected override double RestSeconds => 7;

    // ---- the match

    protected override void Deal()
    {
        players = [.. Playing];
        int winner = Array.FindIndex(players, seat => seat.Player == lastWinner);
        match = new(Cut(Card.Shuffled(Random)), players.Length, winner < 0 ? Random.Next(players.Length) : winner);
        TellStart();
        UntilMatchEnds.After(DealSeconds, GoOn);
    }

    private void GoOn()
    {
        if (match.IsOver)
        {
            SetTurn(-1, 0, _ => "wait");
            Decide([.. match.Result().Select(place => new Result(players[place.Player], (int)place.Grade, GoldOf(place.Player)))]);
            UntilMatchEnds.After(ShowSeconds, ShowHands);
            return;
        }

        string state = match.Step switch { Step.Take => match.Edible == null ? "take" : "eat", Step.Lay => "drop", _ => "remove" };
        GiveTurn(players[match.Turn], state, seconds: match.Step == Step.Take ? TakeSeconds : DiscardSeconds);
    }

    protected override void MoveFor(Seat seat)
    {
        switch (match.Step)
        {
            case Step.Take when IsPlayedFor(seat) && Player.WantsToEat(match):
                Eat();
                break;
            case Step.Take:
                Draw();
                break;
            case Step.Lay when match.Hands[match.Turn].Best.Melds is { Count: > 0 } melds:
                Lay(melds);
                break;
            case Step.Lay:
                Send(match.Hands[match.Turn].Cards.First(card => match.TargetOf(card) >= 0));
                break;
            default:
                Discard(Player.ChooseDiscard(match));
                break;
        }
    }

    // Drawing is nothing to think about; a discard is, and more so near the end.
    protected override double ThinkSeconds(Seat seat)
    {
        double mood = Random.NextDouble();
        return match.Step == Step.Discard ? 0.9 + (0.8 + 0.2 * match.Hands[match.Turn].Discards.Count) * mood * mood : 0.7 + 0.3 * mood;
    }

    // It can also come when the house has drawn already.
    protected override bool SendsItself(string command, double secondsLeft) => command == "TAKE" && (secondsLeft < 1.6 || match.Step != Step.Take);

    private void Draw()
    {
        int player = match.Turn;
        Card card = match.Draw();
        int place = match.Hands[player].Best.InOrder.Where(match.Hands[player].Cards.Contains).ToList().IndexOf(card);
        foreach (Session session in Sessions.ToArray())
        {
            bool isOwn = session == players[player].Session; // where it lies in his hand is nobody else's business
            session.Push("MOVE", note => WriteMove(note, isOwn ? [card.Code] : [], Deck, 0, players[player].Slot, InHand, isOwn ? place : 0));
        }

        GoOn();
    }

    private void Eat()
    {
        int eater = match.Turn, giver = (eater + players.Length - 1) % players.Length, first = match.FirstToLay;
        Card card = match.Eat();
        TellMove([card], giver, InDiscards, eater, InMelds);
        if (first != giver)
        {
            TellMove([match.Hands[giver].Discards[^1]], first, InDiscards, giver, InDiscards);
        }

        Remark(players[eater], "Ngon!", "Cảm ơn nha!", "Đúng lá mình chờ!");
        Remark(players[giver], "Trời, lỡ tay!", "Biết vậy giữ lại!");
        GoOn();
    }

    private void Lay(IReadOnlyList<Card[]> melds)
    {
        int player = match.Turn;
        match.Lay(melds);
        TellMove([.. melds.SelectMany(meld => meld)], player, InHand, player, InMelds);
        GoOn();
    }

    private void Send(Card card)
    {
        int player = match.Turn, target = match.TargetOf(card);
        match.Send(card);
        TellMove([card], player, InHand, target, InMelds);
        GoOn();
    }

    private void Discard(Card card)
    {
        int player = match.Turn;
        match.Discard(card);
        TellMove([card], player, InHand, player, InDiscards);
        GoOn();
    }

    private void TellMove(Card[] cards, int from, int fromLine, int to, int toLine) =>
        Everyone("MOVE", note => WriteMove(note, Codes(cards), players[from].Slot, fromLine, players[to].Slot, toLine));

    // ---- the end

    private void ShowHands()
    {
        if (match.FullHand >= 0)
        {
            TellAttribute(players[match.FullHand], "full_band");
        }

        for (int player = 0; player < players.Length; player++)
        {
            Everyone("SHOW_PLAYER_CARD", note => note.WriteByte(players[player].Slot).WriteByteList(Codes(match.Hands[player].Cards.OrderBy(card => card.Rank))));
        }

        Seat winner = players[match.Result()[0].Player];
        lastWinner = winner.Player;
        Remark(winner, "Hên quá!", "Ván nữa nha!", "Bài đẹp ghê!");
        EndMatch();
    }

    private long GoldOf(int player) => players.Select((other, i) => Between(players[player], other, (long)match.Won(player, i) * Order.Bet)).Sum();

    // ---- requests

    private void Take(Seat seat, IncomingMessage request)
    {
        Expect(seat, Step.Take);
        seat.Session!.Reply("TAKE");
        Draw();
    }

    private void Eat(Seat seat, IncomingMessage request)
    {
        Expect(seat, Step.Take);
        if (match.Edible == null)
        {
            throw new RefusedException("Lá này không ghép được phỏm.");
        }

        seat.Session!.Reply("EAT");
        Eat();
    }

    private void Discard(Seat seat, IncomingMessage request)
    {
        Card card = new(request.ReadByte());
        Hand hand = Expect(seat, Step.Discard);
        if (!hand.Cards.Contains(card))
        {
            throw new RefusedException("Bạn không có lá bài này.");
        }

        if (!match.MayDiscard(card))
        {
            throw new RefusedException("Bạn phải giữ phỏm có lá đã ăn.");
        }

        seat.Session!.Reply("REMOVE");
        Discard(card);
    }

    // With nothing left to lay down it says that he does not want to send any more.
    private void LayAll(Seat seat, IncomingMessage request)
    {
        Hand hand = Expect(seat, Step.Lay);
        seat.Session!.Reply("DROP_AVAILABLE_BAND");
        if (hand.Best.Melds is { Count: > 0 } melds)
        {
            Lay(melds);
        }
        else
        {
            match.StopSending();
            GoOn();
        }
    }

    private void LayChosen(Seat seat, IncomingMessage request)
    {
        Card[] chosen = Read(request);
        Expect(seat, Step.Lay);
        if (match.MeldsOf(chosen) is not { Count: > 0 } melds)
        {
            throw new RefusedException("Bài bạn chọn chưa thành phỏm.");
        }

        seat.Session!.Reply("DROP_BAND");
        Lay(melds);
    }

    // Those that fit go, one after the other: the first can make room for the next.
    private void Send(Seat seat, IncomingMessage request)
    {
        List<Card> chosen = [.. Read(request)];
        Hand hand = Expect(seat, Step.Lay);
        if (hand.IsEmptyHanded)
        {
            throw new RefusedException("Bạn phải hạ phỏm trước khi gửi bài.");
        }

        if (!chosen.Exists(CanBeSent))
        {
            throw new RefusedException("Bài bạn chọn không gửi được.");
        }

        seat.Session!.Reply("SEND_CARD");
        while (chosen.FindIndex(CanBeSent) is >= 0 and int next)
        {
            Send(chosen[next]);
            chosen.RemoveAt(next);
        }

        bool CanBeSent(Card card) => match.TargetOf(card) >= 0;
    }

    private static Card[] Read(IncomingMessage request) => [.. request.ReadByteList().Distinct().Select(code => new Card(code))];

    private Hand Expect(Seat seat, Step step) => !match.IsOver && players[match.Turn] == seat && match.Step == step
        ? match.Hands[match.Turn]
        : throw new RefusedException(TooLateOrEarly(seat));

    protected override Card[] HandOf(Seat seat) => Array.IndexOf(players, seat) is >= 0 and int player ? [.. match.Hands[player].Cards] : [];

    // ---- the cards on the wire

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer) => message.WriteList(players, (row, seat) =>
    {
        Hand hand = match.Hands[Array.IndexOf(players, seat)];
        row.WriteByte(seat.Slot).WriteByte(3).WriteByte(InHand);
        if (seat == viewer)
        {
            WriteOpen(row, hand.Best.InOrder.Where(hand.Cards.Contains));
        }
        else
        {
            row.WriteByte(hand.Cards.Count);
        }

        WriteOpen(row.WriteByte(InMelds), [.. hand.Melds.SelectMany(meld => meld), .. hand.Eaten]);
        WriteOpen(row.WriteByte(InDiscards), hand.Discards);
    });

    private static void WriteOpen(OutgoingRequest row, IEnumerable<Card> cards) => row.WriteByte(-1).WriteByteList(Codes(cards));
}
