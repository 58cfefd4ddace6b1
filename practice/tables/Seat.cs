namespace Korval.Practice;

/// <summary>A taken seat at a card table.</summary>
public sealed class Seat(int slot, Account player, bool isBot)
{
    public int Slot { get; } = slot;
    public Account Player { get; } = player;
    public bool IsBot { get; } = isBot;

    /// <summary>What the last match has brought him and the table has yet to see.</summary>
    internal long PendingGold { get; set; }

    /// <summary>His purse, as far as the table knows it.</summary>
    public long Gold => Player.Gold - PendingGold;

    /// <summary>The client of a player who is there: none for a bot and for somebody whose link is cut.</summary>
    public Session? Session { get; internal set; }

    /// <summary>He takes part in the match that runs. Who leaves now has his hand played out for him.</summary>
    public bool IsPlaying { get; set; }

    /// <summary>What his client may do now, by the name of the table's state.</summary>
    public string State { get; internal set; } = TableState.Waiting.Name;

    /// <summary>The table waits for him. Several seats can be waited for at once, each with its own time.</summary>
    public bool HasTurn { get; internal set; }

    /// <summary>When his time is up.</summary>
    internal double TurnEndTime { get; set; }

    /// <summary>Until then the others wait for him: not as long if he is away or sleeps.</summary>
    internal double WaitEndTime { get; set; }
    internal Clock.Timer? MoveTimer { get; set; }

    /// <summary>A player who has gone in the middle of a match.</summary>
    public bool IsAbsent => !IsBot && Session == null;

    /// <summary>His link was cut: he has not gone by his own will, and may come back.</summary>
    internal bool IsDisconnected { get; set; }

    /// <summary>He has bet or acted in the latest match, or founded the table for the first one.</summary>
    internal bool HasActed { get; set; }

    /// <summary>His latest turn has run out, or his client has acted in his place.</summary>
    internal bool HasTimedOut { get; set; }

    /// <summary>Turns in a row that he has let run out, up to the latest one.</summary>
    internal int MissedTurns { get; set; }

    /// <summary>He has let time run out in the latest match while it could cost him something.</summary>
    internal bool HasTimedOutAtRisk { get; set; }

    /// <summary>Matches in a row in which he has done nothing else.</summary>
    internal int IdleMatches { get; set; }
}

/// <summary>What a client may do at some moment of a match; it shows the buttons that belong to the name.</summary>
/// <param name="Id">From 2 up: every client knows <see cref="Waiting"/> and <see cref="Watching"/> by itself.</param>
/// <param name="Mode">1: the client sends a single card without a count.</param>
public sealed record TableState(int Id, string Name, int Mode = 0)
{
    public static TableState Waiting { get; } = new(0, "waitStart", 1);
    public static TableState Watching { get; } = new(1, "viewTable", 1);
}
