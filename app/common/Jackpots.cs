namespace Korval.Common;

/// <summary>The jackpots of all games as the server last told them, for every screen that shows one.</summary>
public sealed class Jackpots
{
    public static readonly int[] Bets = [100, 500, 1000, 10000];
    private readonly Dictionary<(string Game, int Bet), long> amounts = [];

    /// <summary>Some have changed.</summary>
    public Signal<Jackpots> Changed { get; } = new();

    /// <summary>None before the server has told of it. Bet 0 stands for the first one of a game, where a game has only one.</summary>
    public long? Find(string game, int bet) => amounts.TryGetValue((game, bet), out long amount) ? amount : null;

    /// <summary>0 for a game that has none at this bet.</summary>
    public long Of(string game, int bet) => Find(game, bet) ?? 0;

    /// <summary>A list that ends early changes nothing.</summary>
    public void Read(IncomingMessage list)
    {
        foreach ((string game, List<(int Bet, int Amount)> pots) in list.ReadList(list.ReadByte(), ReadGame))
        {
            foreach ((int bet, int amount) in pots)
            {
                amounts[(game, bet)] = amount;
            }

            if (pots.Count > 0)
            {
                amounts[(game, 0)] = pots[0].Amount;
            }
        }

        Changed.Raise(this);
    }

    private static (string Game, List<(int Bet, int Amount)> Pots) ReadGame(IncomingMessage list) =>
        (list.ReadString(), list.ReadList(list.ReadByte(), static pair => (pair.ReadInt(), pair.ReadInt())));

    /// <summary>A game has asked for its own.</summary>
    public void Tell(string game, int bet, long amount)
    {
        amounts[(game, bet)] = amount;
        Changed.Raise(this);
    }
}
