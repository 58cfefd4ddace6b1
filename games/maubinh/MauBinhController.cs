using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>How far the player is with his hand.</summary>
internal enum ArrangeStep { None, Arranging, Arranged, Sent }

/// <summary>The Mậu Binh table: all arrange their cards at the same time, then the hands are compared row by row.</summary>
internal sealed partial class MauBinhController : TableController, ICardTable
{
    private readonly Dictionary<int, int[]> shownCardsBySlot = [];
    private IReadOnlyList<CardGroup> told = [];
    private bool hasUnseenHand; // he came too late to arrange it

    // Its parts, filled in by the look: they lie at different depths. Hands and tags by seats, names by rows.
    internal readonly SeatHand[] hands = new SeatHand[MauBinhGame.Info.Seats];
    internal readonly HandTags[] tags = new HandTags[MauBinhGame.Info.Seats];
    internal readonly RowName[] names = new RowName[Bands.Count];
    internal readonly Collapse collapse;
    internal OwnHand hand = null!;
    internal FoulMark foul = null!;
    internal SpecialHand special = null!;
    internal Node round = null!;
    internal Label roundName = null!;
    internal Button send = null!;

    public MauBinhController() : base(new(MauBinhGame.Info) { CardWidths = [76, 114, 137], DealsWithGong = true, WinSound = "win" }) => collapse = new(this);

    // Cards that lie open are still the player's, wherever a special hand has taken them.
    protected override bool HoldsCards => HasBegun(MySlot) && (hand.Cards.Count > 0 || hasUnseenHand || shownCardsBySlot.ContainsKey(MySlot));

    protected override bool IsDealtIn => hand.Cards.Count > 0;

    float ICardTable.HintTop => 482; // between the others' hands and the own one

    protected override string OtherCardMode => MySlot == OwnerSlot && !Seating.Watching ? "kick" : "";

    protected override void ListenToGame()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("DROP", onDrop);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = OnSwap;
    }

    // ---- the cards of all, at a match's start or in its middle

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        IReadOnlyList<CardGroup> board = told = CardGroup.ReadBoard(message, playing);
        (int[] order, ArrangeStep step) = (OwnCards, Step);
        return () =>
        {
            LayOut(WithAllHands(board, Bands.Cards), atOnce, order);
            if (atOnce && order.Length > 0 && OwnCards.SequenceEqual(order))
            {
                Queue.Add(() => Resume(step));
            }
        };
    }

    // The table has been asked for once more: he goes on where he was.
    private void Resume(ArrangeStep step)
    {
        if (step == ArrangeStep.Arranged)
        {
            sortDone(arranging: false);
        }
        else if (step == ArrangeStep.Sent)
        {
            ShowSent();
        }
    }

    // The last seconds are those in which all hands are sent. Or the clock is still to begin: then he asks once more.
    protected override bool ComesInTime(TableSnapshot table)
    {
        awaitsClock = table.Playing && table.Turn.Seconds < InTime;
        hasUnseenHand = awaitsClock && told.Any(group => group.Slot == table.MySlot && group.Count > 0);
        return !awaitsClock;
    }

    /// <param name="order">In which the player has brought his cards; it stays with the same ones.</param>
    private void LayOut(IReadOnlyList<CardGroup> board, bool atOnce, int[] order)
    {
        if (!atOnce)
        {
            PlaySound("start_match", SoundChannel.Interface);
        }

        Dictionary<int, int[]> dealt = board.Where(group => group.Count > 0).GroupBy(group => group.Slot).ToDictionary(player => player.Key, Cards);
        foreach ((int slot, int[] cards) in dealt)
        {
            if (slot == MySlot && !Seating.Watching)
            {
                hand.Places = OwnPlaces(1);
                hand.Deal(atOnce && order.Order().SequenceEqual(cards.Order()) ? order : cards, atOnce);
            }
            else if (HandOf(slot) is { } other)
            {
                if (atOnce)
                {
                    other.Lay(cards.Length == Bands.Cards ? cards : SeatHand.Closed);
                }
                else
                {
                    other.Deal();
                }
            }
        }

        Queue.Add(() => BeginArranging(atOnce));

        static int[] Cards(IEnumerable<CardGroup> rows)
        {
            return [.. Row(3), .. Row(2), .. Row(1)];

            IReadOnlyList<int> Row(int kind) => rows.LastOrDefault(group => group.Kind == kind)?.Cards ?? [];
        }
    }

    // Whoever comes later is not told who has finished.
    private void BeginArranging(bool isUnderWay)
    {
        foreach (SeatPlayer player in isUnderWay ? [] : Seating.Players)
        {
            if (HandOf(player.slotId) is { IsClosed: true })
            {
                TagsOf(player.slotId)?.ShowStatus(done: false);
            }
        }

        if (hand.Cards.Count > 0)
        {
            sortDone(arranging: true);
        }

        bool areOpen = isDecided || shownCardsBySlot.Count > 0;
        if (!isUnderWay && !areOpen && !Seats.Any(static seat => seat.HasClock))
        {
            ShowTurn(new(-1, WholeTime, 0)); // the deal alone can mean that the time runs
        }
    }

    protected override void ClearMatch()
    {
        showing?.Stop();
        (isDecided, awaitsClock, hasUnseenHand, specialSlot) = (false, false, false, -1);
        shownCardsBySlot.Clear();
        Step = ArrangeStep.None;
        send.Waiting = false; // an answer that never came must not lock the next hand
        hand.Clear();
        HideRows();
        round.Active = false;
        foreach (SeatHand other in hands)
        {
            other.Clear();
        }

        HideTags();
        special.Clear();
        collapse.Stop();
    }

    // Whether a match runs the server says only to those who take part; the others see it by the cards.
    protected override bool IsUnderWay => isPlaying || hands.Any(static hand => !hand.IsEmpty);

    protected override void SeatLeft(int slot)
    {
        if (Seating.SeatOfSlot(slot) is >= 0 and int seat)
        {
            hands[seat].Clear();
            tags[seat].Hide();
        }
    }

    // Where nobody sits who plays nothing is shown, whatever the server says of the slot.
    private bool IsSeen(int slot) => HasBegun(slot) && Seating.InSlot(slot) != null;
    private SeatHand? HandOf(int slot) => IsSeen(slot) ? hands[Seating.SeatOfSlot(slot)] : null;
    private HandTags? TagsOf(int slot) => IsSeen(slot) ? tags[Seating.SeatOfSlot(slot)] : null;

    private void HideTags()
    {
        foreach (HandTags tag in tags)
        {
            tag.Hide();
        }
    }
}
