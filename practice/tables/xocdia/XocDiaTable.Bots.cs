namespace Korval.Practice.XocDia;

/// <summary>What bots do: they bet as the mood takes them, sell what weighs too much, and buy now and then.</summary>
public sealed partial class XocDiaTable
{
    private static readonly int[] chips = [1, 1, 1, 5, 5, 10, 20];

    private void PlanBets(Seat bot)
    {
        int side = Random.Next(2); // nobody bets against himself
        for (int count = Random.Next(1, 5); count > 0; count--)
        {
            UntilMatchEnds.After(1 + (BetSeconds - 3) * Random.NextDouble(), () =>
            {
                int gate = Random.Next(5) < 3 ? side : Random.Next(Match.FourWhite, Match.Gates);
                long gold = (long)chips[Random.Next(chips.Length)] * Order.Bet;
                if (gold <= bot.Player.Gold / 10 && Accepts(new(bot.Slot, gate, gold), Bank / 2)) // the rest is for people
                {
                    Bet(bot, gate, gold);
                }
            });
        }

        if (Random.Next(8) == 0 && Playing.Where(seat => seat.Session != null && seat != Dealer).ToArray() is [_, ..] people)
        {
            Seat guest = people[Random.Next(people.Length)];
            UntilMatchEnds.After(3 + 8 * Random.NextDouble(), () =>
            {
                if (!offers.Keys.Any(offer => offer.To == guest)) // his client shows one at a time: a friend's would be gone
                {
                    Offer(bot, guest, Random.Next(1, 6), side);
                }
            });
        }
    }

    /// <summary>The heavier side, if it is much heavier.</summary>
    private int ChooseSale()
    {
        long even = match.Sum(Match.Even), odd = match.Sum(Match.Odd), heavier = Math.Max(even, odd);
        return 3 * Math.Abs(even - odd) > heavier && Random.Next(3) > 0 ? even > odd ? Match.Even : Match.Odd : -1;
    }

    // People have the first word.
    private void PlanPurchase()
    {
        Seat[] able = [.. Playing.Where(seat => seat.IsBot && seat != Dealer && CostOfSold(seat) <= seat.Player.Gold / 3)];
        if (able.Length > 0 && Random.Next(3) > 0)
        {
            UntilMatchEnds.After(4 + 4 * Random.NextDouble(), () =>
            {
                if (state == "buyGate" && match.Buyer == null)
                {
                    Buy(able[Random.Next(able.Length)]);
                }
            });
        }
    }

    private void Remark((Seat Seat, long Gold)[] results)
    {
        foreach ((Seat seat, long gold) in results.Where(result => Math.Abs(result.Gold) >= 20 * Order.Bet))
        {
            Remark(seat, gold > 0 ? ["Biết ngay mà!", "Về bờ rồi!", "Cửa này thơm quá!"] : ["Trời ơi!", "Gãy cầu rồi!", "Ván sau gỡ lại!"]);
        }
    }
}
