namespace Korval.CardTable;

/// <summary>Where a seat stands and what it has room for.</summary>
/// <param name="X">Middle of the avatar, from the left.</param>
/// <param name="Y">Middle of the avatar, from above.</param>
/// <param name="Radius">Of the avatar.</param>
public sealed record SeatPlace(float X, float Y, float Radius = 52)
{
    public float PlateWidth { get; init; } = 156;
    public float PlateHeight { get; init; } = 62;

    /// <summary>The own seat has the finer frame and lies over the own cards.</summary>
    public bool IsOwn { get; init; }

    /// <summary>At the upper edge of the canvas words stand beside the avatar, not over it.</summary>
    public bool WordsBeside { get; init; }

    /// <summary>Four seats: the own one, then right, top and left.</summary>
    public static SeatPlace[] Four { get; } =
    [
        new(134, 788, 62) { PlateWidth = 184, IsOwn = true },
        new(1560, 352),
        new(853, 140) { WordsBeside = true },
        new(146, 352),
    ];
}
