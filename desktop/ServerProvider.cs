using Korval.Common;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;

namespace Korval.Desktop;

/// <summary>
/// Connects to the server whose address is in the settings. Without an address, connects to the practice server, which all windows
/// with the same data folder share.
/// </summary>
internal sealed class ServerProvider : IAsyncDisposable
{
    private readonly SharedServer? practiceServer;
    private WebSocketConnection? connection;

    /// <param name="args">The command line arguments, which are passed on if a practice server has to be started.</param>
    public ServerProvider(Settings settings, string[] args, Log log)
    {
        if (settings.GetText("Server:Game") is { Length: > 0 } address)
        {
            if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? gameUri) || gameUri.Scheme is not ("ws" or "wss"))
            {
                throw settings.CreateInvalidSettingException("Server:Game", "an address that begins with ws:// or wss://");
            }

            Settings = CreateSettings(() => Task.FromResult(gameUri), new(settings.CommandNumbers), defaultPhoneNumber: "8079");
        }
        else
        {
            PracticeOptions options = PracticeServerProcess.GetOptions(settings, log) with { AreAccountsReadOnly = true };
            SharedServer server = new(
                settings.DataFolder,
                log,
                () => PracticeServerProcess.Start(args, settings.DataFolder, log),
                () => new(options));
            practiceServer = server;
            Settings = CreateSettings(
                () => Task.Run(() => PrepareServerAsync(server)), PracticeServerProcess.GetCommands(settings), PracticeServer.FakePhoneNumber) with
            {
                GetServerStartProblem = () => server.IsOtherBuildRunning ? "Hãy đóng cửa sổ Korval cũ, hoặc đợi ván đang chơi xong" : "",
            };
        }

        ServerSettings CreateSettings(Func<Task<Uri>> getAddress, CommandTable commands, string defaultPhoneNumber) => new()
        {
            CreateConnection = () =>
            {
                connection = new(getAddress());
                return connection;
            },
            Commands = commands,
            GameDataUrl = settings.GetText("Server:Data"),
            CountryPageUrl = settings.GetText("Server:Country"),
            AccountSmsNumber = settings.GetText("Server:AccountPhone") is { Length: > 0 } phoneNumber ? phoneNumber : defaultPhoneNumber,
            VersionTag = settings.GetText("Server:VersionTag") is { Length: > 0 } tag ? tag : AppUtil.AppVersion,
        };
    }

    public ServerSettings Settings { get; }

    /// <summary>Starts the practice server if it is needed. Called before the window opens, so that both start at the same time.</summary>
    public void StartPracticeServer()
    {
        // Starts the server process immediately. If the process started later, it would inherit the window's open files and sockets,
        // and these would stay open until the server ends, even after the window has closed.
        _ = practiceServer?.GetAddressAsync();
    }

    private async Task<Uri> PrepareServerAsync(SharedServer server)
    {
        Settings.GameDataUrl = await server.GetAddressAsync().ConfigureAwait(false);
        return WebServer.GetWebSocketAddress(Settings.GameDataUrl);
    }

    public async ValueTask DisposeAsync()
    {
        if (connection != null)
        {
            await connection.Completion;
        }

        if (practiceServer != null)
        {
            await practiceServer.DisposeAsync();
        }
    }
}
