using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// A game in a window over the lobby. Its class says what each of its commands does and, if it plays rounds for all, how
/// a round goes. A request that fails costs nothing; a round that fails gives back all stakes, and the next one begins.
/// </summary>
public abstract class WindowGame
{
    private const double MinStepSeconds = 0.05, FaultPauseSeconds = 5;

    /// <summary>A bet sent in the last moment is still under way.</summary>
    protected const double GraceSeconds = 0.5;

    private readonly PracticeServer server;
    private readonly HouseGame game;
    private readonly List<Session> players = [];

    /// <summary>Stakes of the round that runs; none in a game without rounds, where each request settles itself.</summary>
    private Ledger? ledger;

    protected WindowGame(PracticeServer server, HouseGame game)
    {
        (this.server, this.game) = (server, game);
        Random = server.Options.GameRandom ?? (server.Options.RandomSeed is { } seed ? new(seed * 997 + game.Code.Sum(static letter => letter)) : new());
        server.Add(game);
    }

    protected PracticeServer Server => server;
    protected Clock Clock => server.Clock;

    /// <summary>Of its own: a further game changes nothing in the others when the server is seeded.</summary>
    protected Random Random { get; }

    /// <summary>What a command of the game does, for players who are logged in.</summary>
    protected void On(string command, PracticeServer.CommandHandler action) => server.OnPlayerCommand(command, action);

    // ---- the players who have the window open

    /// <summary>The player has opened the window. He hears of what goes on until he closes it or is gone.</summary>
    protected void Enter(Session player)
    {
        players.RemoveAll(other => !other.IsOpen || other == player);
        players.Add(player);
    }

    protected void Leave(Session player) => players.Remove(player);

    /// <summary>Tells an event to all who have the window open.</summary>
    protected void Broadcast(string command, Action<OutgoingRequest>? write = null)
    {
        foreach (Session player in players.ToArray())
        {
            player.Push(command, write);
        }
    }

    // ---- money

    /// <summary>Takes a stake, and refuses what the player cannot pay: then his client need not wait for the end of a turn.</summary>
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
                Clock.After(0, () => server.SessionOf(player)?.Push("GAME.EXIT", message => message.WriteByte(0).WriteLong(player.Gold).WriteString(game.Code)));
            }

            server.Take(player, gold);
        }
    }

    /// <summary>Pays a player, who may have gone meanwhile. He hears of it right after the answer that tells him why.</summary>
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

    /// <summary>The draw has decided the round: from now on it cannot be called off, however long its result is shown.</summary>
    protected void CloseLedger() => ledger!.Close();

    /// <summary>The jackpot of a bet; 0 where there is none.</summary>
    protected long GetJackpot(int bet) => server.Jackpots[game.Code, bet];

    protected void ContributeToJackpot(int bet, long gold) => server.Jackpots.AddToPot(game.Code, bet, gold);

    /// <summary>Pays out the jackpot of a bet, and tells how much it was.</summary>
    protected long PayJackpot(int bet, Account winner)
    {
        long won = server.Jackpots.ClaimPot(game.Code, bet, winner);
        Pay(winner, won);
        return won;
    }

    /// <summary>Answers a command with those who won much in this game. Jackpots come onto the board by themselves.</summary>
    protected void ShowGlory(string command) => On(command, (player, _) => server.BigWinBoards.ListWins(player, command, game.Code));

    /// <summary>Puts a big win onto the board.</summary>
    protected void AddToGloryBoard(Account winner, long bet, long winAmount) => server.BigWinBoards.AddWin(game.Code, winner.Name, bet, winAmount, isJackpot: false);

    /// <summary>Writes a finished play into the player's history.</summary>
    /// <param name="change">What it brought him in all: a lost stake of 100 is -100.</param>
    /// <returns>Its number there.</returns>
    protected long AddToHistory(Account player, long bet, long change) => server.History.AddPlay(player, game.Code, game.Title, bet, change);

    // ---- rounds

    /// <summary>Plays rounds for all, one after the other: steps that say how many seconds to wait between them.</summary>
    protected void PlayRounds(Func<IEnumerator<double>> playRound)
    {
        ledger = new(server);
        IEnumerator<double> steps = playRound();
        RunNextStep();

        void RunNextStep()
        {
            double rest = 0;
            try
            {
                if (steps.MoveNext())
                {
                    rest = steps.Current;
                }
                else
                {
                    ledger.Close();
                    steps = playRound();
                }
            }
            catch (Exception fault)
            {
                server.Log.Error($"A round of {game.Title} has been called off.", fault);
                ledger.RefundAll();
                steps = playRound();
                rest = FaultPauseSeconds;
            }

            Clock.After(Math.Max(MinStepSeconds, rest), RunNextStep); // a round that never waits must not stop the clock
        }
    }
}
