using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// The jackpots of all games. They grow with the players' bets and also by themselves, as if many people were playing. From time to
/// time a bot wins one.
/// </summary>
public sealed class Jackpots
{
    private const double UpdateIntervalSeconds = 4, BotWinChance = 0.04;

    /// <summary>The time after which even the slowest reels have stopped.</summary>
    private const double MaxSpinSeconds = 7;

    /// <summary>The jackpot of a game for one bet.</summary>
    private sealed record Jackpot(WindowGameInfo Game, int Bet, Amounts Amounts)
    {
        private string Key => $"{Game.Code} {Bet}";

        /// <summary>The bet as players see it; empty if the jackpot belongs to no bet, because it is the only one of its game.</summary>
        public string BetText => Game.Bets.Count == 1 ? "" : $"{Bet:N0}";

        /// <summary>The amount to which the jackpot is reset when somebody has won it.</summary>
        public int InitialAmount => Bet * Game.InitialJackpotInBets;

        public long Amount
        {
            get => Amounts.GetValueOrDefault(Key);
            set => Amounts[Key] = value;
        }

        /// <summary>The amount that a player has just won, while their reels are still turning; otherwise null.</summary>
        public long? PendingWinAmount { get; set; }

        /// <summary>The amount that clients show. It does not reveal a win before the winner's reels have stopped.</summary>
        public long ShownAmount => PendingWinAmount ?? Amount;
    }

    /// <summary>The amounts by game code and bet.</summary>
    private sealed class Amounts : Dictionary<string, long>;

    private readonly PracticeServer server;
    private readonly List<Jackpot> jackpots = [];
    private readonly Amounts amounts;
    private readonly bool isFirstStart;
    private readonly Random random;

    internal Jackpots(PracticeServer server)
    {
        this.server = server;
        amounts = server.Accounts.GetPortalData<Amounts>();
        isFirstStart = amounts.Count == 0;
        random = server.Options.MakeRandom();
        server.OnPlayerCommand("MINIGAME.GET_POT_ALL", (session, _) => session.Reply("MINIGAME.GET_POT_ALL", WriteAmounts));
        server.Clock.Every(UpdateIntervalSeconds, UpdateAmounts);
    }

    internal void Add(WindowGameInfo game)
    {
        foreach (int bet in game.InitialJackpotInBets > 0 ? game.Bets : [])
        {
            Jackpot jackpot = new(game, bet, amounts);
            jackpot.Amount = jackpot.Amount >= jackpot.InitialAmount ? jackpot.Amount : SimulateAmount(game, bet, random);
            jackpots.Add(jackpot);
        }
    }

    /// <summary>Returns a random amount for a jackpot that seems to have been growing for a while.</summary>
    internal static long SimulateAmount(WindowGameInfo game, int bet, Random random) =>
        (long)((long)bet * game.InitialJackpotInBets * (1.05 + 0.6 * random.NextDouble()));

    /// <summary>
    /// Called when all games have been added. On the very first start, bots win some jackpots, as if the portal had existed before.
    /// </summary>
    internal void Start()
    {
        for (int i = 0; i < 3 && isFirstStart; i++)
        {
            SimulateBotWin();
        }

        UpdateLargestJackpotsText();
    }

    /// <summary>The jackpot of a game for a bet, as players see it; 0 if there is none.</summary>
    public long this[string game, int bet] => Find(game, bet)?.ShownAmount ?? 0;

    /// <summary>
    /// The text of the web page with the largest jackpots. It is prepared in advance, because other threads request web pages.
    /// </summary>
    internal string LargestJackpotsText { get; private set; } = "";

    private void UpdateLargestJackpotsText()
    {
        IEnumerable<Jackpot> largestJackpots = jackpots.OrderByDescending(static jackpot => jackpot.ShownAmount).Take(20);
        LargestJackpotsText = string.Join('\n', largestJackpots.Select(static jackpot =>
        {
            string bet = jackpot.BetText.Length > 0 ? $", cược {jackpot.BetText}" : "";
            return string.Create(CultureInfo.InvariantCulture, $"{jackpot.Game.Title}{bet}: {jackpot.ShownAmount:N0} Gold");
        }));
    }

    /// <summary>The actual amounts by game code and bet. Clients may still show a jackpot that has just been won.</summary>
    internal IReadOnlyDictionary<string, long> CurrentAmounts => amounts;

    private Jackpot? Find(string game, int bet) => jackpots.Find(jackpot => jackpot.Game.Code == game && jackpot.Bet == bet);

    /// <summary>Adds part of a bet to the jackpot.</summary>
    public void AddToJackpot(string game, int bet, long amount)
    {
        if (Find(game, bet) is { } jackpot)
        {
            jackpot.Amount = Math.Min(int.MaxValue, jackpot.Amount + amount);
            server.Steps.UndoOnFailure(() => jackpot.Amount -= amount);
        }
    }

    /// <summary>Resets a jackpot that a player has won. The win is announced when the player's reels have stopped.</summary>
    /// <returns>The amount won; 0 if there is no such jackpot.</returns>
    public long ClaimJackpot(string game, int bet, Account winner)
    {
        if (Find(game, bet) is not { } jackpot)
        {
            return 0;
        }

        long winAmount = ResetJackpot(jackpot);
        jackpot.PendingWinAmount = winAmount;
        Clock.Timer announcement = server.Clock.After(MaxSpinSeconds, () => AnnounceWin(jackpot, winner.Name, winAmount));
        server.Steps.UndoOnFailure(() =>
        {
            announcement.Stop();
            jackpot.PendingWinAmount = null;
            jackpot.Amount += winAmount - jackpot.InitialAmount;
        });
        return winAmount;
    }

    private long ResetJackpot(Jackpot jackpot)
    {
        long winAmount = jackpot.Amount;
        jackpot.Amount = jackpot.InitialAmount;
        server.Accounts.RequireSave();
        return winAmount;
    }

    private void AnnounceWin(Jackpot jackpot, string player, long amount)
    {
        jackpot.PendingWinAmount = null;
        server.BigWins.AddWin(jackpot.Game.Code, player, jackpot.Bet, amount, isJackpot: true);
        string winText = FormatHighlighted($"{amount:N0} Gold");
        server.LobbyNews.AddWinNews($"Chúc mừng {FormatHighlighted(player)} trúng hũ {winText} ở {jackpot.Game.Title}!");
        server.Broadcast("NOTIFY_ALL", message => message
            .WriteByte(0).WriteString(player).WriteString(jackpot.BetText).WriteString($"{amount:N0}").WriteString(jackpot.Game.Title));
    }

    private static string FormatHighlighted(string text) => $"<color=#FFC63D><b>{text}</b></color>";

    private void UpdateAmounts()
    {
        foreach (Jackpot jackpot in jackpots)
        {
            jackpot.Amount = Math.Min(int.MaxValue, jackpot.Amount + (long)(jackpot.InitialAmount / 2_000 * random.NextDouble()));
        }

        if (random.NextDouble() < BotWinChance)
        {
            SimulateBotWin();
        }

        UpdateLargestJackpotsText();
        server.Broadcast("MINIGAME.POT_CHANGED", message => WriteAmounts(message.WriteByte(0)));
    }

    private void SimulateBotWin()
    {
        Jackpot jackpot = jackpots[random.Next(jackpots.Count)];
        Account winner = BotAccounts.PickRandom(random);

        // A bot at a table cannot win: the other players would see that its balance does not change.
        if (server.Bots.AvailableBots.Any(bot => bot.Id == winner.Id))
        {
            AnnounceWin(jackpot, winner.Name, ResetJackpot(jackpot));
        }
    }

    private void WriteAmounts(OutgoingRequest message)
    {
        message.WriteList([.. jackpots.GroupBy(static jackpot => jackpot.Game)], static (row, game) => row
            .WriteString(game.Key.Code)
            .WriteList([.. game], static (potRow, jackpot) => potRow.WriteInt(jackpot.Bet).WriteInt((int)jackpot.ShownAmount)));
    }
}
