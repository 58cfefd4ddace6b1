using Korval.Net;

namespace Korval.Practice;

/// <summary>A large slot on a screen of its own, with free spins, a bonus game and a jackpot for each bet.</summary>
public abstract class LargeSlot : WindowGame
{
    private const int ContributionDivisor = 50, BigWinMultiplier = 10, MaxAwardCount = 99;

    /// <summary>Free spins are played with the bet and the lines that have won them.</summary>
    public sealed class FreeSpins
    {
        public int Left { get; set; }
        public int Bet { get; set; }
        public int[] Lines { get; set => field = [.. value.Where(IsValidLine)]; } = [];
    }

    private sealed class AllFreeSpins
    {
        /// <summary>By the key of the game, and by the bet where each has its own.</summary>
        public Dictionary<string, FreeSpins> Games { get; init; } = [];
    }

    private static bool IsValidLine(int line) => line >= 0 && line < SlotRules.Lines.Length;

    private readonly string code, command;
    private readonly SlotRules rules;
    private readonly int[] bets;

    /// <summary>Won in trial play: they are worth nothing, and are not kept.</summary>
    private readonly Dictionary<Account, FreeSpins> trialFreeSpins = [];

    /// <param name="server">It runs there.</param>
    /// <param name="command">Its commands begin with it.</param>
    /// <param name="rules">What the symbols bring.</param>
    /// <param name="bets">On each line, in the order of the offer.</param>
    protected LargeSlot(PracticeServer server, HouseGame game, string command, SlotRules rules, params int[] bets)
        : base(server, game with { Bets = bets, PrizeMultipliers = [.. rules.Symbols.Where(static symbol => symbol.PrizeType == SlotPrizeType.Gold).Select(static symbol => (double)symbol.PrizeForFour)] })
    {
        (code, this.command, this.rules, this.bets) = (game.Code, command, rules, bets);
        On(command + ".GET_INFO", (player, _) => player.Reply(command + ".GET_INFO", WriteInfo));
        On(command + ".GET_INFO_DETAIL", SendBetInfo);
        On(command + ".START", Spin);
        ShowGlory(command + ".GLORY_BOARD");
    }

    /// <summary>A number of plays of the bonus game, or of times its prizes, as the guide says it.</summary>
    protected abstract string FormatBonus(int plays);

    protected virtual string FormatFreeSpins(int spins) => $"{spins} lượt quay";

    /// <summary>A spin has won so many plays of the bonus game.</summary>
    protected abstract void AwardBonus(Session player, int bet, int plays, bool isTrial);

    /// <summary>What the history calls the stake: what the spin has cost, or the bet of a line.</summary>
    protected virtual int HistoryStake(int bet, int stake) => stake;

    /// <summary>Each bet has free spins of its own; otherwise the player has one number of them.</summary>
    protected virtual bool HasFreeSpinsPerBet => true;

    protected FreeSpins FreeSpinsOf(Account player, int bet)
    {
        Dictionary<string, FreeSpins> all = Server.Accounts.GetData<AllFreeSpins>(player).Games;
        string key = HasFreeSpinsPerBet ? $"{code} {bet}" : code;
        return all.TryGetValue(key, out FreeSpins? free) ? free : all[key] = new();
    }

    // The most precious symbols first, and of each the greatest prize.
    private void WriteInfo(OutgoingRequest reply)
    {
        reply.WriteList(bets, static (row, bet) => row.WriteInt(bet));
        (int Symbol, int Count)[] prizes = [.. from symbol in Enumerable.Range(0, rules.Symbols.Count).Reverse() from count in new[] { 5, 4, 3 } select (symbol, count)];
        reply.WriteList(prizes, (row, prize) => row.WriteByte(prize.Symbol + 1).WriteByte(prize.Count).WriteString(FormatPrize(rules.Symbols[prize.Symbol], prize.Count)));
    }

    private string FormatPrize(SlotSymbol symbol, int count) => symbol[count] == SlotSymbol.JackpotPrize ? "Nổ hũ" : symbol.PrizeType switch
    {
        SlotPrizeType.FreeSpins => FormatFreeSpins(symbol[count]),
        SlotPrizeType.Bonus => FormatBonus(symbol[count]),
        _ => $"x {symbol[count]:N0}",
    };

    private void SendBetInfo(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        FreeSpins free = FreeSpinsOf(player.Player, bet);
        player.Reply(command + ".GET_INFO_DETAIL", reply => reply
            .WriteInt(free.Left).WriteInt((int)GetJackpot(bet)).WriteString(free.Left > 0 ? string.Join('-', free.Lines) : "").WriteInt(bet));
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int[] lines = [.. request.ReadList(static line => line.ReadByte()).Distinct()];
        bool trial = request.ReadBool();
        if (!bets.Contains(bet) || lines.Length == 0 || !lines.All(IsValidLine))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        FreeSpins free = trial ? TrialFreeSpinsOf(player.Player, bet, lines) : FreeSpinsOf(player.Player, bet);
        bool isFree = free.Left > 0;
        (bet, lines) = isFree ? (free.Bet > 0 ? free.Bet : bet, free.Lines) : (bet, lines); // older ones have kept no bet
        int stake = trial || isFree ? 0 : bet * lines.Length;
        if (stake > 0)
        {
            Take(player.Player, stake);
            ContributeToJackpot(bet, stake / ContributionDivisor);
        }

        int[] cells = rules.Draw(Random);
        WinningLine[] won = rules.FindWinningLines(cells, lines);
        bool jackpot = rules.HasJackpot(won);
        int times = rules.GetTotalPrize(SlotPrizeType.Gold, won);
        int spins = Math.Min(MaxAwardCount, rules.GetTotalPrize(SlotPrizeType.FreeSpins, won)), plays = Math.Min(MaxAwardCount, rules.GetTotalPrize(SlotPrizeType.Bonus, won));
        long gold = (long)times * bet;
        bool big = !jackpot && times >= BigWinMultiplier * lines.Length;
        if (trial)
        {
            gold += jackpot ? GetJackpot(bet) : 0;
        }
        else
        {
            gold = PayOut(player.Player, bet, gold, jackpot, big);
            AddToHistory(player.Player, HistoryStake(bet, stake), gold - stake);
        }

        free.Left += spins - (isFree ? 1 : 0);
        (free.Bet, free.Lines) = (bet, lines);

        if (plays > 0)
        {
            AwardBonus(player, bet, plays, trial);
        }

        player.Reply(command + ".START", reply => reply
            .WriteList(cells, static (row, symbol) => row.WriteByte(symbol + 1))
            .WriteList(won, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Symbol + 1).WriteByte(line.Count))
            .WriteInt((int)Math.Min(gold, int.MaxValue)).WriteByte(spins).WriteByte(plays).WriteBool(big).WriteBool(jackpot).WriteInt(free.Left).WriteBool(trial));
    }

    // Another stake begins anew.
    private FreeSpins TrialFreeSpinsOf(Account player, int bet, int[] lines) =>
        trialFreeSpins.TryGetValue(player, out FreeSpins? free) && free.Bet == bet && free.Lines.SequenceEqual(lines) ? free : trialFreeSpins[player] = new();

    private long PayOut(Account player, int bet, long gold, bool jackpot, bool isBigWin)
    {
        if (gold > 0)
        {
            Pay(player, gold);
        }

        if (isBigWin)
        {
            AddToGloryBoard(player, bet, gold);
        }

        return gold + (jackpot ? PayJackpot(bet, player) : 0);
    }
}
