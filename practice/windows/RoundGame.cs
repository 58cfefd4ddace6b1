using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The base class of games in which all players bet on the same rounds. If a round fails, all bets are refunded and the next round begins.
/// </summary>
public abstract class RoundGame : WindowGame
{
    /// <summary>The minimum pause between two steps. A round without pauses would block the server.</summary>
    private const double MinPauseSeconds = 0.05;

    private const double PauseAfterFailureSeconds = 5;

    /// <summary>
    /// How long bets are still accepted after the official end of betting, because the last ones may be on their way to the server.
    /// </summary>
    protected const double BetGraceSeconds = 0.5;

    /// <summary>The name that clients know for the phase in which players can bet.</summary>
    protected const string BetPhase = "bet";

    private readonly List<Session> sessions = [];

    /// <summary>What the players have bet and won in the current round.</summary>
    private readonly Ledger ledger;

    /// <summary>The current phase, under the name that clients know, and when it ends.</summary>
    private (string Name, double EndTime) phase;

    protected RoundGame(PracticeServer server, WindowGameInfo game) : base(server, game) => ledger = new(server, game.Title);

    // ---- open windows

    /// <summary>Called when a player opens the window. From then on, the player receives the game's events.</summary>
    protected void SubscribeToEvents(Session session)
    {
        sessions.RemoveAll(other => !other.IsOpen || other == session);
        sessions.Add(session);
    }

    /// <summary>Registers the command that a client sends when the player closes the window.</summary>
    protected void RegisterExitCommand(string command) => On(command, (session, _) =>
    {
        sessions.Remove(session);
        session.Reply(command);
    });

    /// <summary>Sends an event to all players who have the window open.</summary>
    protected void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in sessions.ToArray())
        {
            session.SendEvent(command, write);
        }
    }

    // ---- Gold

    protected override void Take(Account player, long gold) => ledger.Take(player, gold);

    private protected override void AddGold(Account player, long gold) => ledger.Pay(player, gold, notify: false);

    /// <summary>Returns a part of a bet to the player before the result is drawn.</summary>
    protected void Refund(Account player, long gold)
    {
        Pay(player, gold);
        ledger.LogRefund(player, gold);
    }

    /// <summary>
    /// Called when the result of a round has been drawn. The bets are then final, even if the server ends before
    /// clients have shown the result.
    /// </summary>
    protected void FinalizeBets() => ledger.Close();

    // ---- rounds

    protected void BeginPhase(string name, int seconds) => phase = (name, Clock.Now + seconds);

    /// <summary>Writes the current phase and its remaining seconds.</summary>
    protected OutgoingRequest WritePhase(OutgoingRequest message) =>
        message.WriteString(phase.Name).WriteByte((int)Math.Ceiling(phase.EndTime - Clock.Now));

    protected void RefuseIfBettingIsClosed()
    {
        if (phase.Name != BetPhase)
        {
            throw new RefusedException("Đã hết thời gian đặt cược.");
        }
    }

    /// <summary>
    /// Plays rounds for all players, one after the other. A round is a sequence of steps; each yields the seconds until the next one.
    /// </summary>
    protected void PlayRounds(Func<IEnumerator<double>> playRound) => Clock.RunSteps(RepeatRounds(playRound));

    private IEnumerator<double> RepeatRounds(Func<IEnumerator<double>> playRound)
    {
        while (true)
        {
            IEnumerator<double> steps = playRound();
            Exception? fault;
            while (TryRunNextStep(steps, out fault))
            {
                yield return Math.Max(MinPauseSeconds, steps.Current);
            }

            if (fault == null)
            {
                ledger.Close();
                yield return MinPauseSeconds;
                continue;
            }

            Server.Log.Error($"A round of {Info.Title} has been cancelled because of an error.", fault);
            ledger.RefundAll();
            yield return PauseAfterFailureSeconds;
            ledger.RefundAll(); // players can have bet during the pause, and the new round does not know these bets
        }
    }

    /// <summary>Returns false if the round is over or has failed.</summary>
    private static bool TryRunNextStep(IEnumerator<double> steps, out Exception? fault)
    {
        fault = null;
        try
        {
            return steps.MoveNext();
        }
        catch (Exception error)
        {
            fault = error;
            return false;
        }
    }
}
