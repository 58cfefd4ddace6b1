/*
 * Turns a reported hand into a tag with the hand's name and points. Show compares the new hand
 * with the one kept from the previous call and either counts between two plain totals or writes
 * the text at once. Both paths end in ShowText, which also sets the colour, the minimum width and
 * a short pop.
 */
using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>
/// Shows the name and the points of a hand. With each new card, the points count up to the new number, but at most to 21.
/// </summary>
internal sealed class HandPoints : Component
{
    private const double CountUpSeconds = 0.2;
    private TextTag tag = null!;
    private Label title = null!;
    private float minWidth;
    private ReportedHand? shownHand;

    public static Node MakeNode(string name, float x, float y, float width, float height, float textSize)
    {
        // x and y are the centre of the tag: x = 100 with a width of 40 puts its left edge at 80.
        HandPoints points = new();
        return new Node(name, Box.OnCanvas(x - width / 2, y - height / 2, width, height), points,
            new TextTag { TextSize = textSize }.AssignTo(out points.tag),
            new Node("title", Box.FillParent, new Label("", TextStyles.Name).AssignTo(out points.title)))
            .Hidden();
    }

    public string Text => tag.Text;

    protected override void OnCreated() => minWidth = Node.Width;

    /// <param name="hand">The hand; null hides the points.</param>
    public void Show(ReportedHand? hand)
    {
        ReportedHand? previousHand = shownHand;
        // Counting needs a visible tag and a previous hand that is not special. A previous hand of
        // null passes this test, but its text then fails to parse, so the new text appears at once
        // with a pop.
        bool canCountUp = Node.Active && previousHand is not { IsSpecial: true };
        shownHand = hand;
        if (hand == null)
        {
            Node.StopTweens("count"); // stops only the counting: the tag may be fading out
            tag.Hide();
        }
        else if (canCountUp
            && int.TryParse(previousHand?.PointsText, out int previousTotal)
            && int.TryParse(hand.PointsText, out int newTotal)
            && previousTotal != newTotal)
        {
            // From 18 to a bust at 24, the count stops at 21 under the old name, and ShowText then
            // writes 24 with the new name and colour. A text such as "5/15" does not parse and so
            // skips the count.
            Node.Animate("count", previousTotal, Math.Min(newTotal, ReportedHand.MaxPoints), CountUpSeconds,
                total => title.Text = FormatPoints(previousHand, $"{total:0}"))
                .With(Ease.Linear)
                .Then(() => ShowText(shownHand!, isNew: false)); // the hand can have changed again
        }
        else
        {
            ShowText(hand, isNew: !canCountUp);
        }
    }

    private void ShowText(ReportedHand hand, bool isNew)
    {
        tag.Show(hand.IsSpecial ? hand.Name : FormatPoints(hand, hand.PointsText), ColourOf(hand));
        Node.Width = Math.Max(minWidth, Node.Width);
        if (!isNew)
        {
            // A total of 21 or more, so also a bust, pops larger than a lower one.
            Node.Scale = new(hand.Total >= ReportedHand.MaxPoints ? 1.2f : 1.08f);
            Node.ScaleTo(1, 0.3).With(Ease.CubicOut);
        }
    }

    private static string FormatPoints(ReportedHand hand, string points) => $"{hand.Name} - {points} điểm";

    /// <summary>
    /// The order of the cases matters: five cards with exactly 21 points are cream, not gold.
    /// </summary>
    private static TagColour ColourOf(ReportedHand hand) => hand.Kind switch
    {
        HandKind.Bust => TagColour.Red,
        HandKind.TooLow => TagColour.Soft,
        HandKind.FiveCards => TagColour.Cream,
        _ when hand.IsSpecial || hand.Total == ReportedHand.MaxPoints => TagColour.Gold,
        _ => TagColour.Jade,
    };
}
