using Korval.Net;

namespace Korval.Practice.XocDia;

/// <summary>The requests of players: to bet on gates, to sell and buy a gate, and to make side bets between two players.</summary>
public sealed partial class XocDiaTable
{
    private const int MaxSideBetUnits = 20;

    /// <summary>The side bets that have been offered but not accepted yet. The key contains the two players.</summary>
    private readonly Dictionary<(Seat From, Seat To), (int Units, int Gate)> sideBetOffers = [];

    private void Bet(Seat seat, IncomingMessage request)
    {
        int units = request.ReadShort();
        int gate = request.ReadByte();
        RequireBetAllowed(seat);
        if (units < 1 || gate is < 0 or >= Match.GateCount)
        {
            throw new RefusedException("Cược không hợp lệ.");
        }

        long gold = (long)units * Settings.Bet;
        RequireBalance(seat, gold);
        Stake bet = new(seat.Slot, gate, gold);
        if (!CanDealerPay(bet, DealerPayoutLimit))
        {
            throw new RefusedException(DealerPayoutLimit < Gold.GetAvailable(Dealer)
                ? "Cửa này đã nhận đủ cược."
                : "Nhà cái không đủ Gold để nhận thêm cược ở cửa này.");
        }

        if (!CanOthersStillBet(seat, bet))
        {
            throw new RefusedException("Mức cược vượt quá giới hạn của bạn ở cửa này.");
        }

        seat.Session!.Reply("BET");
        Bet(seat, gate, gold);
    }

    // The dealer must be able to pay the winners of any result. The amount is sent as an int.
    private bool CanDealerPay(Stake bet, long payoutLimit) =>
        Match.MaxPayoutFor([.. match.Stakes, bet]) <= Math.Min(payoutLimit, int.MaxValue);

    // The dealer's Gold limits all bets together. If other people play, one player can use at most half of the Gold that is not needed for
    // the bets of bots. The rest remains for the others.
    private bool CanOthersStillBet(Seat seat, Stake bet)
    {
        bool isAlone = !PlayingSeats.Any(other => other.Session != null && other != seat && other != Dealer);
        return isAlone || Match.MaxPayoutFor([.. match.Stakes.Where(stake => stake.Player == seat.Slot), bet])
            <= (DealerPayoutLimit - Match.MaxPayoutFor(match.Stakes.Where(stake => SeatAt(stake.Player).IsBot))) / 2;
    }

    // Clients subtract a bet from the balance when they receive this event, so the new balance must be sent after it.
    private void Bet(Seat seat, int gate, long gold)
    {
        BroadcastPlayerAttribute(seat, "bet", $"{gold}-{gate}");
        match.Bet(seat.Slot, gate, gold);
        Gold.Take(seat, gold);
        ReservePayout(match.MaxPayout);
    }

    private void WithdrawBets(Seat seat, IncomingMessage request)
    {
        RequireBetAllowed(seat);
        Server.RateLimiter.RecordOrRefuse(seat.Player, "rút cược"); // everybody at the table sees the chips move
        seat.Session!.Reply("UNBET");
        IReadOnlyList<Stake> withdrawnStakes = match.WithdrawBets(seat.Slot);
        if (withdrawnStakes.Count > 0)
        {
            BroadcastPlayerAttribute(seat, "unbet", FormatStakes(withdrawnStakes));
            Gold.Pay(seat, withdrawnStakes.Sum(stake => stake.Gold));
            ReservePayout(match.MaxPayout);
        }
    }

    private void SellGate(Seat seat, IncomingMessage request)
    {
        int gate = request.ReadByte();
        if (seat != Dealer || seat.State != "sellGate" || match.SoldGate != null)
        {
            throw new RefusedException("Bây giờ không bán cửa được.");
        }

        seat.Session!.Reply("SELL_GATE");
        EndGateSale(gate is Match.EvenGate or Match.OddGate ? gate : -1);
    }

    private void BuyGate(Seat seat, IncomingMessage request)
    {
        request.ReadByte(); // the gate number is not needed, because only one gate is for sale
        if (seat == Dealer || seat.State != "buyGate" || match.Buyer != null)
        {
            throw new RefusedException("Bây giờ không mua cửa được.");
        }

        RequireBalance(seat, MaxPayoutAsBuyer(seat));
        seat.Session!.Reply("BUY_GATE");
        BuyGate(seat);
    }

    // Returns what the player must pay the others if they buy the gate and it wins.
    private long MaxPayoutAsBuyer(Seat seat) => match.Stakes
        .Where(stake => stake.Gate == match.SoldGate && stake.Player != seat.Slot)
        .Sum(stake => stake.Gold);

    private void RequireBetAllowed(Seat seat)
    {
        if (seat == Dealer || seat.State != "bet")
        {
            throw new RefusedException("Bây giờ không đặt cược được.");
        }
    }

    private void RequireBalance(Seat seat, long gold) => Server.Cashier.RequireBalance(seat.Player, gold);

    // ---- side bets

    private const int SideBetOfferMessageType = 1, SideBetAcceptMessageType = 2;

    private void HandleSideBet(Seat seat, IncomingMessage request)
    {
        int type = request.ReadByte();
        int slot = request.ReadByte();
        int units = request.ReadShort();
        int gate = request.ReadByte();
        RequireBetAllowed(seat);
        Seat other = PlayingSeats.FirstOrDefault(other => other.Slot == slot && other != seat && other != Dealer)
            ?? throw new RefusedException("Không cược biên được với người này.");
        RequireBalance(seat, (long)units * Settings.Bet);
        if (type == SideBetOfferMessageType)
        {
            if (units is < 1 or > MaxSideBetUnits || gate is not (Match.EvenGate or Match.OddGate))
            {
                throw new RefusedException("Cược không hợp lệ.");
            }

            Server.RateLimiter.RecordOrRefuse(seat.Player, "mời cược");
            seat.Session!.Reply("SIDE_BET");
            OfferSideBet(seat, other, units, gate);
        }
        else
        {
            bool isOffered = sideBetOffers.TryGetValue((other, seat), out (int, int) offer) && offer == (units, gate);
            if (!isOffered || Gold.GetAvailable(other) < (long)units * Settings.Bet)
            {
                throw new RefusedException("Lời mời cược biên không còn nữa.");
            }

            seat.Session!.Reply("SIDE_BET");
            AcceptSideBet(other, seat);
        }
    }

    private void OfferSideBet(Seat from, Seat to, int units, int gate)
    {
        sideBetOffers[(from, to)] = (units, gate);
        SendSideBet(to, SideBetOfferMessageType, from, (units, gate));
        if (to.IsBot && Random.Next(3) > 0)
        {
            MatchTimers.After(1.5 + 2 * Random.NextDouble(), () =>
            {
                long gold = (long)units * Settings.Bet;
                bool isStillOffered = sideBetOffers.GetValueOrDefault((from, to)) == (units, gate);
                if (to.State == "bet" && isStillOffered && Math.Min(Gold.GetAvailable(from), Gold.GetAvailable(to)) >= gold)
                {
                    AcceptSideBet(from, to);
                }
            });
        }
    }

    private static void SendSideBet(Seat recipient, int type, Seat other, (int Units, int Gate) offer) =>
        recipient.Session?.SendEvent("SIDE_BET", message => message
            .WriteByte(type).WriteByte(other.Slot).WriteShort(offer.Units).WriteByte(offer.Gate));

    private void AcceptSideBet(Seat from, Seat to)
    {
        sideBetOffers.Remove((from, to), out (int Units, int Gate) offer);
        SendSideBet(from, SideBetAcceptMessageType, to, offer);
        long gold = (long)offer.Units * Settings.Bet;
        match.AddSideBet(new(from.Slot, to.Slot, offer.Gate, gold));
        Gold.Take(from, gold);
        Gold.Take(to, gold);
    }
}
