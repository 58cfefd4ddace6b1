using Korval.Common;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;
using Microsoft.Extensions.Configuration;

namespace Korval.Desktop;

/// <summary>
/// The servers that the settings name. Without them a practice server starts inside this program, beside the window that
/// opens, and the client waits for it as for any other.
/// </summary>
internal sealed class Servers : IAsyncDisposable
{
    private readonly Task<WebServer>? practice;

    public Servers(IConfiguration settings, string dataFolder, Log log)
    {
        IConfigurationSection server = settings.GetSection("Server");
        CommandTable commands = new(settings.GetSection("Commands").Get<Dictionary<string, int>>());
        Func<ILink> link;
        if (server["Game"] is { Length: > 0 } address)
        {
            if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? game) || game.Scheme is not ("ws" or "wss"))
            {
                throw new FormatException($"Server:Game is '{address}', but an address begins with ws:// or wss://.");
            }

            link = () => new WebSocketLink(game);
        }
        else
        {
            practice = Task.Run(() => StartPractice(settings.GetSection("Practice"), commands, dataFolder, log));
            link = () => new WebSocketLink(PracticeAddress());
        }

        Settings = new()
        {
            MakeLink = link,
            GameData = server["Data"] ?? "",
            CountryPage = server["Country"] ?? "",
            AccountPhone = server["AccountPhone"] ?? "8079",
            Commands = commands,
        };
    }

    public ServerSettings Settings { get; }

    private async Task<Uri> PracticeAddress()
    {
        WebServer started = await practice!.ConfigureAwait(false);
        Settings.GameData = started.DataAddress;
        return started.GameAddress;
    }

    private static Task<WebServer> StartPractice(IConfigurationSection settings, CommandTable commands, string dataFolder, Log log)
    {
        PracticeOptions options = new() { DataFolder = dataFolder, Log = log, Commands = commands };
        options.Maintenance = settings["Maintenance"] ?? options.Maintenance;
        options.NewVersion = settings["NewVersion"] ?? options.NewVersion;
        return WebServer.StartAsync(new PracticeServer(options));
    }

    public async ValueTask DisposeAsync()
    {
        if (practice != null)
        {
            WebServer started = await practice.ConfigureAwait(false);
            await started.DisposeAsync().ConfigureAwait(false);
        }
    }
}
