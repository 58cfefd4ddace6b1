using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The Tiến Lên table. The server decides everything: this one shows it, and sends what the player wants.</summary>
internal partial class TLMNControler(TableKind kind) : TableController(kind)
{
    private readonly int[] cardCounts = new int[TienLenGame.Info.Seats]; // by slots

    // Its parts, filled in by the look: piles by seats.
    internal readonly HandPile[] piles = new HandPile[TienLenGame.Info.Seats];
    internal OwnHand hand = null!;
    internal PlayArea plays = null!;
    internal RevealedHands revealed = null!, ownRevealed = null!;
    internal FeltLight felt = null!;
    internal Button fire = null!, pass = null!, unselect = null!;

    public TLMNControler() : this(new(TienLenGame.Info) { TurnsNeedTime = true, PaysTheFirst = true }) { }

    protected override bool HoldsCards => hand.Cards.Count > 0;

    /// <summary>The whole table's data tell of cards, even if no match runs for this player.</summary>
    protected virtual bool HasBoardAlways => false;

    protected override void OnCreated()
    {
        base.OnCreated();
        plays.Air = air;
    }

    protected override void ListenToGame()
    {
        this.Listen("MOVE", onMove);
        this.Listen("CLEAR_CARDS", onClearCards);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = ShowChoice;
        ShowChoice();
    }

    // ---- the cards of all, at a match's start or in its middle

    protected override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        IReadOnlyList<CardGroup> board = playing || HasBoardAlways ? CardGroup.ReadBoard(message, playing) : [];
        return () => LayOut(playing ? board : [.. board.Where(group => group.Slot < 0 || group.Slot != MySlot)], atOnce);
    }

    private void LayOut(IReadOnlyList<CardGroup> board, bool atOnce)
    {
        const int Hand = 1, WholeHand = 13;
        if (!atOnce)
        {
            PlaySound("card_start", SoundChannel.Interface);
            board = WithAllHands(board, WholeHand);
        }

        foreach (CardGroup group in board)
        {
            if (group.Slot < 0)
            {
                plays.Lay(group.Cards ?? []);
            }
            else if (group.Slot == MySlot)
            {
                if (group is { Kind: Hand, Cards: { } cards })
                {
                    hand.Deal(cards, atOnce);
                }
            }
            else if (group.Slot < cardCounts.Length)
            {
                cardCounts[group.Slot] = group.Count;
                if (atOnce)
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
        announcing?.Stop();
        passing = -1;
        whiteWinners.Clear();
        frozen.Clear();
        felt.Hide();
        hand.Clear();
        plays.Clear();
        revealed.Clear();
        ownRevealed.Clear();
        for (int i = 0; i < piles.Length; i++)
        {
            cardCounts[i] = piles[i].Count = 0;
            piles[i].Resting = false;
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

    protected override void SeatLeft(int slot)
    {
        cardCounts[slot] = 0;
        ShowPile(slot);
    }

    protected override void SeatsMoved()
    {
        if (Seating.Watching)
        {
            hand.Clear(); // the seat has gone, and the cards with it
        }
        else
        {
            base.SeatsMoved(); // he may have got another one, and play on from there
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
