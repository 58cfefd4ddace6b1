namespace Korval.CardTable;

/// <summary>The properties in which card tables differ, apart from the cards and bets.</summary>
public sealed record TableKind(CardGameInfo Game)
{
    /// <summary>The cards of the game; null if it has none.</summary>
    public CardDeck? Deck { get; init; } = CardDeck.Standard;

    /// <summary>The widths at which the cards are drawn. If empty, the usual widths of a hand and of played cards apply.</summary>
    public float[] CardWidths { get; init; } = [];

    /// <summary>True if the gong sounds when the match begins, false if it sounds at the end of the countdown.</summary>
    public bool PlaysGongOnMatchStart { get; init; }

    /// <summary>Whether the table's data contain the seconds until the next match. Otherwise only an event starts the countdown.</summary>
    public bool HasCountdownInTableData { get; init; }

    /// <summary>The picture behind the table. If it is null, the colour of the table depends on the bet.</summary>
    public string? RoomPicture { get; init; }

    /// <summary>See <see cref="Seating.FixedOwnerSeat"/>.</summary>
    public int? FixedOwnerSeat { get; init; }

    /// <summary>Whether the table's owner can remove other players from the table.</summary>
    public bool CanOwnerRemovePlayers { get; init; }

    /// <summary>Whether a turn without a duration is ignored. At other tables such a turn stops all clocks.</summary>
    public bool IgnoresUntimedTurns { get; init; }

    /// <summary>Whether each new clock is for a new action. At other tables it starts again after each action of a turn.</summary>
    public bool HasOneActionPerTurn { get; init; }

    /// <summary>The sound for a player who has won Gold in a match.</summary>
    public string WinSound { get; init; } = "phom_win";

    /// <summary>Whether all coins fly to the first winner, even if there are several.</summary>
    public bool CoinsFlyToFirstWinner { get; init; }

    /// <summary>Whether results stay until the next match begins or the players change, instead of a few seconds.</summary>
    public bool KeepsResultsVisible { get; init; }

    /// <summary>Whether a player without enough Gold for the next match can stay and watch.</summary>
    public bool CanWatchWithoutGold { get; init; }
}
