using System.Numerics;
using Korval.CardTable;

namespace Korval.Games.XiTo;

/// <summary>The Xì Tố table: each player has one face-down card and four face-up cards.</summary>
internal sealed class XiToController() : BettingTable(new(XiToGame.Info) { CardWidths = [146, 97] })
{
    internal readonly TextTag[] handNameTags = new TextTag[XiToGame.Info.Seats]; // indexed by seat; assigned by XiToLook

    private readonly List<RevealedHand> newHands = [], shownHands = []; // in the order in which they arrived
    private Routine? revealRoutine;

    protected override bool HasAnte => true;
    protected override long MaxRaise => MaxLoss - HighestBet;

    protected override (Vector2 Position, float Scale) GetPrizePosition(int slot) =>
        (XiToLook.GetWonGoldPosition(Seating.SeatOfSlot(slot)), 0.7f);

    protected override CardPosition DeckPosition => XiToLook.DeckPosition;

    protected override CardLayout GetOwnHandLayout(bool isWatching) =>
        isWatching ? XiToLook.BottomHandLayoutForSpectators : XiToLook.OwnHandLayout;

    private TextTag HandNameTagOf(int slot) => handNameTags[Seating.SeatOfSlot(slot)];

    protected override void ListenToGameEvents()
    {
        base.ListenToGameEvents();
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
    }

    // ---- cards

    private void onMove(IncomingMessage message)
    {
        List<int> cards = message.ReadByteList();
        message.ReadShort(); // unused: the source of the cards, which is always the deck
        int slot = message.ReadByte();
        message.ReadShort(); // unused: the index of the card in the player's hand
        int potTotal = message.ReadInt();
        HideStatusTagsExceptFolded();
        updatePot(potTotal < 0 ? null : potTotal);
        foreach (int card in SeatOf(slot) == null ? [] : cards)
        {
            Queue.Add(() => DealCard(slot, card, "card_drop"));
        }
    }

    // Updates the name of the local player's hand, and marks the card that the other players cannot see.
    protected override void OnCardsAdded(int slot, double flySeconds)
    {
        if (slot != MySlot)
        {
            return;
        }

        CardRow hand = RowOf(slot);
        if (hand.Cards[0].Find("closed mark") == null)
        {
            Node mark = XiToLook.MakeHiddenCardMark().WithAlpha(0);
            hand.Cards[0].Add(mark);
            mark.FadeTo(1, 0.2).With(delay: 0.3);
        }

        Node newCard = hand.Cards[^1];
        string name = getChiByIds(hand.Codes);
        UntilDestroyed.After(flySeconds, () => // the name would reveal a card that is still face-down
        {
            if (hand.Cards.Contains(newCard) && handNameTags[0].Text != name)
            {
                handNameTags[0].Show(name, TagColour.Cream);
            }
        });
    }

    public static string getChiByIds(IReadOnlyCollection<int> cards) => XiToHand.GetName(cards);

    protected override void Fold(int slot)
    {
        RowOf(slot).Node.Find("closed mark")?.Destroy();
        HandNameTagOf(slot).Hide();
        base.Fold(slot);
    }

    protected override void ClearMatch()
    {
        base.ClearMatch();
        revealRoutine?.Stop();
        newHands.Clear();
        shownHands.Clear();
        foreach (TextTag tag in handNameTags)
        {
            tag.Hide();
        }
    }

    // ---- showdown

    private sealed record RevealedHand(int Slot, IReadOnlyList<int> Cards, string Name);

    private void onShowPlayerCard(IncomingMessage message)
    {
        const double CollectSeconds = 0.05;
        newHands.Add(new(message.ReadByte(), message.ReadByteList(), message.ReadString()));
        if (newHands.Count == 1)
        {
            updatePot();
            Queue.Add(() => Queue.Delay(CollectSeconds)); // waits for the other hands, which arrive in separate messages
            Queue.Add(ShowNewHands);
        }
    }

    // Reveals the hands one after another around the table. The local player's hand comes last.
    private void ShowNewHands()
    {
        const double IntervalSeconds = 0.25, ReadingSeconds = 0.6;
        RevealedHand[] hands =
        [
            .. newHands.Where(hand => TakesPartInMatch(hand.Slot))
                .OrderBy(hand => (Seating.SeatOfSlot(hand.Slot) + Seating.Count - 1) % Seating.Count),
        ];
        shownHands.RemoveAll(shown => newHands.Exists(hand => hand.Slot == shown.Slot)); // those hands were not complete yet
        shownHands.AddRange(newHands);
        newHands.Clear();
        revealRoutine = UntilDestroyed.Run(RevealHands());
        Queue.Delay(hands.Length * IntervalSeconds + ReadingSeconds);

        IEnumerator<Wait> RevealHands()
        {
            foreach (RevealedHand hand in hands)
            {
                PlaySound("card_start", SoundChannel.Interface);
                RowOf(hand.Slot).Reveal(hand.Cards, raisesRevealedCard: true);
                if (hand.Name.Length > 0)
                {
                    HandNameTagOf(hand.Slot).Show(hand.Name, TagColour.Soft);
                }

                yield return IntervalSeconds;
            }
        }
    }

    protected override void OnWinnersKnown(IReadOnlyList<int> slots)
    {
        RevealedHand[] winners = [.. slots.SelectMany(slot => shownHands.Where(hand => hand.Slot == slot))];
        if (winners.Length == 0)
        {
            base.OnWinnersKnown(slots); // no hands are shown because all other players have folded
            return;
        }

        showdown.ShowSpotlight(853, 800, clearRadius: 160, darkRadius: 900, darkness: 0.68f);
        showdown.ShowRays(0.08f);
        ShadeAllCards();
        ShowBestHand(winners[0].Slot, winners[0].Name, XiToHand.FindCombinationCards(winners[0].Cards), RowOf(winners[0].Slot));
        foreach (RevealedHand otherWinner in winners.Skip(1))
        {
            RowOf(otherWinner.Slot).Highlight(XiToHand.FindCombinationCards(otherWinner.Cards), intervalSeconds: 0.25);
        }

        foreach (RevealedHand winner in winners.Where(static winner => winner.Name.Length > 0))
        {
            HandNameTagOf(winner.Slot).Show(winner.Name, TagColour.Gold);
        }
    }
}
