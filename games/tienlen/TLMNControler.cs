using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The Tiến Lên table. The server decides everything: this one shows it, and sends what the player wants.</summary>
internal partial class TLMNControler(TableKind kind) : TableController(kind)
{
    private readonly int[] cardCounts = new int[TienLenGame.Info.Seats]; // by slots

    // Its parts, filled in by the look: piles by seats.
    internal readonly HandPile[] piles = new HandPile[TienLenGame.Info.Seats];
    internal OwnHand hand = null!;
    internal PlayArea playArea = null!;
    internal RevealedHands revealedHands = null!, ownRevealedHand = null!;
    internal WinEffect instantWinEffect = null!;
    internal Button fire = null!, pass = null!, unselect = null!;

    public TLMNControler() : this(new(TienLenGame.Info) { IgnoresUntimedTurns = true, CoinsFlyToFirstWinner = true }) { }

    protected override bool HoldsCards => hand.Cards.Count > 0;

    /// <summary>The whole table's data tell of cards, even if no match runs for this player.</summary>
    protected virtual bool AlwaysHasBoard => false;

    protected override void OnCreated()
    {
        base.OnCreated();
        playArea.TopLayer = flyingCardLayer;
    }

    protected override void ListenToGameEvents()
    {
        this.Listen("MOVE", onMove);
        this.Listen("CLEAR_CARDS", onClearCards);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = OnSelectionChanged;
        OnSelectionChanged();
    }

    // ---- the cards of all, at a match's start or in its middle

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool immediately)
    {
        IReadOnlyList<CardGroup> board = playing || AlwaysHasBoard ? CardGroup.ReadBoard(message, playing) : [];
        return () => LayOutBoard(playing ? board : [.. board.Where(group => group.Slot < 0 || group.Slot != MySlot)], immediately);
    }

    private void LayOutBoard(IReadOnlyList<CardGroup> board, bool immediately)
    {
        const int Hand = 1, WholeHand = 13;
        if (!immediately)
        {
            PlaySound("card_start", SoundChannel.Interface);
            board = AddHiddenHands(board, WholeHand);
        }

        foreach (CardGroup group in board)
        {
            if (group.Slot < 0)
            {
                playArea.PlaceCards(group.Cards ?? []);
            }
            else if (group.Slot == MySlot)
            {
                if (group is { Kind: Hand, Cards: { } cards })
                {
                    hand.Deal(cards, immediately);
                }
            }
            else if (group.Slot < cardCounts.Length)
            {
                cardCounts[group.Slot] = group.Count;
                if (immediately)
                {
                    ShowPile(group.Slot);
                }
                else
                {
                    PileOf(group.Slot)?.Deal(group.Count);
                }
            }
        }
    }

    protected override void ClearMatch()
    {
        announceRoutine?.Stop();
        passedSlot = -1;
        whiteWinners.Clear();
        frozenSlots.Clear();
        instantWinEffect.Hide();
        hand.Clear();
        playArea.Clear();
        revealedHands.Clear();
        ownRevealedHand.Clear();
        for (int i = 0; i < piles.Length; i++)
        {
            cardCounts[i] = piles[i].Count = 0;
            piles[i].IsOutOfRound = false;
        }
    }

    private HandPile? PileOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat && slot != MySlot ? piles[seat] : null;

    private void ShowPile(int slot)
    {
        if (PileOf(slot) is { } pile)
        {
            pile.Count = cardCounts[slot];
        }
    }

    protected override void OnPlayerLeft(int slot)
    {
        cardCounts[slot] = 0;
        ShowPile(slot);
    }

    protected override void OnSeatsMoved()
    {
        if (Seating.IsWatching)
        {
            hand.Clear(); // the seat has gone, and the cards with it
        }
        else
        {
            base.OnSeatsMoved(); // he may have got another one, and play on from there
        }

        foreach (HandPile pile in piles)
        {
            pile.Count = 0;
        }

        for (int slot = 0; slot < cardCounts.Length; slot++)
        {
            ShowPile(slot);
        }
    }
}
