using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Boot;

/// <summary>From the first picture to a logged-in player, with everything that can come in between.</summary>
public sealed class GateTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-test").FullName;
    private readonly PracticeServer server = new(new() { RandomSeed = 1, HashRounds = 1 });
    private readonly List<string> asked = [];
    private TestClient client;

    public GateTests()
    {
        server.Options.ShouldRefuse = command =>
        {
            asked.Add(command);
            return false;
        };
        client = Start();
    }

    public void Dispose()
    {
        client.Dispose();
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    private TestHost Host => client.Host;
    private string Scene => Host.Engine.Scenes.CurrentName;

    private TestClient Start() => TestClient.Whole(server, new() { DataFolder = folder, EncryptionKeyFolder = folder + "/keyring" }, static host => host.Scenes.Add("Lobby", static () => new("Lobby", Box.FillParent)));

    private void Restart()
    {
        client.Dispose();
        client = Start();
    }

    private void OpenGate()
    {
        Host.Until(() => IsOpen("login"), what: "the login panel");
        Host.Advance(0.4);
    }

    private bool IsOpen(string panel) => Host.Root.Find(panel) is { ActiveInTree: true, InputLocked: false };

    private string TextOf(string panel) => IsOpen(panel) ? Host.Find(panel + "/text").Get<Label>().PlainText : "";

    private void LogIn(string name, string password)
    {
        Host.Type("log/name", name);
        Host.Type("log/password", password);
        Host.Click("log/enter");
        Host.Advance(0.4);
    }

    private void Register(string name, string password, string repeated)
    {
        Host.Click("log/go");
        Host.Type("reg/name", name);
        Host.Type("reg/password", password);
        Host.Type("reg/repeated", repeated);
        Host.Click("reg/enter");
        Host.Advance(0.4);
    }

    [Theory]
    [InlineData("log/play now")]
    [InlineData("login/close")]
    public void The_last_picture_of_the_gate_which_stays_while_the_lobby_is_built_is_without_the_panel(string way)
    {
        OpenGate();
        bool showed = true;
        Host.FrameBegins += _ => showed = Scene == "Main" ? Host.Find("login").Active : showed;
        Host.Click(way);
        Host.Until(() => Scene == "Lobby", what: "the lobby");
        Assert.False(showed);
    }

    [Fact]
    public void A_newcomer_plays_after_one_press_and_comes_back_as_the_same_guest()
    {
        OpenGate();
        Host.Click("log/play now");
        Assert.Equal((true, false), (Host.Find("log/play now").Get<Button>().Waiting, Host.Find("log/enter").Get<Button>().Waiting));
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        long first = client.Session.userId;
        Assert.True(client.Session.loggedIn);
        Assert.Equal((Accounts.InitialGold, "VN"), (client.Session.chipBalance, client.Session.countryCode));

        Restart();
        OpenGate();
        Host.Click("log/play now");
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        Assert.Equal(first, client.Session.userId);
    }

    [Fact]
    public void A_wrong_password_is_told_and_the_right_one_is_remembered()
    {
        server.Accounts.Create("maytrang", "matkhau1");
        OpenGate();
        LogIn("maytrang", "saimatkhau");
        Assert.Equal("Tên tài khoản hoặc mật khẩu không đúng.", TextOf("message"));
        Host.Click("message/act");
        Host.Advance(0.4);
        Assert.True(Host.Find("log/password").Get<TextField>().IsFocused); // ready for another try
        LogIn("MayTrang", "matkhau1");
        Assert.Equal(("Lobby", "maytrang", "log"), (Scene, client.Session.nickname, client.Session.loginType));

        Restart();
        OpenGate();
        Assert.Equal("matkhau1", Host.Find("log/password").Get<TextField>().Text);
        Assert.DoesNotContain("matkhau1", File.ReadAllText(Path.Combine(folder, "preferences.json")));
        Host.PressKey(Key.Enter); // all is filled in
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        Restart();
        OpenGate();
        Host.Click("remember text");
        Host.Click("log/enter");
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        Restart();
        OpenGate();
        Assert.Equal(("MayTrang", ""), (Host.Find("log/name").Get<TextField>().Text, Host.Find("log/password").Get<TextField>().Text));
    }

    [Theory]
    [InlineData("", "", "", "name", "Tên tài khoản không được để trống")]
    [InlineData("abcde", "", "", "name", "Tên tài khoản phải dài tối thiểu 6 ký tự")]
    [InlineData("mâytrắng", "matkhau1", "matkhau1", "name", "Tên tài khoản không được có dấu tiếng Việt")]
    [InlineData("maytrang", "", "", "password", "Mật khẩu không được để trống")]
    [InlineData("maytrang", "mật khẩu", "mật khẩu", "password", "Mật khẩu không được có dấu tiếng Việt")]
    [InlineData("maytrang", "matkhau", "matk", "repeated", "Mật khẩu phải dài tối thiểu 6 ký tự")]
    [InlineData("maytrang", "matkhau", "Matkhau", "repeated", "Hai mật khẩu không khớp")]
    public void What_cannot_be_registered_is_said_at_its_field_and_never_sent(string name, string password, string repeated, string field, string error)
    {
        OpenGate();
        Register(name, password, repeated);
        Node message = Host.Find($"reg/{field}/error");
        Assert.Equal((true, error), (message.ActiveInTree, message.Get<Label>().Text));
        Host.Advance(2);
        Assert.False(message.Active);
        Assert.DoesNotContain("REGISTER_ACCOUNT_EX", asked);
    }

    [Fact]
    public void A_taken_name_is_told_and_a_free_one_leads_into_the_lobby()
    {
        server.Accounts.Create("maytrang", "matkhau1");
        OpenGate();
        Register("maytrang", "matkhau2", "matkhau2");
        Assert.Equal("Tên tài khoản đã tồn tại.", TextOf("message"));
        Host.Click("message/close");
        Host.Advance(0.4);
        Host.Type("reg/name", "maytrang2");
        Host.Click("reg/enter");
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        Assert.Equal("maytrang2", client.Session.nickname);
    }

    [Fact]
    public void A_new_account_whose_login_fails_is_filled_in_for_another_try()
    {
        server.Options.ShouldRefuse = static command => command == "LOGIN_EX";
        OpenGate();
        Register("maytrang", "matkhau1", "matkhau1");
        Host.Click("message/close");
        Host.Advance(0.4);
        server.Options.ShouldRefuse = null;
        Host.Click("log/enter");
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        Assert.Equal("maytrang", client.Session.nickname);
    }

    [Fact]
    public void Whose_login_stays_unanswered_can_try_again()
    {
        server.On("LOGIN_EX", static (_, _) => { });
        OpenGate();
        LogIn("maytrang", "matkhau1");
        Host.Advance(GameSocket.ReplyTimeoutSeconds + 1);
        Assert.Equal("Máy chủ chưa trả lời. Vui lòng thử lại.", TextOf("message"));
        Assert.True(Host.Find("log/enter").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void A_server_that_refuses_what_the_client_asks_by_itself_says_so_once()
    {
        server.Options.ShouldRefuse = static command => command is "LOST_PWD.URL" or "APP.MAINTAIN";
        Host.Advance(5);
        Assert.Equal("Hệ thống đang bận, vui lòng thử lại.", TextOf("message")); // nothing lies over it
        Host.Click("message/act");
        OpenGate();
        Host.Click("log/play now");
        Host.Until(() => client.Session.loggedIn, what: "the player in the lobby");
        Host.Engine.Scenes.Load("Lobby");
        Host.Advance(2);
        Assert.False(IsOpen("message"));
    }

    [Fact]
    public void A_server_that_is_away_or_falls_silent_keeps_nobody_from_trying_again()
    {
        server.AcceptsClients = false;
        Restart();
        Host.Until(() => IsOpen("disconnected"));
        Host.Advance(0.4);
        server.AcceptsClients = true;
        Host.Click("disconnected/act");
        OpenGate();

        server.On("APP.MAINTAIN", static (_, _) => { });
        Restart();
        OpenGate();
        server.On("LOGIN_EX", static (_, _) => { });
        LogIn("maytrang", "matkhau1");
        Assert.False(Host.Find("log/enter").Get<Button>().AcceptsInput);
        client.Cut();
        Host.Advance(0.4);
        Assert.True(Host.Find("log/enter").Get<Button>().AcceptsInput);
        Assert.True(IsOpen("disconnected"));
    }

    [Fact]
    public void Whose_account_is_opened_elsewhere_reads_why_he_has_to_go()
    {
        client.LogIn();
        using TestClient other = TestClient.Whole(server);
        other.LogIn();
        Host.Until(() => IsOpen("disconnected"), what: "the end");
        Assert.Equal("Tài khoản của bạn vừa được đăng nhập ở nơi khác.", TextOf("disconnected"));
    }

    [Fact]
    public void A_cut_link_leads_back_to_a_fresh_start_that_holds_nothing_of_the_old_one()
    {
        OpenGate();
        Host.Advance(1);
        (int held, int nodes) = (Host.StillHeld, Host.Root.FindAll<Component>(includeHidden: true).Count());
        for (int round = 0; round < 3; round++)
        {
            client.LogIn();
            client.Session.table = new(BlankGames.Of("1"));
            client.Cut();
            Host.Advance(0.4);
            Host.Click("disconnected/act");
            OpenGate();
            Host.Advance(1);
            Assert.Equal((false, null), (client.Session.loggedIn, client.Session.table));
            Assert.Equal((held, nodes), (Host.StillHeld, Host.Root.FindAll<Component>(includeHidden: true).Count()));
        }
    }

    [Fact]
    public void A_guest_looks_round_the_lobby_and_logs_in_over_it()
    {
        OpenGate();
        Host.Click("login/close");
        Host.Until(() => Scene == "Lobby", what: "the lobby");
        Assert.False(client.Session.loggedIn);
        Host.Engine.Get<IAppPanels>().showRechargeScene(fromTable: false);
        OpenGate();
        server.Accounts.Create("maytrang", "matkhau1");
        LogIn("maytrang", "matkhau1");
        Assert.Equal((true, false), (client.Session.loggedIn, IsOpen("login")));
        Host.Engine.Get<IAppPanels>().showRechargeScene(fromTable: false);
        Host.Advance(1);
        Assert.NotNull(Host.Root.Find("Windows/recharge"));
    }

    [Theory]
    [InlineData("1", "0", true)]
    [InlineData("2", "0", false)]
    [InlineData("0", "1", true)]
    [InlineData("0", "2", false)]
    public void News_of_maintenance_and_versions_come_before_the_login(string maintenance, string version, bool closable)
    {
        (server.Options.MaintenanceMode, server.Options.NewVersionMode) = (maintenance, version);
        Restart();
        Host.Advance(5);
        Assert.Equal(maintenance != "0" ? server.Options.MaintenanceText : server.Options.NewVersionText, TextOf("version"));
        Assert.Equal(maintenance == "0", asked.Contains("APP.NEW_VERSION"));
        Assert.Equal((false, closable), (IsOpen("login"), Host.Find("version/close").Active));
        if (maintenance == "0")
        {
            Host.Click("version/act");
            Assert.Equal(server.Options.WebAddress + "update", Host.Engine.Get<Browser>().LastOpened);
            Assert.True(IsOpen("version"));
        }

        if (closable)
        {
            Host.Click("version/close");
            OpenGate();
        }
        else if (maintenance != "0")
        {
            server.Options.MaintenanceMode = "0";
            Host.Click("version/act");
            OpenGate();
        }
    }
    [Fact]
    public void News_also_wait_for_who_comes_back_into_the_lobby_but_never_follow_to_a_table()
    {
        OpenGate();
        Host.Click("login/close");
        GoTo("Lobby");
        client.Session.table = new(BlankGames.Of("1"));
        GoTo("TableList");
        asked.Clear();
        GoTo("Lobby");
        GoTo("TableList");
        Host.Advance(2);
        Assert.DoesNotContain("APP.MAINTAIN", asked);

        GoTo("Lobby");
        Host.Advance(2);
        Assert.Equal(["APP.MAINTAIN", "APP.NEW_VERSION"], asked.Where(static command => command.StartsWith("APP.", StringComparison.Ordinal)));

        void GoTo(string scene)
        {
            Host.Engine.Scenes.Load(scene);
            Host.Until(() => Scene == scene, what: scene);
            Host.Advance(0.3);
        }
    }
}
