using Korval.Net;

namespace Korval.Practice.TienLen;

/// <summary>A table for two or four at which Tien Len is played.</summary>
public sealed class TienLenTable : CardTable
{
    public static readonly CardGame Info = new("1", "Tiến Lên Miền Nam", 4, 5, static order => new TienLenTable(order));

    private const double DealSeconds = 1.2; // until the last card lies open in the hand
    private const double ShowSeconds = 0.9; // for the last play, before the other hands are opened

    private Match match = null!; // from the first deal on
    private Seat[] players = [];
    private Player[] minds = [];
    private Account? lastWinner;

    public TienLenTable(TableOrder order)
        : base(order, order.Choice("maxNumberOfSlot", 4, 2, 4))
    {
        On("FIRE_CARD", Fire);
        On("PASS_TURN", Pass);
        On("SORT_CARD", Sort);
    }

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "turn"), new(3, "wait")];

    // A hand that was never played and is full of twos and bombs comes to less.
    protected override long MostLoss => 10 * Order.Bet;

    // ---- the match

    protected override void Deal()
    {
        players = [.. Playing];
        Card[] deck = Cut(Card.Shuffled(Random));
        int winner = Array.FindIndex(players, seat => seat.Player == lastWinner);
        match = new(players.Select((_, i) => deck.Skip(13 * i).Take(13)), winner < 0 ? null : winner);
        minds = [.. match.Hands.Select(hand => new Player(hand.Cards))];
        TellStart();
        UntilMatchEnds.After(DealSeconds, GoOn);
    }

    private void GoOn()
    {
        if (match.Winner < 0)
        {
            GiveTurn(players[match.Turn], "turn");
        }
        else
        {
            SetTurn(-1, 0, _ => "wait");
            Decide([.. players.Select((seat, i) => new Result(seat, PlaceOf(i), GoldOf(i))).OrderBy(static result => result.Place)]);
            UntilMatchEnds.After(match.WhiteWinner < 0 ? ShowSeconds : 0, ShowHands);
        }
    }

    protected override void MoveFor(Seat seat)
    {
        int player = match.Turn;
        bool isLate = !IsPlayedFor(seat); // he is there and has not played: that costs him his turn
        if (isLate && match.MayPass(player))
        {
            Pass(player);
        }
        else if (isLate)
        {
            Play(player, [match.Hands[player].Cards[0]]);
        }
        else if (minds[player].Choose(match) is { } combo)
        {
            Play(player, combo.Cards);
        }
        else
        {
            Pass(player);
        }
    }

    // What is plain goes quickly. A two, a bomb or a play that is held back takes thought, and after a bomb all catch their breath.
    protected override double ThinkSeconds(Seat seat)
    {
        double mood = Random.NextDouble();
        double thought = minds[match.Turn].Effort(match) * (0.25 + 0.9 * mood * mood);
        return 0.7 + 0.4 * mood + thought + (match.Top is { IsBomb: true } ? 0.8 : 0);
    }

    private void Play(int player, IReadOnlyCollection<Card> cards)
    {
        int beaten = match.Top == null ? -1 : match.TopPlayer;
        Combo combo = match.Play(player, cards);
        Everyone("MOVE", note => WriteMove(note, Codes(combo.Cards), players[player].Slot));
        if (combo.IsBomb)
        {
            Announce(player, combo switch
            {
                { Shape: Shape.FourOfAKind } => "quad_pair",
                { Count: 6 } => "3_sequence_pair",
                _ => "4_sequence_pair",
            });
            if (beaten >= 0)
            {
                Remark(players[player], "Chặt nè!", "Chờ mãi mới có dịp!", "Xin lỗi nha!");
                Remark(players[beaten], "Trời ơi!", "Đau quá!", "Ác ghê!");
            }
        }

        GoOn();
    }

    private void Pass(int player)
    {
        match.Pass(player);
        if (match.Top == null)
        {
            Everyone("CLEAR_CARDS");
        }

        GoOn();
    }

    // ---- the end

    private void ShowHands()
    {
        if (match.WhiteWinner >= 0)
        {
            Announce(match.Winner, "white_win");
        }
        else if (match.EndsWithThree)
        {
            Announce(match.Winner, "finish_by_3_of_spade_success");
        }

        for (int player = 0; player < players.Length; player++)
        {
            if (match.IsFrozen(player))
            {
                Announce(player, "freeze");
            }
            else if (match.IsBlocked(player))
            {
                Announce(player, "finish_by_3_of_spade_fail");
            }

            if (match.Hands[player].Cards.Count > 0)
            {
                Everyone("SHOW_PLAYER_CARD", note => note.WriteByte(players[player].Slot).WriteByteList(Codes(match.Hands[player].Cards)));
            }
        }

        Remark(players[match.Winner], "Hên quá!", "Ván nữa nha!", "Bài đẹp ghê!", "Cảm ơn cả nhà!");
        lastWinner = players[match.Winner].Player;
        EndMatch();
    }

    private long GoldOf(int player) => players.Select((other, i) => Between(players[player], other, (long)match.Won(player, i) * Order.Bet / 10)).Sum();

    // Clients call the first place a win, the fourth a loss and those between a draw.
    private int PlaceOf(int player) => player == match.Winner ? 1 : GoldOf(player) < 0 ? 4 : 2;

    private void Announce(int player, string what) => TellAttribute(players[player], what);

    // ---- requests

    private void Fire(Seat seat, IncomingMessage request)
    {
        Card[] cards = [.. request.ReadByteList().Select(code => new Card(code))];
        int player = OnTurn(seat);
        if (match.Objection(player, cards) is { } objection)
        {
            throw new RefusedException(objection);
        }

        seat.Session!.Reply("FIRE_CARD");
        Play(player, cards);
    }

    private void Pass(Seat seat, IncomingMessage request)
    {
        int player = OnTurn(seat);
        if (!match.MayPass(player))
        {
            throw new RefusedException("Bạn mở vòng mới, hãy đánh bài.");
        }

        seat.Session!.Reply("PASS_TURN");
        Pass(player);
    }

    private int OnTurn(Seat seat) => seat.State == "turn" ? Array.IndexOf(players, seat) : throw new RefusedException(TooLateOrEarly(seat));

    private void Sort(Seat seat, IncomingMessage request)
    {
        seat.Session!.Reply("SORT_CARD");
        seat.Session.Push("SET_CARDS", note => note.WriteByte(seat.Slot).WriteByte(1).WriteByte(-1)
            .WriteByteList(Codes(match.Hands[Array.IndexOf(players, seat)].Cards)));
    }

    protected override Card[] HandOf(Seat seat) => Array.IndexOf(players, seat) is >= 0 and int player ? [.. match.Hands[player].Cards] : [];

    // ---- the cards on the wire

    protected override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int TheTable = -1, Row = 1, Open = -1;
        message.WriteByte(players.Length + (match.Top == null ? 0 : 1));
        for (int player = 0; player < players.Length; player++)
        {
            List<Card> hand = match.Hands[player].Cards;
            message.WriteByte(players[player].Slot).WriteByte(1).WriteByte(Row);
            if (players[player] == viewer)
            {
                message.WriteByte(Open).WriteByteList(Codes(hand));
            }
            else
            {
                message.WriteByte(hand.Count);
            }
        }

        if (match.Top != null)
        {
            message.WriteByte(TheTable).WriteByte(1).WriteByte(Row).WriteByte(Open).WriteByteList(Codes(match.Top.Cards));
        }
    }
}
