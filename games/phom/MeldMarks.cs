using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Shows a beginner what he has: a light behind each meld of his hand, and the word over it.</summary>
internal sealed class MeldMarks : Component
{
    private const int MaxMelds = 3;
    private const float CentreY = 733;

    private readonly TextTag[] tags = new TextTag[MaxMelds];

    public static Node Make()
    {
        MeldMarks marks = new();
        return new("melds in hand", FillParent, [marks, .. Enumerable.Range(0, MaxMelds).Select(i =>
            new Node("meld" + i, On(0, CentreY - 14, 92, 28), new TextTag { TextSize = 16 }, new Node("title", FillParent, new Label("", TextStyles.Name))).Hidden().AssignTo(out marks.tags[i]))]);
    }

    /// <param name="hand">The cards among which they stand.</param>
    /// <param name="light">The light behind them.</param>
    /// <param name="melds">By their codes. An eaten card of one may lie on the table.</param>
    public void Show(OwnHand hand, CardGlow light, IReadOnlyList<int[]> melds)
    {
        light.Show(hand.Cards.Where(card => melds.Any(meld => meld.Contains(card.Code))).Select(card => card.Node));
        for (int i = 0; i < MaxMelds; i++)
        {
            TextTag tag = tags[i];
            if (i < melds.Count && FindCentre(hand, melds[i]) is { } middle)
            {
                if (!tag.IsShown)
                {
                    tag.Show("Phỏm", TagColour.Jade);
                    tag.Node.X = middle;
                }

                tag.Node.MoveXTo(middle, AnimationSeconds.PlayCard);
            }
            else
            {
                tag.Hide();
            }
        }
    }

    // Of what is seen of the meld; none while it is torn apart or chosen.
    private static float? FindCentre(OwnHand hand, int[] meld)
    {
        int[] at = [.. hand.Cards.Index().Where(card => meld.Contains(card.Item.Code)).Select(card => card.Index)];
        if (at.Length == 0 || at[^1] - at[0] >= at.Length || at.Any(i => hand.Cards[i].IsSelected))
        {
            return null;
        }

        float half = CardDeck.Standard.CardWidth / 2 * hand.Layout(0, hand.Cards.Count).Scale;
        float left = CentreOf(at[0]) - half, right = at[^1] + 1 < hand.Cards.Count ? CentreOf(at[^1] + 1) - half : CentreOf(at[^1]) + half;
        return (left + right) / 2;

        float CentreOf(int card) => hand.Layout(card, hand.Cards.Count).Centre.X;
    }
}
