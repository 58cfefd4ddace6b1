using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The cards that players still held when the match was over, in place of their piles.</summary>
internal sealed class RevealedHands : Component
{
    private const float Width = 80, RowStep = 30, ColumnStep = 46, NextColumn = 86, SmallWidth = 68, SmallStep = 24.5f;
    private const int LongestColumn = 7, LongestRow = 10, Most = 60;

    /// <param name="wins">Whether it has won the match as it was dealt; none where that was won by playing.</param>
    public void Show(int seat, IReadOnlyList<int> cards, Func<int, CardPlace?> from, bool turnOver, bool? wins)
    {
        for (int i = 0; i < cards.Count && Node.Children.Count < Most; i++)
        {
            if (from(i) is not { } start)
            {
                continue;
            }

            Node card = CardView.Make(cards[i], start);
            Node.Add(card);
            card.FlyTo(PlaceOf(seat, i, cards.Count), Motion.DealCard, i * Motion.NextCard / 2);
            if (turnOver)
            {
                card.TurnOver(i * Motion.NextCard / 2);
            }

            CardView view = card.Get<CardView>();
            view.GlowTo(wins == true ? 1 : 0);
            view.ShadeTo(wins == false ? 1 : 0);
            if (seat is 1 or 3)
            {
                card.ToBack(); // a column grows upwards, and each card lets the index of the next one be seen
            }
        }
    }

    // Places count from the upper left corner downwards. A long hand takes two columns, the second towards the middle; the
    // hand at the top ends before that one begins.
    private static CardPlace PlaceOf(int seat, int index, int count)
    {
        int length = count > LongestColumn ? (count + 1) / 2 : count, column = index / length;
        float top = 356 - 56 + ((length - 1) / 2f - index % length) * ColumnStep;
        return seat switch
        {
            0 => CardPlace.InRow(index, count, 903, 850, 110, 65),
            1 => CardPlace.At(1392 - column * NextColumn, top, Width),
            2 when count > LongestRow => CardPlace.At(938 + index * SmallStep, 108, SmallWidth),
            2 => CardPlace.At(938 + index * RowStep, 108, Width),
            _ => CardPlace.At(234 + column * NextColumn, top, Width),
        };
    }

    public void Clear()
    {
        foreach (Node card in Node.Children)
        {
            card.Dissolve();
        }
    }
}
