using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Finds the melds in the player's hand. Their cards lie next to each other and get a glow and the label "Phỏm".</summary>
internal sealed class HandMelds(OwnHand hand) : Component
{
    private const int MaxMelds = 3;
    private const float CentreY = 733;
    private readonly TextTag[] tags = new TextTag[MaxMelds];
    private CardGlow glow = null!;

    // Discards of other players that the player has taken ("eaten") and whose melds are still in the hand. They are stored separately,
    // because an eaten card can also fit a meld that is already on the table.
    private readonly HashSet<int> eatenCards = [];

    /// <summary>Creates the hand and everything that marks its melds.</summary>
    public Node MakeNode()
    {
        IEnumerable<Node> tagNodes = Enumerable.Range(0, MaxMelds).Select(i => new Node("meld" + i, OnCanvas(0, CentreY - 14, 92, 28),
            new TextTag { TextSize = 16 },
            new Node("title", FillParent, new Label("", TextStyles.Name)))
            .Hidden()
            .AssignTo(out tags[i]));
        return new("own hand", FillParent, this,
            CardGlow.MakeNode("meld light", CardGlow.JadePicture).AssignTo(out glow),
            new Node("hand", FillParent, hand),
            Ui.Group("melds in hand", FillParent, [.. tagNodes]));
    }

    // ---- finding melds

    public int[] Codes => [.. hand.Cards.Select(static card => card.Code)];

    /// <summary>Returns the cards of each meld. An eaten card lies on the table instead of in the hand.</summary>
    public int[][] Find() => Melds.FindBest([.. Codes, .. eatenCards], eatenCards);

    /// <summary>Returns the cards in the hand that form a meld with a discard; none if the player cannot eat the discard.</summary>
    public int[] FindCardsMatching(int discard)
    {
        int[][] melds = Melds.FindBest([.. Codes, .. eatenCards, discard], [.. eatenCards, discard]);
        int[] meld = melds.FirstOrDefault(meld => meld.Contains(discard)) ?? [];
        return [.. Codes.Where(meld.Contains)];
    }

    public void AddEatenCards(IEnumerable<int> cards) => eatenCards.UnionWith(cards);

    /// <summary>Called when the player lays down melds. Eaten cards in them are no longer needed for the hand.</summary>
    public void OnMeldsLaid(IEnumerable<int> cards) => eatenCards.ExceptWith(cards);

    public void Clear()
    {
        eatenCards.Clear();
        hand.Clear();
    }

    // ---- showing melds

    /// <summary>Moves the cards of each meld next to each other. The other cards stay in the player's own order.</summary>
    public void Group()
    {
        if (!hand.IsDragging)
        {
            int[][] melds = Find();
            int[] codes = Codes;
            int[] groupedCodes =
            [
                .. codes.SelectMany(card => melds.FirstOrDefault(meld => meld.Contains(card)) ?? [card])
                    .Where(codes.Contains)
                    .Distinct(),
            ];
            if (!groupedCodes.SequenceEqual(codes))
            {
                hand.SetOrder(groupedCodes);
            }
        }

        Mark();
    }

    /// <summary>Marks the melds after the cards or their selection have changed.</summary>
    public void Mark()
    {
        int[][] melds = Find();
        glow.Show(hand.Cards.Where(card => melds.Any(meld => meld.Contains(card.Code))).Select(static card => card.Node));
        for (int i = 0; i < MaxMelds; i++)
        {
            TextTag tag = tags[i];
            if (i < melds.Length && FindCentreX(melds[i]) is { } centreX)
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
    private float? FindCentreX(int[] meld)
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
