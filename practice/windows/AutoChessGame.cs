using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>Auto Chess: a board of nine pieces, and a bet on each of up to twenty lines over it.</summary>
internal sealed class AutoChessGame : SmallSlot
{
    private const int MaxSavedPlays = 50;

    /// <summary>What a player sees in his history of this game.</summary>
    public sealed record Played(int Number, string Time, string Stake, string Won, string Great);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    private sealed class Count
    {
        public int Last { get; set; } = 318_200;
    }

    public AutoChessGame(PracticeServer server) : base(server, new("autochess", "Auto Chess") { PrizeMultipliers = [.. ChessSpin.Multipliers.Where(static times => times >= ChessSpin.BigWinMultiplier)], JackpotMultiplier = 800 })
    {
        On("PIGS.GET_INFO", static (player, _) => player.Reply("PIGS.GET_INFO", static reply => reply
            .WriteByte(0).WriteInt(0).WriteInt(0).WriteInt(0)
            .WriteList([.. Enumerable.Range(0, ChessSpin.Multipliers.Length).Reverse()], static (row, piece) => row
                .WriteByte(piece + 1).WriteByte(3).WriteString(piece == ChessSpin.King ? "Nổ hũ" : $"× {ChessSpin.Multipliers[piece]}"))));
        On("PIGS.START", Spin);
        On("PIGS.GET_HISTORY", (player, _) => player.Reply("PIGS.GET_HISTORY", reply => reply
            .WriteList(Server.Accounts.GetData<Plays>(player.Player).All, static (row, play) => row
                .WriteInt(play.Number).WriteString(play.Time).WriteString(play.Stake).WriteString(play.Won).WriteString(play.Great))));
        ShowGlory("PIGS.GLORY_BOARD");
    }

    private void Spin(Session player, IncomingMessage request)
    {
        int bet = request.ReadInt();
        List<int> lines = request.ReadList(static line => line.ReadByte());
        if (lines.Count == 0 || lines.Distinct().Count() < lines.Count || lines.Exists(static line => line < 0 || line >= ChessSpin.LineCount))
        {
            throw new RefusedException("Dòng cược không hợp lệ.");
        }

        int stake = TakeStake(player.Player, bet, lines.Count);
        ChessSpin spin = ChessSpin.Draw(Random);
        (int Line, int Piece)[] won = [.. lines.Select(line => (line, spin.On(line) ?? -1)).Where(static line => line.Item2 >= 0)];
        bool jackpot = won.Any(static line => line.Piece == ChessSpin.King), big = won.Any(static line => ChessSpin.IsBigWin(line.Piece));
        long gold = SettleSpin(player.Player, bet, stake, won.Sum(line => (long)ChessSpin.Multipliers[line.Piece] * bet), jackpot, big);
        SavePlay(player.Player, $"{lines.Count} × {FormatGold(bet)}", FormatGold(gold), jackpot ? "Nổ hũ" : big ? "Thắng lớn" : "");
        player.Reply("PIGS.START", reply => reply
            .WriteList(spin.Cells, static (row, piece) => row.WriteByte(piece + 1))
            .WriteList(won, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Piece + 1).WriteByte(3))
            .WriteInt((int)Math.Min(int.MaxValue, gold)).WriteByte(0).WriteBool(big).WriteBool(jackpot));
    }

    private void SavePlay(Account player, string stake, string winAmount, string winTitle)
    {
        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm", CultureInfo.InvariantCulture);
        Server.Accounts.GetData<Plays>(player).All.AddFirst(new(++Server.Accounts.GetData<Count>().Last, time, stake, winAmount, winTitle), MaxSavedPlays);
    }

    private static string FormatGold(long gold) => gold.ToString("N0", CultureInfo.InvariantCulture);
}
