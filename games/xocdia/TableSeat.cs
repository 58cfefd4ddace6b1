namespace Korval.Games.XocDia;

/// <summary>Where a player sits on the screen.</summary>
/// <param name="Index">The number of the seat. Seat 0 is the player's own; the others follow clockwise round the board.</param>
/// <param name="X">The distance of the avatar's centre from the left edge of the screen.</param>
/// <param name="Y">The distance of the avatar's centre from the upper edge of the screen.</param>
internal sealed record TableSeat(int Index, float X, float Y)
{
    /// <summary>The dealer sits at the top centre, unless the player is the dealer.</summary>
    public const int Dealer = 3;

    public static readonly TableSeat[] All =
    [
        new(0, 105, 546), new(1, 105, 370), new(2, 438, 112), new(3, 853, 112), new(4, 1268, 112), new(5, 1601, 370), new(6, 1601, 546),
    ];

    public bool IsAtTop => Index is 2 or 3 or 4;
    public bool IsAtRightEdge => Index is 5 or 6;

    /// <summary>Whether another seat lies directly below, so that there is no room below the name plate.</summary>
    public bool IsAboveOtherSeat => Index is 1 or 5;
}
