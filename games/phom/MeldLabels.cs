using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Helps beginners to see the melds in their hand: each meld gets a glow and the label "Phỏm".</summary>
internal sealed class MeldLabels : Component
{
    private const int MaxMelds = 3;
    private const float CentreY = 733;

    private readonly TextTag[] tags = new TextTag[MaxMelds];

    public static Node MakeNode()
    {
        MeldLabels labels = new();
        return new("melds in hand", FillParent,
        [
            labels,
            .. Enumerable.Range(0, MaxMelds).Select(i => new Node("meld" + i, OnCanvas(0, CentreY - 14, 92, 28),
                new TextTag { TextSize = 16 },
                new Node("title", FillParent, new Label("", TextStyles.Name)))
                .Hidden()
                .AssignTo(out labels.tags[i])),
        ]);
    }

    /// <param name="hand">The hand that contains the melds.</param>
    /// <param name="glow">The glow behind the cards.</param>
    /// <param name="melds">The card codes of each meld. An eaten card can lie on the table instead of in the hand.</param>
    public void Show(OwnHand hand, CardGlow glow, IReadOnlyList<int[]> melds)
    {
        glow.Show(hand.Cards.Where(card => melds.Any(meld => meld.Contains(card.Code))).Select(card => card.Node));
        for (int i = 0; i < MaxMelds; i++)
        {
            TextTag tag = tags[i];
            if (i < melds.Count && FindCentreX(hand, melds[i]) is { } centreX)
            {
                if (!tag.IsShown)
                {
                    tag.Show("Phỏm", TagColour.Jade);
                    tag.Node.X = centreX;
                }

                tag.Node.MoveXTo(centreX, AnimationSeconds.PlayCard);
            }
            else
            {
                tag.Hide();
            }
        }
    }

    // Returns the horizontal centre of a meld's cards in the hand, or null if they are not next to each other or one is selected.
    private static float? FindCentreX(OwnHand hand, int[] meld)
    {
        int[] indices = [.. hand.Cards.Index().Where(card => meld.Contains(card.Item.Code)).Select(card => card.Index)];
        if (indices.Length == 0 || indices[^1] - indices[0] >= indices.Length || indices.Any(i => hand.Cards[i].IsSelected))
        {
            return null;
        }

        float halfCardWidth = CardDeck.Standard.CardWidth / 2 * hand.Layout(0, hand.Cards.Count).Scale;
        float left = CentreXOf(indices[0]) - halfCardWidth;
        float right = indices[^1] + 1 < hand.Cards.Count
            ? CentreXOf(indices[^1] + 1) - halfCardWidth
            : CentreXOf(indices[^1]) + halfCardWidth;
        return (left + right) / 2;

        float CentreXOf(int index) => hand.Layout(index, hand.Cards.Count).Centre.X;
    }
}
