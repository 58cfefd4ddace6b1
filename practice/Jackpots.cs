using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The jackpots of all games. They grow with what is played in the whole portal, and now and then one of its many
/// players takes one.
/// </summary>
public sealed class Jackpots
{
    private const double ChangeSeconds = 4, BreakChance = 0.04;

    /// <summary>By then the slowest reels have stopped.</summary>
    private const double ReelsRest = 7;

    /// <summary>One jackpot: of a game, at a bet.</summary>
    private sealed record Pot(HouseGame Game, int Bet, Amounts Amounts)
    {
        private string Key => $"{Game.Code} {Bet}";

        /// <summary>It starts anew with so much.</summary>
        public int Seed => Bet * Game.JackpotTimes;

        public long Amount
        {
            get => Amounts.GetValueOrDefault(Key);
            set => Amounts[Key] = value;
        }

        /// <summary>What a winner's reels have yet to show.</summary>
        public long? Won { get; set; }

        /// <summary>What players see.</summary>
        public long Shown => Won ?? Amount;
    }

    /// <summary>By the key of the game and the bet.</summary>
    private sealed class Amounts : Dictionary<string, long>;

    private readonly PracticeServer server;
    private readonly List<Pot> pots = [];
    private readonly Amounts amounts;
    private readonly bool isNew;
    private readonly Random random;

    internal Jackpots(PracticeServer server)
    {
        this.server = server;
        amounts = server.Accounts.Keep<Amounts>();
        isNew = amounts.Count == 0;
        random = server.Options.MakeRandom();
        server.OnPlayer("MINIGAME.GET_POT_ALL", (session, _) => session.Reply("MINIGAME.GET_POT_ALL", Write));
        server.Clock.Every(ChangeSeconds, Live);
    }

    internal void Add(HouseGame game)
    {
        foreach (int bet in game.JackpotTimes > 0 ? game.Bets : [])
        {
            Pot pot = new(game, bet, amounts);
            pot.Amount = pot.Amount >= pot.Seed ? pot.Amount : Imagine(game, bet, random);
            pots.Add(pot);
        }
    }

    /// <summary>One that has grown for a while.</summary>
    internal static long Imagine(HouseGame game, int bet, Random luck) => (long)((long)bet * game.JackpotTimes * (1.05 + 0.6 * luck.NextDouble()));

    /// <summary>The house is older than this evening: some have been won already.</summary>
    internal void Begin()
    {
        for (int i = 0; i < 3 && isNew; i++)
        {
            TakeAny();
        }

        Write();
    }

    /// <summary>The jackpot of a game at a bet, as players see it; 0 where there is none.</summary>
    public long this[string game, int bet] => Find(game, bet)?.Shown ?? 0;

    /// <summary>The largest, for the page to which an event leads. It is read beside the server's own thread.</summary>
    internal string Written { get; private set; } = "";

    private void Write() => Written = string.Join('\n', pots.OrderByDescending(static pot => pot.Shown).Take(20)
        .Select(static pot => string.Create(CultureInfo.InvariantCulture, $"{pot.Game.Title}, cược {pot.Bet:N0}: {pot.Shown:N0} Gold")));

    /// <summary>All of them as they are, by game and bet.</summary>
    internal IReadOnlyDictionary<string, long> All => amounts;

    private Pot? Find(string game, int bet) => pots.Find(pot => pot.Game.Code == game && pot.Bet == bet);

    /// <summary>A part of a bet goes into the jackpot.</summary>
    public void Feed(string game, int bet, long amount)
    {
        if (Find(game, bet) is { } pot)
        {
            pot.Amount = Math.Min(int.MaxValue, pot.Amount + amount);
            server.OnFailure(() => pot.Amount -= amount);
        }
    }

    /// <summary>A player has won the jackpot: it starts anew, and all others hear of it when his reels have stopped.</summary>
    /// <returns>How much it was; nothing where there is none.</returns>
    public long Break(string game, int bet, Account winner)
    {
        if (Find(game, bet) is not { } pot)
        {
            return 0;
        }

        long won = Empty(pot);
        pot.Won = won;
        Clock.Alarm news = server.Clock.After(ReelsRest, () => Tell(pot, winner.Name, won));
        server.OnFailure(() =>
        {
            news.Stop();
            (pot.Won, pot.Amount) = (null, pot.Amount + won - pot.Seed);
        });
        return won;
    }

    private long Empty(Pot pot)
    {
        long won = pot.Amount;
        pot.Amount = pot.Seed;
        server.Accounts.Decide();
        return won;
    }

    private void Tell(Pot pot, string player, long won)
    {
        pot.Won = null;
        server.Glory.Add(pot.Game.Code, player, pot.Bet, won, isJackpot: true);
        server.Lobby.Honour($"Chúc mừng {Strong(player)} trúng hũ {Strong($"{won:N0} Gold")} ở {pot.Game.Title}!");
        server.Everyone("NOTIFY_ALL", note => note
            .WriteByte(0).WriteString(player).WriteString($"{pot.Bet:N0}").WriteString($"{won:N0}").WriteString(pot.Game.Title));
    }

    private static string Strong(string text) => $"<color=#FFC63D><b>{text}</b></color>";

    private void Live()
    {
        foreach (Pot pot in pots)
        {
            pot.Amount = Math.Min(int.MaxValue, pot.Amount + (long)(pot.Seed / 2_000 * random.NextDouble()));
        }

        if (random.NextDouble() < BreakChance)
        {
            TakeAny();
        }

        Write();
        server.Everyone("MINIGAME.POT_CHANGED", note => Write(note.WriteByte(0)));
    }

    private void TakeAny()
    {
        Pot lucky = pots[random.Next(pots.Count)];
        Tell(lucky, Regulars.Someone(random).Name, Empty(lucky));
    }

    private void Write(OutgoingRequest list)
    {
        list.WriteList([.. pots.GroupBy(static pot => pot.Game)], static (row, game) =>
            row.WriteString(game.Key.Code).WriteList([.. game], static (pair, pot) => pair.WriteInt(pot.Bet).WriteInt((int)pot.Shown)));
    }
}
