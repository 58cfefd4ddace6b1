using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The cards that players still held when the match was over, in place of their piles.</summary>
internal sealed class RevealedHands : Component
{
    private const float CardWidth = 80, RowCardSpacing = 30, ColumnCardSpacing = 46, ColumnSpacing = 86, SmallCardWidth = 68, SmallCardSpacing = 24.5f;
    private const int MaxColumnLength = 7, MaxFullSizeRowLength = 10, MaxCards = 60;

    /// <param name="hasWhiteWin">Whether it has won the match as it was dealt; none where that was won by playing.</param>
    public void Show(int seat, IReadOnlyList<int> cards, Func<int, CardPosition?> from, bool turnOver, bool? hasWhiteWin)
    {
        for (int i = 0; i < cards.Count && Node.Children.Count < MaxCards; i++)
        {
            if (from(i) is not { } start)
            {
                continue;
            }

            Node card = CardView.Make(cards[i], start);
            Node.Add(card);
            card.FlyTo(PositionOf(seat, i, cards.Count), AnimationSeconds.DealCard, i * AnimationSeconds.BetweenCards / 2);
            if (turnOver)
            {
                card.TurnFaceUp(i * AnimationSeconds.BetweenCards / 2);
            }

            CardView view = card.Get<CardView>();
            view.GlowTo(hasWhiteWin == true ? 1 : 0);
            view.ShadeTo(hasWhiteWin == false ? 1 : 0);
            if (seat is 1 or 3)
            {
                card.SendToBack(); // a column grows upwards, and each card lets the index of the next one be seen
            }
        }
    }

    // Places count from the upper left corner downwards. A long hand takes two columns, the second towards the middle; the
    // hand at the top ends before that one begins.
    private static CardPosition PositionOf(int seat, int index, int count)
    {
        int length = count > MaxColumnLength ? (count + 1) / 2 : count, column = index / length;
        float top = 356 - 56 + ((length - 1) / 2f - index % length) * ColumnCardSpacing;
        return seat switch
        {
            0 => CardPosition.InRow(index, count, 903, 850, 110, 65),
            1 => CardPosition.At(1392 - column * ColumnSpacing, top, CardWidth),
            2 when count > MaxFullSizeRowLength => CardPosition.At(938 + index * SmallCardSpacing, 108, SmallCardWidth),
            2 => CardPosition.At(938 + index * RowCardSpacing, 108, CardWidth),
            _ => CardPosition.At(234 + column * ColumnSpacing, top, CardWidth),
        };
    }

    public void Clear()
    {
        foreach (Node card in Node.Children)
        {
            card.FadeAndDestroy();
        }
    }
}
