namespace Korval.Common;

/// <summary>
/// Describes a game to the rest of the portal: lobby, table list, chat, rankings, jackpots and downloads. Each game has this
/// description in its own folder and adds it to the <see cref="GameRegistry"/>.
/// </summary>
/// <param name="Id">The game's id on the client, used for its tile and its data.</param>
/// <param name="Name">The name that players see.</param>
/// <param name="Picture">The picture on the tile. Pictures from "launcher/" are round.</param>
/// <param name="TileColours">The gradient of the tile, from top to bottom.</param>
public record GameInfo(string Id, string Name, string Picture, string TileColours)
{
    /// <summary>The game's id on the server, used in requests, jackpots and histories. The paths of card tables also contain it.</summary>
    public string ServerKey { get => field.Length > 0 ? field : Id; init; } = "";

    /// <summary>The game's id in requests for the top players. Empty if the game has no ranking.</summary>
    public string RankingKey { get; init; } = "";

    /// <summary>The position in the list of games with a ranking. By default the game comes last.</summary>
    public int RankingMenuPosition { get; init; } = int.MaxValue;

    /// <summary>Whether this game is selected when the player opens the rankings.</summary>
    public bool IsDefaultRanking { get; init; }

    /// <summary>
    /// The position in the game filter of the player's history. If 0, the filter offers the game only after the player has played it.
    /// </summary>
    public int HistoryFilterPosition { get; init; }

    /// <summary>A longer name, used where there is more room than on a tile.</summary>
    public string LongName { get => field.Length > 0 ? field : Name; init; } = "";

    /// <summary>The name of the game's screen. Empty if the game is played in a window.</summary>
    public string Scene { get; init; } = "";

    /// <summary>Whether the game has data that must be downloaded before its screen opens for the first time.</summary>
    public bool HasDownloadableData { get; init; }

    /// <summary>Guests see a simulated jackpot, which starts at this amount. 0 if the game's tile shows no jackpot.</summary>
    public long GuestJackpot { get; init; }

    /// <summary>The flag on the game's tile: "hot", "new" or empty.</summary>
    public string TileBadge { get; init; } = "";

    /// <summary>The picture for the large tile of the lobby. Empty if the game has none.</summary>
    public string LargeTilePicture { get; init; } = "";

    /// <summary>
    /// How a picture that is not round is cut to a disc: the width of the picture, and how far its centre lies below the centre of the disc.
    /// Both values are multiples of the disc's radius. A width of 0 means that the picture is already round.
    /// </summary>
    public (float Width, float OffsetY) RoundPictureLayout { get; init; }

    /// <summary>Whether the game's window opens automatically after the login.</summary>
    public bool OpensAfterLogin { get; init; }
}
