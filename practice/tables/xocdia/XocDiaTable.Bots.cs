namespace Korval.Practice.XocDia;

/// <summary>The decisions of bots: they bet at random, sell a gate with too many bets on it, and sometimes buy one.</summary>
public sealed partial class XocDiaTable
{
    private static readonly int[] chipValuesInBets = [1, 1, 1, 5, 5, 10, 20];

    private void PlanBets(Seat bot)
    {
        int mainGate = Random.Next(2); // a bot must not bet on both even and odd
        for (int count = Random.Next(1, 5); count > 0; count--)
        {
            MatchTimers.After(1 + (BetSeconds - 3) * Random.NextDouble(), () =>
            {
                int gate = Random.Next(5) < 3 ? mainGate : Random.Next(Match.FourWhiteGate, Match.GateCount);
                long gold = (long)chipValuesInBets[Random.Next(chipValuesInBets.Length)] * Settings.Bet;
                // The bets of bots use up at most half of what the dealer can pay, so that people can still bet.
                if (gold <= bot.Player.Gold / 10 && CanDealerPay(new(bot.Slot, gate, gold), DealerPayoutLimit / 2))
                {
                    Bet(bot, gate, gold);
                }
            });
        }

        if (Random.Next(8) == 0 && PlayingSeats.Where(seat => seat.Session != null && seat != Dealer).ToArray() is [_, ..] humanPlayers)
        {
            Seat humanPlayer = humanPlayers[Random.Next(humanPlayers.Length)];
            MatchTimers.After(3 + 8 * Random.NextDouble(), () =>
            {
                // The client shows only one offer at a time. The bot must not replace the offer of a friend.
                if (!sideBetOffers.Keys.Any(offer => offer.To == humanPlayer))
                {
                    OfferSideBet(bot, humanPlayer, Random.Next(1, 6), mainGate);
                }
            });
        }
    }

    /// <summary>
    /// Returns the even or the odd gate if much more has been bet on it than on the other. Otherwise, and sometimes at random, returns -1.
    /// </summary>
    private int SelectGateToSell()
    {
        long even = match.GetTotalBet(Match.EvenGate);
        long odd = match.GetTotalBet(Match.OddGate);
        bool isUnbalanced = 3 * Math.Abs(even - odd) > Math.Max(even, odd);
        if (isUnbalanced && Random.Next(3) > 0)
        {
            return even > odd ? Match.EvenGate : Match.OddGate;
        }

        return -1;
    }

    // Bots wait a few seconds, so that people can buy the gate first.
    private void PlanGatePurchase()
    {
        Seat[] possibleBuyers =
        [
            .. PlayingSeats.Where(seat => seat.IsBot && seat != Dealer && MaxPayoutAsBuyer(seat) <= seat.Player.Gold / 3),
        ];
        if (possibleBuyers.Length > 0 && Random.Next(3) > 0)
        {
            MatchTimers.After(4 + 4 * Random.NextDouble(), () =>
            {
                if (state == "buyGate" && match.Buyer == null)
                {
                    BuyGate(possibleBuyers[Random.Next(possibleBuyers.Length)]);
                }
            });
        }
    }

    private void ChatAboutResults((Seat Seat, long Gold)[] results)
    {
        foreach ((Seat seat, long gold) in results.Where(result => Math.Abs(result.Gold) >= 20 * Settings.Bet))
        {
            string[] messages = gold > 0
                ? ["Biết ngay mà!", "Về bờ rồi!", "Cửa này thơm quá!"]
                : ["Trời ơi!", "Gãy cầu rồi!", "Ván sau gỡ lại!"];
            ChatAsBot(seat, messages);
        }
    }
}
