using Korval.AccountUi.Info;
using Korval.AccountUi.Profile;
using Korval.Common;
using Korval.Look;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.AccountUi;

public sealed class ProfileTests : AccountFixture
{
    [Theory]
    [InlineData(" 12 ", false)]
    [InlineData("123", true)]
    [InlineData("123", true, true)]
    public void Without_a_phone_number_one_can_prove_it_and_with_one_change_the_password(string phone, bool known, bool isGuest = false)
    {
        Join();
        Client.Account!.Phone = phone;
        Client.Session.loginType = isGuest ? "" : "log";
        Open(Door.Profile);
        Assert.Equal((known && !isGuest, !known), (Screen.Find("menu/password")!.Active, Screen.Find("menu/verify")!.Active));
        Assert.Equal(known ? "0" : "Chưa có", TextOf(Screen, "vip/value"));
    }

    [Fact]
    public void Two_changes_of_the_balance_end_on_the_newer_one()
    {
        Join();
        Open(Door.Profile);
        Server.Pay(Client.Account!, 5_000_000_000);
        Wait(0.3);
        Server.Pay(Client.Account!, -1_000_000_000);
        Wait(3);
        Assert.Equal("4,001,000,000", TextOf(Screen, "money/value"));
    }

    [Theory]
    [InlineData("MayTrang", "matkhaumoi")]
    [InlineData("0912345678", "matkhaumoi")] // he has logged in with his number
    [InlineData("hainguoi", "matkhau1")] // who has logged in since, in another window
    public void A_changed_password_is_remembered_as_it_was_sent(string remembered, string password)
    {
        Join();
        Client.Session.loginName = char.IsDigit(remembered[0]) ? remembered : "";
        new Credentials(Host.Engine.Preferences).Save(remembered, "matkhau1", remember: true);
        Open(Door.Profile);
        Host.Click("menu/password");
        foreach (string again in (ReadOnlySpan<string>)["matkhaukhac", "matkhaumoi "])
        {
            Change("matkhau1", "matkhaumoi", again);
            Assert.Equal("Hai mật khẩu không khớp", TextOf(Screen, "password form/error"));
        }

        Change("saimatkhau", "matkhaumoi", "matkhaumoi");
        Assert.Equal("Mật khẩu cũ không đúng.", Said.Single());
        List<(Session Session, IncomingMessage Request)> held = Hold("CHANGE_PASSWORD");
        Change("matkhau1", "matkhaumoi", "matkhaumoi");
        Assert.Equal(("matkhau1", "matkhaumoi"), (held.Single().Request.ReadString(), held.Single().Request.ReadString()));
        Host.Type("password form/new", "dang go do");
        held.Single().Session.Reply("CHANGE_PASSWORD");
        Wait(0.2);
        Assert.Equal((remembered, password), (new Credentials(Host.Engine.Preferences).Name, new Credentials(Host.Engine.Preferences).Password));
        Assert.True(Screen.Find("profile page")!.Active);

        void Change(string old, string next, string again)
        {
            Host.Type("password form/old", old);
            Host.Type("password form/new", next);
            Host.Type("password form/again", again);
            Host.PressKey(Key.Enter);
            Wait(0.3);
        }
    }

    [Fact]
    public void A_long_password_lets_him_in_again()
    {
        string password = new('x', 70);
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        client.Server.Accounts.Create("maytrang", "matkhau1").Phone = "0912345678";
        client.LogIn();
        host.Engine.Get<ScreenOpener>().Open(Door.Profile);
        host.Advance(1);
        host.Click("menu/password");
        host.Type("password form/old", "matkhau1");
        host.Type("password form/new", password);
        host.Type("password form/again", password);
        host.Click("password form/confirm");
        host.Advance(1);
        Assert.False(client.Server.Accounts.IsPasswordCorrect(client.Account!, "matkhau1"));

        client.Cut();
        host.Advance(0.5);
        host.Click("disconnected/act");
        host.Until(() => host.Root.Find("Panels/login") is { Active: true, InputLocked: false }, what: "the gate");
        host.Advance(0.5);
        host.Type("log/name", "maytrang");
        host.Type("log/password", password);
        host.Click("log/enter");
        host.Until(() => client.Session.loggedIn, what: "the lobby");
    }

    // ---- the history

    /// <returns>What it asks for; nothing is answered by itself.</returns>
    private List<(Session Session, IncomingMessage Request)> OpenHistory()
    {
        List<(Session Session, IncomingMessage Request)> asked = Hold("MATCH.HISTORY");
        Join();
        Open(Door.Profile);
        Host.Click("menu/history");
        Wait(0.2);
        return asked;
    }

    private void Answer((Session Session, IncomingMessage Request) question, int rows, string titles = "Tất cả", string codes = "all")
    {
        question.Session.Reply("MATCH.HISTORY", reply => reply
            .WriteList([.. Enumerable.Range(1, rows)], static (row, i) => row.WriteLong(i).WriteString("giờ").WriteString("Tài Xỉu").WriteString("1").WriteString($"{-1000 * i}").WriteString("x"))
            .WriteString(titles).WriteString(codes));
        Wait(0.2);
    }

    private static string Read(IncomingMessage request) => $"{request.ReadString()} {request.ReadByte()}";

    [Fact]
    public void Behind_the_last_page_the_one_before_stays()
    {
        List<(Session Session, IncomingMessage Request)> asked = OpenHistory();
        Answer(asked[0], 2);
        Host.Click("history table/next");
        Wait(0.2);
        Answer(asked[1], 0);
        Assert.Equal(["all 1", "all 2"], asked.Select(question => Read(question.Request)));
        Assert.Equal(["1 giờ Tài Xỉu -1,000 x", "2 giờ Tài Xỉu -2,000 x"], Rows(Screen, "history table/rows"));
        Assert.Equal("Trang 1", TextOf(Screen, "history table/page"));
        Assert.False(Screen.Get<Button>("history table/next").Usable);
    }

    private sealed class AfternoonInNewYork : TimeProvider
    {
        public override DateTimeOffset GetUtcNow() => new(2026, 8, 17, 18, 0, 0, TimeSpan.Zero);
        public override TimeZoneInfo LocalTimeZone { get; } = TimeZoneInfo.CreateCustomTimeZone("New York", TimeSpan.FromHours(-4), null, null);
    }

    [Fact]
    public void Where_it_is_yesterday_still_the_matches_of_the_servers_day_can_be_seen()
    {
        List<(Session Session, IncomingMessage Request)> asked = Hold("MATCH.HISTORY");
        Join(clock: new AfternoonInNewYork());
        Open(Door.Profile);
        Host.Click("menu/history");
        Wait(0.2);
        Answer(asked[0], 0);
        Host.Type("history page/day", "18-08-2026");
        Host.PressKey(Key.Escape); // for the calendar
        Host.Click("history page/search");
        Wait(0.2);
        Assert.Equal(["all 1 17-08-2026", "all 1 18-08-2026"], asked.Select(question => $"{Read(question.Request)} {question.Request.ReadString()}"));
    }

    [Fact]
    public void Another_game_begins_with_its_first_page_also_when_one_only_turns_the_page()
    {
        List<(Session Session, IncomingMessage Request)> asked = OpenHistory();
        Dropdown games = Screen.Get<Dropdown>("history page/game");
        games.Open();
        Answer(asked[0], 2);
        Assert.True(games.IsOpen); // nothing in it has changed
        games.Close();
        Host.Click("history table/next");
        Wait(0.2);
        Answer(asked[1], 2);
        games.Select(2);
        Host.Click("history table/next");
        Wait(0.2);
        Answer(asked[2], 2);
        Host.Click("history table/next");
        Wait(0.2);
        Assert.Equal(["all 1", "all 2", "baucua 1", "baucua 2"], asked.Select(question => Read(question.Request)));
    }

    [Fact]
    public void A_game_can_be_chosen_before_the_first_answer_and_odd_lists_of_games_cost_nothing()
    {
        List<(Session Session, IncomingMessage Request)> asked = OpenHistory();
        Screen.Get<Dropdown>("history page/game").Select(2);
        Answer(asked[0], 1, "Tất cả,Mini Poker,Bầu Cua,Tài Xỉu,Phỏm,Chắn", "all,minipoker,baucua,taixiu,phom");
        Host.Click("history page/search");
        Wait(0.2);
        Assert.Equal("baucua 1", Read(asked[1].Request));
        Assert.Equal("Bầu Cua", TextOf(Screen, "history page/game/label"));
        Assert.Equal(5, Screen.Get<Dropdown>("history page/game").Options.Length);
        Assert.False(Screen.Get<Button>("history page/search").Usable);
        Answer(asked[1], 0, "Mini Poker,Bầu Cua,Tài Xỉu,Phỏm,Chắn", "minipoker,baucua,taixiu,phom,chan");
        Assert.Equal(["Tất cả", "Mini Poker", "Bầu Cua", "Tài Xỉu", "Phỏm", "Chắn"], Screen.Get<Dropdown>("history page/game").Options);
        Wait(5);
        Assert.True(Screen.Get<Button>("history page/search").Usable);
    }

    [Fact]
    public void The_matches_of_one_game_never_stand_under_the_next_that_has_been_asked_for()
    {
        List<(Session Session, IncomingMessage Request)> asked = OpenHistory();
        Screen.Get<Dropdown>("history page/game").Select(2);
        Host.Click("history page/search");
        Answer(asked[0], 2);
        Assert.Empty(Rows(Screen, "history table/rows"));
        Answer(asked[1], 1);
        Assert.Single(Rows(Screen, "history table/rows"));
    }

    [Fact]
    public void After_a_refused_search_the_matches_that_are_seen_stay_and_go_on()
    {
        List<(Session Session, IncomingMessage Request)> asked = OpenHistory();
        Answer(asked[0], 2);
        Screen.Get<Dropdown>("history page/game").Select(2);
        Host.Click("history page/search");
        Wait(0.2);
        Host.ClickAt(TestHost.MiddleOf(Screen.Find("history table/next")!)); // of which question?
        asked[1].Session.Refuse("MATCH.HISTORY", "Đang bận.");
        Wait(0.2);
        Assert.Equal(2, Rows(Screen, "history table/rows").Length);
        for (int page = 2; page <= 3; page++)
        {
            Host.Click("history table/next");
            Wait(0.2);
            Answer(asked[page], 2);
        }

        Screen.Get<Dropdown>("history page/game").Select(0); // the same as is seen
        Host.Click("history table/next");
        Wait(0.2);
        Assert.Equal(["all 1", "baucua 1", "all 2", "all 3", "all 4"], asked.Select(question => Read(question.Request)));
    }

    [Fact]
    public void The_history_is_asked_for_from_the_first_day_to_the_last()
    {
        List<(Session Session, IncomingMessage Request)> asked = Hold("MATCH.HISTORY");
        Join();
        Open(Door.Profile);
        Host.Click("profile page/avatar");
        Wait(1);
        Answer(asked[0], 1);
        Choose("from", "3", "9");
        Choose("to", "1", "10");
        Host.Click("matches/search");
        Wait(0.2);
        IncomingMessage question = asked[1].Request;
        Assert.Equal(("all 1", "03-09-2025", "01-10-2025"), (Read(question), question.ReadString(), question.ReadString()));

        void Choose(string which, string day, string month)
        {
            Host.Click("matches/" + which);
            Wait(0.5);
            Host.Type("date popup/day", day);
            Host.Type("date popup/month", month);
            Host.Type("date popup/year", "2025");
            Host.PressKey(Key.Enter);
            Wait(0.5);
        }
    }

    [Theory]
    [InlineData("29", "2", "2024", "2024-02-29")]
    [InlineData("29", "2", "2023", null)]
    [InlineData("31", "4", "2024", null)]
    [InlineData("31", "12", "2026", "2026-12-31")]
    [InlineData("1", "1", "2027", null)]
    [InlineData("1", "1", "1919", null)]
    [InlineData("1", "1", "199", null)]
    [InlineData("", "1", "2024", null)]
    public void Days_are_real_days(string day, string month, string year, string? read) =>
        Assert.Equal(read == null ? null : DateOnly.Parse(read), DatePopup.ParseDate(day, month, year, thisYear: 2026));

    [Fact]
    public void An_avatar_that_is_picked_is_seen_on_both_screens()
    {
        Join();
        Open(Door.Profile);
        Host.Click("profile page/avatar");
        Wait(1);
        Host.Click("player info/avatar");
        Wait(0.5);
        Host.Click("avatars/avatar7");
        Wait(0.5);
        Assert.All(Screens(Client), static screen => Assert.Equal("avatars/goat", screen.Get<Picture>("top/face/face").Name));
        Host.Click("player info/top/back");
        Wait(1);
        Assert.Equal(ProfileLook.ScreenName, Screen.Name);
    }
}
