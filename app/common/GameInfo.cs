namespace Korval.Common;

/// <summary>
/// All that the portal has to know of a game. The game says it once, in its own folder, and hands it to the
/// <see cref="GameRegistry"/>, where lobby, table list, chat, ranking, jackpots and downloads find it.
/// </summary>
/// <param name="Id">What this client calls it: its tile, and its data.</param>
/// <param name="Name">As players know it.</param>
/// <param name="Picture">On its tile; those from "launcher/" are round.</param>
/// <param name="Colours">The tile's body, from top to bottom.</param>
public record GameInfo(string Id, string Name, string Picture, string Colours)
{
    /// <summary>What the server calls it: in requests, jackpots and histories; for a card game, the zone of its tables.</summary>
    public string ServerKey { get => field.Length > 0 ? field : Id; init; } = "";

    /// <summary>What the server calls it where it names the best players; empty for a game without such a list.</summary>
    public string RankingKey { get; init; } = "";

    /// <summary>Its place among the games with such a list; without one it comes last.</summary>
    public int RankingPosition { get; init; } = int.MaxValue;

    /// <summary>Of all these lists its own is shown first.</summary>
    public bool IsDefaultRanking { get; init; }

    /// <summary>Its place among the games that the player's history offers from the start; 0 for those that come when he has played them.</summary>
    public int HistoryPosition { get; init; }

    /// <summary>Where there is more room than on a tile.</summary>
    public string LongName { get => field.Length > 0 ? field : Name; init; } = "";

    /// <summary>The screen on which it is played; empty for a game in a window.</summary>
    public string Scene { get; init; } = "";

    /// <summary>Its screen has data that is fetched before it opens for the first time.</summary>
    public bool HasDownloadableData { get; init; }

    /// <summary>What a guest sees at first as its jackpot; 0 for a game whose tile shows none.</summary>
    public long GuestJackpot { get; init; }

    /// <summary>"hot" or "new".</summary>
    public string TileBadge { get; init; } = "";

    /// <summary>On the one large tile; empty for a game that has no such picture.</summary>
    public string TallPicture { get; init; } = "";

    /// <summary>Its picture when it is cut round: how wide (1 is the radius), and how far below the middle.</summary>
    public (float Width, float OffsetDown) RoundPictureLayout { get; init; }

    /// <summary>The portal's favourite: its window opens by itself after the login.</summary>
    public bool OpensAfterLogin { get; init; }
}
