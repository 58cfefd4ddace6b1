namespace Korval.Practice;

/// <summary>
/// A table whose owner deals and pays all others. That stakes his Gold, so a person gets the crown only when he has bet or
/// acted in the last match; to found the table is to ask for it. After some matches it goes on to the next.
/// </summary>
public abstract class DealerTable(TableSettings settings) : CardTable(settings, settings.Game.MaxSeats)
{
    private const int MatchesPerDealer = 4;

    /// <summary>So many times the table's bet, in a match; the rules tell the players.</summary>
    private const long MaxPayoutInBets = 100;
    private int matchesDealt;

    /// <summary>Who deals the match that runs, or has dealt the last one.</summary>
    protected Seat Dealer { get; private set; } = null!; // from the first match on

    /// <summary>How many bets a dealer has to hold.</summary>
    protected abstract int MinDealerGoldInBets { get; }

    /// <summary>His time has run out: if he is a person, the next one deals.</summary>
    protected bool HasDealerTimedOut { get; set; }

    protected sealed override void Deal()
    {
        matchesDealt = Dealer == Owner ? matchesDealt + 1 : 1;
        (Dealer, HasDealerTimedOut) = (Owner!, false);
        ReservePayout(0);
        StartMatch();
    }

    /// <summary>
    /// Holds what the dealer owes if all others win. As long as they can bet on it is no less than a dealer has to have:
    /// otherwise he could spend it elsewhere, and nobody could bet.
    /// </summary>
    protected void ReservePayout(long maxPayout, bool isFinal = false) => SetReserved(Dealer, isFinal ? maxPayout : Math.Max(maxPayout, MinDealerGold));

    protected long MinDealerGold => (long)MinDealerGoldInBets * Settings.Bet;

    /// <summary>What the dealer answers for: all that he has only if he has asked for it by founding the table, or is a bot.</summary>
    protected long BankGold => Dealer.IsBot || Dealer.Player == Settings.Creator ? GetAvailableGold(Dealer) : Math.Min(GetAvailableGold(Dealer), MaxPayoutInBets * Settings.Bet);

    /// <summary>What <see cref="Deal"/> does at other tables.</summary>
    protected abstract void StartMatch();

    protected sealed override void SelectOwner()
    {
        bool wantsToDeal = Owner == Dealer ? matchesDealt < MatchesPerDealer && (Dealer.IsBot || !HasDealerTimedOut) : WantsToDeal(Owner!);
        if (!(wantsToDeal && CanDeal(Owner!)) && NextOwner is { } next && next != Owner)
        {
            if (wantsToDeal)
            {
                Owner!.Session?.Push("ALERT", message => message.WriteString($"Bạn cần {MinDealerGoldInBets} lần mức cược để làm cái."));
            }

            SetOwner(next);
        }
    }

    private static bool WantsToDeal(Seat seat) => seat.IsBot || seat.HasActed;

    private bool CanDeal(Seat seat) => !seat.IsAbsent && GetAvailableGold(seat) >= MinDealerGold;

    // Everybody in his turn; if nobody wants to or can, the richest bot.
    protected sealed override Seat? NextOwner => Seats
        .OrderBy(seat => (seat.Slot - Owner!.Slot - 1 + SeatCount) % SeatCount)
        .FirstOrDefault(seat => CanDeal(seat) && WantsToDeal(seat))
        ?? Seats.OrderByDescending(static seat => seat.IsBot).ThenByDescending(static seat => seat.Player.Gold).FirstOrDefault();
}
