using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The jackpots of all games. They grow with what is played in the whole portal, and now and then one of its many
/// players takes one.
/// </summary>
public sealed class Jackpots
{
    private const double UpdateIntervalSeconds = 4, BotWinChance = 0.04;

    /// <summary>By then the slowest reels have stopped.</summary>
    private const double MaxSpinSeconds = 7;

    /// <summary>One jackpot: of a game, at a bet.</summary>
    private sealed record Pot(HouseGame Game, int Bet, Amounts Amounts)
    {
        private string Key => $"{Game.Code} {Bet}";

        /// <summary>It starts anew with so much.</summary>
        public int InitialAmount => Bet * Game.JackpotMultiplier;

        public long Amount
        {
            get => Amounts.GetValueOrDefault(Key);
            set => Amounts[Key] = value;
        }

        /// <summary>What a winner's reels have yet to show.</summary>
        public long? PendingWin { get; set; }

        /// <summary>What players see.</summary>
        public long ShownAmount => PendingWin ?? Amount;
    }

    /// <summary>By the key of the game and the bet.</summary>
    private sealed class Amounts : Dictionary<string, long>;

    private readonly PracticeServer server;
    private readonly List<Pot> pots = [];
    private readonly Amounts amounts;
    private readonly bool isFirstStart;
    private readonly Random random;

    internal Jackpots(PracticeServer server)
    {
        this.server = server;
        amounts = server.Accounts.GetData<Amounts>();
        isFirstStart = amounts.Count == 0;
        random = server.Options.MakeRandom();
        server.OnPlayerCommand("MINIGAME.GET_POT_ALL", (session, _) => session.Reply("MINIGAME.GET_POT_ALL", WriteAmounts));
        server.Clock.Every(UpdateIntervalSeconds, Update);
    }

    internal void Add(HouseGame game)
    {
        foreach (int bet in game.JackpotMultiplier > 0 ? game.Bets : [])
        {
            Pot pot = new(game, bet, amounts);
            pot.Amount = pot.Amount >= pot.InitialAmount ? pot.Amount : SimulateAmount(game, bet, random);
            pots.Add(pot);
        }
    }

    /// <summary>One that has grown for a while.</summary>
    internal static long SimulateAmount(HouseGame game, int bet, Random random) => (long)((long)bet * game.JackpotMultiplier * (1.05 + 0.6 * random.NextDouble()));

    /// <summary>The house is older than this evening: some have been won already.</summary>
    internal void Begin()
    {
        for (int i = 0; i < 3 && isFirstStart; i++)
        {
            SimulateBotWin();
        }

        UpdateSummary();
    }

    /// <summary>The jackpot of a game at a bet, as players see it; 0 where there is none.</summary>
    public long this[string game, int bet] => Find(game, bet)?.ShownAmount ?? 0;

    /// <summary>The largest, for the page to which an event leads. It is read beside the server's own thread.</summary>
    internal string Summary { get; private set; } = "";

    private void UpdateSummary() => Summary = string.Join('\n', pots.OrderByDescending(static pot => pot.ShownAmount).Take(20)
        .Select(static pot => string.Create(CultureInfo.InvariantCulture, $"{pot.Game.Title}, cược {pot.Bet:N0}: {pot.ShownAmount:N0} Gold")));

    /// <summary>All of them as they are, by game and bet.</summary>
    internal IReadOnlyDictionary<string, long> All => amounts;

    private Pot? Find(string game, int bet) => pots.Find(pot => pot.Game.Code == game && pot.Bet == bet);

    /// <summary>A part of a bet goes into the jackpot.</summary>
    public void AddToPot(string game, int bet, long amount)
    {
        if (Find(game, bet) is { } pot)
        {
            pot.Amount = Math.Min(int.MaxValue, pot.Amount + amount);
            server.UndoOnFailure(() => pot.Amount -= amount);
        }
    }

    /// <summary>A player has won the jackpot: it starts anew, and all others hear of it when his reels have stopped.</summary>
    /// <returns>How much it was; nothing where there is none.</returns>
    public long ClaimPot(string game, int bet, Account winner)
    {
        if (Find(game, bet) is not { } pot)
        {
            return 0;
        }

        long won = ResetPot(pot);
        pot.PendingWin = won;
        Clock.Timer news = server.Clock.After(MaxSpinSeconds, () => AnnounceWin(pot, winner.Name, won));
        server.UndoOnFailure(() =>
        {
            news.Stop();
            (pot.PendingWin, pot.Amount) = (null, pot.Amount + won - pot.InitialAmount);
        });
        return won;
    }

    private long ResetPot(Pot pot)
    {
        long won = pot.Amount;
        pot.Amount = pot.InitialAmount;
        server.Accounts.RequireSave();
        return won;
    }

    private void AnnounceWin(Pot pot, string player, long amount)
    {
        pot.PendingWin = null;
        server.BigWinBoards.AddWin(pot.Game.Code, player, pot.Bet, amount, isJackpot: true);
        server.LobbyNews.AddWinNews($"Chúc mừng {Highlight(player)} trúng hũ {Highlight($"{amount:N0} Gold")} ở {pot.Game.Title}!");
        server.Broadcast("NOTIFY_ALL", note => note
            .WriteByte(0).WriteString(player).WriteString($"{pot.Bet:N0}").WriteString($"{amount:N0}").WriteString(pot.Game.Title));
    }

    private static string Highlight(string text) => $"<color=#FFC63D><b>{text}</b></color>";

    private void Update()
    {
        foreach (Pot pot in pots)
        {
            pot.Amount = Math.Min(int.MaxValue, pot.Amount + (long)(pot.InitialAmount / 2_000 * random.NextDouble()));
        }

        if (random.NextDouble() < BotWinChance)
        {
            SimulateBotWin();
        }

        UpdateSummary();
        server.Broadcast("MINIGAME.POT_CHANGED", note => WriteAmounts(note.WriteByte(0)));
    }

    private void SimulateBotWin()
    {
        (Pot lucky, Account winner) = (pots[random.Next(pots.Count)], BotAccounts.PickRandom(random));
        if (server.Bots.Idle.Any(bot => bot.Id == winner.Id)) // at a table everybody sees that his purse has not grown
        {
            AnnounceWin(lucky, winner.Name, ResetPot(lucky));
        }
    }

    private void WriteAmounts(OutgoingRequest list)
    {
        list.WriteList([.. pots.GroupBy(static pot => pot.Game)], static (row, game) =>
            row.WriteString(game.Key.Code).WriteList([.. game], static (pair, pot) => pair.WriteInt(pot.Bet).WriteInt((int)pot.ShownAmount)));
    }
}
