/*
 * Lists the pictures and films of the Auto Chess window at chosen moments of a spin. CreateEntry
 * logs in, replaces the server's answer to a spin with one worked out from the given board, opens
 * the window, sets bet and lines, clicks and waits. The time waited after the click decides which
 * moment is seen. CreateFilm builds on the same entry and adds a length and a picture area. Since
 * the board is fixed, the result depends on the entry and not on chance.
 */
using Korval.Games.AutoChess;
using Korval.Practice;

namespace Korval.Screens;

/// <summary>The mini game Auto Chess. Each entry sets the pieces on the board.</summary>
internal static class AutoChessGallery
{
    private const string WindowPath = "Windows/autochess/window/";

    // The pieces in the first column from top to bottom, then those in the second and third columns. 4 is an elephant, 6 a queen and 7 a king.
    private static readonly int[] elephantsBoard = [4, 1, 5, 2, 4, 3, 4, 7, 6], queensBoard = [6, 1, 5, 2, 6, 3, 6, 7, 4], kingsBoard = [7, 7, 1, 7, 2, 3, 7, 7, 7], losingBoard = [5, 1, 2, 3, 4, 1, 2, 6, 3], manyLinesBoard = [1, 2, 1, 2, 1, 2, 1, 2, 1];

    /// <summary>
    /// Static fields are set in the order of the text, and the boards are passed as arguments while
    /// this list is built. They must therefore stay above it, or the entries would receive null.
    /// </summary>
    public static readonly GalleryEntry[] Entries =
    [
        CreateEntry("chess-start", losingBoard, 0),
        CreateEntry("chess", elephantsBoard, 3, lines: [1, 2, 3, 6, 7, 8, 9, 10, 11, 14, 17, 18], opensLineChooser: true, betTab: 1),
        CreateEntry("chess-lost", losingBoard, 3),
        CreateEntry("chess-runs", elephantsBoard, 0.9),
        CreateEntry("chess-many", manyLinesBoard, 2.4),
        CreateEntry("chess-turn", manyLinesBoard, 5),
        CreateEntry("chess-line", losingBoard, 0.6, clickPath: "mark 12"),
        CreateEntry("chess-none", losingBoard, 0.6, lines: [], opensLineChooser: true, clickPath: "lines/close"),
        CreateEntry("chess-bigwin", queensBoard, 3.5, betTab: 1),
        CreateEntry("chess-jackpot", kingsBoard, 5, betTab: 2),
        CreateEntry("chess-gold", kingsBoard, 10, betTab: 2),
        CreateEntry("chess-guide", losingBoard, 0.6, clickPath: "guide button"),
        CreateEntry("chess-history", losingBoard, 0.8, clickPath: "history button"),
        CreateEntry("chess-board", losingBoard, 0.8, clickPath: "best wins button"),
        CreateEntry("chess-table", elephantsBoard, 3, isAtCardTable: true),
        CreateEntry("chess-table-lines", elephantsBoard, 3, opensLineChooser: true, isAtCardTable: true),
        CreateFilm("film-chess-starts", 0, 0.75),
        CreateFilm("film-chess-stops", 0.9, 1.5),
        CreateFilm("film-chess-tempts", 0.9, 2.2, board: kingsBoard),
        CreateFilm("film-chess-opens", 0, 0.4, clickPath: "lines button"),
    ];

    /// <summary>
    /// startSeconds passes between the click and the first picture of the film: 0 films the start
    /// of the spin, 0.9 begins while it is running. Without a board the elephants are used.
    /// </summary>
    private static GalleryEntry CreateFilm(string name, double startSeconds, double filmSeconds, string clickPath = "spin", int[]? board = null) =>
        CreateEntry(name, board ?? elephantsBoard, startSeconds, clickPath: clickPath) with { Film = new(filmSeconds, Engine.Box.OnCanvas(203, 100, 1300, 750)) };

    private static GalleryEntry CreateEntry(string name, int[] board, double waitSeconds, int[]? lines = null, bool opensLineChooser = false, int betTab = 0, string clickPath = "spin", bool isAtCardTable = false) => new(name, client =>
    {
        client.LogIn();
        // Set before the window opens, so that the first spin already gets this answer. It reads
        // the bet and then the chosen lines, in the order in which the client writes them.
        client.Server.OnPlayerCommand("PIGS.START", (player, request) =>
        {
            int bet = request.ReadInt();
            // The boards count pieces from 1 and ChessSpin from 0. An elephant, 4, becomes 3 here
            // and is sent back as 3 + 1 = 4 with its winning line.
            ChessSpin spin = new([.. board.Select(static piece => piece - 1)]);
            (int Line, int Piece)[] winningLines = [.. request.ReadList(static line => line.ReadByte()).Select(line => (line, spin.GetWinningPiece(line) ?? -1)).Where(static line => line.Item2 >= 0)];
            bool isJackpot = winningLines.Any(static line => line.Piece == ChessSpin.KingPiece);
            // Each winning line pays its piece's multiplier times the bet, and a line of kings
            // adds the jackpot for that bet once, however many such lines there are.
            long gold = winningLines.Sum(line => (long)ChessSpin.Multipliers[line.Piece] * bet) + (isJackpot ? client.Server.Jackpots["autochess", bet] : 0);
            // The client reads these values by position, so their order and widths must not
            // change. A jackpot switches the big win flag off, so the two are not announced
            // together.
            player.Reply("PIGS.START", reply => reply
                .WriteList(board, static (row, piece) => row.WriteByte(piece))
                .WriteList(winningLines, static (row, line) => row.WriteByte(line.Line).WriteByte(line.Piece + 1).WriteByte(3))
                .WriteInt((int)gold).WriteByte(0).WriteBool(!isJackpot && winningLines.Any(static line => ChessSpin.IsBigWin(line.Piece))).WriteBool(isJackpot));
        });
        // Joins a card table first, so that the window lies over a running game and not over the
        // lobby. The waits cover the change of scene and the start of the match.
        if (isAtCardTable)
        {
            client.Host.Click("shelf/tlmn");
            client.Host.Advance(2);
            client.Host.Click("quick");
            client.Host.Advance(9);
        }

        client.Games.OpenWindow(AutoChessGame.Info.Id);
        client.Host.Advance(0.6);
        client.Host.Click(WindowPath + "bets/tab" + betTab);
        if (opensLineChooser)
        {
            client.Host.Click(WindowPath + "lines button");
            client.Host.Advance(0.4);
        }

        // tab3 is clicked before the single lines, so that they make up the choice. An empty array
        // clicks tab3 alone, while null keeps the lines the window opened with. The buttons are in
        // the chooser, so lines needs opensLineChooser as well.
        if (lines != null)
        {
            client.Host.Click(WindowPath + "lines/quick/tab3");
            foreach (int line in lines)
            {
                client.Host.Click(WindowPath + "lines/line " + line);
            }
        }

        client.Host.Advance(0.3);
        // This entry is recognised by its name and shows the window before any spin. Renaming it
        // would make it click "spin" like the others.
        if (name != "chess-start")
        {
            client.Host.Click(WindowPath + clickPath);
        }

        client.Host.Advance(waitSeconds);
    }, UsesFullClient: true);
}
