/*
 * Covers the profile screen and what opens from it: password change, match history, player info
 * with its period search, and the choice of an avatar. The tests log in, open the screen, operate
 * controls by their paths and read the texts back. Those about matches intercept MATCH.HISTORY and
 * answer chosen requests with SendReply, so they control which reply arrives when. Reading a
 * request moves through its fields, so ReadQuery has to come first and can be used once per
 * request. The date rules are tested directly on DatePopup.ParseDate.
 */
using Korval.AccountUi.Info;
using Korval.AccountUi.Profile;
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class ProfileTests : AccountFixture
{
    /// <summary>
    /// The number " 12 " has four characters with its spaces but does not count as a phone number,
    /// whereas "123" does, so a check of the raw length would not be enough.
    /// </summary>
    [Theory]
    [InlineData(" 12 ", false)]
    [InlineData("123", true)]
    [InlineData("123", true, true)]
    public void Only_players_with_a_phone_number_can_change_their_password(string phone, bool hasPhone, bool isGuest = false)
    {
        LogInPlayer();
        Client.Account!.Phone = phone;
        Client.Session.loginType = isGuest ? "" : "log";
        Open(Door.Profile);
        // The pair is (password, verify). A guest with a phone number gets (false, false), because
        // neither entry applies to him.
        Assert.Equal((hasPhone && !isGuest, !hasPhone), (Screen.Find("menu/password")!.Active, Screen.Find("menu/verify")!.Active));
        Assert.Equal(hasPhone ? "0" : "Chưa kích hoạt", GetText(Screen, "vip/value"));
    }

    [Fact]
    public void The_displayed_balance_is_correct_after_two_quick_changes()
    {
        LogInPlayer();
        Open(Door.Profile);
        // The amount exceeds the range of an int. Starting from 1,000,000, the two payments give
        // 1,000,000 + 5,000,000,000 - 1,000,000,000 = 4,001,000,000.
        Server.Cashier.Pay(Client.Account!, 5_000_000_000);
        // Short enough that the display may still be moving towards the first balance when the
        // second change arrives; the later wait of three seconds lets it settle.
        Wait(0.3);
        Server.Cashier.Pay(Client.Account!, -1_000_000_000);
        Wait(3);
        Assert.Equal("4,001,000,000", GetText(Screen, "money/value"));
    }

    /// <summary>
    /// The saved name decides the outcome: MayTrang and the phone number belong to the player and
    /// get the new password, while the entry of hainguoi keeps matkhau1.
    /// </summary>
    [Theory]
    [InlineData("MayTrang", "matkhaumoi")]
    [InlineData("0912345678", "matkhaumoi")] // the player logged in with their phone number
    [InlineData("hainguoi", "matkhau1")] // meanwhile, another player has logged in from a second window
    public void Changing_the_password_updates_the_saved_password_of_this_player_only(string savedName, string expectedPassword)
    {
        LogInPlayer();
        // In the phone number row the session's loginName equals the saved name, which lets the
        // client recognise the entry as this player's although it is not his nickname.
        Client.Session.loginName = char.IsDigit(savedName[0]) ? savedName : "";
        new Credentials(Host.Engine.Preferences).Save(savedName, "matkhau1", remembersPassword: true);
        Open(Door.Profile);
        Host.Click("menu/password");
        // The second repetition differs from the new password by a trailing space alone, so the
        // comparison must not trim.
        foreach (string repeatedPassword in (ReadOnlySpan<string>)["matkhaukhac", "matkhaumoi "])
        {
            ChangePassword("matkhau1", "matkhaumoi", repeatedPassword);
            Assert.Equal("Hai mật khẩu không khớp", GetText(Screen, "password form/error"));
        }

        // Typed without choosing a field, so this works only if the mismatch has moved the focus
        // to the repetition and selected its content.
        Host.Engine.Input.TypeText("matkhaumoi");
        Host.RunFrame();
        Assert.Equal("matkhaumoi", Host.Find("password form/again").Get<TextField>().Text); // the wrong password has been replaced

        ChangePassword("saimatkhau", "matkhaumoi", "matkhaumoi");
        // Single also shows that the two mismatches were reported in the form and not as messages.
        // The server's own handler gives this refusal, which is why interception starts
        // afterwards.
        Assert.Equal("Mật khẩu cũ không đúng.", Messages.Single());
        List<(Session Session, IncomingMessage Request)> interceptedRequests = InterceptRequests("CHANGE_PASSWORD");
        ChangePassword("matkhau1", "matkhaumoi", "matkhaumoi");
        // Each ReadString takes the next field of the same request, so the old password is
        // expected first and the new one second.
        Assert.Equal(("matkhau1", "matkhaumoi"), (interceptedRequests.Single().Request.ReadString(), interceptedRequests.Single().Request.ReadString()));
        // Changes the field while the request is pending. The password saved after the reply must
        // be the one that was sent, not the text now in the form.
        Host.EnterText("password form/new", "dang go do");
        interceptedRequests.Single().Session.Reply("CHANGE_PASSWORD");
        Wait(0.2);
        Assert.Equal((savedName, expectedPassword), (new Credentials(Host.Engine.Preferences).Name, new Credentials(Host.Engine.Preferences).GetPassword()));
        Assert.True(Screen.Find("profile page")!.Active);

        void ChangePassword(string oldPassword, string newPassword, string repeatedPassword)
        {
            Host.EnterText("password form/old", oldPassword);
            Host.EnterText("password form/new", newPassword);
            Host.EnterText("password form/again", repeatedPassword);
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }
    }

    [Fact]
    public void A_very_long_password_works_at_the_next_login()
    {
        // The same 70 characters are typed in the profile and in the login panel. If one of the
        // two fields shortened them and the other did not, the login at the end would fail.
        string password = new('x', 70);
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        // The phone number is needed because the password entry of the menu is hidden without one.
        client.Server.Accounts.Create("maytrang", "matkhau1").Phone = "0912345678";
        client.LogIn();
        host.Engine.Get<ScreenOpener>().Open(Door.Profile);
        host.Advance(1);
        host.Click("menu/password");
        host.EnterText("password form/old", "matkhau1");
        host.EnterText("password form/new", password);
        host.EnterText("password form/again", password);
        host.Click("password form/confirm");
        host.Advance(1);
        // Proves that the change took place on the server, so the login below really depends on
        // the long password.
        Assert.False(client.Server.Accounts.IsPasswordCorrect(client.Account!, "matkhau1"));

        client.BreakConnection();
        host.Advance(0.5);
        host.Click("disconnected/act");
        // An active panel may not take input yet, so the condition also waits for the lock to be
        // lifted.
        host.AdvanceUntil(() => host.Root.Find("Panels/login") is { Active: true, InputLocked: false }, conditionDescription: "the login panel");
        host.Advance(0.5);
        host.EnterText("log/name", "maytrang");
        host.EnterText("log/password", password);
        host.Click("log/enter");
        host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the lobby");
    }

    // ---- match history

    /// <returns>The requests for matches. The test has to reply to them.</returns>
    private List<(Session Session, IncomingMessage Request)> OpenHistory()
    {
        // Must precede the click on the history entry: the page sends a request by itself when it
        // opens, and that one becomes requests[0].
        List<(Session Session, IncomingMessage Request)> requests = InterceptRequests("MATCH.HISTORY");
        LogInPlayer();
        Open(Door.Profile);
        Host.Click("menu/history");
        Wait(0.2);
        return requests;
    }

    /// <summary>
    /// Row i carries the amount -1000 * i without separators, so row 2 is sent as "-2000" and shown
    /// as "-2,000". A rowCount of 0 makes an empty page. The titles and codes are two parallel
    /// lists of games separated by commas.
    /// </summary>
    private void SendReply((Session Session, IncomingMessage Request) interceptedRequest, int rowCount, string titles = "Tất cả", string codes = "all")
    {
        interceptedRequest.Session.Reply("MATCH.HISTORY", reply => reply
            .WriteList([.. Enumerable.Range(1, rowCount)], static (row, i) => row.WriteLong(i).WriteString("giờ").WriteString("Tài Xỉu").WriteString("1").WriteString($"{-1000 * i}").WriteString("x"))
            .WriteString(titles).WriteString(codes));
        Wait(0.2);
    }

    /// <summary>
    /// Returns the game code and the page number, such as "all 1". The fields after them, the
    /// dates, can be read from the request afterwards.
    /// </summary>
    private static string ReadQuery(IncomingMessage request) => $"{request.ReadString()} {request.ReadByte()}";

    [Fact]
    public void The_match_history_stays_on_its_last_page_if_the_next_page_is_empty()
    {
        List<(Session Session, IncomingMessage Request)> requests = OpenHistory();
        SendReply(requests[0], 2);
        Host.Click("history table/next");
        Wait(0.2);
        // Page 2 turns out to be empty, so the rows and the number of page 1 must stay and the
        // button for the next page is disabled.
        SendReply(requests[1], 0);
        Assert.Equal(["all 1", "all 2"], requests.Select(request => ReadQuery(request.Request)));
        Assert.Equal(["1 giờ Tài Xỉu -1,000 x", "2 giờ Tài Xỉu -2,000 x"], GetRowTexts(Screen, "history table/rows"));
        Assert.Equal("Trang 1", GetText(Screen, "history table/page"));
        Assert.False(Screen.Get<Button>("history table/next").Usable);
    }

    /// <summary>
    /// At 18:00 UTC it is 14:00 on 17 August for this player, but already 18 August in any zone at
    /// least six hours ahead of UTC. The fixed time keeps the expected dates stable.
    /// </summary>
    private sealed class NewYorkAfternoonClock : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => new(2026, 8, 17, 18, 0, 0, TimeSpan.Zero);
        public override TimeZoneInfo LocalTimeZone { get; } = TimeZoneInfo.CreateCustomTimeZone("New York", TimeSpan.FromHours(-4), null, null);
    }

    [Fact]
    public void The_match_history_accepts_tomorrows_date_if_tomorrow_has_begun_on_the_server()
    {
        List<(Session Session, IncomingMessage Request)> requests = InterceptRequests("MATCH.HISTORY");
        LogInPlayer(clock: new NewYorkAfternoonClock());
        Open(Door.Profile);
        Host.Click("menu/history");
        Wait(0.2);
        SendReply(requests[0], 0);
        Host.EnterText("history page/day", "18-08-2026");
        Host.PressKey(Key.Escape); // closes the calendar
        Host.Click("history page/search");
        Wait(0.2);
        // The third field is the day. The page first asks for the player's own date, the 17th, and
        // then has to accept the 18th although it lies in his future.
        Assert.Equal(["all 1 17-08-2026", "all 1 18-08-2026"], requests.Select(request => $"{ReadQuery(request.Request)} {request.Request.ReadString()}"));
    }

    [Fact]
    public void Changing_the_selected_game_returns_the_match_history_to_page_one()
    {
        List<(Session Session, IncomingMessage Request)> requests = OpenHistory();
        Dropdown games = Screen.Get<Dropdown>("history page/game");
        games.Open();
        SendReply(requests[0], 2);
        Assert.True(games.IsOpen); // the reply lists the same games, so the dropdown stays open
        games.Close();
        Host.Click("history table/next");
        Wait(0.2);
        SendReply(requests[1], 2);
        // The replies name no game but "all", yet entry 2 is still baucua, so such a reply leaves
        // the longer list of games in place.
        games.Select(2);
        // The button asks for page 1 of the new game here, not for page 3, because the rows on
        // display belong to the previous game.
        Host.Click("history table/next");
        Wait(0.2);
        SendReply(requests[2], 2);
        Host.Click("history table/next");
        Wait(0.2);
        Assert.Equal(["all 1", "all 2", "baucua 1", "baucua 2"], requests.Select(request => ReadQuery(request.Request)));
    }

    [Fact]
    public void The_match_history_can_be_filtered_before_the_first_reply()
    {
        List<(Session Session, IncomingMessage Request)> requests = OpenHistory();
        // Chosen before the server has sent its list of games. The choice must survive the reply,
        // which the search for baucua below confirms.
        Screen.Get<Dropdown>("history page/game").Select(2);
        // Six titles but five codes: Chắn has no code and is left out, so five options remain.
        SendReply(requests[0], 1, "Tất cả,Mini Poker,Bầu Cua,Tài Xỉu,Phỏm,Chắn", "all,minipoker,baucua,taixiu,phom");
        Host.Click("history page/search");
        Wait(0.2);
        Assert.Equal("baucua 1", ReadQuery(requests[1].Request));
        Assert.Equal("Bầu Cua", GetText(Screen, "history page/game/label"));
        Assert.Equal(5, Screen.Get<Dropdown>("history page/game").Options.Length);
        Assert.False(Screen.Get<Button>("history page/search").Usable);
        // This list lacks the entry for all games. The dropdown still has to start with it,
        // followed by the five games sent.
        SendReply(requests[1], 0, "Mini Poker,Bầu Cua,Tài Xỉu,Phỏm,Chắn", "minipoker,baucua,taixiu,phom,chan");
        Assert.Equal(["Tất cả", "Mini Poker", "Bầu Cua", "Tài Xỉu", "Phỏm", "Chắn"], Screen.Get<Dropdown>("history page/game").Options);
        Wait(5);
        Assert.True(Screen.Get<Button>("history page/search").Usable);
    }

    [Fact]
    public void The_reply_to_an_earlier_search_is_not_shown_for_a_newer_search()
    {
        List<(Session Session, IncomingMessage Request)> requests = OpenHistory();
        Screen.Get<Dropdown>("history page/game").Select(2);
        Host.Click("history page/search");
        // Answers the request for all games while the one for baucua is pending. Its two rows must
        // be dropped, as they would appear under the wrong game.
        SendReply(requests[0], 2);
        Assert.Empty(GetRowTexts(Screen, "history table/rows"));
        SendReply(requests[1], 1);
        Assert.Single(GetRowTexts(Screen, "history table/rows"));
    }

    [Fact]
    public void The_match_history_stays_visible_after_a_refused_search()
    {
        List<(Session Session, IncomingMessage Request)> requests = OpenHistory();
        SendReply(requests[0], 2);
        Screen.Get<Dropdown>("history page/game").Select(2);
        Host.Click("history page/search");
        Wait(0.2);
        Host.ClickAt(TestHost.GetCentre(Screen.Find("history table/next")!)); // has no effect while the search is pending
        requests[1].Session.Refuse("MATCH.HISTORY", "Đang bận.");
        Wait(0.2);
        Assert.Equal(2, GetRowTexts(Screen, "history table/rows").Length);
        // The page number doubles as the index of the request: requests[0] asked for page 1 and
        // requests[1] was refused, so page 2 is requests[2]. Paging continues with all games
        // although the dropdown still says baucua.
        for (int page = 2; page <= 3; page++)
        {
            Host.Click("history table/next");
            Wait(0.2);
            SendReply(requests[page], 2);
        }

        // Back to the game of the visible rows, so this is no change of game and the next page is
        // 4, not 1.
        Screen.Get<Dropdown>("history page/game").Select(0); // the game whose matches are still shown
        Host.Click("history table/next");
        Wait(0.2);
        Assert.Equal(["all 1", "baucua 1", "all 2", "all 3", "all 4"], requests.Select(request => ReadQuery(request.Request)));
    }

    [Fact]
    public void The_match_history_covers_the_selected_period()
    {
        List<(Session Session, IncomingMessage Request)> requests = InterceptRequests("MATCH.HISTORY");
        LogInPlayer();
        Open(Door.Profile);
        Host.Click("profile page/avatar");
        Wait(1);
        SendReply(requests[0], 1);
        // Day and month are typed without leading zeros but must be sent as 03-09-2025.
        SelectDate("from", "3", "9");
        SelectDate("to", "1", "10");
        Host.Click("matches/search");
        Wait(0.2);
        IncomingMessage request = requests[1].Request;
        // The tuple is evaluated from left to right, which matches the order of the fields: game,
        // page, first day, last day.
        Assert.Equal(("all 1", "03-09-2025", "01-10-2025"), (ReadQuery(request), request.ReadString(), request.ReadString()));
        Assert.True(Screen.Get<Button>("matches/search").Waiting);
        SendReply(requests[1], 1);
        Assert.False(Screen.Get<Button>("matches/search").Waiting);

        // The waits let the popup open before its fields are filled and close before the next
        // click on the screen.
        void SelectDate(string fieldName, string day, string month)
        {
            Host.Click("matches/" + fieldName);
            Wait(0.5);
            Host.EnterText("date popup/day", day);
            Host.EnterText("date popup/month", month);
            Host.EnterText("date popup/year", "2025");
            Host.PressKey(Key.Enter);
            Wait(0.5);
        }
    }

    /// <summary>
    /// The rows test leap years (29 February exists in 2024 but not in 2023), the length of a
    /// month, the last day of this year and the first of the next, and unfinished input such as the
    /// year 199. Passing thisYear as 2026 keeps the results independent of the current date.
    /// </summary>
    [Theory]
    [InlineData("29", "2", "2024", "2024-02-29")]
    [InlineData("29", "2", "2023", null)]
    [InlineData("31", "4", "2024", null)]
    [InlineData("31", "12", "2026", "2026-12-31")]
    [InlineData("1", "1", "2027", null)]
    [InlineData("1", "1", "1919", null)]
    [InlineData("1", "1", "199", null)]
    [InlineData("", "1", "2024", null)]
    public void Only_valid_dates_between_1920_and_this_year_are_accepted(string day, string month, string year, string? expectedDate) =>
        Assert.Equal(expectedDate == null ? null : DateOnly.Parse(expectedDate), DatePopup.ParseDate(day, month, year, thisYear: 2026));

    [Fact]
    public void A_selected_avatar_appears_on_all_open_screens()
    {
        LogInPlayer();
        Open(Door.Profile);
        Host.Click("profile page/avatar");
        Wait(1);
        Host.Click("player info/avatar");
        Wait(0.5);
        Host.Click("avatars/avatar7");
        Wait(0.5);
        // The profile stays open beneath the player info, as the back button below shows, so the
        // new face must reach both screens and not just the one where it was chosen.
        Assert.All(GetScreens(Client), static screen => Assert.Equal("avatars/goat", screen.Get<Picture>("top/face/face").Name));
        Host.Click("player info/top/back");
        Wait(1);
        Assert.Equal(ProfileController.ScreenName, Screen.Name);
    }
}
