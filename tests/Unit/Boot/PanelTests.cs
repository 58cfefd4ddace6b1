using Korval.Common;

namespace Korval.Tests.Boot;

public sealed class PanelTests : IDisposable
{
    private readonly List<string> steps = [];
    private readonly TestClient client = TestClient.Whole(before: static host => host.Scenes.Add("Lobby", static () => new("Lobby", Box.FillParent)));

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private IAppPanels Panels => Host.Engine.Get<IAppPanels>();

    [Fact]
    public void Of_two_questions_the_later_one_is_asked_and_answered_once()
    {
        client.LogIn();
        Panels.ShowConfirm("Một?", () => steps.Add("one"));
        Panels.ShowConfirm("Hai?", () => steps.Add("two"));
        Panels.showConfirmDialog("Ba?", "Có", () => steps.Add("three"), onDecline: () => steps.Add("not three"));
        Panels.showConfirmDialog("Bốn?", "Có", () => steps.Add("four"), onDecline: () => steps.Add("not four"));
        Host.Advance(1);
        Host.Click("confirm dialog/back");
        Host.Advance(0.4);
        Host.Click("small confirm/act");
        Host.PressKey(Key.Enter); // too late
        Host.Advance(0.4);
        Assert.Equal(["not three", "not four", "two"], steps);
    }

    [Theory]
    [InlineData(1, "Máy chủ bảo trì lúc 20:00")]
    [InlineData(2, "Mất kết nối với máy chủ.\nVui lòng kết nối lại và đăng nhập.")]
    public void What_the_server_says_last_is_why_it_closes_the_link(double wait, string told)
    {
        client.LogIn();
        client.Link!.Session!.Push("ALERT", static note => note.WriteString("Máy chủ bảo trì lúc 20:00"));
        Host.Advance(wait);
        if (wait > 3)
        {
            Panels.showError("Vui lòng chờ bàn cờ dừng lại."); // has nothing to do with it
        }

        client.Cut();
        Host.Advance(0.4);
        Assert.Equal(told, Host.Find("disconnected/text").Get<Label>().PlainText);
        Assert.Equal(wait > 1, Host.Find("message").Active); // one box is enough for one text
    }

    [Fact]
    public void A_press_beside_closes_what_only_tells_something()
    {
        client.LogIn();
        Panels.ShowConfirm("Mua?", () => steps.Add("bought"));
        Panels.showError("Bạn không đủ Gold.");
        Host.Advance(0.4);
        Host.ClickAt(new(100, 100));
        Host.Advance(0.6);
        Host.ClickAt(new(100, 100));
        Host.Advance(0.4);
        Assert.Equal((false, true), (Host.Find("message").Active, Host.Find("small confirm").Active)); // a question waits for its answer
        Assert.Empty(steps);
    }

    [Fact]
    public void Enter_closes_a_word_that_came_by_itself_and_answers_no_question_that_did()
    {
        client.LogIn();
        Host.ClickAt(new(100, 100));
        Host.Engine.Panes.OpenWithoutFocus(() =>
        {
            Panels.ShowConfirm("Mua?", () => steps.Add("bought"));
            Panels.showError("Bạn không đủ Gold để chơi tiếp ở bàn này.", hasToBeRead: true);
        });
        Host.Advance(0.5);
        Host.PressKey(Key.Enter);
        Host.Advance(0.5);
        Host.PressKey(Key.Enter);
        Assert.Equal((false, true), (Host.Find("message").Active, Host.Find("small confirm").Active));
        Assert.Empty(steps);
    }

    [Fact]
    public void Who_lacks_Gold_leaves_his_table_after_the_hand_and_is_offered_more_elsewhere()
    {
        client.LogIn();
        Table table = new();
        Node screen = Host.Show(new("table", Box.FillParent, table));
        client.Games.Show(table, table.UntilDestroyed);
        Panels.notEnoughChip("Không đủ Gold");
        Assert.Equal((true, false), (table.LacksGold, Host.Find("confirm dialog").Active));

        Panels.showError("<color=red>Hết lượt</color>"); // the server's colours, as in the box
        Assert.Equal("Hết lượt", Host.Find("toast/text").Get<Label>().PlainText);

        screen.Destroy();
        Panels.notEnoughChip("Không đủ Gold");
        Assert.True(Host.Find("confirm dialog").Active);
    }

    [Fact]
    public void A_hint_at_the_table_covers_no_window_that_is_open()
    {
        client.LogIn();
        Table table = new();
        Host.Show(new("table", Box.FillParent, table));
        client.Games.Show(table, table.UntilDestroyed);
        Host.Engine.Get<IReports>().openReportPanel(7, report: true);
        Host.Advance(0.5);
        Host.Click("report panel/send");
        Node toast = Host.Find("toast"), plaque = Host.Find("report panel/plaque");
        Assert.True(toast.ToCanvasPoint(toast.Size).Y > plaque.ToCanvasPoint(default).Y);
        Assert.True(Host.Find("report panel/text").Get<TextField>().IsFocused);
    }

    [Fact]
    public void A_link_that_opens_no_browser_tells_its_address()
    {
        client.LogIn();
        Host.Engine.Add<Browser>(new NoBrowser());
        Host.Engine.OpenInBrowser("www.korval.example/a");
        Assert.Contains("www.korval.example/a", Host.Find("message/text").Get<Label>().PlainText);
    }

    private sealed class NoBrowser : Browser
    {
        protected override bool OpenAddress(string address) => false;
    }

    private sealed class Table : Component, ICardTable
    {
        public bool LacksGold { get; private set; }
        public void HandleNotEnoughGold() => LacksGold = true;
        public void balanceChanged(int slot, long chip, long man) { }
        public void showChatPanels(string sender, string text, string emoticon) { }
    }

    [Fact]
    public void A_guest_who_must_solve_a_page_enters_when_the_server_says_that_he_has()
    {
        Host.Engine.Add<IWebPages>(client.Panels);
        client.Server.Options.RequiresCaptcha = true;
        Host.Until(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/play now");
        Host.Advance(0.2);
        string page = client.Panels.Said[^1];
        Assert.StartsWith("page http", page, StringComparison.Ordinal);
        Host.Advance(1);
        Assert.False(client.Session.loggedIn);
        Assert.NotNull(client.Server.GetPageText(page[5..]));
        Host.Until(() => client.Session.loggedIn);
        Assert.Equal("page closed", client.Panels.Said[^1]);
    }

    [Theory]
    [InlineData("\uFEFFVN\r\n", null, "VN")]
    [InlineData("<html>không tìm thấy</html>", "LA", "LA")]
    [InlineData("Service temporarily unavailable", null, "")]
    [InlineData(null, "LA", "LA")]
    [InlineData(null, null, "")]
    public void The_country_comes_from_either_page_and_no_guest_waits_in_vain_for_it(string? first, string? second, string code)
    {
        Host.WebPage = address => (address.EndsWith("country") ? first : second) is { } page ? System.Text.Encoding.UTF8.GetBytes(page) : null;
        Host.Until(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/play now");
        Host.Until(() => client.Session.loggedIn);
        Assert.Equal(code, client.Session.countryCode);
    }

    [Fact]
    public void A_guest_enters_though_nobody_says_where_countries_are_told()
    {
        client.Server.On("IP_LOOKUP.URL", static (_, _) => { });
        Host.Until(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/play now");
        Host.Until(() => client.Session.loggedIn, limit: 6);
    }

    [Fact]
    public void Who_has_won_back_his_password_logs_in_himself()
    {
        Host.Engine.Add<IWebPages>(client.Panels);
        Host.Until(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/forgotten");
        Host.Advance(0.5);
        Host.Click("confirm dialog/back");
        Host.Advance(0.2);
        Assert.StartsWith("page ", client.Panels.Said[^1], StringComparison.Ordinal);
        client.Link!.Session!.Push("LOGIN_CAPTCHA.SUCCESS", note => note.WriteByte(0));
        Host.Advance(3);
        Assert.Equal((false, "page closed"), (client.Session.loggedIn, client.Panels.Said[^1]));
    }
}
