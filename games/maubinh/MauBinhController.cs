using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>How far the player is with his hand.</summary>
internal enum ArrangeStep { None, Arranging, Arranged, Sent }

/// <summary>The Mậu Binh table: all arrange their cards at the same time, then the hands are compared row by row.</summary>
internal sealed partial class MauBinhController : TableController, ICardTable
{
    private readonly Dictionary<int, int[]> shownCardsBySlot = [];
    private IReadOnlyList<CardGroup> receivedBoard = [];
    private bool hasUnseenHand; // he came too late to arrange it

    // Its parts, filled in by the look: they lie at different depths. Hands and tags by seats, names by rows.
    internal readonly SeatHand[] hands = new SeatHand[MauBinhGame.Info.Seats];
    internal readonly HandTags[] tags = new HandTags[MauBinhGame.Info.Seats];
    internal readonly BandLabel[] bandLabels = new BandLabel[HandBands.Count];
    internal readonly SweepEffect sweepEffect;
    internal OwnHand hand = null!;
    internal FoulMark foulMark = null!;
    internal SpecialHandEffect specialHandEffect = null!;
    internal Node roundRibbon = null!;
    internal Label roundName = null!;
    internal Button send = null!;

    public MauBinhController() : base(new(MauBinhGame.Info) { CardWidths = [76, 114, 137], PlaysGongOnMatchStart = true, WinSound = "win" }) => sweepEffect = new(this);

    // Cards that lie open are still the player's, wherever a special hand has taken them.
    protected override bool HoldsCards => TakesPartInMatch(MySlot) && (hand.Cards.Count > 0 || hasUnseenHand || shownCardsBySlot.ContainsKey(MySlot));

    protected override bool IsDealtIn => hand.Cards.Count > 0;

    float ICardTable.HintTop => 482; // between the others' hands and the own one

    protected override string OtherPlayerCardMode => MySlot == OwnerSlot && !Seating.IsWatching ? "kick" : "";

    protected override void ListenToGameEvents()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("DROP", onDrop);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = OnHandChanged;
    }

    // ---- the cards of all, at a match's start or in its middle

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool immediately)
    {
        IReadOnlyList<CardGroup> board = receivedBoard = CardGroup.ReadBoard(message, playing);
        (int[] order, ArrangeStep step) = (OwnCards, Step);
        return () =>
        {
            LayOutBoard(AddHiddenHands(board, HandBands.Cards), immediately, order);
            if (immediately && order.Length > 0 && OwnCards.SequenceEqual(order))
            {
                Queue.Add(() => RestoreArrangeStep(step));
            }
        };
    }

    // The table has been asked for once more: he goes on where he was.
    private void RestoreArrangeStep(ArrangeStep step)
    {
        if (step == ArrangeStep.Arranged)
        {
            sortDone(arranging: false);
        }
        else if (step == ArrangeStep.Sent)
        {
            ShowHandSent();
        }
    }

    // The last seconds are those in which all hands are sent. Or the clock is still to begin: then he asks once more.
    protected override bool ShouldShowBoard(TableSnapshot table)
    {
        isWaitingForClock = table.IsPlaying && table.Turn.Seconds < AutoSendSecondsLeft;
        hasUnseenHand = isWaitingForClock && receivedBoard.Any(group => group.Slot == table.MySlot && group.Count > 0);
        return !isWaitingForClock;
    }

    /// <param name="ownOrder">In which the player has brought his cards; it stays with the same ones.</param>
    private void LayOutBoard(IReadOnlyList<CardGroup> board, bool immediately, int[] ownOrder)
    {
        if (!immediately)
        {
            PlaySound("start_match", SoundChannel.Interface);
        }

        Dictionary<int, int[]> dealt = board.Where(group => group.Count > 0).GroupBy(group => group.Slot).ToDictionary(player => player.Key, Cards);
        foreach ((int slot, int[] cards) in dealt)
        {
            if (slot == MySlot && !Seating.IsWatching)
            {
                hand.Layout = GetOwnLayout(1);
                hand.Deal(immediately && ownOrder.Order().SequenceEqual(cards.Order()) ? ownOrder : cards, immediately);
            }
            else if (HandOf(slot) is { } other)
            {
                if (immediately)
                {
                    other.PlaceCards(cards.Length == HandBands.Cards ? cards : SeatHand.FaceDownCards);
                }
                else
                {
                    other.Deal();
                }
            }
        }

        Queue.Add(() => BeginArranging(immediately));

        static int[] Cards(IEnumerable<CardGroup> rows)
        {
            return [.. GetRow(3), .. GetRow(2), .. GetRow(1)];

            IReadOnlyList<int> GetRow(int kind) => rows.LastOrDefault(group => group.Kind == kind)?.Cards ?? [];
        }
    }

    // Whoever comes later is not told who has finished.
    private void BeginArranging(bool isInProgress)
    {
        foreach (SeatPlayer player in isInProgress ? [] : Seating.Players)
        {
            if (HandOf(player.slotId) is { IsFaceDown: true })
            {
                TagsOf(player.slotId)?.ShowStatus(done: false);
            }
        }

        if (hand.Cards.Count > 0)
        {
            sortDone(arranging: true);
        }

        bool areOpen = isMatchDecided || shownCardsBySlot.Count > 0;
        if (!isInProgress && !areOpen && !Seats.Any(static seat => seat.HasClock))
        {
            ShowTurn(new(-1, ArrangeSeconds, 0)); // the deal alone can mean that the time runs
        }
    }

    protected override void ClearMatch()
    {
        showRoutine?.Stop();
        (isMatchDecided, isWaitingForClock, hasUnseenHand, specialHandSlot) = (false, false, false, -1);
        shownCardsBySlot.Clear();
        Step = ArrangeStep.None;
        send.Waiting = false; // an answer that never came must not lock the next hand
        hand.Clear();
        HideBandLabels();
        roundRibbon.Active = false;
        foreach (SeatHand other in hands)
        {
            other.Clear();
        }

        HideTags();
        specialHandEffect.Clear();
        sweepEffect.Stop();
    }

    // Whether a match runs the server says only to those who take part; the others see it by the cards.
    protected override bool IsMatchRunning => isPlaying || hands.Any(static hand => !hand.IsEmpty);

    protected override void OnPlayerLeft(int slot)
    {
        if (Seating.SeatOfSlot(slot) is >= 0 and int seat)
        {
            hands[seat].Clear();
            tags[seat].Hide();
        }
    }

    // Where nobody sits who plays nothing is shown, whatever the server says of the slot.
    private bool IsActiveSlot(int slot) => TakesPartInMatch(slot) && Seating.FindBySlot(slot) != null;
    private SeatHand? HandOf(int slot) => IsActiveSlot(slot) ? hands[Seating.SeatOfSlot(slot)] : null;
    private HandTags? TagsOf(int slot) => IsActiveSlot(slot) ? tags[Seating.SeatOfSlot(slot)] : null;

    private void HideTags()
    {
        foreach (HandTags tag in tags)
        {
            tag.Hide();
        }
    }
}
