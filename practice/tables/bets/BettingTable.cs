using Korval.Net;

namespace Korval.Practice.Bets;

/// <summary>A table at which players bet in rounds. A game deals the cards and knows whose hand is best.</summary>
public abstract class BettingTable : CardTable
{
    private const double LastActIsSeen = 0.8, ChipsGoBack = 0.6;

    private Bettor[] bettors = [];
    private int round;
    private bool areShown; // the hands of all who have stayed in

    protected BettingTable(TableOrder order, int seatCount) : base(order, seatCount)
    {
        OnTurn("FOLD", betting => betting.ToCall == 0 ? "Bạn có thể xem, không cần úp." : null, _ => Fold());
        OnTurn("CHECK", betting => betting.ToCall > 0 ? "Đã có người tố, bạn hãy theo, tố hoặc úp." : null, _ => Check());
        OnTurn("CALL", betting => betting.ToCall == 0 ? "Chưa có ai tố, bạn hãy xem hoặc tố." : null, _ => Call());
        OnTurn("OPEN", betting => betting.ToCall == 0 ? "Chưa có ai tố, bạn hãy xem hoặc tố." : null, _ => Call());
        On("RAISE", (seat, request) =>
        {
            CheckTurn(seat);
            long amount = request.ReadInt();
            if (Betting.ToCall + amount <= PurseOf(seat))
            {
                amount = Math.Min(amount, Betting.MostPossible); // who is rich may lose only a part of it here
            }

            RefuseIf(Betting.Objection(amount));
            PutIn(seat, amount);
            seat.Session!.Reply("RAISE");
            Raise(amount);
        });
    }

    /// <summary>Those who play, in their order. Everything else about a match goes by the places in it.</summary>
    protected Seat[] Players { get; private set; } = [];

    protected Betting Betting { get; private set; } = null!; // from the first deal on

    protected override IReadOnlyList<TableState> States { get; } = [new(2, "checkTurn"), new(3, "callTurn"), new(4, "lastTurn"), new(5, "limitedTurn"), new(6, "wait")];

    // ---- what a game adds

    /// <summary>What a player may lose in one match: all that he has, as far as the amounts on the wire reach.</summary>
    protected virtual long MostStake => int.MaxValue / SeatCount;

    protected virtual long MostRaise => long.MaxValue;
    protected virtual int MostRaises => int.MaxValue;

    /// <summary>Rounds of bets in a match.</summary>
    protected const int Rounds = 4;

    /// <summary>Deals the first cards and takes what is paid before them, with <see cref="Post"/>.</summary>
    protected abstract void Begin();

    /// <summary>Deals what comes before a further round (1 to 3), and says how long that takes.</summary>
    protected abstract double DealMore(int round);

    protected abstract int FirstToSpeak(int round);
    protected abstract double DealSeconds { get; }

    /// <summary>The chance of a hand against so many others, as its owner sees it.</summary>
    protected abstract (double Chance, int Others) Judge(int player);

    protected abstract HandRank RankOf(int player);

    /// <summary>Opens the hands of those who are still in, and says how long clients take to show who has won.</summary>
    protected abstract double ShowHands(HandRank[] hands);

    /// <summary>A player's cards as he sees them himself, or as the others do.</summary>
    protected abstract IEnumerable<int> CardsOf(int player, bool open);

    /// <summary>Cards that belong to all.</summary>
    protected virtual IReadOnlyList<Card> Board => [];

    protected virtual void WriteMarks(OutgoingRequest message) { }

    // ---- the match

    protected sealed override void Deal()
    {
        (round, areShown) = (0, false);
        Players = [.. Playing];
        Betting = new(Players.Select(seat => Math.Min(PurseOf(seat), MostStake)), Order.Bet) { MostRaise = MostRaise, MostRaises = MostRaises };
        bettors = [.. Players.Select(_ => new Bettor(Random))];
        Begin();
        TellStart();
        UntilMatchEnds.After(DealSeconds, BeginRound);
    }

    protected void Post(int player, long amount) => Take(Players[player], Betting.Post(player, amount));

    private void BeginRound()
    {
        Betting.BeginRound(FirstToSpeak(round), isLast: round == Rounds - 1);
        GoOn(pause: 0);
    }

    private void GoOn(double pause = LastActIsSeen)
    {
        if (Betting.Turn >= 0)
        {
            Seat next = Players[Betting.Turn];
            Betting.Limit(PurseOf(next));
            GiveTurn(next, StateNow());
            return;
        }

        SetTurn(-1, 0, static _ => "wait");
        UntilMatchEnds.After(pause, EndRound);
    }

    private string StateNow() => Betting switch
    {
        { ToCall: 0 } => "checkTurn",
        { MayRaise: true } => "callTurn",
        { IsLastWord: true } => "lastTurn",
        _ => "limitedTurn",
    };

    private void EndRound()
    {
        (int player, long back) = Betting.TakeBack();
        if (back > 0)
        {
            Pay(Players[player], back);
            TellBet(player, "back");
        }

        UntilMatchEnds.After(back > 0 ? ChipsGoBack : 0, () =>
        {
            Betting.Gather();
            if (Betting.IsDecided || ++round == Rounds)
            {
                End();
            }
            else
            {
                UntilMatchEnds.After(DealMore(round), BeginRound);
            }
        });
    }

    private void End()
    {
        const double PotFlies = 2;
        HandRank[] hands = [.. Players.Select((_, player) => Betting.IsDecided || Betting.Stakes[player].HasFolded ? default : RankOf(player))];
        areShown = !Betting.IsDecided;
        double seconds = areShown ? ShowHands(hands) : PotFlies;
        long[] shares = Betting.Divide(hands);
        Everyone("DIVIDE_CHIP", note =>
        {
            note.WriteByte(Players.Length);
            for (int player = 0; player < Players.Length; player++)
            {
                note.WriteByte(Players[player].Slot).WriteInt((int)Betting.Stakes[player].Paid).WriteInt((int)shares[player]);
            }

            note.WriteInt((int)Betting.Pot);
        });

        int winner = Array.IndexOf(shares, shares.Max());
        bool isDraw = !Betting.IsDecided && hands.Count(hand => hand == hands.Max()) > 1;
        Decide(
        [
            .. Players.Select((seat, player) => (seat, Betting.Stakes[player].Paid, Won: shares[player] - Betting.Stakes[player].Paid))
                .Where(static player => player.Paid > 0)
                .Select(player => new Result(player.seat, GradeOf(player.Won, isDraw), player.Won)),
        ]);
        UntilMatchEnds.After(seconds, () =>
        {
            Remark(Players[winner], "Hên quá!", "Cảm ơn cả nhà!", "Ván nữa nha!", Betting.IsDecided ? "Không ai theo à?" : "Bài đẹp ghê!");
            EndMatch();
        });
    }

    /// <summary>What clients call a result: 1 is a win, 10 a draw, anything else a loss.</summary>
    private static int GradeOf(long won, bool isDraw) => won < 0 ? 4 : won == 0 || isDraw ? 10 : 1;

    // ---- turns

    private void OnTurn(string command, Func<Betting, string?> objection, Action<Seat> act) => On(command, (seat, _) =>
    {
        CheckTurn(seat);
        RefuseIf(objection(Betting));
        if (command is "CALL" or "OPEN")
        {
            PutIn(seat);
        }

        seat.Session!.Reply(command);
        act(seat);
    });

    private void CheckTurn(Seat seat)
    {
        RefuseIf(seat.HasTurn ? null : TooLateOrEarly(seat));
        Betting.Limit(PurseOf(seat));
    }

    // Whoever has nothing left goes on with what lies there.
    private void PutIn(Seat seat, long raise = 0)
    {
        if (Betting.CostOf(raise) is > 0 and long gold)
        {
            Take(seat, gold);
        }
    }

    protected override bool HasFolded(Seat seat) => Betting.Stakes[Array.IndexOf(Players, seat)].HasFolded;

    private static void RefuseIf(string? objection)
    {
        if (objection != null)
        {
            throw new RefusedException(objection);
        }
    }

    // Who is late or gone risks nothing more.
    protected override void MoveFor(Seat seat)
    {
        int player = Betting.Turn;
        (double chance, int others) = seat.IsBot ? Judge(player) : (0, 1);
        long? raise = seat.IsBot ? bettors[player].Choose(Betting, chance, others) : Betting.CostOf() > 0 ? null : 0;
        if (raise is not { } amount)
        {
            Fold();
        }
        else if (amount == 0 && Betting.ToCall == 0)
        {
            Check();
        }
        else
        {
            PutIn(seat, amount);
            if (amount == 0)
            {
                Call();
            }
            else
            {
                Raise(amount);
            }
        }
    }

    // Large bets take thought; when no person is in the match any more it hurries.
    protected override double ThinkSeconds(Seat seat)
    {
        double mood = Random.NextDouble(), price = (double)Betting.CostOf() / Betting.Pot;
        bool isWatched = Players.Where((other, player) => other.Session != null && !Betting.Stakes[player].HasFolded).Any();
        return (0.6 + 0.5 * mood + 2.5 * price * mood) * (isWatched ? 1 : 0.6);
    }

    // ---- acts, whoever does them; the money has moved already

    private void Fold()
    {
        int player = Betting.Turn;
        Betting.Fold();
        Hold(Players[player], 0);
        Everyone("FOLD", note => note.WriteByte(Players[player].Slot));
        GoOn();
    }

    private void Check()
    {
        int player = Betting.Turn;
        Betting.Call();
        Everyone("CHECK", note => note.WriteByte(Players[player].Slot));
        GoOn();
    }

    private void Call()
    {
        int player = Betting.Turn;
        Betting.Call();
        TellBet(player, "call");
        GoOn();
    }

    private void Raise(long amount)
    {
        int player = Betting.Turn;
        Betting.Raise(amount);
        HoldCalls();
        TellBet(player, "raise");
        if (amount > Betting.Pot / 3)
        {
            Remark(Players[player], "Tố nè!", "Theo không?", "Ai dám theo?");
        }

        GoOn();
    }

    // Whoever is still in may not carry away what he now has to match: he would see the cards for nothing.
    private void HoldCalls()
    {
        foreach ((Seat seat, Stake stake) in Players.Zip(Betting.Stakes).Where(static player => !player.Second.HasFolded))
        {
            Hold(seat, Math.Min(stake.Left, Betting.Highest - stake.Paid));
        }
    }

    private void TellBet(int player, string type) => Everyone("RAISE", note => note
        .WriteByte(Players[player].Slot).WriteAsciiString(type).WriteInt((int)Betting.Stakes[player].Paid).WriteInt((int)Betting.Stakes[player].Gathered));

    // ---- the whole match

    protected sealed override void WriteBoard(OutgoingRequest message, Seat? viewer)
    {
        const int TheTable = -1, Hand = 1, Open = -1;
        message.WriteInt(Order.Bet).WriteByte(Players.Length + (Board.Count > 0 ? 1 : 0));
        for (int player = 0; player < Players.Length; player++)
        {
            Stake stake = Betting.Stakes[player];
            int[] cards = stake.HasFolded ? [] : [.. CardsOf(player, open: areShown || Players[player] == viewer)];
            message.WriteByte(Players[player].Slot).WriteByte(1).WriteByte(Hand).WriteByte(Open).WriteByteList(cards)
                .WriteInt((int)stake.Stack).WriteInt((int)stake.Paid).WriteInt((int)stake.Gathered);
        }

        if (Board.Count > 0)
        {
            message.WriteByte(TheTable).WriteByte(1).WriteByte(Hand).WriteByte(Open).WriteByteList(Codes(Board));
        }

        WriteMarks(message);
    }
}
