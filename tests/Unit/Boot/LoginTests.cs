/*
 * Runs a complete client against a practice server and operates the login screen as a player
 * would, with clicks, typed text and key presses. Time is simulated: nothing happens until a test
 * calls Host.Advance, AdvanceUntil or RunFrame. The constructor starts the server hook and the
 * first client, and Restart swaps in a new client that shares the server and the data folder,
 * which is how the tests check what is remembered between runs. Server behaviour is changed
 * through its options, or by replacing the handler of a command with server.On.
 */
using Korval.Boot.Login;
using Korval.Common;
using Korval.Net;
using Korval.Practice;

namespace Korval.Tests.Boot;

/// <summary>Tests of the login, from the start screen to the lobby, and of the errors that can occur.</summary>
public sealed class LoginTests : IDisposable
{
    /// <summary>
    /// StartClient passes this same path each time, so what one client saves is there for the next
    /// one after Restart.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("korval-test").FullName;
    private readonly PracticeServer server = new(new() { RandomSeed = 1, PasswordHashRounds = 1 });
    /// <summary>
    /// Filled by the hook that the constructor installs. A test that assigns its own
    /// ShouldRefuseCommand stops the recording.
    /// </summary>
    private readonly List<string> requestedCommands = [];
    private TestClient client;

    public LoginTests()
    {
        // The hook returns false and so refuses nothing; it only records. It is installed before
        // StartClient, so that the first commands of the client are recorded as well.
        server.Options.ShouldRefuseCommand = command =>
        {
            requestedCommands.Add(command);
            return false;
        };
        client = StartClient();
    }

    public void Dispose()
    {
        // The client goes first because it is connected to the server and keeps files in the
        // folder; the folder goes last.
        client.Dispose();
        server.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Looked up through the client at each use, because Restart replaces the client. A host kept
    /// in a variable would belong to the disposed client afterwards.
    /// </summary>
    private TestHost Host => client.Host;
    private string Scene => Host.Engine.Scenes.CurrentName;

    /// <summary>
    /// The lobby is registered as a bare node, so that the tests can reach the scene without its
    /// real content. The key folder lies inside the data folder, so deleting the data folder
    /// removes both.
    /// </summary>
    private TestClient StartClient() => TestClient.CreateFullClient(server, new() { DataFolder = folder, EncryptionKeyFolder = folder + "/keyring" }, static host => host.Scenes.Add("Lobby", static () => new("Lobby", Box.FillParent)));

    /// <summary>
    /// Acts like closing and reopening the app. The old client is disposed first, so that two
    /// clients never use the folder together. Values needed from the old session have to be read
    /// before this call.
    /// </summary>
    private void Restart()
    {
        client.Dispose();
        client = StartClient();
    }

    /// <summary>
    /// Call this before using the login panel: IsOpen turns true only once the panel is in the tree
    /// and its input is unlocked.
    /// </summary>
    private void WaitForLoginPanel()
    {
        Host.AdvanceUntil(() => IsOpen("login"), conditionDescription: "the login panel");
        Host.Advance(0.4);
    }

    /// <summary>
    /// A panel that is missing counts as closed, because the pattern does not match null. So does a
    /// visible panel whose input is locked.
    /// </summary>
    private bool IsOpen(string panel) => Host.Root.Find(panel) is { ActiveInTree: true, InputLocked: false };

    /// <summary>
    /// Gives an empty text for a closed panel, so comparing with an expected text also proves that
    /// the panel is open.
    /// </summary>
    private string GetText(string panel) => IsOpen(panel) ? Host.Find(panel + "/text").Get<Label>().PlainText : "";

    /// <summary>
    /// Needs an open login panel. The result is not checked, so that tests of failing logins can
    /// use it too; they assert what they expect after the 0.4 seconds.
    /// </summary>
    private void LogIn(string name, string password)
    {
        Host.EnterText("log/name", name);
        Host.EnterText("log/password", password);
        Host.Click("log/enter");
        Host.Advance(0.4);
    }

    /// <summary>
    /// Starts at the login form, where "log/go" leads to the registration form. The form is
    /// submitted even if the data is invalid.
    /// </summary>
    private void Register(string name, string password, string repeatedPassword)
    {
        Host.Click("log/go");
        Host.EnterText("reg/name", name);
        Host.EnterText("reg/password", password);
        Host.EnterText("reg/repeated", repeatedPassword);
        Host.Click("reg/enter");
        Host.Advance(0.4);
    }

    [Theory]
    [InlineData("log/play now")]
    [InlineData("login/close")]
    public void The_login_panel_disappears_before_the_lobby_replaces_the_start_screen(string button)
    {
        WaitForLoginPanel();
        bool wasVisible = true;
        // Keeps the state of the panel from the last frame in which the start screen was still
        // shown, as later frames leave the value alone. It starts as true, so the test fails if no
        // such frame hides the panel.
        Host.FrameStarting += _ => wasVisible = Scene == "Main" ? Host.Find("login").Active : wasVisible;
        Host.Click(button);
        Host.AdvanceUntil(() => Scene == "Lobby", conditionDescription: "the lobby");
        Assert.False(wasVisible);
    }

    [Fact]
    public void A_guest_keeps_the_same_account_after_a_restart()
    {
        WaitForLoginPanel();
        Host.Click("log/play now");
        // Checked before any time passes: only the button that was clicked shows that it is
        // waiting.
        Assert.Equal((true, false), (Host.Find("log/play now").Get<Button>().Waiting, Host.Find("log/enter").Get<Button>().Waiting));
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        long firstId = client.Session.userId;
        Assert.True(client.Session.loggedIn);
        // The empty message text shows that no warning about an unsaved account has appeared.
        Assert.Equal((Accounts.InitialGold, "VN", ""), (client.Session.chipBalance, client.Session.countryCode, GetText("message")));

        // The new client can know the account only from what the first one left in the folder, so
        // an equal id proves that it was saved and read again.
        Restart();
        WaitForLoginPanel();
        Host.Click("log/play now");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Assert.Equal(firstId, client.Session.userId);
    }

    [Fact]
    public void A_guest_whose_account_cannot_be_saved_is_warned()
    {
        // The first client already uses the folder, so it is closed before the folder is emptied
        // and a file takes the path of the key folder.
        client.Dispose();
        Directory.Delete(folder, recursive: true);
        Directory.CreateDirectory(folder);
        File.WriteAllText(folder + "/keyring", ""); // the folder of the encryption key cannot be created
        client = StartClient();
        WaitForLoginPanel();
        Host.Click("log/play now");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        // The login succeeds in spite of the failed saving; the warning is shown in addition.
        Host.Advance(0.5);
        Assert.StartsWith("Ổ đĩa đầy hoặc không cho ghi, nên tài khoản khách này có thể mất", GetText("message"));
    }

    [Fact]
    public void A_password_is_saved_only_after_a_successful_login()
    {
        // The account is in lower case while the player types capitals. The session takes the
        // spelling of the server, "maytrang", but the form later offers what was typed,
        // "MayTrang".
        server.Accounts.Create("maytrang", "matkhau1");
        WaitForLoginPanel();
        LogIn("MayTrang", "saimatkhau");
        Assert.Equal("Tên tài khoản hoặc mật khẩu không đúng.", GetText("message"));
        Host.Click("message/act");
        Host.Advance(0.4);
        // The text goes to whichever field has the focus, so this also requires that closing the
        // message leads back to the password field.
        Host.Engine.Input.TypeText("matkhau1"); // replaces the wrong password
        Host.Click("log/enter");
        Host.Advance(0.4);
        Assert.Equal(("Lobby", "maytrang", "log"), (Scene, client.Session.nickname, client.Session.loginType));

        Restart();
        WaitForLoginPanel();
        Assert.Equal("matkhau1", Host.Find("log/password").Get<TextField>().Text);
        // The password comes back into the form, yet must not stand in the preferences as plain
        // text.
        Assert.DoesNotContain("matkhau1", File.ReadAllText(Path.Combine(folder, "preferences.json")));
        Host.PressKey(Key.Enter); // name and password are filled in
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Restart();
        WaitForLoginPanel();
        // Switches saving off. The next successful login then has to remove the password saved
        // earlier, while the name stays.
        Host.Click("remember text");
        Host.Click("log/enter");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Restart();
        WaitForLoginPanel();
        Assert.Equal(("MayTrang", ""), (Host.Find("log/name").Get<TextField>().Text, Host.Find("log/password").Get<TextField>().Text));
        // Nothing is clicked before typing: with a name but no password filled in, the name has
        // the focus and is replaced as a whole.
        Host.Engine.Input.TypeText("hoaphuong"); // somebody else logs in
        Host.RunFrame();
        Assert.Equal("hoaphuong", Host.Find("log/name").Get<TextField>().Text);
    }

    [Fact]
    public void The_login_explains_why_a_password_with_accents_is_wrong()
    {
        // With the Telex input method, the letter s puts an acute accent on the vowel, so the keys
        // "matkhaus1" arrive as "matkháu1". The player typed the right keys, and the general
        // message about a wrong password would not help.
        server.Accounts.Create("maytrang", "matkhaus1");
        WaitForLoginPanel();
        LogIn("maytrang", "matkháu1");
        Assert.Equal("Mật khẩu không được có dấu tiếng Việt. Hãy tắt bộ gõ rồi nhập lại.", GetText("message"));
    }

    /// <summary>
    /// Rows with several faults show which is reported first: three empty fields give the error of
    /// the name. In the sixth row "matk" is both too short, with 4 of 6 characters, and different
    /// from "matkhau", and the length is reported. The last row shows that capitals matter.
    /// </summary>
    [Theory]
    [InlineData("", "", "", "name", "Tên tài khoản không được để trống")]
    [InlineData("abcde", "", "", "name", "Tên tài khoản phải dài tối thiểu 6 ký tự")]
    [InlineData("mâytrắng", "matkhau1", "matkhau1", "name", "Tên tài khoản không được có dấu tiếng Việt")]
    [InlineData("maytrang", "", "", "password", "Mật khẩu không được để trống")]
    [InlineData("maytrang", "mật khẩu", "mật khẩu", "password", "Mật khẩu không được có dấu tiếng Việt")]
    [InlineData("maytrang", "matkhau", "matk", "repeated", "Mật khẩu phải dài tối thiểu 6 ký tự")]
    [InlineData("maytrang", "matkhau", "Matkhau", "repeated", "Hai mật khẩu không khớp")]
    public void Invalid_registration_data_shows_an_error_and_is_not_sent(string name, string password, string repeatedPassword, string field, string error)
    {
        WaitForLoginPanel();
        Register(name, password, repeatedPassword);
        Node message = Host.Find($"reg/{field}/error");
        Assert.Equal((true, error), (message.ActiveInTree, message.Get<Label>().Text));
        // Register has already let 0.4 seconds pass since the click, so the message must still be
        // readable after 1.4 seconds and gone after 2.4.
        Host.Advance(1);
        Assert.True(message.Alpha > 0.7, "The message fades before the player can read it.");
        Host.Advance(1);
        Assert.False(message.Active);
        // The hook of the constructor records what the server is asked, so this proves that the
        // check happens in the client.
        Assert.DoesNotContain("REGISTER_ACCOUNT_EX", requestedCommands);
    }

    [Fact]
    public void A_player_can_register_another_name_if_the_first_is_taken()
    {
        server.Accounts.Create("maytrang", "matkhau1");
        WaitForLoginPanel();
        // The repeated password differs, so nothing is registered yet. "matkhau3" fails in the
        // same way, and only "matkhau2" gets as far as the server, which reports the taken name.
        Register("maytrang", "matkhau2", "matkhau");
        TypeAndPressEnter("matkhau3"); // replaces the repeated password, which still differs from the first
        TypeAndPressEnter("matkhau2");
        Assert.Equal("Tên tài khoản đã tồn tại.", GetText("message"));
        Host.Click("message/close");
        Host.Advance(0.4);
        // Only the name is entered again; the passwords must have stayed in the form for the
        // registration to succeed.
        Host.EnterText("reg/name", "maytrang2");
        Host.Click("reg/enter");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Assert.Equal("maytrang2", client.Session.nickname);

        // Types without clicking a field, so it works only if the focus stays in the field with
        // the error. The frame in between lets the text arrive before Enter submits it.
        void TypeAndPressEnter(string text)
        {
            Host.Engine.Input.TypeText(text);
            Host.RunFrame();
            Host.PressKey(Key.Enter);
            Host.Advance(1);
        }
    }

    [Fact]
    public void The_login_form_is_filled_in_if_the_login_after_registration_fails()
    {
        // Registration is accepted and only the login that follows it is refused, which leaves an
        // account the player has not entered yet.
        server.Options.ShouldRefuseCommand = static command => command == "LOGIN_EX";
        WaitForLoginPanel();
        Register("maytrang", "matkhau1", "matkhau1");
        Host.Click("message/close");
        Host.Advance(0.4);
        server.Options.ShouldRefuseCommand = null;
        // Nothing is typed here, so the login can succeed only if the registration has copied name
        // and password into this form.
        Host.Click("log/enter");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Assert.Equal("maytrang", client.Session.nickname);
    }

    [Fact]
    public void Registering_does_not_save_the_password_if_the_player_has_switched_that_off()
    {
        WaitForLoginPanel();
        // The switch is on the login form but has to apply to registration too: after the restart
        // the name is filled in and the password is not.
        Host.Click("remember text");
        Register("maytrang", "matkhau1", "matkhau1");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Restart();
        WaitForLoginPanel();
        Assert.Equal(("maytrang", ""), (Host.Find("log/name").Get<TextField>().Text, Host.Find("log/password").Get<TextField>().Text));
    }

    [Fact]
    public void The_player_can_log_in_again_if_the_server_does_not_reply()
    {
        // This handler sends no reply, so the account need not exist; the client has to give up by
        // itself.
        server.On("LOGIN_EX", static (_, _) => { });
        WaitForLoginPanel();
        LogIn("maytrang", "matkhau1");
        // One second more than the timeout, so that it has surely expired.
        Host.Advance(GameSocket.ReplyTimeoutSeconds + 1);
        Assert.Equal("Máy chủ chưa trả lời. Vui lòng thử lại.", GetText("message"));
        Assert.True(Host.Find("log/enter").Get<Button>().AcceptsInput);
    }

    [Fact]
    public void A_late_reply_of_the_social_network_is_ignored()
    {
        // The fake network has to be registered while the host is configured, so the client of the
        // constructor is replaced.
        client.Dispose();
        FakeSocialLogin network = new();
        client = TestClient.CreateFullClient(server, configureHost: host => host.Add<ISocialLogin>(network));
        // Creates an account named after the token, so the nickname tells which reply led to the
        // login.
        server.On("LOGIN_NEW", static (session, request) =>
        {
            request.Skip("aa1ua");
            Account account = session.Server.Accounts.Create(request.ReadString(), "");
            session.Server.LogIn(session, account);
            session.Reply("LOGIN_NEW", reply => reply.WriteLong(account.Id));
        });
        WaitForLoginPanel();
        Host.Click("log/social");
        // The connection breaks while the network still owes its reply, and "token1" arrives
        // afterwards.
        client.BreakConnection();
        Host.Advance(0.4);
        network.Reply!("token1");
        Host.Advance(1);
        Assert.False(client.Session.loggedIn); // the message about the disconnection covers the lobby

        Host.Click("disconnected/act");
        WaitForLoginPanel();
        network.Reply("token1"); // the client has restarted meanwhile
        Host.Advance(1);
        Assert.False(client.Session.loggedIn);

        // A new click stores a new callback. A null token means that the player did not log in to
        // the network, which is reported, and the player may try again.
        Host.Click("log/social");
        network.Reply(null);
        Host.Advance(0.4);
        Assert.Equal("Bạn chưa đăng nhập Facebook", GetText("message"));
        Host.Click("message/act");
        Host.Advance(0.4);
        Host.Click("log/social");
        network.Reply("token2");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        Assert.Equal(("token2", "fb"), (client.Session.nickname, client.Session.loginType));
        // The callback has been used already; a second call must not open a message over the
        // lobby.
        network.Reply(null);
        Host.Advance(0.4);
        Assert.False(IsOpen("message"));
    }

    /// <summary>
    /// Keeps the callback instead of calling it, so that a test decides when the reply comes and
    /// can send it late or twice.
    /// </summary>
    private sealed class FakeSocialLogin : ISocialLogin
    {
        public Action<string?>? Reply { get; private set; }

        public void RequestLoginToken(Action<string?> onReply) => Reply = onReply;
    }

    [Fact]
    public void Refused_background_requests_show_an_error_only_once()
    {
        server.Options.ShouldRefuseCommand = static command => command is "LOST_PWD.URL" or "APP.MAINTAIN";
        Host.Advance(5);
        Assert.Equal("Hệ thống đang bận, vui lòng thử lại.", GetText("message")); // no other panel covers the message
        Host.Click("message/act");
        WaitForLoginPanel();
        Host.Click("log/play now");
        Host.AdvanceUntil(() => client.Session.loggedIn, conditionDescription: "the player in the lobby");
        // Loading the lobby again makes the client ask about maintenance again. The hook still
        // refuses, but this time no message may appear.
        Host.Engine.Scenes.Load("Lobby");
        Host.Advance(2);
        Assert.False(IsOpen("message"));
    }

    [Fact]
    public void The_player_can_try_again_after_a_connection_failure()
    {
        // Set before the restart, so that the new client finds a server that turns it away.
        server.AcceptsClients = false;
        Restart();
        Host.AdvanceUntil(() => IsOpen("disconnected"));
        Host.Advance(0.4);
        server.AcceptsClients = true;
        Host.Click("disconnected/act");
        WaitForLoginPanel();

        // With no answer about maintenance, the login panel must still appear.
        server.On("APP.MAINTAIN", static (_, _) => { });
        Restart();
        WaitForLoginPanel();
        // Without a reply the login stays under way and its button locked. Losing the connection
        // has to unlock it, or the player could not try again.
        server.On("LOGIN_EX", static (_, _) => { });
        LogIn("maytrang", "matkhau1");
        Assert.False(Host.Find("log/enter").Get<Button>().AcceptsInput);
        client.BreakConnection();
        Host.Advance(0.4);
        Assert.True(Host.Find("log/enter").Get<Button>().AcceptsInput);
        Assert.True(IsOpen("disconnected"));
    }

    [Fact]
    public void A_second_login_to_the_same_account_disconnects_the_first_client()
    {
        client.LogIn();
        // Another notice is open when the disconnection happens, and must not keep its message
        // from appearing.
        server.Options.NewVersionMode = NoticeMode.Closable;
        Host.Engine.Scenes.Load("Lobby");
        Host.AdvanceUntil(() => IsOpen("version"), conditionDescription: "a notice that has nothing to do with the disconnection");
        // Switched off again, because the second client uses the same server and would get the
        // notice too.
        server.Options.NewVersionMode = NoticeMode.None;
        using TestClient otherClient = TestClient.CreateFullClient(server);
        otherClient.LogIn();
        Host.AdvanceUntil(() => IsOpen("disconnected"), conditionDescription: "the message about the disconnection");
        Assert.Equal("Tài khoản của bạn vừa được đăng nhập ở nơi khác.", GetText("disconnected"));
    }

    [Fact]
    public void Nothing_of_the_previous_session_remains_after_reconnecting()
    {
        WaitForLoginPanel();
        // The counts are taken once the panel has settled, as running tweens are counted too.
        // Every round must return to exactly these numbers, so even one object left behind by a
        // reconnection fails the test.
        Host.Advance(1);
        (int activeItemCount, int componentCount) = (Host.OwnedObjectAndTweenCount, Host.Root.FindAll<Component>(includeHidden: true).Count());
        for (int attempt = 0; attempt < 3; attempt++)
        {
            client.LogIn();
            // Gives the session something to forget; after reconnecting, the table must be null
            // again.
            client.Session.table = new(PlaceholderGames.GetCardGame("1"));
            client.BreakConnection();
            Host.Advance(0.4);
            Host.Click("disconnected/act");
            WaitForLoginPanel();
            Host.Advance(1);
            Assert.Equal((false, null), (client.Session.loggedIn, client.Session.table));
            Assert.Equal((activeItemCount, componentCount), (Host.OwnedObjectAndTweenCount, Host.Root.FindAll<Component>(includeHidden: true).Count()));
        }
    }

    [Fact]
    public void Players_can_enter_the_lobby_first_and_log_in_later()
    {
        WaitForLoginPanel();
        Host.Click("login/close");
        Host.AdvanceUntil(() => Scene == "Lobby", conditionDescription: "the lobby");
        Assert.False(client.Session.loggedIn);
        // Without a login, the request for the recharge window opens the login panel instead. The
        // same call after the login opens the window itself.
        Host.Engine.Get<IAppPanels>().showRechargeScene(fromTable: false);
        WaitForLoginPanel();
        server.Accounts.Create("maytrang", "matkhau1");
        LogIn("maytrang", "matkhau1");
        Assert.Equal((true, false), (client.Session.loggedIn, IsOpen("login")));
        Host.Engine.Get<IAppPanels>().showRechargeScene(fromTable: false);
        Host.Advance(1);
        Assert.NotNull(Host.Root.Find("Windows/recharge"));
    }

    [Theory]
    [InlineData(NoticeMode.Closable, NoticeMode.None, true)]
    [InlineData(NoticeMode.Blocking, NoticeMode.None, false)]
    [InlineData(NoticeMode.None, NoticeMode.Closable, true)]
    [InlineData(NoticeMode.None, NoticeMode.Blocking, false)]
    public void Maintenance_and_version_messages_appear_before_the_login(NoticeMode maintenance, NoticeMode version, bool isClosable)
    {
        (server.Options.MaintenanceMode, server.Options.NewVersionMode) = (maintenance, version);
        // A client started after the modes are set, so that it meets them from the beginning.
        Restart();
        Host.Advance(5);
        // Both kinds of notice use the panel "version". A maintenance notice comes first, and then
        // the client does not even ask about a new version.
        Assert.Equal(maintenance != NoticeMode.None ? server.Options.MaintenanceText : server.Options.NewVersionText, GetText("version"));
        Assert.Equal(maintenance == NoticeMode.None, requestedCommands.Contains("APP.NEW_VERSION"));
        Assert.Equal((false, isClosable), (IsOpen("login"), Host.Find("version/close").Active));
        if (maintenance == NoticeMode.None)
        {
            // The button of a version notice opens the web page and leaves the notice open, so a
            // blocking one still bars the login.
            Host.Click("version/act");
            Assert.Equal(server.Options.WebAddress + "update", Host.Engine.Get<Browser>().LastOpenedAddress);
            Assert.True(IsOpen("version"));
        }

        if (isClosable)
        {
            Host.Click("version/close");
            WaitForLoginPanel();
        }
        else if (maintenance != NoticeMode.None)
        {
            // Once maintenance is over, the button of the blocking notice leads to the login. A
            // blocking version notice enters neither branch, since nothing in the client can end
            // it.
            server.Options.MaintenanceMode = NoticeMode.None;
            Host.Click("version/act");
            WaitForLoginPanel();
        }
    }
    [Fact]
    public void The_client_asks_about_maintenance_only_if_the_player_stays_in_the_lobby()
    {
        WaitForLoginPanel();
        Host.Click("login/close");
        GoTo("Lobby");
        client.Session.table = new(PlaceholderGames.GetCardGame("1"));
        GoTo("TableList");
        // Forgets what was asked so far. The lobby is then left after about 0.3 seconds, too soon
        // for the question, and two seconds in the other scene must not bring it up.
        requestedCommands.Clear();
        GoTo("Lobby");
        GoTo("TableList");
        Host.Advance(2);
        Assert.DoesNotContain("APP.MAINTAIN", requestedCommands);

        GoTo("Lobby");
        Host.Advance(2);
        // Other commands may be recorded as well, so only those with this prefix are compared,
        // including their order.
        Assert.Equal(["APP.MAINTAIN", "APP.NEW_VERSION"], requestedCommands.Where(static command => command.StartsWith("APP.", StringComparison.Ordinal)));

        void GoTo(string scene)
        {
            Host.Engine.Scenes.Load(scene);
            Host.AdvanceUntil(() => Scene == scene, conditionDescription: scene);
            Host.Advance(0.3);
        }
    }
}
