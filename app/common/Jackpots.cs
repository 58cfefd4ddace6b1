namespace Korval.Common;

/// <summary>
/// The jackpots of all games as the server last told them, for every screen that shows one. It may tell that one has been won
/// while the winner's reels still turn: then it falls when they have stopped.
/// </summary>
public sealed class Jackpots : Component
{
    public static readonly int[] Bets = [100, 500, 1000, 10000];
    private readonly Dictionary<(string Game, int Bet), long> amounts = [];
    private readonly Dictionary<(string Game, int Bet), (long Amount, double ReceivedTime)> pendingDecreases = [];

    /// <summary>Some have changed.</summary>
    public Signal<Jackpots> Changed { get; } = new();

    /// <summary>None before the server has told of it. Bet 0 stands for the first one of a game, where a game has only one.</summary>
    public long? Find(string game, int bet) => amounts.TryGetValue((game, bet), out long amount) ? amount : null;

    /// <summary>0 for a game that has none at this bet.</summary>
    public long GetAmount(string game, int bet) => Find(game, bet) ?? 0;

    /// <summary>A list that ends early changes nothing.</summary>
    public void Read(IncomingMessage list)
    {
        foreach ((string game, List<(int Bet, int Amount)> pots) in list.ReadList(ReadGame))
        {
            foreach ((int bet, int amount) in pots)
            {
                Set((game, bet), amount);
            }

            if (pots.Count > 0)
            {
                Set((game, 0), pots[0].Amount);
            }
        }

        Changed.Raise(this);
    }

    private static (string Game, List<(int Bet, int Amount)> Pots) ReadGame(IncomingMessage list) =>
        (list.ReadString(), list.ReadList(static pair => (pair.ReadInt(), pair.ReadInt())));

    /// <summary>A game has asked for its own.</summary>
    public void Update(string game, int bet, long amount)
    {
        Set((game, bet), amount);
        Changed.Raise(this);
    }

    private void Set((string Game, int Bet) pot, long amount)
    {
        double told = pendingDecreases.Remove(pot, out (long Amount, double ReceivedTime) fall) ? fall.ReceivedTime : Host.Now;
        if (amount < amounts.GetValueOrDefault(pot) && Host.Get<MoneyManager>().HasPendingResult(told))
        {
            pendingDecreases[pot] = (amount, told);
        }
        else
        {
            amounts[pot] = amount;
        }
    }

    protected override void OnUpdate(double seconds)
    {
        if (pendingDecreases.Count > 0 && !Host.Get<MoneyManager>().HasPendingResult(pendingDecreases.Values.Max(static fall => fall.ReceivedTime)))
        {
            foreach (((string, int) pot, (long amount, _)) in pendingDecreases)
            {
                amounts[pot] = amount;
            }

            pendingDecreases.Clear();
            Changed.Raise(this);
        }
    }
}
