using Korval.Common;
using Korval.Engine;
using Korval.Net;
using Korval.Practice;
using Microsoft.Extensions.Configuration;

namespace Korval.Desktop;

/// <summary>
/// The servers that the settings name. Without them a practice server starts beside the window that opens, and the client
/// waits for it as for any other. A second window joins the first one's.
/// </summary>
internal sealed class Servers : IAsyncDisposable
{
    private readonly SharedServer? practice;
    private WebSocketLink? link;

    public Servers(IConfiguration settings, string dataFolder, Log log)
    {
        IConfigurationSection server = settings.GetSection("Server");
        CommandTable commands = new(settings.GetSection("Commands").Get<Dictionary<string, int>>());
        Func<WebSocketLink> makeLink;
        if (server["Game"] is { Length: > 0 } address)
        {
            if (!Uri.TryCreate(address, UriKind.Absolute, out Uri? game) || game.Scheme is not ("ws" or "wss"))
            {
                throw new FormatException($"Server:Game is '{address}', but an address begins with ws:// or wss://.");
            }

            makeLink = () => new(game);
        }
        else
        {
            practice = new(dataFolder, log, () => MakePractice(settings.GetSection("Practice"), commands, dataFolder, log));
            Task.Run(practice.GetAddressAsync); // it starts while the window opens
            makeLink = () => new(Task.Run(PracticeAddress));
        }

        Settings = new()
        {
            MakeLink = () => link = makeLink(),
            GameData = server["Data"] ?? "",
            CountryPage = server["Country"] ?? "",
            AccountPhone = server["AccountPhone"] ?? "8079",
            Commands = commands,
        };
    }

    public ServerSettings Settings { get; }

    private async Task<Uri> PracticeAddress()
    {
        Settings.GameData = await practice!.GetAddressAsync().ConfigureAwait(false);
        return WebServer.GameAddressOf(Settings.GameData);
    }

    private static PracticeServer MakePractice(IConfigurationSection settings, CommandTable commands, string dataFolder, Log log)
    {
        PracticeOptions options = new() { DataFolder = dataFolder, Log = log, Commands = commands };
        options.Maintenance = settings["Maintenance"] ?? options.Maintenance;
        options.NewVersion = settings["NewVersion"] ?? options.NewVersion;
        return new(options);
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
