using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The Tiến Lên table. It sends the player's actions and shows what the server reports; only the server knows the rules.</summary>
internal partial class TLMNControler(TableKind kind) : TableController(kind)
{
    private readonly int[] cardCounts = new int[TienLenGame.Info.Seats]; // indexed by the server's seat number

    // Assigned by TienLenLook. The piles are indexed by the seat on the screen.
    internal readonly HandPile[] piles = new HandPile[TienLenGame.Info.Seats];
    internal OwnHand hand = null!;
    internal PlayArea playArea = null!;
    internal RevealedHands revealedHands = null!, ownRevealedHand = null!;
    internal WinEffect whiteWinEffect = null!;
    internal Button playButton = null!, passButton = null!, unselectButton = null!;

    public TLMNControler() : this(new(TienLenGame.Info) { IgnoresUntimedTurns = true, CoinsFlyToFirstWinner = true }) { }

    protected override bool HasOwnCards => hand.Cards.Count > 0;

    /// <summary>Whether the server also sends the cards on the table to players who do not take part in the match.</summary>
    protected virtual bool DoSpectatorsReceiveCards => false;

    protected override void OnCreated()
    {
        base.OnCreated();
        playArea.FlyingCardLayer = flyingCardLayer;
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

    // ---- cards on the table

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        IReadOnlyList<CardGroup> board = isMatchRunning || DoSpectatorsReceiveCards ? CardGroup.ReadBoard(message, isMatchRunning) : [];
        return () => LayOutBoard(isMatchRunning ? board : [.. board.Where(group => group.Slot < 0 || group.Slot != MySlot)], immediately);
    }

    private void LayOutBoard(IReadOnlyList<CardGroup> board, bool immediately)
    {
        const int HandKind = 1, FullHandSize = 13;
        if (!immediately)
        {
            PlaySound("card_start", SoundChannel.Interface);
            board = CardGroup.AddHiddenHands(board, Seating, FullHandSize);
        }

        foreach (CardGroup group in board)
        {
            if (group.Slot < 0)
            {
                playArea.PlaceCards(group.Cards ?? []);
            }
            else if (group.Slot == MySlot)
            {
                if (group is { Kind: HandKind, Cards: { } cards })
                {
                    hand.Deal(cards, immediately);
                }
            }
            else if (group.Slot < cardCounts.Length)
            {
                cardCounts[group.Slot] = group.Count;
                if (immediately)
                {
                    UpdatePile(group.Slot);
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
        announcementRoutine?.Stop();
        slotWithPendingPass = -1;
        slotsWithWhiteWin.Clear();
        slotsWithoutPlayedCards.Clear();
        whiteWinEffect.Hide();
        hand.Clear();
        playArea.Clear();
        revealedHands.Clear();
        ownRevealedHand.Clear();
        for (int i = 0; i < piles.Length; i++)
        {
            cardCounts[i] = piles[i].Count = 0;
            piles[i].HasPassed = false;
        }
    }

    private HandPile? PileOf(int slot) => Seating.SeatOfSlot(slot) is >= 0 and int seat && slot != MySlot ? piles[seat] : null;

    private void UpdatePile(int slot)
    {
        if (PileOf(slot) is { } pile)
        {
            pile.Count = cardCounts[slot];
        }
    }

    protected override void OnPlayerLeft(int slot)
    {
        cardCounts[slot] = 0;
        UpdatePile(slot);
    }

    protected override void OnSeatsMoved()
    {
        if (Seating.IsWatching)
        {
            hand.Clear(); // the player has lost their seat and their cards
        }
        else
        {
            base.OnSeatsMoved(); // the player may have moved to another seat and continue the match there
        }

        foreach (HandPile pile in piles)
        {
            pile.Count = 0;
        }

        for (int slot = 0; slot < cardCounts.Length; slot++)
        {
            UpdatePile(slot);
        }
    }
}
