using Korval.Net;

namespace Korval.Practice.XocDia;

/// <summary>What players ask for: bets on the gates, the gates themselves, and bets between two.</summary>
public sealed partial class XocDiaTable
{
    private const int MostSideBet = 20;

    /// <summary>Side bets that wait for an answer, by who made them and to whom.</summary>
    private readonly Dictionary<(Seat From, Seat To), (int Units, int Gate)> offers = [];

    private void Bet(Seat seat, IncomingMessage request)
    {
        int units = request.ReadShort(), gate = request.ReadByte();
        CheckBetting(seat);
        if (units < 1 || gate is < 0 or >= Match.Gates)
        {
            throw new RefusedException("Cược không hợp lệ.");
        }

        long gold = (long)units * Order.Bet;
        CheckPurse(seat, gold);
        Stake bet = new(seat.Slot, gate, gold);
        if (!Accepts(bet, Bank))
        {
            throw new RefusedException(Bank < PurseOf(Dealer) ? "Cửa này đã nhận đủ cược." : "Nhà cái không đủ Gold để nhận thêm cược ở cửa này.");
        }

        if (!LeavesRoom(seat, bet))
        {
            throw new RefusedException("Mức cược vượt quá giới hạn của bạn ở cửa này.");
        }

        seat.Session!.Reply("BET");
        Bet(seat, gate, gold);
    }

    // Nobody can win more than that, nor more than the result has room for.
    private bool Accepts(Stake bet, long bank) => Match.MostOwedFor([.. match.Stakes, bet]) <= Math.Min(bank, int.MaxValue);

    // Else whoever bets first would close all gates: where others play he fills at most half of what the bots have left.
    private bool LeavesRoom(Seat seat, Stake bet)
    {
        bool isAlone = !Playing.Any(other => other.Session != null && other != seat && other != Dealer);
        return isAlone || Match.MostOwedFor([.. match.Stakes.Where(stake => stake.Player == seat.Slot), bet])
            <= (Bank - Match.MostOwedFor(match.Stakes.Where(stake => SeatAt(stake.Player).IsBot))) / 2;
    }

    // Clients take a bet off by themselves when they hear of it: the new balance has to come afterwards.
    private void Bet(Seat seat, int gate, long gold)
    {
        TellAttribute(seat, "bet", $"{gold}-{gate}");
        match.Bet(seat.Slot, gate, gold);
        Take(seat, gold);
        Cover(match.MostOwed);
    }

    private void Withdraw(Seat seat, IncomingMessage request)
    {
        CheckBetting(seat);
        Server.Pace.Check(seat.Player, "rút cược"); // all see the chips fly
        seat.Session!.Reply("UNBET");
        IReadOnlyList<Stake> back = match.Withdraw(seat.Slot);
        if (back.Count > 0)
        {
            TellAttribute(seat, "unbet", Written(back));
            Pay(seat, back.Sum(stake => stake.Gold));
            Cover(match.MostOwed);
        }
    }

    private void Sell(Seat seat, IncomingMessage request)
    {
        int gate = request.ReadByte();
        if (seat != Dealer || seat.State != "sellGate" || match.Sold != null)
        {
            throw new RefusedException("Bây giờ không bán cửa được.");
        }

        seat.Session!.Reply("SELL_GATE");
        Sell(gate is Match.Even or Match.Odd ? gate : -1);
    }

    private void Buy(Seat seat, IncomingMessage request)
    {
        request.ReadByte(); // only one is for sale
        if (seat == Dealer || seat.State != "buyGate" || match.Buyer != null)
        {
            throw new RefusedException("Bây giờ không mua cửa được.");
        }

        CheckPurse(seat, CostOfSold(seat));
        seat.Session!.Reply("BUY_GATE");
        Buy(seat);
    }

    // What he would have to pay the others.
    private long CostOfSold(Seat seat) => match.Stakes.Where(stake => stake.Gate == match.Sold && stake.Player != seat.Slot).Sum(stake => stake.Gold);

    private void CheckBetting(Seat seat)
    {
        if (seat == Dealer || seat.State != "bet")
        {
            throw new RefusedException("Bây giờ không đặt cược được.");
        }
    }

    private void CheckPurse(Seat seat, long gold) => Server.CheckPurse(seat.Player, gold);

    // ---- between two

    private const int Offered = 1, Accepted = 2;

    private void SideBet(Seat seat, IncomingMessage request)
    {
        int type = request.ReadByte(), slot = request.ReadByte(), units = request.ReadShort(), gate = request.ReadByte();
        CheckBetting(seat);
        Seat other = Playing.FirstOrDefault(other => other.Slot == slot && other != seat && other != Dealer)
            ?? throw new RefusedException("Không cược biên được với người này.");
        CheckPurse(seat, (long)units * Order.Bet);
        if (type == Offered)
        {
            if (units is < 1 or > MostSideBet || gate is not (Match.Even or Match.Odd))
            {
                throw new RefusedException("Cược không hợp lệ.");
            }

            Server.Pace.Check(seat.Player, "mời cược");
            seat.Session!.Reply("SIDE_BET");
            Offer(seat, other, units, gate);
        }
        else
        {
            if (!offers.TryGetValue((other, seat), out (int, int) offer) || offer != (units, gate) || PurseOf(other) < (long)units * Order.Bet)
            {
                throw new RefusedException("Lời mời cược biên không còn nữa.");
            }

            seat.Session!.Reply("SIDE_BET");
            Accept(other, seat);
        }
    }

    private void Offer(Seat from, Seat to, int units, int gate)
    {
        offers[(from, to)] = (units, gate);
        TellSideBet(to, Offered, from, (units, gate));
        if (to.IsBot && Random.Next(3) > 0)
        {
            UntilMatchEnds.After(1.5 + 2 * Random.NextDouble(), () =>
            {
                long gold = (long)units * Order.Bet;
                if (to.State == "bet" && offers.GetValueOrDefault((from, to)) == (units, gate) && Math.Min(PurseOf(from), PurseOf(to)) >= gold)
                {
                    Accept(from, to);
                }
            });
        }
    }

    private static void TellSideBet(Seat to, int type, Seat other, (int Units, int Gate) offer) =>
        to.Session?.Push("SIDE_BET", note => note.WriteByte(type).WriteByte(other.Slot).WriteShort(offer.Units).WriteByte(offer.Gate));

    private void Accept(Seat from, Seat to)
    {
        offers.Remove((from, to), out (int Units, int Gate) offer);
        TellSideBet(from, Accepted, to, offer);
        long gold = (long)offer.Units * Order.Bet;
        match.Add(new(from.Slot, to.Slot, offer.Gate, gold));
        Take(from, gold);
        Take(to, gold);
    }
}
