using System.Globalization;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.AccountUi.Profile;

/// <summary>The matches of one day. Each opening starts with today; the game that was chosen last stays chosen.</summary>
internal sealed class ProfileHistoryController : Component
{
    private const double SearchCooldown = 5;

    private Dropdown dropdownGame = null!;
    private DayField inputDate = null!;
    private Button search = null!;
    private HistoryTable table = null!;

    private GameFilters Filters => Host.Get<GameFilters>();

    public static Node Make()
    {
        ProfileHistoryController history = new();
        return Ui.Group("history page", All,
            Ui.Text("label", Left(485, 180), "Trò chơi", Texts.Label),
            Ui.Dropdown("game", On(481, 190, 300, 58), 0, chosen => history.Filters.Chosen = history.Filters.Games[chosen]).As(out history.dropdownGame),
            Ui.Text("label", Left(801, 180), "Ngày", Texts.Label),
            Ui.DayField("day", On(797, 190, 300, 58)).As(out history.inputDate),
            Ui.Button("search", On(1113, 190, 180, 58), "Tìm", ButtonColour.Blue, history.buttonSearch, "search").As(out history.search),
            HistoryTable.Make(481, 270, history.table = new()
            {
                Question = () => new(history.Filters.Chosen.Code, history.DayText, history.DayText),
                GamesRead = games =>
                {
                    history.Filters.Learn(games);
                    history.ShowGames();
                },
            }),
            history);
    }

    private string DayText => (inputDate.Day ?? Today).ToString(HistoryTable.Day, CultureInfo.InvariantCulture);
    private DateOnly Today => DateOnly.FromDateTime(Host.Today.DateTime);

    // The server counts its days in Vietnam, where it can be tomorrow already.
    private DateOnly ServersToday => DateOnly.FromDateTime(Host.Options.Clock.GetUtcNow().UtcDateTime.AddHours(7));

    protected override void OnEnable()
    {
        inputDate.Latest = Today > ServersToday ? Today : ServersToday;
        inputDate.Show(Today);
        search.Usable = true;
        ShowGames();
    }

    private void ShowGames()
    {
        string chosen = Filters.Chosen.Code;
        dropdownGame.Offer([.. Filters.Games.Select(static game => game.Title)], Math.Max(0, Filters.Games.ToList().FindIndex(game => game.Code == chosen)));
    }

    private void buttonSearch()
    {
        search.Usable = false;
        UntilDisabled.After(SearchCooldown, () => search.Usable = true);
        table.Search();
    }
}
