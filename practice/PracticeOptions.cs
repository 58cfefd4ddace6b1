using Korval.Engine;
using Korval.Net;

namespace Korval.Practice;

/// <summary>What clients do with a notice from the server before the login.</summary>
public enum NoticeMode
{
    /// <summary>There is no notice.</summary>
    None,

    /// <summary>Players can close the notice and continue.</summary>
    Closable,

    /// <summary>Nobody can log in.</summary>
    Blocking,
}

public sealed record PracticeOptions
{
    /// <summary>The folder in which accounts are saved. If null, they exist only in memory.</summary>
    public string? DataFolder { get; init; }

    /// <summary>Whether the accounts in the folder are only read, never written.</summary>
    public bool AreAccountsReadOnly { get; init; }
    public int? RandomSeed { get; init; }

    /// <summary>
    /// The number of rounds when a password is hashed. More rounds protect the passwords in a stolen file better, but slow down each
    /// login. Tests use few.
    /// </summary>
    public int PasswordHashRounds { get; init; } = PasswordHasher.DefaultRounds;
    public Log? Log { get; init; }
    public TimeProvider Time { get; init; } = TimeProvider.System;
    public CommandTable Commands { get; init; } = CommandTable.Standard;

    /// <summary>The address of the server's own web pages, for links that are sent to clients.</summary>
    public string WebAddress { get; set; } = "http://127.0.0.1/";

    /// <summary>Whether guests have to open a web page before they can play.</summary>
    public bool RequiresCaptcha { get; set; }

    /// <summary>Whether clients show <see cref="MaintenanceText"/>.</summary>
    public NoticeMode MaintenanceMode { get; set; }
    public string MaintenanceText { get; init; } = "Hệ thống đang bảo trì, vui lòng quay lại sau.";

    /// <summary>Whether clients offer or require an update, and show <see cref="NewVersionText"/>.</summary>
    public NoticeMode NewVersionMode { get; set; }
    public string NewVersionText { get; init; } = "Đã có phiên bản mới.";

    /// <summary>
    /// Creates random numbers for one part of the server. If all parts shared them, the bots' chat would influence which cards are dealt.
    /// </summary>
    internal Random MakeRandom() => RandomSeed is { } seed ? new(seed) : new();

    // ---- for tests only

    /// <summary>The number of entries on a page of players, messages or the history; null for the usual number.</summary>
    public int? PageLength { get; set; }

    /// <summary>The command of a chat event that is not sent. Normally, two events are sent for each general chat message.</summary>
    public string? SuppressedChatEvent { get; set; }

    /// <summary>The content of the file with the versions of all data bundles; null for the real content.</summary>
    public string? DataVersionList { get; set; }

    /// <summary>
    /// Whether tables behave in ways that are allowed but rare. A player who arrives during a match immediately gets a free seat, and
    /// plays along if bets are still open. A bot is replaced without an event for the free seat. Cards are dealt one by one. The time
    /// until the next match is sent together with the results.
    /// </summary>
    public bool UsesUnusualTableBehaviour { get; set; }

    /// <summary>Replaces the random numbers of all games except card games, for example to let players win more often.</summary>
    public Random? WindowGameRandom { get; init; }

    /// <summary>Returns whether a command is refused.</summary>
    public Func<string, bool>? ShouldRefuseCommand { get; set; }

    /// <summary>Changes a frame before it is sent. If the function returns null, the frame is sent as it is.</summary>
    public Func<byte[], byte[]?>? AlterFrame { get; set; }

    /// <summary>Arranges the cards of a deck that has just been shuffled.</summary>
    public Action<Array>? ArrangeDeck { get; set; }
}
