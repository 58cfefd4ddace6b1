using Korval.Common;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;

namespace Korval.Desktop;

/// <summary>
/// The servers that the settings name. Without them there is a practice server, and the client waits for it as for any
/// other. All windows with the same data share it.
/// </summary>
internal sealed class ServerProvider : IAsyncDisposable
{
    private readonly SharedServer? practiceServer;
    private WebSocketConnection? connection;

    /// <param name="settings">Of this window.</param>
    /// <param name="args">The same as they were given, for the server that it may have to start.</param>
    /// <param name="log">Hears which server it is.</param>
    public ServerProvider(Settings settings, string[] args, Log log)
    {
        Func<WebSocketConnection> makeLink;
        if (settings.GetText("Server:Game") is { Length: > 0 } address)
        {
            if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? game) || game.Scheme is not ("ws" or "wss"))
            {
                throw settings.InvalidSetting("Server:Game", "an address that begins with ws:// or wss://");
            }

            makeLink = () => new(game);
        }
        else
        {
            PracticeOptions options = PracticeServerProcess.GetOptions(settings, log) with { AreAccountsReadOnly = true };
            practiceServer = new(settings.DataFolder, log, () => PracticeServerProcess.Start(args, settings.DataFolder, log), () => new(options));
            makeLink = () => new(Task.Run(GetPracticeAddress));
        }

        Settings = new()
        {
            CreateConnection = () => connection = makeLink(),
            GameDataUrl = settings.GetText("Server:Data"),
            CountryPageUrl = settings.GetText("Server:Country"),
            AccountSmsNumber = settings.GetText("Server:AccountPhone") is { Length: > 0 } phone ? phone : practiceServer == null ? "8079" : PracticeServer.FakePhoneNumber,
            VersionTag = settings.GetText("Server:VersionTag") is { Length: > 0 } tag ? tag : AppUtil.AppVersion,
            Commands = practiceServer == null ? new(settings.CommandNumbers) : PracticeServerProcess.GetCommands(settings),
            GetRequiredAction = () => practiceServer is { IsOtherBuildRunning: true } ? "Hãy đóng cửa sổ Korval cũ, hoặc đợi ván đang chơi xong" : "",
        };
    }

    public ServerSettings Settings { get; }

    /// <summary>The practice server gets ready while the window opens, once all settings have been read.</summary>
    public void StartPracticeServer()
    {
        if (practiceServer != null)
        {
            // Its process starts right here: later it would inherit what the window has open, and the window wait for its end.
            _ = practiceServer.GetAddressAsync();
        }
    }

    private async Task<Uri> GetPracticeAddress()
    {
        Settings.GameDataUrl = await practiceServer!.GetAddressAsync().ConfigureAwait(false);
        return WebServer.GameAddressOf(Settings.GameDataUrl);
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
