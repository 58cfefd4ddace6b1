using Korval.Engine;
using Korval.Net;

namespace Korval.Practice;

public sealed record PracticeOptions
{
    /// <summary>Accounts are kept here; none keeps them in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>The accounts there are read, but never written.</summary>
    public bool AreAccountsReadOnly { get; init; }
    public int? RandomSeed { get; init; }

    /// <summary>The more, the longer it takes to guess passwords from a stolen file, and to log in. Tests log in often.</summary>
    public int HashRounds { get; init; } = 60_000;
    public Log? Log { get; init; }
    public TimeProvider Time { get; init; } = TimeProvider.System;
    public CommandTable Commands { get; init; } = CommandTable.Standard;

    /// <summary>The address of the own HTTP server, for the links that it hands out.</summary>
    public string WebAddress { get; set; } = "http://127.0.0.1/";

    /// <summary>Tells of maintenance ("1") or lets nobody in because of it ("2"), with this text.</summary>
    public string MaintenanceMode { get; set; } = "0";
    public string MaintenanceText { get; init; } = "Hệ thống đang bảo trì, vui lòng quay lại sau.";

    /// <summary>Whoever wants to play at once has to open a page first.</summary>
    public bool RequiresCaptcha { get; set; }

    /// <summary>Offers a new version ("1") or demands it ("2"), with this text.</summary>
    public string NewVersionMode { get; set; } = "0";
    public string NewVersionText { get; init; } = "Đã có phiên bản mới.";

    /// <summary>Tests make its pages shorter or longer: of players, letters and turns.</summary>
    public int? PageLength { get; set; }

    /// <summary>Tests leave out one of the two events that tell what is said to all.</summary>
    public string? SuppressedChatEvent { get; set; }

    /// <summary>Tests put a version file of their own in the place of that with version and size of each downloadable game.</summary>
    public string? DataVersions { get; set; }

    /// <summary>
    /// Tests let the tables do only what they must: who comes in the middle of a match gets a free seat at once, and plays in it as
    /// long as all still bet; a seat goes from one to the next without a word that it was free, cards come one by one, and the
    /// seconds to the next match together with the results.
    /// </summary>
    public bool UsesUnusualTableBehaviour { get; set; }

    /// <summary>Tests let players of the games in windows be lucky more often.</summary>
    public Random? GameRandom { get; init; }

    /// <summary>Tests refuse commands, spoil frames and order shuffled decks here.</summary>
    public Func<string, bool>? ShouldRefuse { get; set; }
    public Func<byte[], byte[]?>? AlterFrame { get; set; }
    public Action<Array>? ArrangeDeck { get; set; }

    /// <summary>Whatever draws by itself has luck of its own: what is added there, or said or won, changes no cards.</summary>
    internal Random MakeRandom() => RandomSeed is { } seed ? new(seed) : new();
}
