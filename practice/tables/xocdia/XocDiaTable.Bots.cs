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
            MatchTimers.After(1 + (BetSeconds - 3) * Random.NextDouble(), () =>
            {
                int gate = Random.Next(5) < 3 ? side : Random.Next(Match.FourWhiteGate, Match.GateCount);
                long gold = (long)chips[Random.Next(chips.Length)] * Settings.Bet;
                if (gold <= bot.Player.Gold / 10 && CanBankCover(new(bot.Slot, gate, gold), BankGold / 2)) // the rest is for people
                {
                    Bet(bot, gate, gold);
                }
            });
        }

        if (Random.Next(8) == 0 && PlayingSeats.Where(seat => seat.Session != null && seat != Dealer).ToArray() is [_, ..] people)
        {
            Seat guest = people[Random.Next(people.Length)];
            MatchTimers.After(3 + 8 * Random.NextDouble(), () =>
            {
                if (!sideBetOffers.Keys.Any(offer => offer.To == guest)) // his client shows one at a time: a friend's would be gone
                {
                    OfferSideBet(bot, guest, Random.Next(1, 6), side);
                }
            });
        }
    }

    /// <summary>The heavier side, if it is much heavier.</summary>
    private int SelectGateToSell()
    {
        long even = match.TotalOn(Match.EvenGate), odd = match.TotalOn(Match.OddGate), heavier = Math.Max(even, odd);
        return 3 * Math.Abs(even - odd) > heavier && Random.Next(3) > 0 ? even > odd ? Match.EvenGate : Match.OddGate : -1;
    }

    // People have the first word.
    private void PlanGatePurchase()
    {
        Seat[] able = [.. PlayingSeats.Where(seat => seat.IsBot && seat != Dealer && MaxPayoutAsBuyer(seat) <= seat.Player.Gold / 3)];
        if (able.Length > 0 && Random.Next(3) > 0)
        {
            MatchTimers.After(4 + 4 * Random.NextDouble(), () =>
            {
                if (state == "buyGate" && match.Buyer == null)
                {
                    BuyGate(able[Random.Next(able.Length)]);
                }
            });
        }
    }

    private void ChatAboutResults((Seat Seat, long Gold)[] results)
    {
        foreach ((Seat seat, long gold) in results.Where(result => Math.Abs(result.Gold) >= 20 * Settings.Bet))
        {
            ChatAsBot(seat, gold > 0 ? ["Biết ngay mà!", "Về bờ rồi!", "Cửa này thơm quá!"] : ["Trời ơi!", "Gãy cầu rồi!", "Ván sau gỡ lại!"]);
        }
    }
}
