namespace Korval.Games.XiDach;

internal enum HandKind
{
    TooLow, // too few points to stop drawing
    Sufficient,
    Bust, // more than 21 points
    FiveCards, // no more than 21 points
    AceAndTen, // an ace with a ten, jack, queen or king
    TwoAces,
}

/// <summary>The value of a hand, as the server reports it.</summary>
/// <param name="Name">The name of the kind of hand, for players.</param>
/// <param name="PointsText">The points. If an ace allows two totals, the text contains both, as in "5/15".</param>
internal sealed record ReportedHand(HandKind Kind, string Name, string PointsText)
{
    public const int MaxPoints = 21;

    /// <summary>The highest total that does not exceed 21. If there is none, the lowest total.</summary>
    public int Total { get; } = GetBestTotal(PointsText);

    /// <summary>Whether the hand beats all ordinary hands, whatever its points.</summary>
    public bool IsSpecial => Kind is HandKind.AceAndTen or HandKind.TwoAces;

    /// <summary>Whether no further card can improve the hand.</summary>
    public bool IsFinal => IsSpecial || Kind is HandKind.Bust or HandKind.FiveCards || Total == MaxPoints;

    public static ReportedHand? Read(IncomingMessage message) => Parse(message.ReadAsciiString(), message.ReadAsciiString());

    /// <summary>Returns null if the hand is hidden from the player. The server then names no kind.</summary>
    public static ReportedHand? Parse(string kind, string points) => kind switch
    {
        "point-3" => new(HandKind.TooLow, "Non", points),
        "point0" or "point-1" => new(HandKind.Sufficient, "Đủ", points),
        "point-2" => new(HandKind.Bust, "Quắc", points),
        "point5" => new(HandKind.FiveCards, "Ngũ linh", points),
        "point10" => new(HandKind.AceAndTen, "Xì lát", points),
        "point20" => new(HandKind.TwoAces, "Xì bàng", points),
        _ => null,
    };

    private static int GetBestTotal(string points)
    {
        int[] totals = [.. points.Split('/').Select(static number => int.TryParse(number, out int total) ? total : 0)];
        return totals.Where(static total => total <= MaxPoints).DefaultIfEmpty(totals.Min()).Max();
    }
}
