/*
 * Tests how the app chooses, replaces and closes its message boxes, questions, toasts and web
 * pages. Tests of the boxes log in directly and call IAppPanels; those about guests, countries and
 * passwords go through the login panel. Server events and broken connections are produced through
 * client.Connection and BreakConnection, and simulated time has to be advanced before their
 * effects are checked. The small nested classes replace a card table and a browser.
 */
using Korval.Common;

namespace Korval.Tests.Boot;

public sealed class PanelTests : IDisposable
{
    /// <summary>
    /// The answers to questions add to this list, so it shows which callbacks ran and in what
    /// order.
    /// </summary>
    private readonly List<string> steps = [];
    private readonly TestClient client = TestClient.CreateFullClient(configureHost: static host => host.Scenes.Add("Lobby", static () => new("Lobby", Box.FillParent)));

    public void Dispose() => client.Dispose();

    private TestHost Host => client.Host;
    private IAppPanels Panels => Host.Engine.Get<IAppPanels>();

    [Fact]
    public void A_new_question_replaces_the_previous_question()
    {
        client.LogIn();
        // Replaced by the next question without a trace, as it has no callback for declining.
        Panels.ShowConfirm("Một?", () => steps.Add("one"));
        Panels.ShowConfirm("Hai?", () => steps.Add("two"));
        Panels.showConfirmDialog("Ba?", "Có", () => steps.Add("three"), onDecline: () => steps.Add("not three"));
        // Replacing "Ba?" counts as declining it, so "not three" is added here. The back button
        // then declines "Bốn?". The small box is of another kind and has stayed open meanwhile, so
        // "two" comes last.
        Panels.showConfirmDialog("Bốn?", "Có", () => steps.Add("four"), onDecline: () => steps.Add("not four"));
        Host.Advance(1);
        Host.Click("confirm dialog/back");
        Host.Advance(0.4);
        Host.Click("small confirm/act");
        Host.PressKey(Key.Enter); // the question has been confirmed already
        Host.Advance(0.4);
        Assert.Equal(["not three", "not four", "two"], steps);
    }

    /// <summary>
    /// A message that is 1 second old still counts as the reason; after 2 seconds the general text
    /// appears.
    /// </summary>
    [Theory]
    [InlineData(1, "Máy chủ bảo trì lúc 20:00")]
    [InlineData(2, "Mất kết nối với máy chủ.\nVui lòng kết nối lại và đăng nhập.")]
    public void Only_a_recent_server_message_is_shown_as_the_reason_for_a_disconnection(double delaySeconds, string expectedText)
    {
        client.LogIn();
        client.Connection!.Session!.SendEvent("ALERT", static message => message.WriteString("Máy chủ bảo trì lúc 20:00"));
        Host.Advance(delaySeconds);
        if (delaySeconds > 1)
        {
            // An error raised by the client itself, just before the connection breaks, must not be
            // taken for the reason.
            Panels.showError("Vui lòng chờ bàn cờ dừng lại."); // unrelated to the disconnection
        }

        client.BreakConnection();
        Host.Advance(0.4);
        Assert.Equal(expectedText, Host.Find("disconnected/text").Get<Label>().PlainText);
        Assert.Equal(delaySeconds > 1, Host.Find("message").Active); // the message closes if the box about the disconnection shows the same text
    }

    [Fact]
    public void A_click_outside_the_box_closes_a_message_but_not_a_question()
    {
        client.LogIn();
        Panels.ShowConfirm("Mua?", () => steps.Add("bought"));
        Panels.showError("Bạn không đủ Gold.");
        Host.Advance(0.4);
        // The first click closes the message on top. The second one finds only the question, which
        // must neither close nor run its callback.
        Host.ClickAt(new(100, 100));
        Host.Advance(0.6);
        Host.ClickAt(new(100, 100));
        Host.Advance(0.4);
        Assert.Equal((false, true), (Host.Find("message").Active, Host.Find("small confirm").Active)); // the question stays open
        Assert.Empty(steps);
    }

    [Fact]
    public void The_Enter_key_closes_unexpected_messages_but_confirms_no_unexpected_questions()
    {
        client.LogIn();
        Host.ClickAt(new(100, 100));
        // Opened without focus, as if the boxes appeared while the player was busy. The first
        // Enter may close the message, but the second must not buy anything.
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
    public void The_offer_to_buy_Gold_appears_after_the_player_has_left_the_table()
    {
        client.LogIn();
        Table table = new();
        Node screen = Host.Show(new("table", Box.FillParent, table));
        // The table is registered only until it is destroyed. After screen.Destroy the client has
        // no current table, and the lack of Gold leads to the dialog instead.
        client.Games.SetCurrentTable(table, table.UntilDestroyed);
        Panels.notEnoughChip("Không đủ Gold");
        // At a table, the table itself is told about the missing Gold and no dialog interrupts the
        // game.
        Assert.Equal((true, false), (table.LacksGold, Host.Find("confirm dialog").Active));

        Panels.showError("<color=red>Hết lượt</color>"); // the server's colour tags are applied, as in a message box
        Assert.Equal("Hết lượt", Host.Find("toast/text").Get<Label>().PlainText);

        screen.Destroy();
        Panels.notEnoughChip("Không đủ Gold");
        Assert.True(Host.Find("confirm dialog").Active);
    }

    [Fact]
    public void A_toast_at_a_table_does_not_cover_an_open_window()
    {
        client.LogIn();
        Table table = new();
        Host.Show(new("table", Box.FillParent, table));
        client.Games.SetCurrentTable(table, table.UntilDestroyed);
        Host.Engine.Get<IReports>().openReportPanel(7, reportsPlayer: true);
        Host.Advance(0.5);
        // Sent without any text, which brings up a toast while the window is open.
        Host.Click("report panel/send");
        Node toast = Host.Find("toast"), plaque = Host.Find("report panel/plaque");
        // Both points are converted to canvas coordinates, because positions inside two different
        // nodes cannot be compared.
        Assert.True(toast.ToCanvasPoint(toast.Size).Y > plaque.ToCanvasPoint(default).Y);
        // The toast must not take the focus from the field in which the player is typing.
        Assert.True(Host.Find("report panel/text").Get<TextField>().IsFocused);
    }

    [Fact]
    public void The_reason_for_a_disconnection_at_a_table_is_shown_only_once()
    {
        client.LogIn();
        Table table = new();
        Host.Show(new("table", Box.FillParent, table));
        client.Games.SetCurrentTable(table, table.UntilDestroyed);
        client.Connection!.Session!.SendEvent("ALERT", static message => message.WriteString("Máy chủ bảo trì lúc 20:00"));
        Host.Advance(0.2);
        // At a table the server's message appears as a toast. When the connection breaks, the box
        // takes over the text and the toast has to go, or the reason would stand there twice.
        Assert.NotNull(Host.Root.Find("toast"));
        client.BreakConnection();
        Host.Advance(0.4);
        Assert.Equal("Máy chủ bảo trì lúc 20:00", Host.Find("disconnected/text").Get<Label>().PlainText);
        Assert.Null(Host.Root.Find("toast"));
    }

    [Fact]
    public void The_address_of_a_link_is_shown_if_no_browser_opens()
    {
        client.LogIn();
        // Takes the place of the browser of the host; its false result makes the client show the
        // address as text.
        Host.Engine.Add<Browser>(new MissingBrowser());
        Host.Engine.OpenInBrowser("www.korval.example/a");
        Assert.Contains("www.korval.example/a", Host.Find("message/text").Get<Label>().PlainText);
    }

    private sealed class MissingBrowser : Browser
    {
        protected override bool OpenAddress(string address) => false;
    }

    /// <summary>
    /// Records only the call about missing Gold; the other methods have to exist for the interface
    /// but do nothing.
    /// </summary>
    private sealed class Table : Component, ICardTable
    {
        public bool LacksGold { get; private set; }
        public void HandleNotEnoughGold() => LacksGold = true;
        public void balanceChanged(int slot, long chip, long man) { }
        public void showChatPanels(string sender, string text, string emoticon) { }
    }

    [Fact]
    public void A_guest_enters_the_lobby_after_solving_the_captcha()
    {
        // Web pages are now only noted in ShownTexts, as "page " with the address, and as "page
        // closed".
        Host.Engine.Add<IWebPages>(client.Panels);
        client.Server.Options.RequiresCaptcha = true;
        Host.AdvanceUntil(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/play now");
        Host.Advance(0.2);
        string page = client.Panels.ShownTexts[^1];
        Assert.StartsWith("page http", page, StringComparison.Ordinal);
        // The guest must not get in merely by waiting; only opening the page on the server, which
        // solves the captcha, completes the login.
        Host.Advance(1);
        Assert.False(client.Session.loggedIn);
        // Cuts off the five characters of "page ", which leaves the bare address.
        Assert.NotNull(client.Server.OpenPage(page[5..]));
        Host.AdvanceUntil(() => client.Session.loggedIn);
        Assert.Equal("page closed", client.Panels.ShownTexts[^1]);
    }

    /// <summary>
    /// The first row has a byte order mark and a line break around the code, which must be removed.
    /// An HTML page or a sentence is no country code, so the second page is asked; if that fails
    /// too, the code stays empty.
    /// </summary>
    [Theory]
    [InlineData("\uFEFFVN\r\n", null, "VN")]
    [InlineData("<html>không tìm thấy</html>", "LA", "LA")]
    [InlineData("Service temporarily unavailable", null, "")]
    [InlineData(null, "LA", "LA")]
    [InlineData(null, null, "")]
    public void The_players_country_is_read_from_a_second_web_page_if_the_first_fails(string? firstPage, string? secondPage, string expectedCode)
    {
        // An address ending in "country" gets the first page and any other address the second.
        // Null stands for a failed request.
        Host.GetWebPage = address => (address.EndsWith("country") ? firstPage : secondPage) is { } page ? System.Text.Encoding.UTF8.GetBytes(page) : null;
        Host.AdvanceUntil(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/play now");
        Host.AdvanceUntil(() => client.Session.loggedIn);
        Assert.Equal(expectedCode, client.Session.countryCode);
    }

    [Fact]
    public void A_guest_can_log_in_if_their_country_is_unknown()
    {
        // The server never answers where to look up the country.
        client.Server.On("IP_LOOKUP.URL", static (_, _) => { });
        Host.AdvanceUntil(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/play now");
        // The limit matters: the client may wait for the country for a while, but has to log in
        // within 6 seconds without it.
        Host.AdvanceUntil(() => client.Session.loggedIn, maxSeconds: 6);
    }

    [Fact]
    public void Recovering_a_password_does_not_log_the_player_in()
    {
        Host.Engine.Add<IWebPages>(client.Panels);
        Host.AdvanceUntil(() => Host.Find("login").Active);
        Host.Advance(0.4);
        Host.Click("log/forgotten");
        Host.Advance(0.5);
        // The back button of this dialog opens the page for recovering the password.
        Host.Click("confirm dialog/back");
        Host.Advance(0.2);
        Assert.StartsWith("page ", client.Panels.ShownTexts[^1], StringComparison.Ordinal);
        // The page closes on this event, but since it was not opened for a login, no login may
        // follow in the next 3 seconds.
        client.Connection!.Session!.SendEvent("LOGIN_CAPTCHA.SUCCESS", message => message.WriteByte(0));
        Host.Advance(3);
        Assert.Equal((false, "page closed"), (client.Session.loggedIn, client.Panels.ShownTexts[^1]));
    }
}
