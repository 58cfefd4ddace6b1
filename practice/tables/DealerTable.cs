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
    private bool hasDealerTimedOut;

    /// <summary>The dealer of the running match, or of the last one.</summary>
    protected Seat Dealer { get; private set; } = null!; // set when the first match begins

    /// <summary>The Gold that a player needs to become the dealer, as a multiple of the bet.</summary>
    protected abstract int MinDealerGoldInBets { get; }

    /// <summary>Called if the dealer misses a turn. Another player then deals the next match, unless the dealer is a bot.</summary>
    protected void RecordDealerTimeout() => hasDealerTimedOut = true;

    protected sealed override void Deal()
    {
        matchesDealt = Dealer == Seats.Owner ? matchesDealt + 1 : 1;
        Dealer = Seats.Owner!;
        hasDealerTimedOut = false;
        ReservePayout(0);
        StartMatch();
    }

    /// <summary>
    /// Reserves the Gold that the dealer owes if all other players win. As long as players can bet, at least
    /// <see cref="MinDealerGold"/> is reserved: a dealer who spent it elsewhere could not accept any bets.
    /// </summary>
    /// <param name="areBetsFinal">Whether all bets have been placed.</param>
    protected void ReservePayout(long maxPayout, bool areBetsFinal = false) =>
        Gold.Reserve(Dealer, areBetsFinal ? maxPayout : Math.Max(maxPayout, MinDealerGold));

    private long MinDealerGold => (long)MinDealerGoldInBets * Settings.Bet;

    /// <summary>
    /// The most that the dealer can pay in this match. Bots and the creator of the table risk all their Gold; for other dealers there is
    /// a limit.
    /// </summary>
    protected long DealerPayoutLimit => Dealer.IsBot || Dealer.Player == Settings.Creator
        ? Gold.GetAvailable(Dealer)
        : Math.Min(Gold.GetAvailable(Dealer), MaxPayoutInBets * Settings.Bet);

    /// <summary>Starts the match. Games with a dealer override this method instead of <see cref="Deal"/>.</summary>
    protected abstract void StartMatch();

    protected internal sealed override void SelectOwner()
    {
        Seat owner = Seats.Owner!;
        bool wantsToBeDealer = owner == Dealer
            ? matchesDealt < MatchesPerDealer && (Dealer.IsBot || !hasDealerTimedOut)
            : WantsToBeDealer(owner);
        if (!(wantsToBeDealer && CanBeDealer(owner)) && FindNextOwner(owner) is { } next && next != owner)
        {
            if (wantsToBeDealer)
            {
                owner.Session?.SendEvent("ALERT", message =>
                    message.WriteString($"Bạn cần {MinDealerGoldInBets} lần mức cược để làm cái."));
            }

            Seats.SetOwner(next);
        }
    }

    private static bool WantsToBeDealer(Seat seat) => seat.IsBot || seat.Activity.HasActed;

    private bool CanBeDealer(Seat seat) => !seat.IsAbsent && Gold.GetAvailable(seat) >= MinDealerGold;

    // The next player in playing order who can and wants to deal. Otherwise the richest bot or, without bots, the richest player.
    protected sealed override Seat? FindNextOwner(Seat previousOwner) => Seats
        .OrderBy(seat => (seat.Slot - previousOwner.Slot - 1 + Seats.Capacity) % Seats.Capacity)
        .FirstOrDefault(seat => CanBeDealer(seat) && WantsToBeDealer(seat))
        ?? Seats.OrderByDescending(static seat => seat.IsBot).ThenByDescending(static seat => seat.Player.Gold).FirstOrDefault();
}
