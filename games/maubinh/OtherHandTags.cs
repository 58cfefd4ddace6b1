/*
 * Shows another player's hand name, points and total as text tags placed around one horizontal
 * centre. MakeNode creates the component before its nodes so that AssignTo can store each tag in
 * it, some of them in inherited fields, and the Show methods rely on those fields. The total and
 * the special hand share a height and centre with the name and points, so they would overlap if
 * visible together.
 */
using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.MauBinh;

/// <summary>The labels on and below the hand of another player.</summary>
internal sealed class OtherHandTags : HandTags
{
    private TextTag handName = null!, pointsTag = null!, totalTag = null!;

    /// <param name="centreX">The horizontal centre of the hand.</param>
    public static Node MakeNode(int seat, float centreX)
    {
        OtherHandTags tags = new();
        return new("tags" + seat, FillParent, tags,
            TextTag.MakeNode("status", centreX, 386, 44, 21, 180).AssignTo(out tags.status),
            TextTag.MakeNode("called", centreX - 68, 510, 42, 20, 200).AssignTo(out tags.handName),
            TextTag.MakeNode("points", centreX + 104, 510, 42, 20, 128).AssignTo(out tags.pointsTag),
            TextTag.MakeNode("total", centreX, 510, 46, 23, 160).AssignTo(out tags.totalTag),
            TextTag.MakeNode("sweep", centreX, 386, 50, 24, 250).AssignTo(out tags.sweepTag),
            TextTag.MakeNode("special", centreX, 510, 42, 20, 200).AssignTo(out tags.specialHandTag));
    }

    /// <summary>
    /// The row number is not displayed here, so row is ignored.
    /// </summary>
    public override void ShowHandName(int row, string name) => handName.Show(name, TagColour.Cream);
    public override void ShowPoints(int points) => pointsTag.Show(FormatPoints(points), GetColour(points));
    public override void ShowTotal(int points) => totalTag.Show(FormatPoints(points), GetColour(points));

    /// <summary>
    /// A tie has its own colour: 3 gives gold, -3 red and 0 soft.
    /// </summary>
    private static TagColour GetColour(int points) => points switch { > 0 => TagColour.Gold, < 0 => TagColour.Red, _ => TagColour.Soft };
}
