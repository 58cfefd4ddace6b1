namespace Korval.CardTable;

/// <summary>Shows whose turn it is: clocks at the seats of all players who can act, and a text at the local player's own seat.</summary>
/// <param name="hasClock">Returns whether the running turn applies to the player with this seat number.</param>
public sealed class TurnDisplay(TablePlayers players, Match match, Func<int, bool> hasClock) : Component
{
    public const string OwnTurnText = "Đến lượt bạn";
    private Turn? turn; // null while no clock is running
    private double startTime;

    /// <summary>The seat number of the player whose clock is running. Negative if no clock runs or if all players act at once.</summary>
    public int Slot => turn?.Slot ?? -1;

    internal bool IsClockRunning => turn != null;

    /// <summary>Whether the clock of the local player is running.</summary>
    internal bool HasOwnClock => !players.Seating.IsWatching && HasRunningClock(players.Seating.MySlot);

    // When a match has results, the clocks belong to the next match, in which all players take part.
    private bool HasRunningClock(int slot) => turn != null && hasClock(slot) && (match.HasResults || !match.IsNewcomer(slot));

    // ---- clocks

    internal void Start(Turn newTurn)
    {
        turn = newTurn;
        startTime = Host.Now - newTurn.ElapsedSeconds;
        ShowClocks();
    }

    /// <summary>Updates the clocks after a change of the players or of the game's conditions for a clock.</summary>
    public void ShowClocks()
    {
        Seat?[] seatsWithClock =
            [.. players.Seating.Players.Where(player => HasRunningClock(player.slotId)).Select(player => players.SeatOf(player.slotId))];
        foreach (Seat seat in players.Seats)
        {
            if (turn is { } runningTurn && seatsWithClock.Contains(seat))
            {
                if (!seat.HasClock)
                {
                    seat.StartTurn(runningTurn.Seconds, Host.Now - startTime, isGlowing: seatsWithClock.Length == 1);
                }
            }
            else if (seat.HasClock)
            {
                seat.StopTurn();
            }
        }
    }

    /// <summary>Freezes the clocks until the next turn.</summary>
    public void Pause()
    {
        foreach (Seat seat in players.Seats)
        {
            seat.PauseTurn();
        }
    }

    /// <summary>Ends the turn and removes its clocks.</summary>
    public void Stop()
    {
        turn = null;
        HideClocks();
    }

    /// <summary>Removes the clocks until <see cref="ShowClocks"/> is called, although the turn continues.</summary>
    internal void HideClocks()
    {
        foreach (Seat seat in players.Seats)
        {
            seat.StopTurn();
        }
    }

    // ---- text at the player's own seat

    /// <summary>Announces the local player's turn. The text stays until another turn begins or they have nothing more to do.</summary>
    public void AnnounceOwnTurn()
    {
        PlaySound("set_turn", SoundChannel.Interface);
        ShowOwnTurn();
    }

    internal void ShowOwnTurn() => OwnStatusTag?.Show(OwnTurnText, TagColour.Gold);

    public void HideOwnTurn()
    {
        if (IsOwnTurnShown)
        {
            OwnStatusTag!.Hide();
        }
    }

    internal bool IsOwnTurnShown => OwnStatusTag?.Text == OwnTurnText;

    private TextTag? OwnStatusTag => players.SeatOf(players.Seating.MySlot)?.StatusTag;
}
