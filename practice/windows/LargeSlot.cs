using Korval.Net;

namespace Korval.Practice;

/// <summary>A large slot on a screen of its own, with free spins, a bonus game and a jackpot for each bet.</summary>
public abstract class LargeSlot : WindowGame
{
    private const int ToJackpot = 50, BigTimes = 10, MostPlays = 99;

    /// <summary>Free spins are played with the bet and the lines that have won them.</summary>
    public sealed class FreeSpins
    {
        public int Left { get; set; }
        public int Bet { get; set; }
        public int[] Lines { get; set => field = [.. value.Where(IsLine)]; } = [];
    }

    private sealed class AllFreeSpins
    {
        /// <summary>By the key of the game, and by the bet where each has its own.</summary>
        public Dictionary<string, FreeSpins> Games { get; init; } = [];
    }

    private static bool IsLine(int line) => line >= 0 && line < SlotRules.Lines.Length;

    private readonly string code, command;
    private readonly SlotRules rules;
    private readonly int[] bets;

    /// <summary>Won in trial play: they are worth nothing, and are not kept.</summary>
    private readonly Dictionary<Account, FreeSpins> trials = [];

    /// <param name="server">It runs there.</param>
    /// <param name="command">Its commands begin with it.</param>
    /// <param name="rules">What the symbols bring.</param>
    /// <param name="bets">On each line, in the order of the offer.</param>
    protected LargeSlot(PracticeServer server, HouseGame game, string command, SlotRules rules, params int[] bets)
        : base(server, game with { Bets = bets, Prizes = [.. rules.Symbols.Where(static symbol => symbol.Gain == SlotGain.Gold).Select(static symbol => (double)symbol.Four)] })
    {
        (code, this.command, this.rules, this.bets) = (game.Code, command, rules, bets);
        On(command + ".GET_INFO", (player, _) => player.Reply(command + ".GET_INFO", WriteInfo));
        On(command + ".GET_INFO_DETAIL", TellFreeSpins);
        On(command + ".START", Spin);
        ShowGlory(command + ".GLORY_BOARD");
    }

    /// <summary>A number of plays of the bonus game, or of times its prizes, as the guide says it.</summary>
    protected abstract string Bonus(int plays);

    protected virtual string Free(int spins) => $"{spins} lượt quay";

    /// <summary>A spin has won so many plays of the bonus game.</summary>
    protected abstract void Award(Session player, int bet, int plays, bool trial);

    /// <summary>What the history calls the stake: what the spin has cost, or the bet of a line.</summary>
    protected virtual int InHistory(int bet, int stake) => stake;

    /// <summary>Each bet has free spins of its own; otherwise the player has one number of them.</summary>
    protected virtual bool FreeForEachBet => true;

    protected FreeSpins FreeSpinsOf(Account player, int bet)
    {
        Dictionary<string, FreeSpins> all = Server.Accounts.Keep<AllFreeSpins>(player).Games;
        string key = FreeForEachBet ? $"{code} {bet}" : code;
        return all.TryGetValue(key, out FreeSpins? free) ? free : all[key] = new();
    }

    // The most precious symbols first, and of each the greatest prize.
    private void WriteInfo(OutgoingRequest reply)
    {
        reply.WriteList(bets, static (row, bet) => row.WriteInt(bet));
        (int Symbol, int Count)[] prizes = [.. from symbol in Enumerable.Range(0, rules.Symbols.Count).Reverse() from count in new[] { 5, 4, 3 } select (symbol, count)];
        reply.WriteList(prizes, (row, prize) => row.WriteByte(prize.Symbol + 1).WriteByte(prize.Count).WriteString(Prize(rules.Symbols[prize.Symbol], prize.Count)));
    }

    private string Prize(SlotSymbol symbol, int count) => symbol[count] == SlotSymbol.Jackpot ? "Nổ hũ" : symbol.Gain switch
    {
        SlotGain.FreeSpins => Free(symbol[count]),
        SlotGain.Bonus => Bonus(symbol[count]),
        _ => $"x {symbol[count]:N0}",
    };

    private void TellFreeSpins(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        FreeSpins free = FreeSpinsOf(player.Player, bet);
        player.Reply(command + ".GET_INFO_DETAIL", reply => reply
            .WriteInt(free.Left).WriteInt((int)Jackpot(bet)).WriteString(free.Left > 0 ? string.Join('-', free.Lines) : "").WriteInt(bet));
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int[] lines = [.. request.ReadList(static line => line.ReadByte()).Distinct()];
        bool trial = request.ReadBool();
        if (!bets.Contains(bet) || lines.Length == 0 || !lines.All(IsLine))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        FreeSpins free = trial ? FreeInTrial(player.Player, bet, lines) : FreeSpinsOf(player.Player, bet);
        bool isFree = free.Left > 0;
        (bet, lines) = isFree ? (free.Bet > 0 ? free.Bet : bet, free.Lines) : (bet, lines); // older ones have kept no bet
        int stake = trial || isFree ? 0 : bet * lines.Length;
        if (stake > 0)
        {
            Take(player.Player, stake);
            FeedJackpot(bet, stake / ToJackpot);
        }

        int[] cells = rules.Draw(Random);
        SlotLine[] won = rules.Won(cells, lines);
        bool jackpot = rules.HasJackpot(won);
        int times = rules.Sum(SlotGain.Gold, won);
        int spins = Math.Min(MostPlays, rules.Sum(SlotGain.FreeSpins, won)), plays = Math.Min(MostPlays, rules.Sum(SlotGain.Bonus, won));
        long gold = (long)times * bet;
        bool big = !jackpot && times >= BigTimes * lines.Length;
        if (trial)
        {
            gold += jackpot ? Jackpot(bet) : 0;
        }
        else
        {
            gold = PayOut(player.Player, bet, gold, jackpot, big);
            Remember(player.Player, InHistory(bet, stake), gold - stake);
        }

        free.Left += spins - (isFree ? 1 : 0);
        (free.Bet, free.Lines) = (bet, lines);

        if (plays > 0)
        {
            Award(player, bet, plays, trial);
        }

        player.Reply(command + ".START", reply => reply
            .WriteList(cells, static (row, symbol) => row.WriteByte(symbol + 1))
            .WriteList(won, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Symbol + 1).WriteByte(line.Count))
            .WriteInt((int)Math.Min(gold, int.MaxValue)).WriteByte(spins).WriteByte(plays).WriteBool(big).WriteBool(jackpot).WriteInt(free.Left).WriteBool(trial));
    }

    // Another stake begins anew.
    private FreeSpins FreeInTrial(Account player, int bet, int[] lines) =>
        trials.TryGetValue(player, out FreeSpins? free) && free.Bet == bet && free.Lines.SequenceEqual(lines) ? free : trials[player] = new();

    private long PayOut(Account player, int bet, long gold, bool jackpot, bool big)
    {
        if (gold > 0)
        {
            Pay(player, gold);
        }

        if (big)
        {
            Praise(player, bet, gold);
        }

        return gold + (jackpot ? PayJackpot(bet, player) : 0);
    }
}
