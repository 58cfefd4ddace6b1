using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.Poker;

/// <summary>The Poker table: each player has two cards, and the five cards on the board belong to all players.</summary>
internal sealed class PokerController() : BettingTable(new(PokerGame.Info)
{
    CardWidths = [146, 120, 74],
    CanWatchWithoutGold = true,
    RoomPicture = "places/table-round",
})
{
    private static readonly string[] badgePictures = ["badges/dealer", "badges/small-blind", "badges/big-blind"];

    // Assigned by PokerLook.
    internal CardRow board = null!;
    internal LastCardEffect lastCardEffect = null!;
    internal TextTag ownHandNameTag = null!;
    internal readonly Picture[] badges = new Picture[PokerGame.Info.Seats]; // of the dealer and the blinds, indexed by seat

    private RevealedHand[] revealedHands = []; // the best hand first

    protected override CardPosition DeckPosition => PokerLook.DeckPosition;

    protected override CardLayout GetOwnHandLayout(bool isWatching) =>
        isWatching ? PokerLook.BottomHandLayoutForSpectators : PokerLook.GetOwnCardPosition;

    protected override Vector2 OwnPrizePosition => PokerLook.GetWonGoldPosition(0);

    protected override (Vector2 Position, float Scale) GetPrizePosition(int slot) =>
        (PokerLook.GetWonGoldPosition(Seating.SeatOfSlot(slot)), 0.7f);

    protected override bool HasBoard => true;

    protected override long MaxRaise => RaiseUnit * (Table.MaxBetMultiplier == 0 ? 10 : Table.MaxBetMultiplier);

    protected override long DefaultRaise => LastRaise;

    protected override void ListenToGameEvents()
    {
        base.ListenToGameEvents();
        this.Listen("DEAL", onDeal);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
    }

    // ---- state of a match

    protected override Action ReadGameData(IncomingMessage message, IReadOnlyList<PlayerMatchData> players)
    {
        int[] badgeSlots = [message.ReadByte(), message.ReadByte(), message.ReadByte()];
        return () =>
        {
            IEnumerable<CardGroup> boardGroups = players
                .Where(static player => player.Slot < 0)
                .SelectMany(static player => player.CardGroups);
            board.PlaceCards([.. boardGroups.SelectMany(static group => group.Cards ?? [])]);
            for (int mark = 0; mark < badgeSlots.Length; mark++)
            {
                showSeatMark(badgeSlots[mark], mark);
            }
        };
    }

    /// <summary>Shows the badge of the dealer or of a blind at a seat. A seat with several badges shows the last one.</summary>
    /// <param name="mark">0 for the dealer, 1 for the small blind, 2 for the big blind.</param>
    private void showSeatMark(int slot, int mark)
    {
        if (SeatOf(slot) != null)
        {
            Picture badge = badges[Seating.SeatOfSlot(slot)];
            badge.Name = badgePictures[mark];
            badge.Node.Active = true;
        }
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        board.Clear();
        lastCardEffect.Stop();
        board.Node.X = 0;
        revealedHands = [];
        ownHandNameTag.Hide();
        foreach (Picture badge in badges)
        {
            badge.Node.Active = false;
        }
    }

    protected override void OnPlayerLeft(int slot)
    {
        base.OnPlayerLeft(slot);
        badges[Seating.SeatOfSlot(slot)].Node.Active = false; // a new player in this seat is neither the dealer nor a blind
        if (slot == MySlot)
        {
            // If the player only changes seats, the server reports the new seat within this time.
            const double SeatChangeSeconds = 0.1;
            UntilDestroyed.After(SeatChangeSeconds, () =>
            {
                if (Seating.IsWatching)
                {
                    Exit.LeaveAfterLosingSeat();
                }
            });
        }
    }

    // ---- board cards

    private void onDeal(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadInt(); // unused: the pot, which the client calculates from the bets
        HideStatusTagsExceptFolded();
        updatePot();
        Queue.Add(() =>
        {
            if (board.Count + cards.Count == 5 && cards.Count == 1 && IsBettingOver)
            {
                ShowLastCard(cards[0]);
            }
            else
            {
                RevealBoardCards(cards);
            }
        });
    }

    // Adds cards face down and turns them over one by one. Before the fifth card, there is a short pause for suspense.
    private void RevealBoardCards(IReadOnlyList<int> cards)
    {
        const double LandSeconds = 0.4, IntervalSeconds = 0.22, SuspenseSeconds = 0.45;
        board.Add(cards, static _ => PokerLook.DeckPosition, flySeconds: 0.35);
        PlaySound("card_start", SoundChannel.Interface);
        double secondsToFirstFlip = LandSeconds + (board.Count == 5 ? SuspenseSeconds : 0);
        for (int i = 0; i < cards.Count; i++)
        {
            Node card = board.Node.Children[^(cards.Count - i)];
            double flipDelay = secondsToFirstFlip + i * IntervalSeconds;
            card.TurnFaceUp(flipDelay);
            card.Animate("sound", 0, 1, flipDelay, static _ => { }).Then(() => PlaySound("card_drop", SoundChannel.Interface));
        }

        Queue.Delay(secondsToFirstFlip + cards.Count * IntervalSeconds);
    }

    private void ShowLastCard(int code)
    {
        HighlightSeats(ActiveSlots);
        showdown.ShowSpotlight(1118, 434, clearRadius: 130, darkRadius: 440, darkness: 0.66f);
        board.Node.MoveXTo(-40, 0.25).With(Ease.CubicOut);
        Queue.Delay(LastCardEffect.TotalSeconds);
        lastCardEffect.Show(code, onFinished: cardPosition =>
        {
            board.Node.MoveXTo(0, 0.25).With(Ease.CubicOut);
            board.Add(code, cardPosition);
            showdown.HideSpotlight();
            HighlightSeats();
        });
    }

    // ---- showdown

    private sealed record RevealedHand(int Slot, IReadOnlyList<int> Cards, IReadOnlyList<int> BestCards, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        int bestHandSlot = message.ReadByte();
        string bestName = message.ReadString();
        List<RevealedHand> hands = message.ReadList(static row =>
            new RevealedHand(row.ReadByte(), row.ReadByteList(), row.ReadByteList(), row.ReadString()));
        updatePot();
        Queue.Add(() => ShowHands([.. hands.Where(hand => TakesPartInMatch(hand.Slot))], bestHandSlot));
        Queue.Add(() =>
        {
            if (hands.Find(hand => hand.Slot == bestHandSlot) is { } best && TakesPartInMatch(bestHandSlot))
            {
                Host.Log.Debug($"The best hand: {Cards.FormatNames(best.BestCards)}.");
                ShowBestHand(bestHandSlot, bestName, best.BestCards, board, RowOf(bestHandSlot));
            }
        });
    }

    private void ShowHands(RevealedHand[] hands, int bestHandSlot)
    {
        const double RevealSeconds = 0.3;
        revealedHands = [.. hands.OrderByDescending(hand => hand.Slot == bestHandSlot)];
        PlaySound("card_drop", SoundChannel.Interface);
        showdown.ShowSpotlight(853, 680, clearRadius: 60, darkRadius: 860, darkness: 0.74f);
        showdown.ShowRays(0.18f);
        HighlightSeats([bestHandSlot]);
        foreach (RevealedHand hand in hands)
        {
            RowOf(hand.Slot).Reveal(hand.Cards);
            if (hand.Slot != bestHandSlot)
            {
                RowOf(hand.Slot).RemoveHighlight(shadesCards: true);
            }

            if (hand.Slot == MySlot && hand.Name.Length > 0)
            {
                ownHandNameTag.Show(hand.Name, hand.Slot == bestHandSlot ? TagColour.Gold : TagColour.Soft);
            }
        }

        Queue.Delay(RevealSeconds);
    }

    // Players with equal hands share the pot, so the cards of all winners are highlighted.
    protected override void OnWinnersKnown(IReadOnlyList<int> slots)
    {
        if (revealedHands.Length == 0)
        {
            base.OnWinnersKnown(slots); // no hands are shown because all other players have folded
            return;
        }

        HighlightSeats(slots);
        showdown.ShrinkRibbon();
        foreach (RevealedHand hand in revealedHands.Where(hand => slots.Contains(hand.Slot)).Skip(1))
        {
            RowOf(hand.Slot).Highlight(hand.BestCards);
        }
    }
}
