using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>
/// One of the large slots: a bet on each of up to twenty lines, free spins that wait for the player at the bet that has won
/// them, and a bonus game.
/// </summary>
internal sealed class LargeSlot : WindowGame
{
    private const int ToJackpot = 100, BigTimes = 10;

    /// <summary>The symbols rest on the player's reels so many seconds after the answer.</summary>
    private const double Shown = 2;

    /// <summary>Free spins by the key of the game and the bet.</summary>
    private sealed class Waiting
    {
        public Dictionary<string, FreeSpins> All { get; init; } = [];
    }

    private sealed record FreeSpins(int Left, int[] Lines);

    private readonly string command, code;
    private readonly int[] bets;
    private readonly Action<Session, int, int, bool> giveBonus;

    /// <param name="server">It runs there.</param>
    /// <param name="command">Its commands begin with it.</param>
    /// <param name="code">Its key.</param>
    /// <param name="title">As players know it.</param>
    /// <param name="bets">In the order of the offer.</param>
    /// <param name="giveBonus">Gets the player, his bet, what the spin has won, and whether it was a trial.</param>
    public LargeSlot(PracticeServer server, string command, string code, string title, int[] bets, Action<Session, int, int, bool> giveBonus) : base(server, code, title)
    {
        (this.command, this.code, this.bets, this.giveBonus) = (command, code, bets, giveBonus);
        On(command + ".GET_INFO", (player, _) => player.Reply(command + ".GET_INFO", reply => reply
            .WriteList(bets, static (row, bet) => row.WriteInt(bet))
            .WriteList([.. LargeWin.All], static (row, win) => row.WriteByte(win.Symbol + 1).WriteByte(win.Count)
                .WriteString(win.IsJackpot ? "Nổ hũ" : string.Create(CultureInfo.InvariantCulture, $"x{win.Times:N0}")))));
        On(command + ".GET_INFO_DETAIL", TellFreeSpins);
        On(command + ".START", Spin);
        ShowGlory(command + ".GLORY_BOARD");
    }

    private Dictionary<string, FreeSpins> FreeOf(Session player) => Server.Accounts.Keep<Waiting>(player.Player).All;

    private string At(int bet) => $"{code} {bet}";

    private void TellFreeSpins(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        FreeSpins free = FreeOf(player).GetValueOrDefault(At(bet), new(0, []));
        player.Reply(command + ".GET_INFO_DETAIL", reply => reply
            .WriteInt(free.Left).WriteInt((int)Server.Jackpots[code, bet]).WriteString(string.Join('-', free.Lines)).WriteInt(bet));
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        int[] lines = [.. request.ReadList(request.ReadByte(), static line => line.ReadByte()).Distinct()];
        bool trial = request.ReadBool();
        if (!bets.Contains(bet) || lines.Length == 0 || lines.Any(static line => line < 0 || line >= LargeSpin.Lines.Length))
        {
            throw new RefusedException("Mức cược không hợp lệ.");
        }

        Dictionary<string, FreeSpins> waiting = FreeOf(player);
        FreeSpins? free = trial ? null : waiting.GetValueOrDefault(At(bet));
        lines = free?.Lines ?? lines;
        long stake = trial || free != null ? 0 : (long)bet * lines.Length;
        if (stake > 0)
        {
            Take(player.Player, stake);
            FeedJackpot(bet, stake / ToJackpot);
        }

        LargeSpin spin = LargeSpin.Draw(Random);
        LargeWin[] wins = spin.On(lines);
        bool jackpot = wins.Any(static win => win.IsJackpot);
        long won = wins.Sum(win => (long)win.Times * bet);
        if (!trial && won > 0)
        {
            Pay(player.Player, won, Shown);
        }

        won += jackpot ? trial ? Server.Jackpots[code, bet] : PayJackpot(bet, player.Player, Shown) : 0;
        bool big = won >= (long)BigTimes * bet * lines.Length;
        int brings = trial ? 0 : wins.Sum(static win => win.Free), left = Math.Max(0, (free?.Left ?? 0) - 1) + brings;
        int bonus = Math.Min(wins.Sum(static win => win.Bonus), sbyte.MaxValue);
        if (!trial)
        {
            Remember(player.Player, stake, won - stake);
            if (big && !jackpot)
            {
                Praise(player.Player, bet, won);
            }
        }

        player.Reply(command + ".START", reply => reply
            .WriteList(spin.Cells, static (row, symbol) => row.WriteByte(symbol + 1))
            .WriteList(wins, static (row, win) => row.WriteByte(win.Line).WriteByte(win.Symbol + 1).WriteByte(win.Count))
            .WriteInt((int)Math.Min(won, int.MaxValue)).WriteByte(Math.Min(brings, sbyte.MaxValue)).WriteByte(bonus).WriteBool(big).WriteBool(jackpot).WriteInt(left).WriteBool(trial));
        if (!trial)
        {
            waiting.Remove(At(bet));
            if (left > 0)
            {
                waiting[At(bet)] = new(left, lines);
            }
        }

        if (bonus > 0)
        {
            giveBonus(player, bet, bonus, trial);
        }
    }
}
