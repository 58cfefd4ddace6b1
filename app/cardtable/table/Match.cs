namespace Korval.CardTable;

/// <summary>
/// The match at a table: how far it has come, who takes part, and which results the players have not read yet. Results are shown at the
/// seats of their players, so nobody may appear at another seat until they have been read.
/// </summary>
public sealed class Match
{
    private enum Phase
    {
        None,
        Running,
        Decided, // the results have arrived, but the match counts as running until the players have seen them
        Over, // the results are being shown
        Past, // the results have been shown, and stay until the next match begins or the players change
    }

    private readonly HashSet<int> newcomerSlots = [];
    private readonly Queue<Action> waitingSeatChanges = [];
    private Phase phase;
    private bool havePlayersChanged; // since the results arrived

    /// <summary>Counts the matches at this table, to recognise replies that belong to an earlier match.</summary>
    internal int Number { get; private set; }

    internal bool IsPlaying => phase is Phase.Running or Phase.Decided;

    /// <summary>Whether the match is running and its results have not arrived yet.</summary>
    public bool IsUndecided => phase == Phase.Running;

    internal bool IsOver => phase is Phase.Over or Phase.Past;
    public bool HasResults => phase is Phase.Decided or Phase.Over or Phase.Past;

    /// <summary>Whether results are still on the table that belong to other players than those who sit there now.</summary>
    internal bool AreResultsOutdated => phase == Phase.Past && havePlayersChanged;

    /// <summary>The results that players have not had time to read yet.</summary>
    internal IReadOnlyList<MatchResult> UnreadResults { get; private set; } = [];

    /// <summary>When the next match begins; null while no countdown is running.</summary>
    internal double? NextStartTime { get; private set; }

    // ---- phases

    internal void AnnounceNext(double? startTime) => NextStartTime = startTime;

    internal void Begin()
    {
        Number++;
        Reset(Phase.Running);
    }

    /// <summary>Applies the table's data, which are newer than all seat changes that still wait.</summary>
    internal void Load(bool isRunning)
    {
        waitingSeatChanges.Clear();
        Reset(isRunning ? Phase.Running : Phase.None);
    }

    /// <summary>Ends the match. Results that have arrived stay.</summary>
    public void End() => phase = phase switch
    {
        Phase.Running => Phase.None,
        Phase.Decided => Phase.Over,
        _ => phase,
    };

    /// <summary>Removes the results of a match that is over.</summary>
    internal void RemoveResults() => Reset(Phase.None);

    private void Reset(Phase newPhase)
    {
        phase = newPhase;
        NextStartTime = null;
        UnreadResults = [];
        newcomerSlots.Clear();
    }

    // ---- results

    internal void AddResults(IReadOnlyList<MatchResult> results)
    {
        phase = IsPlaying ? Phase.Decided : Phase.Over;
        havePlayersChanged = false;
        UnreadResults = results;
    }

    /// <summary>Lets seat changes wait until these results have been read, although the game shows them in its own way.</summary>
    public void SetUnreadResults(IReadOnlyList<MatchResult> results) => UnreadResults = results;

    /// <summary>Marks the results as read and applies the seat changes that have waited for that.</summary>
    public void MarkResultsAsRead()
    {
        UnreadResults = [];
        while (waitingSeatChanges.TryDequeue(out Action? change))
        {
            change();
        }
    }

    /// <summary>Called when all results have been shown.</summary>
    internal void OnResultsShown() => phase = Phase.Past;

    // ---- players

    /// <summary>Applies a change of the seats, or lets it wait until the results have been read. Changes keep their order.</summary>
    /// <param name="movesSeats">Whether players can appear at other seats.</param>
    public void ApplySeatChange(bool movesSeats, Action change)
    {
        if (waitingSeatChanges.Count > 0 || (movesSeats && UnreadResults.Count > 0))
        {
            waitingSeatChanges.Enqueue(change);
        }
        else
        {
            change();
        }
    }

    internal void OnPlayersChanged() => havePlayersChanged = true;

    /// <summary>Whether the player sat down during the match. Its cards, clocks and results do not apply to such newcomers.</summary>
    internal bool IsNewcomer(int slot) => newcomerSlots.Contains(slot);

    internal void AddNewcomer(int slot) => newcomerSlots.Add(slot);

    /// <summary>Lets a newcomer take part in the match after all. Returns false if the player was not a newcomer.</summary>
    internal bool AcceptNewcomer(int slot) => newcomerSlots.Remove(slot);
}
