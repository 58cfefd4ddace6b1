using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Profile;

/// <summary>
/// A query for the match history: a game, the first day and the last
/// day. Days are written as in <see cref="MatchHistoryTable.DayFormat"/>.
/// </summary>
internal readonly record struct MatchHistoryQuery(string Game, string FirstDay, string LastDay);

/// <summary>Shows the player's finished matches, page by page.</summary>
internal sealed class MatchHistoryTable : Component
{
    public const string DayFormat = "dd-MM-yyyy";

    private Node headers = null!;
    private RowList<GameHistoryEntry> rows = null!;
    private ScrollView scroll = null!;
    private Pager pager = null!;
    private LoadingIndicator loadingIndicator = null!;

    // The query of the latest search, and the query whose matches are shown. They differ while a search is pending and after it has failed.
    private MatchHistoryQuery latestQuery, shownQuery;

    /// <summary>Returns the query that the player has entered now.</summary>
    public required Func<MatchHistoryQuery> GetQuery { get; init; }

    /// <summary>Called after each reply, with the games by which the server can filter the history. The list can be empty.</summary>
    public Action<IReadOnlyList<GameFilter>>? GameFiltersReceived { get; init; }

    /// <summary>Shown if a search in all games has found no match.</summary>
    public string EmptyText { get; init; } = "Chưa có ván nào trong ngày này.";

    /// <summary>Builds the table, which is 1024 wide and 564 high, at a canvas position.</summary>
    public static Node MakeNode(float x, float y, MatchHistoryTable table) => Ui.Group("history table", OnCanvas(x, y, 1024, 564),
        Ui.Group("heads", FillParent,
            MakeHeader("Phiên", Left(28, 22)), MakeHeader("Thời gian", Left(186, 22)), MakeHeader("Trò chơi", Left(408, 22)),
            MakeHeader("Thay đổi", Right(776, 22)), MakeHeader("Số dư", Right(996, 22))).Hidden().AssignTo(out table.headers),
        Ui.Rows("rows", InParent(0, 36, 1024, 456), 8, MakeRow, out table.rows, Ui.EmptyListMessage(1024, 430, "", "menu/history"))
            .AssignTo(out table.scroll),
        LoadingIndicator.MakeNode(AroundPointInParent(512, 264, 30)).AssignTo(out table.loadingIndicator),
        Pager.MakeNode("pager", 512, 542, table.OnPageRequested).Hidden().AssignTo(out table.pager))
        .With(table);

    private static Node MakeHeader(string text, TextPosition position) =>
        Ui.Text("head", position.InParent, text, new(18, FontWeight.Bold, Palette.Caption));

    private static Node MakeRow()
    {
        TextStyle plain = TextStyles.Name.WithSize(20);
        TextStyle money = new(20, FontWeight.ExtraBold, Palette.Gold2);
        return new("row", InParent(0, 0, 1024, 50), new DrawingView(),
            Ui.Text("round", Left(28, 32, 150).InParent, "", plain.WithFill(Palette.SoftBlue)),
            Ui.Text("time", Left(186, 32, 210).InParent, "", plain),
            Ui.Text("game", Left(408, 32, 200).InParent, "", plain),
            Ui.Text("change", Right(776, 32, 150).InParent, "", money),
            Ui.Text("balance", Right(996, 32, 200).InParent, "", money));
    }

    protected override void OnEnable() => Search();

    /// <summary>Loads the first page of the query that the player has entered.</summary>
    /// <param name="pressedControl">The button that started the search. It is shown as busy until the reply arrives.</param>
    public void Search(Control? pressedControl = null)
    {
        latestQuery = GetQuery();
        RequestPage(latestQuery, 1, pressedControl);
    }

    // Called when the player turns the page of the matches that are shown.
    private void OnPageRequested(int page)
    {
        MatchHistoryQuery enteredQuery = GetQuery();
        if (enteredQuery != shownQuery && enteredQuery != latestQuery)
        {
            Search(); // the player has entered another query but not pressed the search button
            return;
        }

        if (enteredQuery == shownQuery)
        {
            latestQuery = shownQuery; // the player has returned to the shown query, so a failed search for another one no longer matters
        }

        RequestPage(shownQuery, page);
    }

    private void RequestPage(MatchHistoryQuery query, int page, Control? pressedControl = null)
    {
        rows.EmptyMessage!.Active = false; // its text refers to the previous query
        pager.Node.InputLocked = true;
        this.LoadList(
            loadingIndicator,
            GameHistoryEntry.CreateRequest(query.Game, page, query.FirstDay, query.LastDay),
            reply =>
            {
                List<GameHistoryEntry> matches = reply.ReadList(GameHistoryEntry.Read);
                List<GameFilter> games = reply.RemainingBytes > 0 ? GameFilter.ReadList(reply) : [];
                shownQuery = query;
                Show(matches, page);
                GameFiltersReceived?.Invoke(games);
            },
            pager.KeepCurrentPage,
            hasContent: rows.Rows.Count > 0,
            onRetry: () => Search(),
            pressedControl);
    }

    private void Show(List<GameHistoryEntry> matches, int page)
    {
        if (matches.Count == 0 && page > 1)
        {
            pager.Show(pager.Page, hasNext: false); // the page that is shown was the last one
            return;
        }

        headers.Active = pager.Node.Active = matches.Count > 0;
        rows.EmptyMessage!.SetText(shownQuery.Game == GameFilter.All.Code ? EmptyText : "Không tìm thấy ván nào.");
        rows.Show(matches, static (match, index) => (match.TurnId, index), FillRow);
        scroll.Offset = 0;
        pager.Show(page, hasNext: matches.Count > 0);
    }

    private static void FillRow(Node row, GameHistoryEntry match, int index)
    {
        row.Get<DrawingView>().Drawing = RowSurface.ForRow(index);
        row.Get<Label>("round").Text = match.TurnId;
        row.Get<Label>("time").Text = match.TimeStamp;
        row.Get<Label>("game").Text = match.Game;
        Label change = row.Get<Label>("change");
        bool isNumber = TryParseAmount(match.BalanceChange, out long amount);
        change.Text = isNumber ? amount.ToString("+#,0;-#,0;0", CultureInfo.InvariantCulture) : match.BalanceChange;
        change.Colour = amount < 0 || !isNumber && match.BalanceChange.StartsWith('-') ? Palette.Red1 : Palette.Jade1;
        row.Get<Label>("balance").Text = TryParseAmount(match.Balance, out long balance)
            ? balance.ToString("N0", CultureInfo.InvariantCulture)
            : match.Balance;
    }

    private static bool TryParseAmount(string text, out long amount) =>
        long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out amount);
}
