namespace Korval.Common;

/// <summary>
/// The jackpots of all games, as last reported by the server. A jackpot that the player wins falls to a lower amount, which the
/// server reports while the reels are still spinning. To keep the win secret, this amount is shown only after the result.
/// </summary>
public sealed class Jackpots : Component
{
    public static readonly int[] Bets = [100, 500, 1000, 10000];
    private readonly Dictionary<(string Game, int Bet), long> amounts = [];
    private readonly Dictionary<(string Game, int Bet), (long Amount, double ReceivedTime)> pendingDecreases = [];

    /// <summary>Raised when any jackpot has changed.</summary>
    public Signal<Jackpots> Changed { get; } = new();

    /// <summary>Returns a jackpot, or null if the server has not reported it yet. Bet 0 stands for the game's first jackpot.</summary>
    public long? Find(string game, int bet) => amounts.TryGetValue((game, bet), out long amount) ? amount : null;

    /// <summary>Returns a jackpot, or 0 if the game has none at this bet.</summary>
    public long GetAmount(string game, int bet) => Find(game, bet) ?? 0;

    /// <summary>Reads the server's list of jackpots. If the list is incomplete, nothing changes.</summary>
    public void Read(IncomingMessage list)
    {
        foreach ((string game, List<(int Bet, int Amount)> jackpots) in list.ReadList(ReadGameJackpots))
        {
            foreach ((int bet, int amount) in jackpots)
            {
                SetAmount((game, bet), amount);
            }

            if (jackpots.Count > 0)
            {
                SetAmount((game, 0), jackpots[0].Amount);
            }
        }

        Changed.Raise(this);
    }

    private static (string Game, List<(int Bet, int Amount)> Jackpots) ReadGameJackpots(IncomingMessage list) =>
        (list.ReadString(), list.ReadList(static pair => (pair.ReadInt(), pair.ReadInt())));

    /// <summary>Stores a jackpot that a game has received in reply to its own request.</summary>
    public void Update(string game, int bet, long amount)
    {
        SetAmount((game, bet), amount);
        Changed.Raise(this);
    }

    private void SetAmount((string Game, int Bet) jackpotKey, long amount)
    {
        double receivedTime = pendingDecreases.Remove(jackpotKey, out (long Amount, double ReceivedTime) pendingDecrease)
            ? pendingDecrease.ReceivedTime
            : Host.Now;
        if (amount < amounts.GetValueOrDefault(jackpotKey) && Host.Get<MoneyManager>().HasPendingResult(receivedTime))
        {
            pendingDecreases[jackpotKey] = (amount, receivedTime);
        }
        else
        {
            amounts[jackpotKey] = amount;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        if (pendingDecreases.Count > 0
            && !Host.Get<MoneyManager>().HasPendingResult(pendingDecreases.Values.Max(static decrease => decrease.ReceivedTime)))
        {
            foreach (((string, int) jackpotKey, (long amount, _)) in pendingDecreases)
            {
                amounts[jackpotKey] = amount;
            }

            pendingDecreases.Clear();
            Changed.Raise(this);
        }
    }
}
