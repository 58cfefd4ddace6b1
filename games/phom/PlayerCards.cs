using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>The positions of a seat's cards.</summary>
/// <param name="PileCorner">The top left corner of the pile that is shown while the hand is hidden.</param>
internal sealed record PlayerCardsLayout((float X, float Y) PileCorner, CardLayout Melds, CardLayout Discards, CardLayout RevealedHand)
{
    public bool AddsDiscardsOnLeft { get; init; }

    /// <summary>Where the discards lie when the hands are revealed; by default they stay.</summary>
    public CardLayout DiscardsBesideRevealedHands { get => field ?? Discards; init; }
}

/// <summary>All cards of a seat: the pile for the hidden hand, the melds, the discards, and the hand when it is revealed.</summary>
internal sealed class PlayerCards(PlayerCardsLayout layout) : Component
{
    private CardGlow winnerGlow = null!;
    private TextTag pointsTag = null!;

    public required HandPile Pile { get; init; }
    public required CardRow LaidMelds { get; init; }
    public required CardRow Discards { get; init; }
    public required CardRow RevealedHand { get; init; }

    public static Node MakeNode(int seat, PlayerCardsLayout layout)
    {
        PlayerCards player = new(layout)
        {
            Pile = new() { TopLeft = layout.PileCorner, ShowsCount = false, DeckPosition = PhomLook.DeckPosition },
            LaidMelds = new() { Layout = layout.Melds },
            Discards = new() { Layout = layout.Discards, IsFirstCardInFront = layout.AddsDiscardsOnLeft },
            RevealedHand = new() { Layout = layout.RevealedHand },
        };
        return new("player" + seat, FillParent, player,
            CardGlow.MakeNode("winner", CardGlow.GoldPicture).AssignTo(out player.winnerGlow),
            CardRow.MakeNode("discards", player.Discards),
            CardRow.MakeNode("melds", player.LaidMelds),
            HandPile.MakeNode(seat, player.Pile),
            CardRow.MakeNode("shown", player.RevealedHand),
            new Node("points", InParent(0, 0, 100, 34),
                new TextTag { TextSize = 17 },
                new Node("title", FillParent, new Label("", TextStyles.Name)))
                .Hidden()
                .AssignTo(out player.pointsTag));
    }

    /// <summary>Adds a card to the meld that it fits. The card can come from the hand of another player.</summary>
    public void AddToMeld(int card, CardPosition startPosition)
    {
        int index = Melds.FindInsertIndex(card, LaidMelds.Codes);
        LaidMelds.Insert(index < 0 ? LaidMelds.Count : index, card, startPosition);
    }

    /// <summary>Called when a hand is revealed. The hand of the player at the top needs the centre of the table.</summary>
    public void MoveDiscardsAside() => Discards.ChangeLayout(layout.DiscardsBesideRevealedHands);

    /// <summary>Replaces the pile with the cards that remain in the hand at the end of the match.</summary>
    public void RevealHand(IReadOnlyList<int> cards)
    {
        CardPosition pilePosition = Pile.FrontCardPosition;
        Pile.Count = 0;
        RevealedHand.Clear(immediately: true);
        RevealedHand.Add(cards, _ => pilePosition, turnsFaceUp: true);
    }

    /// <summary>Shows the points below the revealed hand, or below the melds if no card remains.</summary>
    public void ShowPoints(string text, bool isWinner)
    {
        const float Spacing = 19;
        if (text.Length == 0)
        {
            return;
        }

        CardRow row = RevealedHand.Count > 0 ? RevealedHand : LaidMelds;
        int count = Math.Max(1, row.Count);
        CardPosition first = row.Layout(0, count);
        CardPosition last = row.Layout(count - 1, count);
        pointsTag.Show(text, isWinner ? TagColour.Gold : TagColour.Soft);
        pointsTag.Node.CanvasPosition = new((first.Centre.X + last.Centre.X) / 2, last.Centre.Y - 70 * last.Scale - Spacing);
    }

    /// <summary>Greys out the discards when the match is over.</summary>
    public void GreyOutDiscards() => Discards.RemoveHighlight(shadesCards: true);

    /// <summary>Lights up the melds and the remaining cards of the winner.</summary>
    /// <param name="ownHandCards">The cards in the player's own hand; empty for other players.</param>
    public void HighlightCards(IEnumerable<Node> ownHandCards) => winnerGlow.Show([.. LaidMelds.Cards, .. RevealedHand.Cards, .. ownHandCards]);

    public void Clear()
    {
        Pile.Count = 0;
        LaidMelds.Clear();
        Discards.Clear();
        Discards.Layout = layout.Discards;
        RevealedHand.Clear();
        pointsTag.Hide();
        winnerGlow.Show([]);
    }
}
