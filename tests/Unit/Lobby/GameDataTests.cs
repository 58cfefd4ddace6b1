using System.Net;
using System.Net.Sockets;
using System.Text;
using Korval.Common;
using Korval.Lobby;
using Korval.Look;

namespace Korval.Tests.Lobby;

public sealed class GameDataTests : LobbyFixture
{
    private GameDataStore Data => Host.Engine.Get<GameDataStore>();

    private string PathOf(string id) => Data.GetPath(Client.Games.Find(id)!);

    [Fact]
    public void A_game_is_fetched_once_and_opened()
    {
        LogIn();
        Host.Click("shelf/fish");
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Fish");
        Assert.Equal("Korval Fish 1", File.ReadAllText(PathOf("fish")));
        Assert.Equal(1, Host.Engine.Preferences.GetNumber("VersionFish"));

        Host.WebPage = static _ => null; // from now on it is there
        GoTo("Lobby");
        Host.Click("shelf/fish");
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Fish", 0.2);
        Assert.Empty(Said);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Where_no_address_has_data_or_no_disk_takes_it_the_game_opens_without(bool hasAddress)
    {
        Client.Util.Settings.GameDataUrl = hasAddress ? Client.Util.Settings.GameDataUrl : "";
        File.WriteAllText(Path.GetDirectoryName(PathOf("fish"))!, "no folder");
        LogIn();
        GoTo("Elsewhere");
        GoTo("Lobby");
        Host.Click("shelf/fish");
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Fish", what: "the game");
        Assert.Empty(Said);
    }

    [Fact]
    public void A_game_that_has_been_fetched_opens_when_the_page_over_the_lobby_has_gone()
    {
        LogIn();
        Node page = Ui.Dialog("page", Ui.Window("window", Box.On(500, 300, 600, 300), "Trang", null));
        Host.Engine.Get<Layers>()[Layer.Panels].Add(page);
        Host.Click("shelf/fish");
        page.Get<Popup>().Open();
        Host.Until(() => File.Exists(PathOf("fish")), what: "its data");
        Host.Advance(5);
        Assert.Equal("Lobby", Host.Engine.Scenes.CurrentName);
        page.Get<Popup>().Close();
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Fish", what: "the game");
    }

    [Fact]
    public void Only_older_data_goes_and_a_bad_entry_stops_nothing()
    {
        foreach (string key in (string[])["chest", "fish", "bird"])
        {
            Files.WriteAtomically(PathOf(key), "old"u8);
        }

        Host.Engine.Preferences.Set("VersionChest", 3);
        Host.Engine.Preferences.Set("VersionFish", 3);
        Host.Engine.Preferences.Set("VersionBird", 3);
        Client.Server.Options.DataVersions = "Fish|new|?,,Nothing|9|9,\n Chest | 4 | 120 ,Bird|3|77";
        Data.StartDataVersionCheck();
        Host.Advance(0.1);
        Assert.Equal((false, true, true), (File.Exists(PathOf("chest")), File.Exists(PathOf("fish")), File.Exists(PathOf("bird"))));
    }

    [Fact]
    public void Large_data_may_be_as_long_as_the_server_says()
    {
        Client.Server.Options.DataVersions = "Fish|1|200000000";
        GoTo("Elsewhere");
        GoTo("Lobby");
        LogIn();
        AskedWeb web = new();
        Host.Engine.Add<Downloader>(web);
        Host.Click("shelf/fish");
        Host.Advance(0.1);
        Assert.True(web.MostBytes >= 200_000_000);
    }

    private sealed class AskedWeb : Downloader
    {
        public long MostBytes { get; private set; }

        public override Download Get(string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0)
        {
            MostBytes = maxBytes;
            return new((byte[]?)null);
        }
    }

    [Fact]
    public void The_version_file_may_come_late_and_err_in_the_size()
    {
        Func<string, byte[]?> web = Host.WebPage;
        Host.WebPage = static _ => null;
        LobbyScreens.Add(Host.Engine);
        GoTo("Elsewhere");
        GoTo("Lobby");
        LogIn();
        Client.Server.Options.DataVersions = "Fish|7|200000000";
        Host.WebPage = web;
        Host.Click("shelf/fish");
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Fish");
        Assert.Equal(7, Host.Engine.Preferences.GetNumber("VersionFish")); // else it would be fetched once more the next time
    }

    [Fact]
    public async Task A_download_that_falls_silent_ends()
    {
        using TcpListener server = new(IPAddress.Loopback, 0);
        server.Start();
        using Download silent = new($"http://{server.LocalEndpoint}/data", timeoutSeconds: 0, idleTimeoutSeconds: 0.2);
        using TcpClient link = server.AcceptTcpClient();
        link.GetStream().Write("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nKorval"u8);
        await silent.Task;
        Assert.NotNull(silent.Error);
    }

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("intent://korval.example/#Intent;end")]
    public async Task A_download_that_is_sent_to_no_web_page_has_failed(string elsewhere)
    {
        using TcpListener server = new(IPAddress.Loopback, 0);
        server.Start();
        using Download sent = new($"http://{server.LocalEndpoint}/data");
        using TcpClient link = server.AcceptTcpClient();
        link.GetStream().Write(Encoding.ASCII.GetBytes($"HTTP/1.1 302 Found\r\nLocation: {elsewhere}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"));
        await sent.Task;
        Assert.Equal((null, true), (sent.Bytes, sent.Error != null));
    }

    /// <summary>Without a length in the answer, only the version file tells that something is missing.</summary>
    [Theory]
    [InlineData("Content-Length: 1000\r\n", 6)]
    [InlineData("Connection: close\r\n", 6)]
    [InlineData("Connection: close\r\n", FarServer.MostBytes + 1)]
    public async Task A_download_that_is_cut_or_has_no_end_leaves_nothing_behind(string header, int length)
    {
        LogIn();
        using FarServer far = new();
        Downloader whole = Host.Engine.Get<Downloader>();
        Host.Engine.Add<Downloader>(far);
        Host.Click("shelf/fish");
        using (NetworkStream answer = far.Answer())
        {
            answer.Write(Encoding.UTF8.GetBytes($"HTTP/1.1 200 OK\r\n{header}\r\n"));
            answer.Write(new byte[length]);
            SpinWait.SpinUntil(() => far.Asked!.ReceivedBytes == length || far.Asked.Error != null);
            Assert.Null(far.Asked!.Bytes);
            Assert.False(File.Exists(PathOf("fish")));
        }

        await far.Asked.Task;
        Host.Advance(1);
        Assert.Equal(["Đã xảy ra lỗi từ máy chủ."], Said);
        Assert.Empty(Directory.GetFiles(Path.GetDirectoryName(PathOf("fish"))!));

        Host.Engine.Add(whole);
        Host.Click("shelf/fish");
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Fish");
    }

    /// <summary>All files lie on a server that is spoken for by the test.</summary>
    private sealed class FarServer : Downloader, IDisposable
    {
        public const int MostBytes = 1000;
        private readonly TcpListener server = new(IPAddress.Loopback, 0);

        public FarServer() => server.Start();

        public Download? Asked { get; private set; }

        public override Download Get(string address, double timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) =>
            Asked = new($"http://{server.LocalEndpoint}/data", timeoutSeconds, MostBytes, file: file, minBytes: minBytes);

        public NetworkStream Answer() => new(server.AcceptSocket(), ownsSocket: true);

        public void Dispose() => server.Dispose();
    }

    [Fact]
    public void A_failed_download_is_told_and_can_be_tried_again()
    {
        LogIn();
        Func<string, byte[]?> web = Host.WebPage;
        Host.WebPage = static _ => null;
        Host.Click("shelf/chest");
        Host.Advance(1);
        Assert.Equal(["Đã xảy ra lỗi từ máy chủ."], Said);
        Assert.Null(Host.Find("shelf/chest").Get<GameTile>().Progress);
        Assert.False(File.Exists(PathOf("chest")));

        Host.WebPage = web;
        Host.Click("shelf/chest");
        Host.Until(() => Host.Engine.Scenes.CurrentName == "Chest");
    }
}
