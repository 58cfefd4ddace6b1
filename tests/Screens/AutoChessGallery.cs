using Korval.Games.AutoChess;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>Auto Chess with boards that are laid for it.</summary>
internal static class AutoChessGallery
{
    private const string Window = "Windows/autochess/window/";

    // Down the first column, then down the second.
    private static readonly int[] knights = [4, 1, 5, 2, 4, 3, 4, 7, 6], queens = [6, 1, 5, 2, 6, 3, 6, 7, 4], kings = [7, 7, 1, 7, 2, 3, 7, 7, 7], nothing = [5, 1, 2, 3, 4, 1, 2, 6, 3], many = [1, 2, 1, 2, 1, 2, 1, 2, 1];

    public static readonly Entry[] Entries =
    [
        Open("chess-start", nothing, 0),
        Open("chess", knights, 3, lines: [1, 2, 3, 6, 7, 8, 9, 10, 11, 14, 17, 18], chooses: true, bet: 1),
        Open("chess-lost", nothing, 3),
        Open("chess-runs", knights, 0.9),
        Open("chess-many", many, 2.4),
        Open("chess-turn", many, 5),
        Open("chess-line", nothing, 0.6, press: "mark 12"),
        Open("chess-none", nothing, 0.6, lines: [], chooses: true, press: "lines/close"),
        Open("chess-bigwin", queens, 3.5, bet: 1),
        Open("chess-jackpot", kings, 5, bet: 2),
        Open("chess-gold", kings, 10, bet: 2),
        Open("chess-guide", nothing, 0.6, press: "guide button"),
        Open("chess-history", nothing, 0.8, press: "history button"),
        Open("chess-board", nothing, 0.8, press: "best wins button"),
        Open("chess-table", knights, 3, atTable: true),
        Open("chess-table-lines", knights, 3, chooses: true, atTable: true),
        Film("film-chess-starts", 0, 0.75),
        Film("film-chess-stops", 0.9, 1.5),
        Film("film-chess-tempts", 0.9, 2.2, board: kings),
        Film("film-chess-opens", 0, 0.4, press: "lines button"),
    ];

    private static Entry Film(string name, double from, double seconds, string press = "spin", int[]? board = null) =>
        Open(name, board ?? knights, from, press: press) with { Film = new(seconds, Engine.Box.On(203, 100, 1300, 750)) };

    private static Entry Open(string name, int[] board, double seconds, int[]? lines = null, bool chooses = false, int bet = 0, string press = "spin", bool atTable = false) => new(name, client =>
    {
        client.LogIn();
        client.Server.OnPlayerCommand("PIGS.START", (player, request) =>
        {
            int stake = request.ReadInt();
            ChessSpin spin = new([.. board.Select(static piece => piece - 1)]);
            (int Line, int Piece)[] won = [.. request.ReadList(static line => line.ReadByte()).Select(line => (line, spin.On(line) ?? -1)).Where(static line => line.Item2 >= 0)];
            bool jackpot = won.Any(static line => line.Piece == ChessSpin.King);
            long gold = won.Sum(line => (long)ChessSpin.Multipliers[line.Piece] * stake) + (jackpot ? client.Server.Jackpots["autochess", stake] : 0);
            player.Reply("PIGS.START", reply => reply
                .WriteList(board, static (row, piece) => row.WriteByte(piece))
                .WriteList(won, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Piece + 1).WriteByte(3))
                .WriteInt((int)gold).WriteByte(0).WriteBool(!jackpot && won.Any(static line => ChessSpin.IsBigWin(line.Piece))).WriteBool(jackpot));
        });
        if (atTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(AutoChessGame.Info.Id);
        client.Host.Advance(0.6);
        client.Host.Click(Window + "bets/tab" + bet);
        if (chooses)
        {
            client.Host.Click(Window + "lines button");
            client.Host.Advance(0.4);
        }

        if (lines != null)
        {
            client.Host.Click(Window + "lines/quick/tab3");
            foreach (int line in lines)
            {
                client.Host.Click(Window + "lines/line " + line);
            }
        }

        client.Host.Advance(0.3);
        if (name != "chess-start")
        {
            client.Host.Click(Window + press);
        }

        client.Host.Advance(seconds);
    }, Whole: true);
}
