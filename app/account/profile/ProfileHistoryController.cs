/*
 * Lets the player search the matches of one day and one game. The table keeps no filter of its own
 * here: its GetQuery reads the shared GameFilterOptions and the day field when it is called. Game
 * lists that the table receives go back into those options and refill the drop-down. OnEnable
 * resets the day and the button, and buttonSearch starts a search and then blocks the button for a
 * while.
 */
using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.AccountUi.Profile;

/// <summary>The page with the matches of one day. It opens with today's matches and the game that was selected last.</summary>
internal sealed class ProfileHistoryController : Component
{
    private const double SearchCooldown = 5;

    private Dropdown dropdownGame = null!;
    private DayField inputDate = null!;
    private Button searchButton = null!;
    private MatchHistoryTable table = null!;

    private GameFilterOptions Filters => Host.Get<GameFilterOptions>();

    public static Node MakeNode()
    {
        ProfileHistoryController history = new();
        history.table = new()
        {
            GetQuery = () => new(history.Filters.Selected.Code, history.SelectedDayText, history.SelectedDayText),
            GameFiltersReceived = games =>
            {
                // Has to come before ShowGames, which reads the games from Filters.
                history.Filters.KeepLongerList(games);
                history.ShowGames();
            },
        };
        return Ui.Group("history page", FillParent,
            Ui.Text("label", Left(485, 180), "Trò chơi", TextStyles.Label),
            Ui.Dropdown("game", OnCanvas(481, 190, 300, 58), 0, index => history.Filters.Selected = history.Filters.Games[index])
                .AssignTo(out history.dropdownGame),
            Ui.Text("label", Left(801, 180), "Ngày", TextStyles.Label),
            DayField.MakeNode("day", OnCanvas(797, 190, 300, 58)).AssignTo(out history.inputDate),
            Ui.Button("search", OnCanvas(1113, 190, 180, 58), "Tìm", ButtonColour.Blue, history.buttonSearch, "search")
                .AssignTo(out history.searchButton),
            MatchHistoryTable.MakeNode(481, 270, history.table),
            history);
    }

    /// <summary>
    /// An empty day field counts as today.
    /// </summary>
    private string SelectedDayText => (inputDate.Day ?? Today).ToString(MatchHistoryTable.DayFormat, CultureInfo.InvariantCulture);
    private DateOnly Today => DateOnly.FromDateTime(Host.LocalTime.DateTime);

    // The server uses the date in Vietnam (UTC+7), where the next day may have begun already.
    private DateOnly TodayOnServer => DateOnly.FromDateTime(Host.Options.Clock.GetUtcNow().UtcDateTime.AddHours(7));

    protected override void OnEnable()
    {
        // The later of both dates is the limit. At 18:00 UTC on the 1st it is already the 2nd in
        // Vietnam, so a player in UTC may pick the 2nd.
        inputDate.LatestDay = Today > TodayOnServer ? Today : TodayOnServer;
        inputDate.Show(Today);
        // The cooldown ends with UntilDisabled, so a page closed during it would otherwise come
        // back with an unusable button.
        searchButton.Usable = true;
        ShowGames();
    }

    private void ShowGames()
    {
        string selectedCode = Filters.Selected.Code;
        // Searched by code, because the list may have been replaced. A missing code gives -1,
        // which becomes the first game below.
        int selectedIndex = Filters.Games.ToList().FindIndex(game => game.Code == selectedCode);
        dropdownGame.SetOptions([.. Filters.Games.Select(static game => game.Title)], Math.Max(0, selectedIndex));
    }

    private void buttonSearch()
    {
        searchButton.Usable = false;
        UntilDisabled.After(SearchCooldown, () => searchButton.Usable = true);
        table.Search();
    }
}
