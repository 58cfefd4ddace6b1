using Korval.CardTable;
using static Korval.Engine.Box;

namespace Korval.Games.Phom;

/// <summary>Reveals the hands at the end of a match and shows how many points each player has left.</summary>
/// <param name="takesPartInMatch">Returns whether the player with this seat number takes part in the match.</param>
internal sealed class HandReveal(TableCards cards, OwnHand hand, Func<int, bool> takesPartInMatch) : Component
{
    private readonly HashSet<int> revealedSlots = []; // whose cards have arrived; the table may show them later
    private readonly FullHandEffect fullHandEffect = new();
    private TextTag ownPointsTag = null!;

    /// <summary>Returns the text for the points of the remaining cards; empty if the points do not count.</summary>
    public required Func<IReadOnlyCollection<int>, string> FormatPoints { get; init; }

    public bool HasBegun => revealedSlots.Count > 0;

    /// <summary>Whether a player has won with a full hand ("Ù").</summary>
    public bool HasFullHandWinner { get; private set; }

    public Node[] MakeTableNodes() => fullHandEffect.MakeTableNodes();

    public Node[] MakeNodes() =>
    [
        new Node("own points", InParent(0, 0, 100, 48), this,
            new TextTag { TextSize = 24 },
            new Node("title", FillParent, new Label("", TextStyles.Name)))
            .Hidden()
            .AssignTo(out ownPointsTag),
        fullHandEffect.MakeNode(),
    ];

    /// <summary>Called when a player has won with a full hand. Its cards and the results arrive later.</summary>
    public void OnFullHandAnnounced() => HasFullHandWinner = true;

    public void OnCardsReceived(int slot) => revealedSlots.Add(slot);

    public bool HasCardsOf(int slot) => revealedSlots.Contains(slot);

    // ---- hands and points

    public void Reveal(int slot, IReadOnlyList<int> codes)
    {
        cards.MakeRoomForRevealedHands();
        if (cards.IsOwn(slot))
        {
            hand.ClearSelection(); // the player's own cards are visible already
        }
        else if (takesPartInMatch(slot))
        {
            cards.Of(slot)!.RevealHand(codes);
        }

        if (takesPartInMatch(slot) && !HasFullHandWinner)
        {
            ShowPoints(slot, isWinner: false);
        }
    }

    public void ShowResults(IEnumerable<MatchResult> results)
    {
        foreach (MatchResult result in results.Where(result => takesPartInMatch(result.Slot)))
        {
            Grade grade = (Grade)result.Grade;
            bool isWinner = grade is Grade.First or Grade.FullHand;
            PlayerCards player = cards.Of(result.Slot)!;
            player.GreyOutDiscards();
            if (grade != Grade.FullHand) // the points of a full hand do not count
            {
                ShowPoints(result.Slot, isWinner);
            }

            if (isWinner)
            {
                player.HighlightCards(cards.IsOwn(result.Slot) ? hand.Cards.Select(static card => card.Node) : []);
            }
        }
    }

    private void ShowPoints(int slot, bool isWinner)
    {
        bool isOwn = cards.IsOwn(slot);
        if (isOwn && hand.Cards.Count > 0)
        {
            ShowOwnPoints(isWinner);
        }
        else if (isOwn || HasCardsOf(slot)) // other players' cards are unknown until they are revealed
        {
            PlayerCards player = cards.Of(slot)!;
            player.ShowPoints(FormatPoints(player.RevealedHand.Codes), isWinner);
        }
    }

    private void ShowOwnPoints(bool isWinner)
    {
        const float OffsetX = 152, CentreY = 842; // OffsetX is measured from the centre of the last card
        if (FormatPoints([.. hand.Cards.Select(static card => card.Code)]) is { Length: > 0 } points)
        {
            ownPointsTag.Show(points, isWinner ? TagColour.Gold : TagColour.Soft);
            CardPosition lastCardPosition = hand.Layout(hand.Cards.Count - 1, hand.Cards.Count);
            ownPointsTag.Node.CanvasPosition = new(lastCardPosition.Centre.X + OffsetX, Host.CanvasHeight - CentreY);
        }
    }

    // ---- full hand

    /// <summary>Shows the effect for a full hand and hides all other cards meanwhile.</summary>
    public void ShowFullHand(int slot, Seat seat, Action onEnded)
    {
        bool isOwn = cards.IsOwn(slot);
        PlayerCards player = cards.Of(slot)!;
        IEnumerable<int> handCards = isOwn ? hand.Cards.Select(static card => card.Code) : player.RevealedHand.Codes;
        int[] codes = [.. player.LaidMelds.Codes.Concat(handCards).Distinct()];
        int[][] melds = Melds.FindBest(codes);
        int[] unmeldedCards = [.. codes.Except(melds.SelectMany(static meld => meld))];
        melds = unmeldedCards.Length > 0 ? [.. melds, unmeldedCards] : melds;

        Dictionary<int, CardPosition> startPositions = codes.ToDictionary(card => card, card =>
            player.LaidMelds.RemoveCard(card)
                ?? (isOwn ? hand.RemoveCards([card])[0] : null)
                ?? player.Pile.FrontCardPosition);
        player.RevealedHand.Clear(immediately: true);
        cards.FadeTo(0);
        fullHandEffect.Show(melds, card => startPositions[card], turnsFaceUp: !isOwn, seat, getEndPosition =>
        {
            int[] sortedCards = [.. melds.SelectMany(static meld => meld)];
            player.LaidMelds.Add(sortedCards, i => getEndPosition(sortedCards[i]));
            cards.FadeTo(1);
            player.Node.Alpha = 1; // the melds are visible all the time
            player.Discards.Node.FadeIn();
            onEnded();
        });
    }

    public void Clear()
    {
        revealedSlots.Clear();
        HasFullHandWinner = false;
        fullHandEffect.Clear();
        ownPointsTag.Hide();
    }
}
