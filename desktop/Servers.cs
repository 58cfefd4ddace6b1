using Korval.Common;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;

namespace Korval.Desktop;

/// <summary>
/// The servers that the settings name. Without them there is a practice server, and the client waits for it as for any
/// other. All windows with the same data share it.
/// </summary>
internal sealed class Servers : IAsyncDisposable
{
    private readonly SharedServer? practice;
    private WebSocketLink? link;

    /// <param name="settings">Of this window.</param>
    /// <param name="args">The same as they were given, for the server that it may have to start.</param>
    /// <param name="log">Hears which server it is.</param>
    public Servers(Settings settings, string[] args, Log log)
    {
        Func<WebSocketLink> makeLink;
        if (settings.Text("Server:Game") is { Length: > 0 } address)
        {
            if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? game) || game.Scheme is not ("ws" or "wss"))
            {
                throw settings.Wrong("Server:Game", "an address that begins with ws:// or wss://");
            }

            makeLink = () => new(game);
        }
        else
        {
            PracticeOptions options = PracticeProcess.OptionsOf(settings, log) with { KeepsNothing = true };
            practice = new(settings.DataFolder, log, () => PracticeProcess.Start(args, settings.DataFolder, log), () => new(options));
            makeLink = () => new(Task.Run(PracticeAddress));
        }

        Settings = new()
        {
            MakeLink = () => link = makeLink(),
            GameData = settings.Text("Server:Data"),
            CountryPage = settings.Text("Server:Country"),
            AccountPhone = settings.Text("Server:AccountPhone") is { Length: > 0 } phone ? phone : practice == null ? "8079" : PracticeServer.NoPhone,
            VersionTag = settings.Text("Server:VersionTag") is { Length: > 0 } tag ? tag : AppUtil.AppVersion,
            Commands = practice == null ? new(settings.Commands) : PracticeProcess.CommandsOf(settings),
            Obstacle = () => practice is { IsOccupied: true } ? "Hãy đóng cửa sổ Korval cũ, hoặc đợi ván đang chơi xong" : "",
        };
    }

    public ServerSettings Settings { get; }

    /// <summary>The practice server gets ready while the window opens, once all settings have been read.</summary>
    public void Start()
    {
        if (practice != null)
        {
            // Its process starts right here: later it would inherit what the window has open, and the window wait for its end.
            _ = practice.GetAddressAsync();
        }
    }

    private async Task<Uri> PracticeAddress()
    {
        Settings.GameData = await practice!.GetAddressAsync().ConfigureAwait(false);
        return WebServer.GameAddressOf(Settings.GameData);
    }

    public async ValueTask DisposeAsync()
    {
        if (link != null)
        {
            await link.Ended;
        }

        if (practice != null)
        {
            await practice.DisposeAsync();
        }
    }
}
