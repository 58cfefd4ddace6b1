namespace Korval.Practice;

/// <summary>
/// The base class of all games except card games. A derived class registers its commands. If a request fails, it costs the player nothing.
/// </summary>
public abstract class WindowGame
{
    protected WindowGame(PracticeServer server, WindowGameInfo game)
    {
        Server = server;
        Info = game;
        Random = server.Options.WindowGameRandom
            ?? (server.Options.RandomSeed is { } seed ? new(seed * 997 + game.Code.Sum(static character => character)) : new());
    }

    protected PracticeServer Server { get; }
    public WindowGameInfo Info { get; }
    protected Clock Clock => Server.Clock;

    /// <summary>The game's own random numbers. With a fixed seed in tests, adding a game does not change the results of the others.</summary>
    protected Random Random { get; }

    /// <summary>Sets what happens when a player who is logged in sends a command.</summary>
    protected void On(string command, PracticeServer.CommandHandler action) => Server.OnPlayerCommand(command, action);

    // ---- Gold

    /// <summary>
    /// Takes a bet. If the player cannot pay, the request is refused, and an event tells the client that the player
    /// can leave the game again.
    /// </summary>
    protected virtual void Take(Account player, long gold)
    {
        if (gold > Server.Cashier.GetFreeGold(player))
        {
            Clock.After(0, () => Server.FindSession(player)?.SendEvent("GAME.EXIT", message => message
                .WriteByte(0).WriteLong(player.Gold).WriteString(Info.Code)));
        }

        Server.Cashier.Take(player, gold);
    }

    /// <summary>Pays a player, who may have disconnected. The new balance is sent after the reply that shows the win.</summary>
    protected void Pay(Account player, long gold)
    {
        AddGold(player, gold);
        Clock.After(0, () => Server.Cashier.SendBalance(player));
    }

    private protected virtual void AddGold(Account player, long gold) => Server.Cashier.Pay(player, gold, notify: false);

    /// <summary>Returns the jackpot for a bet; 0 if there is none.</summary>
    protected long GetJackpot(int bet) => Server.Jackpots[Info.Code, bet];

    protected void ContributeToJackpot(int bet, long gold) => Server.Jackpots.AddToJackpot(Info.Code, bet, gold);

    /// <summary>Pays the jackpot for a bet to a player, and returns the amount.</summary>
    protected long PayJackpot(int bet, Account winner)
    {
        long winAmount = Server.Jackpots.ClaimJackpot(Info.Code, bet, winner);
        Pay(winner, winAmount);
        return winAmount;
    }

    /// <summary>Pays the winnings of a spin, and adds a big win to the game's list.</summary>
    /// <param name="winAmount">The prize without the jackpot.</param>
    /// <returns>The prize including the jackpot.</returns>
    protected long PayPrize(Account winner, int bet, long winAmount, bool isBigWin, bool isJackpot)
    {
        if (winAmount > 0)
        {
            Pay(winner, winAmount);
        }

        if (isBigWin)
        {
            AddBigWin(winner, bet, winAmount);
        }

        return winAmount + (isJackpot ? PayJackpot(bet, winner) : 0);
    }

    /// <summary>Registers the command that returns the game's list of big wins.</summary>
    protected void RegisterBigWinsCommand(string command) =>
        On(command, (session, _) => Server.BigWins.SendWins(session, command, Info.Code));

    /// <summary>Adds a big win to the game's list. Jackpots are added automatically.</summary>
    protected void AddBigWin(Account winner, long bet, long winAmount) =>
        Server.BigWins.AddWin(Info.Code, winner.Name, bet, winAmount, isJackpot: false);

    /// <summary>Adds a finished round or spin to the player's history.</summary>
    /// <param name="balanceChange">The change of the player's balance. A lost bet of 100 is -100.</param>
    /// <returns>The number of the new entry.</returns>
    protected long AddToHistory(Account player, long bet, long balanceChange) =>
        Server.History.AddEntry(player, Info.Code, Info.Title, bet, balanceChange);
}
