using System.Globalization;
using static Korval.Engine.Box;

namespace Korval.MiniGames;

/// <summary>Creates the panels that most mini games have: the player's history, the best wins and the guide.</summary>
public static class GamePanels
{
    /// <summary>Creates the panel with the player's turns in this game.</summary>
    /// <param name="hasBets">False for a game without bets.</param>
    public static GamePanel History(string key, bool hasBets = true) =>
        new("history", "clock", "Lịch sử", HistoryTable(key, hasBets).MakeNode());

    /// <param name="hasBets">False for a game without bets.</param>
    /// <param name="hasMorePages">Whether to load older turns when the player scrolls to the end.</param>
    public static ListTable<GameHistoryEntry> HistoryTable(string key, bool hasBets = true, bool hasMorePages = false) => new()
    {
        CreateRequest = () => GameHistoryEntry.CreateRequest(key, 1),
        CreatePageRequest = hasMorePages ? page => GameHistoryEntry.CreateRequest(key, page) : null,
        ReadRecords = static reply => reply.ReadList(GameHistoryEntry.Read),
        Columns =
        [
            new("Phiên", 54, Align.Left, static turn => "#" + turn.TurnId) { GetColour = static _ => Palette.SoftBlue },
            new("Thời gian", 160, Align.Left, static turn => turn.TimeStamp),
            .. hasBets
                ? [new("Cược", 448, Align.Right, static turn => FormatAmount(turn.BetLevel)) { Weight = FontWeight.Bold }]
                : (Column<GameHistoryEntry>[])[],
            new("Thay đổi", 590, Align.Right, static turn => FormatSignedAmount(turn.BalanceChange))
            {
                Weight = FontWeight.Bold,
                GetColour = static turn => turn.BalanceChange.StartsWith('-') ? Palette.Red1 : Palette.Jade1,
            },
            new("Số dư", 734, Align.Right, static turn => FormatAmount(turn.Balance))
            {
                Weight = FontWeight.ExtraBold,
                GetColour = static _ => Palette.Gold2,
                IsBalance = true,
            },
        ],
    };

    /// <summary>Creates the panel with the jackpots and big wins of all players.</summary>
    /// <param name="command">The command that requests the list.</param>
    /// <param name="read">Parses a row, for games with their own format.</param>
    /// <param name="remembersTab">Whether the panel opens with the last selected tab.</param>
    public static GamePanel BestWins(string command, Func<string, BestWin?>? read = null, bool remembersTab = false) =>
        new("best wins", "trophy", "Vinh danh", BestWinsTable(command, read, remembersTab: remembersTab).MakeNode());

    /// <param name="namesFirst">Whether the names stand to the left of the times.</param>
    public static ListTable<BestWin> BestWinsTable(
        string command, Func<string, BestWin?>? read = null, bool namesFirst = false, bool remembersTab = false) =>
        new()
        {
            RemembersTab = remembersTab,
            CreateRequest = () => new(command),
            ReadRecords = reply => [.. reply.ReadList(static row => row.ReadString()).Select(read ?? BestWin.Read).OfType<BestWin>()],
            Tabs = (["Nổ hũ", "Thắng lớn"], static win => win.IsJackpot ? 0 : 1),
            GetEmptyMessage = static () => "Danh sách này chưa có ai.",
            Columns =
            [
                .. namesFirst ? [MakeNameColumn(54), MakeTimeColumn(256)] : (Column<BestWin>[])[MakeTimeColumn(54), MakeNameColumn(216)],
                new("Mức cược", 540, Align.Right, static win => FormatAmount(win.BetLevel)) { Weight = FontWeight.Bold },
                new("Thắng", 734, Align.Right, static win => FormatAmount(win.WinAmount))
                {
                    Weight = FontWeight.ExtraBold,
                    GetColour = static _ => Palette.Gold2,
                },
            ],
        };

    private static Column<BestWin> MakeTimeColumn(float x) =>
        new("Thời gian", x, Align.Left, static win => win.TimeStamp) { GetColour = static _ => Palette.SoftBlue };

    private static Column<BestWin> MakeNameColumn(float x) =>
        new("Tài khoản", x, Align.Left, static win => win.Account) { Weight = FontWeight.Bold };

    /// <summary>Creates the panel that explains the game. A line that begins with "# " is a heading.</summary>
    public static GamePanel Guide(params string[] lines) => Guide([.. lines.Select(static line => MakeGuideLine(line))]);

    /// <summary>Creates the panel that explains the game. The content can be any nodes that are 690 units wide.</summary>
    public static GamePanel Guide(params Node[] lines) => new("guide", "help", "Hướng dẫn",
        Ui.ScrollArea("text", InParent(49, 54, 699, 530), 10, [.. lines]));

    /// <param name="line">The text. A heading begins with "# ".</param>
    /// <param name="name">The name of the node, for a line that the game changes later.</param>
    public static Node MakeGuideLine(string line, string name = "line")
    {
        bool isHeading = line.StartsWith("# ", StringComparison.Ordinal);
        Label label = isHeading
            ? new(line[2..], new(24, FontWeight.ExtraBold, Palette.Gold2), Align.Left) { AutoSize = true }
            : new(line, new(21, FontWeight.SemiBold, Palette.Cream), Align.Left) { AutoSize = true, Wrap = true, MaxWidth = 690 };
        return new(name, InParent(0, 0, 690, 0), label);
    }

    /// <summary>Formats an amount from the server with separators. A text that is not a number is returned unchanged.</summary>
    private static string FormatAmount(string amount) =>
        long.TryParse(amount, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out long value)
            ? value.ToString("N0", CultureInfo.InvariantCulture)
            : amount;

    /// <summary>Like <see cref="FormatAmount"/>, with a "+" before positive amounts.</summary>
    public static string FormatSignedAmount(string amount)
    {
        string text = FormatAmount(amount);
        bool isPositive = text.Length > 0 && char.IsDigit(text[0]) && text != "0";
        return isPositive ? "+" + text : text;
    }
}
