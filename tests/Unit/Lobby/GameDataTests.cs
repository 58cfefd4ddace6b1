/*
 * Tests how a game's data gets from the web to the disk before the game opens, and what happens
 * when that goes wrong. Most tests click a tile on the shelf and then check the current scene, the
 * stored file and the messages shown. Pages come from Host.GetWebPage, or a test registers another
 * Downloader in the engine to record a request or answer it over a local socket. The tests of
 * Download itself do without the lobby and talk to a TcpListener in real time, not in the
 * simulated time of Host.Advance.
 */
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

    private string GetDataPath(string id) => Data.GetPath(Client.Games.Find(id)!);

    [Fact]
    public void Game_data_is_downloaded_only_once()
    {
        LogIn();
        Host.Click("shelf/fish");
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Fish");
        Assert.Equal("Korval Fish 1", File.ReadAllText(GetDataPath("fish")));
        Assert.Equal(1, Host.Engine.Preferences.GetNumber("VersionFish"));

        Host.GetWebPage = static _ => null; // the file exists now, so nothing has to be downloaded
        GoTo("Lobby");
        Host.Click("shelf/fish");
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Fish", 0.2);
        Assert.Empty(ShownMessages);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_game_opens_even_if_its_data_cannot_be_downloaded_or_stored(bool hasAddress)
    {
        Client.Util.Settings.GameDataUrl = hasAddress ? Client.Util.Settings.GameDataUrl : "";
        // A file now stands where the data folder belongs, so nothing can be stored below it. This
        // works only before the first download, because writing to the path of an existing folder
        // would throw.
        File.WriteAllText(Path.GetDirectoryName(GetDataPath("fish"))!, "no folder");
        LogIn();
        GoTo("Elsewhere");
        GoTo("Lobby");
        Host.Click("shelf/fish");
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Fish", conditionDescription: "the game");
        Assert.Empty(ShownMessages);
    }

    [Fact]
    public void A_downloaded_game_opens_only_after_an_open_page_is_closed()
    {
        LogIn();
        Node page = Ui.Dialog("page", Ui.Window("window", Box.OnCanvas(500, 300, 600, 300), "Trang", null));
        Host.Engine.Get<Layers>()[Layer.Panels].Add(page);
        Host.Click("shelf/fish");
        page.Get<Popup>().Open();
        Host.AdvanceUntil(() => File.Exists(GetDataPath("fish")), conditionDescription: "the downloaded game data");
        // The file is complete by now, so only the open page can be holding the game back during
        // these five seconds.
        Host.Advance(5);
        Assert.Equal("Lobby", Host.Engine.Scenes.CurrentName);
        page.Get<Popup>().Close();
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Fish", conditionDescription: "the game");
    }

    [Fact]
    public void Outdated_game_data_is_deleted_despite_malformed_version_entries()
    {
        foreach (string key in (string[])["chest", "fish", "bird"])
        {
            Files.WriteAtomically(GetDataPath(key), "old"u8);
        }

        Host.Engine.Preferences.Set("VersionChest", 3);
        Host.Engine.Preferences.Set("VersionFish", 3);
        Host.Engine.Preferences.Set("VersionBird", 3);
        // Chest goes from version 3 to 4, so its file is deleted even though its entry has a line
        // break and spaces around it. Bird stays at 3 and is kept. Fish has no readable version
        // and is kept too. The empty entry and the unknown game "Nothing" must not stop the
        // reading before Chest and Bird.
        Client.Server.Options.DataVersionList = "Fish|new|?,,Nothing|9|9,\n Chest | 4 | 120 ,Bird|3|77";
        Data.StartDataVersionCheck();
        Host.Advance(0.1);
        Assert.Equal((false, true, true), (File.Exists(GetDataPath("chest")), File.Exists(GetDataPath("fish")), File.Exists(GetDataPath("bird"))));
    }

    [Fact]
    public void The_download_limit_is_at_least_the_size_in_the_version_file()
    {
        // The announced 200,000,000 bytes exceed the default limit of 64 << 20, which is
        // 67,108,864, so the caller has to ask for more.
        Client.Server.Options.DataVersionList = "Fish|1|200000000";
        GoTo("Elsewhere");
        GoTo("Lobby");
        LogIn();
        RecordingDownloader downloader = new();
        Host.Engine.Add<Downloader>(downloader);
        Host.Click("shelf/fish");
        Host.Advance(0.1);
        Assert.True(downloader.MaxBytes >= 200_000_000);
    }

    /// <summary>
    /// Notes the limit of the latest request and returns a download without a response, so no
    /// network is needed.
    /// </summary>
    private sealed class RecordingDownloader : Downloader
    {
        public long MaxBytes { get; private set; }

        public override Download Get(string address, double? timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0)
        {
            MaxBytes = maxBytes;
            return Download.FromResponse(null);
        }
    }

    [Fact]
    public void A_late_version_file_with_a_wrong_size_does_not_prevent_the_download()
    {
        Func<string, byte[]?> originalWebPage = Host.GetWebPage;
        // The version file cannot be read while the lobby opens. It becomes available only just
        // before the click, and then with a size far above that of the short test data.
        Host.GetWebPage = static _ => null;
        LobbyScreens.Add(Host.Engine);
        GoTo("Elsewhere");
        GoTo("Lobby");
        LogIn();
        Client.Server.Options.DataVersionList = "Fish|7|200000000";
        Host.GetWebPage = originalWebPage;
        Host.Click("shelf/fish");
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Fish");
        Assert.Equal(7, Host.Engine.Preferences.GetNumber("VersionFish")); // otherwise the data would be downloaded again next time
    }

    [Fact]
    public async Task A_stalled_download_fails()
    {
        using TcpListener server = new(IPAddress.Loopback, 0);
        // Port 0 lets the system choose a free port, and LocalEndpoint reports it only after
        // Start.
        server.Start();
        using Download download = Download.Start($"http://{server.LocalEndpoint}/data", timeoutSeconds: null, idleTimeoutSeconds: 0.2);
        using TcpClient connection = server.AcceptTcpClient();
        // The header promises 1000 bytes but only the six of "Korval" follow, and the connection
        // stays open. With no overall timeout, only the idle limit of 0.2 seconds can end the
        // download.
        connection.GetStream().Write("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nKorval"u8);
        await download.Task;
        Assert.NotNull(download.Error);
    }

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("intent://korval.example/#Intent;end")]
    public async Task A_download_redirected_to_another_protocol_fails(string redirectAddress)
    {
        using TcpListener server = new(IPAddress.Loopback, 0);
        server.Start();
        using Download download = Download.Start($"http://{server.LocalEndpoint}/data");
        using TcpClient connection = server.AcceptTcpClient();
        // The redirect is a complete and valid response, so the failure can come only from the
        // protocol of its target.
        connection.GetStream().Write(Encoding.ASCII.GetBytes($"HTTP/1.1 302 Found\r\nLocation: {redirectAddress}\r\nContent-Length: 0\r\nConnection: close\r\n\r\n"));
        await download.Task;
        Assert.Equal((null, true), (download.Bytes, download.Error != null));
    }

    /// <summary>If the response does not contain its length, only the size in the version file shows that data is missing.</summary>
    [Theory]
    [InlineData("Content-Length: 1000\r\n", 6)]
    [InlineData("Connection: close\r\n", 6)]
    [InlineData("Connection: close\r\n", TestFileServer.MaxBytes + 1)]
    public async Task An_incomplete_or_oversized_download_leaves_no_file(string header, int length)
    {
        LogIn();
        using TestFileServer server = new();
        Downloader originalDownloader = Host.Engine.Get<Downloader>();
        // The fish tile now downloads from the local server, so the test decides when and how the
        // response ends.
        Host.Engine.Add<Downloader>(server);
        Host.Click("shelf/fish");
        using (NetworkStream response = server.AcceptRequest())
        {
            response.Write(Encoding.UTF8.GetBytes($"HTTP/1.1 200 OK\r\n{header}\r\n"));
            response.Write(new byte[length]);
            // The bytes arrive over a real socket, so the test has to wait for them in real time.
            // The response of 1001 bytes can end in an error before all of them are counted.
            SpinWait.SpinUntil(() => server.LastDownload!.ReceivedBytes == length || server.LastDownload.Error != null);
            // While the connection is open, the data received so far must appear neither as a
            // result nor under its final name.
            Assert.Null(server.LastDownload!.Bytes);
            Assert.False(File.Exists(GetDataPath("fish")));
        }

        // The end of the using block has closed the connection. For a response without a length
        // this looks like a normal end, so only minBytes can reveal the missing data.
        await server.LastDownload.Task;
        Host.Advance(1);
        Assert.Equal(["Đã xảy ra lỗi từ máy chủ."], ShownMessages);
        // The folder has to be empty, so a partly written file under another name would also fail
        // the test.
        Assert.Empty(Directory.GetFiles(Path.GetDirectoryName(GetDataPath("fish"))!));

        // The failure must not block the game: with the first downloader back, the same click
        // opens it.
        Host.Engine.Add(originalDownloader);
        Host.Click("shelf/fish");
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Fish");
    }

    /// <summary>Sends all downloads to a local server, on which the test writes the responses.</summary>
    private sealed class TestFileServer : Downloader, IDisposable
    {
        /// <summary>
        /// Replaces the limit the caller asks for, so a response of just 1001 bytes is already too
        /// large.
        /// </summary>
        public const int MaxBytes = 1000;
        private readonly TcpListener server = new(IPAddress.Loopback, 0);

        public TestFileServer() => server.Start();

        public Download? LastDownload { get; private set; }

        /// <summary>
        /// The address and maxBytes are ignored. The timeout, file and minBytes are passed on, so
        /// storing and the check for missing data work as they do for the caller.
        /// </summary>
        public override Download Get(string address, double? timeoutSeconds = 20, long maxBytes = 64 << 20, string? file = null, long minBytes = 0) =>
            LastDownload = Download.Start($"http://{server.LocalEndpoint}/data", timeoutSeconds, MaxBytes, file: file, minBytes: minBytes);

        /// <summary>
        /// Blocks until the download connects, so a download must have been started first.
        /// Disposing the stream also closes the connection.
        /// </summary>
        public NetworkStream AcceptRequest() => new(server.AcceptSocket(), ownsSocket: true);

        public void Dispose() => server.Dispose();
    }

    [Fact]
    public void A_failed_download_shows_an_error_and_can_be_retried()
    {
        LogIn();
        Func<string, byte[]?> originalWebPage = Host.GetWebPage;
        Host.GetWebPage = static _ => null;
        Host.Click("shelf/chest");
        Host.Advance(1);
        Assert.Equal(["Đã xảy ra lỗi từ máy chủ."], ShownMessages);
        // The progress display has to go as well, or the tile would still look busy after the
        // failure.
        Assert.False(Host.Find("shelf/chest/progress").Active);
        Assert.False(File.Exists(GetDataPath("chest")));

        Host.GetWebPage = originalWebPage;
        Host.Click("shelf/chest");
        Host.AdvanceUntil(() => Host.Engine.Scenes.CurrentName == "Chest");
    }
}
