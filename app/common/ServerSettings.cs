namespace Korval.Common;

/// <summary>Where the servers are, as the settings say.</summary>
public sealed record ServerSettings
{
    /// <summary>A fresh way to the game server for each connection.</summary>
    public required Func<IConnection> CreateConnection { get; init; }

    /// <summary>Below it lie the version files and the data bundles.</summary>
    public string GameDataUrl
    {
        get;
        set => field = value.Length == 0 || value.EndsWith('/') ? value : value + "/";
    } = "";

    /// <summary>A page whose whole text is the player's country code, for when the server's own does not answer.</summary>
    public string CountryPageUrl { get; init; } = "";

    /// <summary>Takes the messages that verify a phone or recover a password.</summary>
    public string AccountSmsNumber { get; init; } = "8079";

    /// <summary>By this name of its version a server lets a client in.</summary>
    public string VersionTag { get; init; } = AppUtil.AppVersion;
    public CommandTable Commands { get; init; } = CommandTable.Standard;

    /// <summary>What the player has to do before there is a server; empty when nothing.</summary>
    public Func<string> GetRequiredAction { get; init; } = static () => "";
}
