using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The base class of all games except card games. A derived class registers its commands, and defines a round if all players play
/// together. If a request fails, it costs the player nothing. If a round fails, all bets are refunded and the next round begins.
/// </summary>
public abstract class WindowGame
{
    private const double MinStepSeconds = 0.05, PauseAfterFailureSeconds = 5;

    /// <summary>
    /// How long bets are still accepted after the official end of betting, because the last ones may be on their way to the server.
    /// </summary>
    protected const double BetGraceSeconds = 0.5;

    private readonly PracticeServer server;
    private readonly WindowGameInfo game;
    private readonly List<Session> sessions = [];

    /// <summary>The bets of the current round; null in a game without rounds, in which each request is settled immediately.</summary>
    private Ledger? ledger;

    protected WindowGame(PracticeServer server, WindowGameInfo game)
    {
        this.server = server;
        this.game = game;
        Random = server.Options.WindowGameRandom
            ?? (server.Options.RandomSeed is { } seed ? new(seed * 997 + game.Code.Sum(static character => character)) : new());
        server.Add(game);
    }

    protected PracticeServer Server => server;
    protected Clock Clock => server.Clock;

    /// <summary>The game's own random numbers. With a fixed seed in tests, adding a game does not change the results of the others.</summary>
    protected Random Random { get; }

    /// <summary>Sets what happens when a player who is logged in sends a command.</summary>
    protected void On(string command, PracticeServer.CommandHandler action) => server.OnPlayerCommand(command, action);

    // ---- open windows

    /// <summary>Called when a player opens the window. From then on, the player receives the game's events.</summary>
    protected void SubscribeToEvents(Session session)
    {
        sessions.RemoveAll(other => !other.IsOpen || other == session);
        sessions.Add(session);
    }

    protected void UnsubscribeFromEvents(Session session) => sessions.Remove(session);

    /// <summary>Sends an event to all players who have the window open.</summary>
    protected void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session session in sessions.ToArray())
        {
            session.SendEvent(command, write);
        }
    }

    // ---- Gold

    /// <summary>
    /// Takes a bet. If the player cannot pay, the request is refused, and an event tells the client that the player
    /// can leave the game again.
    /// </summary>
    protected void Take(Account player, long gold)
    {
        if (ledger != null)
        {
            ledger.Take(player, gold);
        }
        else
        {
            if (gold > server.GetFreeGold(player))
            {
                Clock.After(0, () => server.FindSession(player)?.SendEvent("GAME.EXIT", message => message
                    .WriteByte(0).WriteLong(player.Gold).WriteString(game.Code)));
            }

            server.Take(player, gold);
        }
    }

    /// <summary>Pays a player, who may have disconnected. The new balance is sent after the reply that shows the win.</summary>
    protected void Pay(Account player, long gold)
    {
        if (ledger != null)
        {
            ledger.Pay(player, gold, notify: false);
        }
        else
        {
            server.Pay(player, gold, notify: false);
        }

        Clock.After(0, () => server.SendBalance(player));
    }

    /// <summary>
    /// Called when the result of a round has been drawn. The bets are then final, even if the server ends before
    /// clients have shown the result.
    /// </summary>
    protected void FinalizeBets() => ledger!.Close();

    /// <summary>Returns the jackpot for a bet; 0 if there is none.</summary>
    protected long GetJackpot(int bet) => server.Jackpots[game.Code, bet];

    protected void ContributeToJackpot(int bet, long gold) => server.Jackpots.AddToJackpot(game.Code, bet, gold);

    /// <summary>Pays the jackpot for a bet to a player, and returns the amount.</summary>
    protected long PayJackpot(int bet, Account winner)
    {
        long winAmount = server.Jackpots.ClaimJackpot(game.Code, bet, winner);
        Pay(winner, winAmount);
        return winAmount;
    }

    /// <summary>Registers the command that returns the game's list of big wins.</summary>
    protected void RegisterBigWinsCommand(string command) =>
        On(command, (session, _) => server.BigWins.SendWins(session, command, game.Code));

    /// <summary>Adds a big win to the game's list. Jackpots are added automatically.</summary>
    protected void AddBigWin(Account winner, long bet, long winAmount) =>
        server.BigWins.AddWin(game.Code, winner.Name, bet, winAmount, isJackpot: false);

    /// <summary>Adds a finished round or spin to the player's history.</summary>
    /// <param name="balanceChange">The change of the player's balance. A lost bet of 100 is -100.</param>
    /// <returns>The number of the new entry.</returns>
    protected long AddToHistory(Account player, long bet, long balanceChange) =>
        server.History.AddEntry(player, game.Code, game.Title, bet, balanceChange);

    // ---- rounds

    /// <summary>
    /// Plays rounds for all players, one after the other. A round is a sequence of steps; each yields the seconds until the next one.
    /// </summary>
    protected void PlayRounds(Func<IEnumerator<double>> playRound)
    {
        ledger = new(server);
        IEnumerator<double> steps = playRound();
        bool hasRoundFailed = false;
        RunNextStep();

        void RunNextStep()
        {
            double delaySeconds = 0;
            try
            {
                if (hasRoundFailed)
                {
                    hasRoundFailed = false;
                    ledger.RefundAll(); // players can have bet during the pause, and the new round does not know these bets
                }

                if (steps.MoveNext())
                {
                    delaySeconds = steps.Current;
                }
                else
                {
                    ledger.Close();
                    steps = playRound();
                }
            }
            catch (Exception fault)
            {
                server.Log.Error($"A round of {game.Title} has been cancelled because of an error.", fault);
                ledger.RefundAll();
                hasRoundFailed = true;
                steps = playRound();
                delaySeconds = PauseAfterFailureSeconds;
            }

            // The minimum delay is needed because a round without pauses would block the server.
            Clock.After(Math.Max(MinStepSeconds, delaySeconds), RunNextStep);
        }
    }
}
