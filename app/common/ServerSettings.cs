namespace Korval.Common;

/// <summary>The addresses of the servers, as configured in the settings.</summary>
public sealed record ServerSettings
{
    /// <summary>Creates a new connection to the game server.</summary>
    public required Func<IConnection> CreateConnection { get; init; }

    /// <summary>The base address of the version file and the data bundles.</summary>
    public string GameDataUrl
    {
        get;
        set => field = value.Length == 0 || value.EndsWith('/') ? value : value + "/";
    } = "";

    /// <summary>A page whose whole text is the player's country code. Used if the game server's own page does not respond.</summary>
    public string CountryPageUrl { get; init; } = "";

    /// <summary>The phone number that receives text messages for verifying a phone or recovering a password.</summary>
    public string AccountSmsNumber { get; init; } = "8079";

    /// <summary>The version name that the client sends when it logs in. The server refuses unknown versions.</summary>
    public string VersionTag { get; init; } = AppUtil.AppVersion;
    public CommandTable Commands { get; init; } = CommandTable.Standard;

    /// <summary>
    /// Returns an instruction for the player if the practice server cannot start yet, for example because an older
    /// version is running. Otherwise returns an empty text.
    /// </summary>
    public Func<string> GetServerStartProblem { get; init; } = static () => "";
}
