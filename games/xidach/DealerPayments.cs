using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Moves the bets at the end of a match: the losers pay the dealer, and then the dealer pays the winners.</summary>
internal sealed class DealerPayments : Component
{
    private readonly List<Routine> routines = []; // the server may send a separate event for each player

    /// <param name="players">The bets of the players, and the Gold that each of them wins; negative for a loss.</param>
    public void Show(Bet dealerBet, IReadOnlyList<(Bet Bet, long Gold)> players) =>
        routines.Add(UntilDestroyed.Run(MoveBets(dealerBet, players)));

    public void Stop()
    {
        routines.ForEach(static routine => routine.Stop());
        routines.Clear();
    }

    private IEnumerator<Wait> MoveBets(Bet dealerBet, IReadOnlyList<(Bet Bet, long Gold)> players)
    {
        const double WinnerDelaySeconds = 0.75;
        (Bet Bet, long Gold)[] losers = [.. players.Where(static player => player.Gold < 0)];
        (Bet Bet, long Gold)[] winners = [.. players.Where(static player => player.Gold > 0)];

        PlayPaymentSound(losers.Length > 0);
        foreach ((Bet bet, long gold) in losers)
        {
            bet.Show(0);
            bet.ShowFlyingAmount(-gold, bet.Centre, dealerBet.Centre, onLanded: () => dealerBet.Show(dealerBet.Amount - gold));
        }

        yield return WinnerDelaySeconds;

        PlayPaymentSound(winners.Length > 0);
        foreach ((Bet bet, long gold) in winners)
        {
            dealerBet.Show(0);
            dealerBet.ShowFlyingAmount(gold, dealerBet.Centre, bet.Centre, onLanded: () => bet.Show(2 * gold));
        }
    }

    private void PlayPaymentSound(bool hasPayments)
    {
        if (hasPayments)
        {
            PlaySound("bet", SoundChannel.Interface);
        }
    }
}
