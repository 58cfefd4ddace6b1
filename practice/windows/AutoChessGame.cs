/*
 * Each PIGS.START request is one complete spin: Spin checks the chosen lines, takes the stake,
 * draws a board with ChessSpin, settles the win and replies with the board and the winning lines.
 * ChessSpin supplies the multipliers and tells which piece wins on a line, while methods inherited
 * from SmallSlot handle the stake and the payout. The spin is then added to the player's stored
 * history, which PIGS.GET_HISTORY sends back.
 */
using System.Globalization;
using Korval.Net;

namespace Korval.Practice;

/// <summary>Auto Chess: nine pieces are drawn onto a board, and players bet on up to twenty lines across it.</summary>
internal sealed class AutoChessGame : SmallSlot
{
    private const int MaxHistoryRows = 50;

    /// <summary>A row in the player's history of this game.</summary>
    public sealed record Played(int Number, string Time, string Stake, string Won, string Great);

    private sealed class Plays
    {
        public List<Played> All { get; init; } = [];
    }

    private sealed class Count
    {
        /// <summary>
        /// The number given out last. It is raised before use, so the first row after this start
        /// value gets 318,201.
        /// </summary>
        public int Last { get; set; } = 318_200;
    }

    public AutoChessGame(PracticeServer server)
        : base(server, new("autochess", "Auto Chess")
        {
            PrizeMultipliers = [.. ChessSpin.Multipliers.Where(static multiplier => multiplier >= ChessSpin.BigWinMultiplier)],
            InitialJackpotInBets = 800,
        })
    {
        // Pieces count from 0 here and from 1 in messages, hence piece + 1. The rows run from the
        // highest index down to 0.
        On("PIGS.GET_INFO", static (session, _) => session.Reply("PIGS.GET_INFO", static reply => reply
            .WriteByte(0).WriteInt(0).WriteInt(0).WriteInt(0)
            .WriteList([.. Enumerable.Range(0, ChessSpin.Multipliers.Length).Reverse()], static (row, piece) => row
                .WriteByte(piece + 1).WriteByte(3)
                .WriteString(piece == ChessSpin.KingPiece ? "Nổ hũ" : $"× {ChessSpin.Multipliers[piece]}"))));
        On("PIGS.START", Spin);
        On("PIGS.GET_HISTORY", (session, _) => session.Reply("PIGS.GET_HISTORY", reply => reply
            .WriteList(Server.Accounts.GetData<Plays>(session.Player).All, static (row, play) => row
                .WriteInt(play.Number).WriteString(play.Time).WriteString(play.Stake).WriteString(play.Won).WriteString(play.Great))));
        RegisterBigWinsCommand("PIGS.GLORY_BOARD");
    }

    private void Spin(Session session, IncomingMessage request)
    {
        int bet = request.ReadInt();
        List<int> lines = request.ReadList(static line => line.ReadByte());
        // These checks come before TakeStake, so a refused request costs nothing. A line listed
        // twice would enter both the line count and the prize sum twice.
        if (lines.Count == 0
            || lines.Distinct().Count() < lines.Count
            || lines.Exists(static line => line < 0 || line >= ChessSpin.LineCount))
        {
            throw new RefusedException("Dòng cược không hợp lệ.");
        }

        int stake = TakeStake(session.Player, bet, lines.Count);
        // Index 0 is a real piece, so -1 marks a line without a winning piece and is filtered out
        // below.
        ChessSpin spin = ChessSpin.Draw(Random);
        (int Line, int Piece)[] winningLines =
        [
            .. lines.Select(line => (line, spin.GetWinningPiece(line) ?? -1)).Where(static line => line.Item2 >= 0),
        ];
        bool isJackpot = winningLines.Any(static line => line.Piece == ChessSpin.KingPiece);
        bool isBigWin = winningLines.Any(static line => ChessSpin.IsBigWin(line.Piece));
        // The bet applies to each line: at 1,000 per line, two lines with multipliers 5 and 20
        // would give 25,000. The cast keeps the product from overflowing an int.
        long linePrizes = winningLines.Sum(line => (long)ChessSpin.Multipliers[line.Piece] * bet);
        long winAmount = SettleSpin(session.Player, bet, stake, linePrizes, isJackpot, isBigWin);
        string winTitle = (isJackpot, isBigWin) switch
        {
            (true, _) => "Nổ hũ",
            (_, true) => "Thắng lớn",
            _ => "",
        };
        AddHistoryRow(session.Player, $"{lines.Count} × {FormatGold(bet)}", FormatGold(winAmount), winTitle);
        // The win is capped at int.MaxValue because its field is an int. The history row above
        // keeps the full amount.
        session.Reply("PIGS.START", reply => reply
            .WriteList(spin.Cells, static (row, piece) => row.WriteByte(piece + 1))
            .WriteList(winningLines, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Piece + 1).WriteByte(3))
            .WriteInt((int)Math.Min(int.MaxValue, winAmount)).WriteByte(0).WriteBool(isBigWin).WriteBool(isJackpot));
    }

    private void AddHistoryRow(Account player, string stake, string winAmount, string winTitle)
    {
        string time = Server.Options.Time.GetLocalNow().ToString("dd-MM HH:mm", CultureInfo.InvariantCulture);
        int number = ++Server.Accounts.GetPortalData<Count>().Last;
        Server.Accounts.GetData<Plays>(player).All.AddFirst(new(number, time, stake, winAmount, winTitle), MaxHistoryRows);
    }

    private static string FormatGold(long gold) => gold.ToString("N0", CultureInfo.InvariantCulture);
}
