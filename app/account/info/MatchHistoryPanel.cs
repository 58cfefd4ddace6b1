/*
 * Holds the filters of the match history and connects them to the table that loads the matches.
 * The three picker fields only call the actions given by the owner, which opens the windows and
 * returns the choice through SelectFirstDay, SelectLastDay or SelectGame. The table fetches its
 * query from this panel when it needs one, so it sees the filters as they are at that moment.
 */
using System.Globalization;
using Korval.AccountUi.Profile;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Info;

/// <summary>The player's matches in a period. The player can select the first day, the last day and a game.</summary>
internal sealed class MatchHistoryPanel : Component
{
    /// <summary>
    /// Counted back from today, so the period touches four calendar days: on the 10th it runs from
    /// the 7th to the 10th.
    /// </summary>
    private const int DefaultDays = 3;

    private DateOnly firstDay, lastDay;
    private Label firstDayLabel = null!, lastDayLabel = null!, gameLabel = null!;
    private MatchHistoryTable table = null!;
    private Button searchButton = null!;

    /// <summary>The selected game.</summary>
    public GameFilter Game { get; private set; } = GameFilter.All;

    /// <summary>The games that the player can select.</summary>
    public IReadOnlyList<GameFilter> Games { get; private set; } = [GameFilter.All];

    /// <summary>
    /// MakeNode copies these actions into the buttons, so they must be set when the panel is
    /// constructed.
    /// </summary>
    public required Action FirstDayClicked { get; init; }
    public required Action LastDayClicked { get; init; }
    public required Action GameClicked { get; init; }

    public static Node MakeNode(MatchHistoryPanel panel)
    {
        // The table's functions capture the panel, not its present values, so later selections
        // reach the query. An empty list of games from the server leaves the known games in place.
        panel.table = new()
        {
            GetQuery = () => new(panel.Game.Code, FormatDay(panel.firstDay), FormatDay(panel.lastDay)),
            GameFiltersReceived = games => panel.Games = games.Count > 0 ? games : panel.Games,
            EmptyText = "Chưa có ván nào trong những ngày này.",
        };
        return Ui.Window("matches", OnCanvas(474, 112, 1140, 780), "", null,
            Ui.SunkenArea("content", OnCanvas(508, 146, 1072, 712), 20),
            Ui.Text("caption", Left(536, 180), "Từ ngày", TextStyles.Label),
            MakePickerField("from", OnCanvas(532, 190, 200, 58), "calendar", panel.FirstDayClicked).AssignTo(out panel.firstDayLabel),
            Ui.Text("caption", Left(752, 180), "Đến ngày", TextStyles.Label),
            MakePickerField("to", OnCanvas(748, 190, 200, 58), "calendar", panel.LastDayClicked).AssignTo(out panel.lastDayLabel),
            Ui.Text("caption", Left(968, 180), "Trò chơi", TextStyles.Label),
            MakePickerField("game", OnCanvas(964, 190, 280, 58), "down", panel.GameClicked).AssignTo(out panel.gameLabel),
            Ui.Button("search", OnCanvas(1260, 190, 180, 58), "Tìm", ButtonColour.Blue,
                () => panel.table.Search(panel.searchButton), "search").AssignTo(out panel.searchButton),
            MatchHistoryTable.MakeNode(532, 270, panel.table))
            .With(panel);
    }

    /// <summary>Builds a button that looks like an input field. It opens a window in which the player selects the value.</summary>
    private static Node MakePickerField(string name, Box box, string icon, Action clicked) => new(name, box,
        new FieldLook(),
        new Button { Clicked = clicked },
        new Node("label", InParent(18, 0, box.Width - 66, 58), new Label("", TextStyles.Body, Align.Left)),
        Ui.Icon(icon, InParent(box.Width - 44, 16, 26, 26), Palette.MutedBlue));

    /// <summary>
    /// The same text goes into the fields and the query. The invariant culture keeps it independent
    /// of the device, whose culture could use another calendar and so another year.
    /// </summary>
    private static string FormatDay(DateOnly day) => day.ToString(MatchHistoryTable.DayFormat, CultureInfo.InvariantCulture);

    /// <summary>
    /// Each time the panel is enabled, the period returns to the last days, while the selected game
    /// is kept.
    /// </summary>
    protected override void OnEnable()
    {
        lastDay = DateOnly.FromDateTime(Host.LocalTime.DateTime);
        firstDay = lastDay.AddDays(-DefaultDays);
        ShowFilters();
    }

    private void ShowFilters()
    {
        firstDayLabel.Text = FormatDay(firstDay);
        lastDayLabel.Text = FormatDay(lastDay);
        gameLabel.Text = Game.Title;
    }

    // A selected day takes effect when the player presses the search button, a selected game takes effect immediately.

    public void SelectFirstDay(DateOnly day)
    {
        // Only the field changes here; the table keeps its rows until a search.
        firstDay = day;
        ShowFilters();
    }

    public void SelectLastDay(DateOnly day)
    {
        lastDay = day;
        ShowFilters();
    }

    public void SelectGame(GameFilter game)
    {
        // The game must be stored before the search, because the query reads it from here. Days
        // that were selected but not yet searched for take effect with it.
        Game = game;
        ShowFilters();
        table.Search();
    }
}
