using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Shows a beginner what he has: a light behind each meld of his hand, and the word over it.</summary>
internal sealed class MeldMarks : Component
{
    private const int Most = 3;
    private const float Height = 733;

    private readonly Tag[] tags = new Tag[Most];

    public static Node Make()
    {
        MeldMarks marks = new();
        return new("melds in hand", All, [marks, .. Enumerable.Range(0, Most).Select(i =>
            new Node("meld" + i, On(0, Height - 14, 92, 28), new Tag { TextSize = 16 }, new Node("title", All, new Label("", Texts.Name))).Hidden().As(out marks.tags[i]))]);
    }

    /// <param name="hand">The cards among which they stand.</param>
    /// <param name="light">The light behind them.</param>
    /// <param name="melds">By their codes. An eaten card of one may lie on the table.</param>
    public void Show(OwnHand hand, CardLight light, IReadOnlyList<int[]> melds)
    {
        light.Show(hand.Cards.Where(card => melds.Any(meld => meld.Contains(card.Code))).Select(card => card.Node));
        for (int i = 0; i < Most; i++)
        {
            Tag tag = tags[i];
            if (i < melds.Count && Middle(hand, melds[i]) is { } middle)
            {
                if (!tag.IsShown)
                {
                    tag.Show("Phỏm", TagColour.Jade);
                    tag.Node.X = middle;
                }

                tag.Node.MoveXTo(middle, Motion.PlayCard);
            }
            else
            {
                tag.Hide();
            }
        }
    }

    // Of what is seen of the meld; none while it is torn apart or chosen.
    private static float? Middle(OwnHand hand, int[] meld)
    {
        int[] at = [.. hand.Cards.Index().Where(card => meld.Contains(card.Item.Code)).Select(card => card.Index)];
        if (at.Length == 0 || at[^1] - at[0] >= at.Length || at.Any(i => hand.Cards[i].Chosen))
        {
            return null;
        }

        float half = CardDeck.Playing.Width / 2 * hand.Places(0, hand.Cards.Count).Scale;
        float left = MiddleOf(at[0]) - half, right = at[^1] + 1 < hand.Cards.Count ? MiddleOf(at[^1] + 1) - half : MiddleOf(at[^1]) + half;
        return (left + right) / 2;

        float MiddleOf(int card) => hand.Places(card, hand.Cards.Count).Middle.X;
    }
}
