using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>How far the player has come with arranging and sending their hand.</summary>
internal enum ArrangeStep { None, Arranging, Arranged, Sent }

/// <summary>The Mậu Binh table: all players arrange their cards at the same time, then the hands are compared row by row.</summary>
internal sealed partial class MauBinhController : TableController, ICardTable
{
    private readonly Dictionary<int, int[]> shownCardsBySlot = [];
    private IReadOnlyList<CardGroup> receivedBoard = [];
    private bool isOwnHandHidden; // the player has cards in this match, but came back too late to arrange them

    // Assigned by MauBinhLook. Hands and tags are indexed by seat, labels by row.
    internal readonly SeatHand[] hands = new SeatHand[MauBinhGame.Info.Seats];
    internal readonly HandTags[] tags = new HandTags[MauBinhGame.Info.Seats];
    internal readonly RowLabel[] rowLabels = new RowLabel[HandRows.Count];
    internal readonly SweepEffect sweepEffect;
    internal OwnHand hand = null!;
    internal InvalidHandMark invalidHandMark = null!;
    internal SpecialHandEffect specialHandEffect = null!;
    internal Node titleRibbon = null!;
    internal Label comparisonTitle = null!;
    internal Button send = null!;

    public MauBinhController()
        : base(new(MauBinhGame.Info) { CardWidths = [76, 114, 137], PlaysGongOnMatchStart = true, WinSound = "win", CanOwnerRemovePlayers = true })
    {
        sweepEffect = new(this);
    }

    // Revealed cards still count as held by the player, even while an effect shows them elsewhere.
    protected override bool HasOwnCards =>
        TakesPartInMatch(MySlot) && (hand.Cards.Count > 0 || isOwnHandHidden || shownCardsBySlot.ContainsKey(MySlot));

    protected override bool IsDealtIn => hand.Cards.Count > 0;

    float ICardTable.ToastTop => 482; // between the other players' hands and the player's own hand

    protected override void ListenToGameEvents()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("DROP", onDrop);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = OnHandChanged;
    }

    // ---- cards on the table

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(message, isMatchRunning);
        receivedBoard = board;
        int[] ownCardOrder = OwnCards;
        ArrangeStep step = Step;
        return () =>
        {
            LayOutBoard(isMatchRunning ? CardGroup.AddHiddenHands(board, Seating, HandRows.CardCount) : board, immediately, ownCardOrder);
            if (immediately && ownCardOrder.Length > 0 && OwnCards.SequenceEqual(ownCardOrder))
            {
                Queue.Add(() => RestoreArrangeStep(step));
            }
        };
    }

    // Called after the table has been requested again: the player continues where they were.
    private void RestoreArrangeStep(ArrangeStep step)
    {
        if (step == ArrangeStep.Arranged)
        {
            sortDone(isArranging: false);
        }
        else if (step == ArrangeStep.Sent)
        {
            ShowHandSent();
        }
    }

    // If hardly any time is left, either the hands are already being sent, or the clock has not started yet. The cards are not shown
    // then, and the table data are requested again when a clock starts.
    protected override bool ShouldShowBoard(TableSnapshot table)
    {
        isWaitingForClockStart = table.IsPlaying && table.Turn.Seconds < AutoSendSecondsBeforeEnd;
        isOwnHandHidden = isWaitingForClockStart && receivedBoard.Any(group => group.Slot == table.MySlot && group.Count > 0);
        return !isWaitingForClockStart;
    }

    /// <param name="ownCardOrder">The player's cards in their current order, which is kept if the server sends the same cards.</param>
    private void LayOutBoard(IReadOnlyList<CardGroup> board, bool immediately, int[] ownCardOrder)
    {
        if (!immediately)
        {
            PlaySound("start_match", SoundChannel.Interface);
        }

        Dictionary<int, int[]> cardsBySlot = board.Where(group => group.Count > 0)
            .GroupBy(group => group.Slot)
            .ToDictionary(player => player.Key, GetCards);
        foreach ((int slot, int[] cards) in cardsBySlot)
        {
            if (slot == MySlot && !Seating.IsWatching)
            {
                hand.Layout = GetOwnHandLayout(1);
                hand.Deal(immediately && ownCardOrder.Order().SequenceEqual(cards.Order()) ? ownCardOrder : cards, immediately);
            }
            else if (HandOf(slot) is { } other)
            {
                if (immediately)
                {
                    other.PlaceCards(cards.Length == HandRows.CardCount ? cards : SeatHand.FaceDownCards);
                }
                else
                {
                    other.Deal();
                }
            }
        }

        Queue.Add(() => BeginArranging(immediately));

        static int[] GetCards(IEnumerable<CardGroup> rows)
        {
            return [.. GetRow(3), .. GetRow(2), .. GetRow(1)];

            IReadOnlyList<int> GetRow(int kind) => rows.LastOrDefault(group => group.Kind == kind)?.Cards ?? [];
        }
    }

    // No status is shown in a match that is in progress, because the server does not send which hands are finished.
    private void BeginArranging(bool isMatchInProgress)
    {
        foreach (SeatPlayer player in isMatchInProgress ? [] : Seating.Players)
        {
            if (HandOf(player.slotId) is { IsFaceDown: true })
            {
                TagsOf(player.slotId)?.ShowArrangingStatus(isDone: false);
            }
        }

        if (hand.Cards.Count > 0)
        {
            sortDone(isArranging: true);
        }

        bool areHandsRevealed = isMatchDecided || shownCardsBySlot.Count > 0;
        if (!isMatchInProgress && !areHandsRevealed && !Seats.Any(static seat => seat.HasClock))
        {
            ShowTurn(new(-1, ArrangeSeconds, 0)); // some servers send no clock event: the time runs from the deal
        }
    }

    protected override void ClearMatch()
    {
        showRoutine?.Stop();
        isMatchDecided = false;
        isWaitingForClockStart = false;
        isOwnHandHidden = false;
        specialHandSlot = -1;
        shownCardsBySlot.Clear();
        Step = ArrangeStep.None;
        send.Waiting = false; // a reply that never arrived must not block the next hand
        hand.Clear();
        HideRowLabels();
        titleRibbon.Active = false;
        foreach (SeatHand other in hands)
        {
            other.Clear();
        }

        HideTags();
        specialHandEffect.Clear();
        sweepEffect.Stop();
    }

    // The server reports a running match only to players who take part. For all others, cards on the table mean that a match is running.
    protected override bool IsMatchRunning => isPlaying || hands.Any(static hand => !hand.IsEmpty);

    protected override void OnPlayerLeft(int slot)
    {
        if (Seating.SeatOfSlot(slot) is >= 0 and int seat)
        {
            hands[seat].Clear();
            tags[seat].Hide();
        }
    }

    // The server may send cards for a seat without a player in the match. Such cards are not shown.
    private bool HasPlayerInMatch(int slot) => TakesPartInMatch(slot) && Seating.FindBySlot(slot) != null;
    private SeatHand? HandOf(int slot) => HasPlayerInMatch(slot) ? hands[Seating.SeatOfSlot(slot)] : null;
    private HandTags? TagsOf(int slot) => HasPlayerInMatch(slot) ? tags[Seating.SeatOfSlot(slot)] : null;

    private void HideTags()
    {
        foreach (HandTags tag in tags)
        {
            tag.Hide();
        }
    }
}
