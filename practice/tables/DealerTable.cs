namespace Korval.Practice;

/// <summary>
/// A table whose owner is the dealer: all others bet against them. Because a dealer risks Gold, a person becomes the dealer only
/// after creating the table or making a move in the last match. After some matches it is the next player's turn to deal.
/// </summary>
public abstract class DealerTable(TableSettings settings) : CardTable(settings, settings.Game.MaxSeats)
{
    private const int MatchesPerDealer = 4;

    /// <summary>
    /// The most that a dealer pays in a match, in bets; see <see cref="DealerPayoutLimit"/> for exceptions. The rules that players read
    /// mention this number.
    /// </summary>
    private const long MaxPayoutInBets = 100;
    private int matchesDealt;

    /// <summary>The dealer of the running match, or of the last one.</summary>
    protected Seat Dealer { get; private set; } = null!; // set when the first match begins

    /// <summary>The Gold that a player needs to become the dealer, as a multiple of the bet.</summary>
    protected abstract int MinDealerGoldInBets { get; }

    /// <summary>Whether the dealer missed a turn. If so, another player deals the next match, unless the dealer is a bot.</summary>
    protected bool HasDealerTimedOut { get; set; }

    protected sealed override void Deal()
    {
        matchesDealt = Dealer == Owner ? matchesDealt + 1 : 1;
        Dealer = Owner!;
        HasDealerTimedOut = false;
        ReservePayout(0);
        StartMatch();
    }

    /// <summary>
    /// Reserves the Gold that the dealer owes if all other players win. As long as players can bet, at least
    /// <see cref="MinDealerGold"/> is reserved: a dealer who spent it elsewhere could not accept any bets.
    /// </summary>
    /// <param name="areBetsFinal">Whether all bets have been placed.</param>
    protected void ReservePayout(long maxPayout, bool areBetsFinal = false) =>
        SetReserved(Dealer, areBetsFinal ? maxPayout : Math.Max(maxPayout, MinDealerGold));

    protected long MinDealerGold => (long)MinDealerGoldInBets * Settings.Bet;

    /// <summary>
    /// The most that the dealer can pay in this match. Bots and the creator of the table risk all their Gold; for other dealers there is
    /// a limit.
    /// </summary>
    protected long DealerPayoutLimit => Dealer.IsBot || Dealer.Player == Settings.Creator
        ? GetAvailableGold(Dealer)
        : Math.Min(GetAvailableGold(Dealer), MaxPayoutInBets * Settings.Bet);

    /// <summary>Starts the match. Games with a dealer override this method instead of <see cref="Deal"/>.</summary>
    protected abstract void StartMatch();

    protected sealed override void SelectOwner()
    {
        bool wantsToBeDealer = Owner == Dealer
            ? matchesDealt < MatchesPerDealer && (Dealer.IsBot || !HasDealerTimedOut)
            : WantsToBeDealer(Owner!);
        if (!(wantsToBeDealer && CanBeDealer(Owner!)) && NextOwner is { } next && next != Owner)
        {
            if (wantsToBeDealer)
            {
                Owner!.Session?.SendEvent("ALERT", message =>
                    message.WriteString($"Bạn cần {MinDealerGoldInBets} lần mức cược để làm cái."));
            }

            SetOwner(next);
        }
    }

    private static bool WantsToBeDealer(Seat seat) => seat.IsBot || seat.HasActed;

    private bool CanBeDealer(Seat seat) => !seat.IsAbsent && GetAvailableGold(seat) >= MinDealerGold;

    // The next player in playing order who can and wants to deal. If there is none, the richest bot.
    protected sealed override Seat? NextOwner => Seats
        .OrderBy(seat => (seat.Slot - Owner!.Slot - 1 + SeatCount) % SeatCount)
        .FirstOrDefault(seat => CanBeDealer(seat) && WantsToBeDealer(seat))
        ?? Seats.OrderByDescending(static seat => seat.IsBot).ThenByDescending(static seat => seat.Player.Gold).FirstOrDefault();
}
