namespace Korval.CardTable;

/// <summary>Where a seat stands and how large all is that belongs to it.</summary>
/// <param name="X">Middle of the avatar, from the left.</param>
/// <param name="Y">Middle of the avatar, from above.</param>
/// <param name="Radius">Of the avatar.</param>
public sealed record SeatLayout(float X, float Y, float Radius = 52)
{
    /// <summary>The own seat at most tables: in the lower left corner, beside the own cards.</summary>
    public static readonly SeatLayout Own = new(134, 788, 62) { PlateWidth = 184, TagHeight = 42, TagTextSize = 22, TagOffsetY = 94, ChangeText = 34, GoldChangeWidth = 224, RaysRadius = 185 };

    public float PlateWidth { get; init; } = 156;
    public float PlateHeight { get; init; } = 62;

    /// <summary>The plate goes down by so much while a ring is round the avatar.</summary>
    public float PlateOffsetDownOnTurn { get; init; } = 17;

    /// <summary>The ring goes when fewer seconds than that are left.</summary>
    public double RingHideRemainingSeconds { get; init; }

    /// <summary>The word over the avatar: its height, its letters, and how far its middle is above that of the avatar.</summary>
    public float TagHeight { get; init; } = 36;
    public float TagTextSize { get; init; } = 19;
    public float TagOffsetY { get; init; } = 74;

    /// <summary>Money won or lost, across the face: it covers no card beside it.</summary>
    public float ChangeText { get; init; } = 28;
    public float GoldChangeWidth { get; init; } = 156;

    /// <summary>How far the light behind a winner reaches.</summary>
    public float RaysRadius { get => field > 0 ? field : 2.3f * Radius; init; }

    /// <summary>A mood on the avatar.</summary>
    public float EmoticonSize { get; init; } = 96;

    /// <summary>At the upper edge of the canvas words stand beside the avatar, not over it.</summary>
    public bool HasTagAtSide { get; init; }

    /// <summary>What is said ends so far above the avatar's middle, where something to press stands below it or cards lie above.</summary>
    public float? ChatBubbleOffsetY { get; init; }

    /// <summary>The longest line of what is said.</summary>
    public float MaxChatWidth { get; init; } = 300;

    /// <summary>Four seats: the own one, with a long row of cards beside it, then right, top and left.</summary>
    public static SeatLayout[] FourSeats { get; } = [Own with { RaysRadius = 165 }, new(1560, 352), new(853, 140) { HasTagAtSide = true }, new(146, 352)];

    /// <summary>Where more than six sit they have less room.</summary>
    public static SeatLayout Small(float x, float y) =>
        new(x, y, 44) { PlateWidth = 150, PlateHeight = 56, TagHeight = 32, TagTextSize = 17, TagOffsetY = 62, GoldChangeWidth = 112, EmoticonSize = 82 };
}
