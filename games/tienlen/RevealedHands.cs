using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The cards that players still hold when the match ends, shown face up at their seats.</summary>
internal sealed class RevealedHands : Component
{
    private const float CardWidth = 80, RowCardSpacing = 30, ColumnCardSpacing = 46, ColumnSpacing = 86;
    private const float SmallCardWidth = 68, SmallCardSpacing = 24.5f;
    private const int MaxCardsPerColumn = 7, MaxFullSizeCardsPerRow = 10, MaxCards = 60;

    /// <param name="hasWhiteWin">Whether this hand won as soon as it was dealt; null if the match did not end that way.</param>
    public void Show(int seat, IReadOnlyList<int> cards, Func<int, CardPosition?> getStartPosition, bool turnsFaceUp, bool? hasWhiteWin)
    {
        for (int i = 0; i < cards.Count && Node.Children.Count < MaxCards; i++)
        {
            if (getStartPosition(i) is not { } startPosition)
            {
                continue;
            }

            Node card = CardView.MakeNode(cards[i], startPosition);
            Node.Add(card);
            card.FlyTo(PositionOf(seat, i, cards.Count), AnimationSeconds.DealCard, i * AnimationSeconds.DealInterval / 2);
            if (turnsFaceUp)
            {
                card.TurnFaceUp(i * AnimationSeconds.DealInterval / 2);
            }

            CardView view = card.Get<CardView>();
            view.GlowTo(hasWhiteWin == true ? 1 : 0);
            view.ShadeTo(hasWhiteWin == false ? 1 : 0);
            if (seat is 1 or 3)
            {
                card.SendToBack(); // each card lies behind the one below it, so that the rank in its top corner stays visible
            }
        }
    }

    // A long hand at a side seat is split into two columns. A long hand at the top seat has smaller cards, so that it does not
    // reach the column on its right.
    private static CardPosition PositionOf(int seat, int cardIndex, int cardCount)
    {
        int columnLength = cardCount > MaxCardsPerColumn ? (cardCount + 1) / 2 : cardCount;
        int column = cardIndex / columnLength;
        float top = 356 - 56 + ((columnLength - 1) / 2f - cardIndex % columnLength) * ColumnCardSpacing;
        return seat switch
        {
            0 => CardPosition.InRow(cardIndex, cardCount, 903, 850, 110, 65),
            1 => CardPosition.At(1392 - column * ColumnSpacing, top, CardWidth),
            2 when cardCount > MaxFullSizeCardsPerRow => CardPosition.At(938 + cardIndex * SmallCardSpacing, 108, SmallCardWidth),
            2 => CardPosition.At(938 + cardIndex * RowCardSpacing, 108, CardWidth),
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
