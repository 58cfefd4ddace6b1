namespace Korval.CardTable;

/// <summary>The position of a seat and the sizes of everything that belongs to it.</summary>
/// <param name="X">The centre of the avatar, counted from the left edge of the canvas.</param>
/// <param name="Y">The centre of the avatar, counted from the upper edge of the canvas.</param>
/// <param name="Radius">The radius of the avatar.</param>
public sealed record SeatLayout(float X, float Y, float Radius = 52)
{
    /// <summary>The distance between the avatar and a status tag or chat bubble beside it.</summary>
    public const float SideGap = 31;

    /// <summary>The local player's seat at most tables: in the lower left corner, next to their cards.</summary>
    public static readonly SeatLayout Own = new(134, 788, 62)
    {
        NamePlateWidth = 184,
        TagHeight = 42,
        TagTextSize = 22,
        TagOffsetY = 94,
        GoldChangeTextSize = 34,
        GoldChangeWidth = 224,
        RaysRadius = 185,
    };

    public float NamePlateWidth { get; init; } = 156;
    public float NamePlateHeight { get; init; } = 62;

    /// <summary>How far the name plate moves down during the player's turn, to make room for the ring around the avatar.</summary>
    public float NamePlateOffsetDuringTurn { get; init; } = 17;

    /// <summary>The number of remaining seconds below which the ring around the avatar disappears.</summary>
    public double MinRingSeconds { get; init; }

    /// <summary>The height of the status tag.</summary>
    public float TagHeight { get; init; } = 36;
    public float TagTextSize { get; init; } = 19;

    /// <summary>How far the centre of the status tag is above the centre of the avatar, except during the player's turn.</summary>
    public float TagOffsetY { get; init; } = 74;

    /// <summary>How far the status tag moves up during the player's turn, so that it does not cover the ring around the avatar.</summary>
    public float TagRiseDuringTurn
    {
        get
        {
            const float RingWidth = 16;
            return HasTagAtSide ? 0 : Math.Max(0, Radius + RingWidth + TagHeight / 2 - TagOffsetY);
        }
    }

    /// <summary>The text size of the Gold won or lost. The amount is shown over the avatar, so that it covers no cards.</summary>
    public float GoldChangeTextSize { get; init; } = 28;
    public float GoldChangeWidth { get; init; } = 156;

    /// <summary>The radius of the rays behind a winner.</summary>
    public float RaysRadius { get => field > 0 ? field : 2.3f * Radius; init; }

    public float EmoticonSize { get; init; } = 96;

    /// <summary>Whether the status tag is beside the avatar, because there is no room above it at the upper edge of the canvas.</summary>
    public bool HasTagAtSide { get; init; }

    /// <summary>
    /// How far the lower edge of the chat bubble is above the centre of the avatar; null for the usual position. Set at seats where the
    /// bubble would otherwise cover buttons or cards.
    /// </summary>
    public float? ChatBubbleOffsetY { get; init; }

    /// <summary>The maximum width of a line in the chat bubble.</summary>
    public float MaxChatWidth { get; init; } = 300;

    /// <summary>The seats of a table for four: the local player's, then right, top and left.</summary>
    public static SeatLayout[] FourSeats { get; } =
        [Own with { RaysRadius = 165 }, new(1560, 352), new(853, 140) { HasTagAtSide = true }, new(146, 352)];

    /// <summary>Returns a smaller layout, for tables with more than six seats.</summary>
    public static SeatLayout CreateSmall(float x, float y) => new(x, y, 44)
    {
        NamePlateWidth = 150,
        NamePlateHeight = 56,
        TagHeight = 32,
        TagTextSize = 17,
        TagOffsetY = 62,
        GoldChangeWidth = 112,
        EmoticonSize = 82,
    };
}
