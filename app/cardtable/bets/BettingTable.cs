namespace Korval.CardTable;

/// <summary>What a player holds in the match that runs.</summary>
/// <param name="Slot">Below 0 these are the table's own cards.</param>
/// <param name="MaxLoss">All that he can lose in the match.</param>
/// <param name="Bet">All that he has put in.</param>
/// <param name="AmountInPot">The part of it that lies in the pot.</param>
public sealed record PlayerHolding(int Slot, IReadOnlyList<CardGroup> Groups, long MaxLoss, long Bet, long AmountInPot)
{
    /// <param name="message">From the slot on.</param>
    /// <param name="hasBoard">At this table some cards belong to all, and no money with them.</param>
    public static PlayerHolding Read(IncomingMessage message, bool hasBoard)
    {
        int slot = message.ReadByte();
        List<CardGroup> groups = CardGroup.ReadGroups(message, slot);
        return hasBoard && slot < 0 ? new(slot, groups, 0, 0, 0) : new(slot, groups, message.ReadInt(), message.ReadInt(), message.ReadInt());
    }
}

/// <summary>
/// A table at which players bet in rounds, one after the other. The server decides: what the player does is seen when it is
/// told to all. A game adds its cards.
/// </summary>
public abstract partial class BettingTable(TableKind kind) : TableController(kind with { HasOneActionPerTurn = true })
{
    // Its parts, filled in by the look of the game: bets and rows of cards by seats.
    public readonly Bet[] bets = new Bet[kind.Game.Seats];
    public readonly CardRow[] rows = new CardRow[kind.Game.Seats];
    public CardRow foldedCards = null!;
    public Pot pot = null!;
    public BetPanel panel = null!;
    public Spotlight spotlight = null!;
    public Node rays = null!;
    public HandNameRibbon ribbon = null!;

    private readonly long[] totalBets = new long[kind.Game.Seats]; // by slots
    private readonly HashSet<int> activeSlots = [];
    private bool inMatch, canLoseAllGold;
    private long baseBet;

    /// <summary>The table's bet, which is one step of the panel.</summary>
    protected long RaiseUnit => Table.Bet;

    /// <summary>What whoever stays in has to match.</summary>
    protected long HighestBet { get; private set; }

    /// <summary>All that the player can lose in the match.</summary>
    protected long MaxLoss { get; private set; }

    /// <summary>What he lacks of the highest bet.</summary>
    protected long AmountToCall => HighestBet - totalBets.ElementAtOrDefault(MySlot);

    protected override bool HoldsCards => inMatch;

    // Who has paid has been dealt in, though he may have folded.
    protected override bool IsDealtIn => inMatch || totalBets.ElementAtOrDefault(MySlot) > 0;

    protected override bool CanWinOrLose => activeSlots.Contains(MySlot);

    /// <summary>All pay something before the first card: a bet of that size is no word about the hand.</summary>
    protected virtual bool HasAnte => false;

    /// <summary>Some cards lie in the middle and belong to all.</summary>
    protected virtual bool HasBoard => false;

    /// <summary>Those who have neither folded nor left, by slots.</summary>
    protected IEnumerable<int> ActiveSlots => activeSlots;

    /// <summary>All but one of those still in have no money left.</summary>
    protected bool IsBettingOver => activeSlots.Count > 1 && activeSlots.Count(slot => Seating.FindBySlot(slot)?.chips > 0) < 2;

    /// <summary>What lies before the seat of a slot that this table has.</summary>
    protected Bet BetOf(int slot) => bets[Seating.SeatOfSlot(slot)];

    protected override void ListenToGameEvents()
    {
        this.Listen("RAISE", onRaise);
        this.Listen("CHECK", onCheck);
        this.Listen("FOLD", onFold);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        SetUpActions();
    }

    // ---- the whole match, at its start or in its middle

    protected sealed override Action ReadBoard(IncomingMessage message, bool playing, bool immediately)
    {
        if (!playing)
        {
            return static () => { };
        }

        long least = message.ReadInt();
        List<PlayerHolding> holdings = message.ReadList(row => PlayerHolding.Read(row, HasBoard));
        Action showRest = ReadGameData(message, holdings);
        return () =>
        {
            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            HighestBet = baseBet = HasAnte ? least : 0;
            foreach (PlayerHolding holding in holdings)
            {
                ApplyHolding(holding, immediately);
            }

            pot.IsFull = IsBettingOver;
            pot.Show(holdings.Sum(static holding => holding.AmountInPot));
            ShowAllIn();
            ShowCallAmount();
            LayOutHands(holdings, immediately);
            showRest();
        };
    }

    /// <summary>What follows the players' cards and bets; the result shows it.</summary>
    protected virtual Action ReadGameData(IncomingMessage message, IReadOnlyList<PlayerHolding> holdings) => static () => { };

    private void ApplyHolding(PlayerHolding holding, bool isMatchRunning)
    {
        HighestBet = Math.Max(HighestBet, holding.Bet);
        if (SeatOf(holding.Slot) == null)
        {
            return;
        }

        totalBets[holding.Slot] = holding.Bet;
        BetOf(holding.Slot).Show(holding.Bet - holding.AmountInPot);
        if (holding.Groups.Any(static group => group.Count > 0))
        {
            activeSlots.Add(holding.Slot);
        }
        else if (isMatchRunning && holding.Bet > 0)
        {
            SeatOf(holding.Slot)!.StatusTag.Show(FoldedText, TagColour.Red);
        }

        if (holding.Slot == MySlot)
        {
            MaxLoss = holding.MaxLoss;
            canLoseAllGold = !(Seating.FindBySlot(MySlot)?.chips > MaxLoss); // who is rich may lose only a part of it here
            inMatch = activeSlots.Contains(MySlot);
        }
    }

    protected override void ClearMatch()
    {
        celebrationRoutine?.Stop();
        ClearPotShares();
        HighlightSeats();
        inMatch = false;
        activeSlots.Clear();
        actedSlots.Clear();
        Array.Clear(totalBets);
        panel.Close();
        spotlight.Hide();
        rays.FadeTo(0, AnimationSeconds.TableCleared);
        ribbon.Hide();
        pot.Clear();
        foldedCards.Clear();
        foreach (CardRow row in rows)
        {
            row.Clear();
        }

        foreach (Bet bet in bets)
        {
            bet.Clear();
        }
    }

    // His cards go with him; his bets stay.
    protected override void OnPlayerLeft(int slot)
    {
        inMatch &= slot != MySlot;
        if (activeSlots.Remove(slot))
        {
            Queue.Add(() => Fold(slot));
        }
    }

    // ---- money

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        Queue.Add(ShowAllIn); // who has Gold again has won
        ShowCallAmount();
    }

    private void ShowAllIn()
    {
        foreach (SeatPlayer player in Seating.Players)
        {
            SeatOf(player.slotId)!.IsAllIn = player.chips == 0 && activeSlots.Contains(player.slotId);
        }
    }

    /// <summary>The bets of a round slide into the pot, all together, and what comes next waits for them.</summary>
    /// <param name="total">What the pot holds then, if the server has told it.</param>
    protected void updatePot(long? total = null)
    {
        Queue.Add(() =>
        {
            Queue.Delay(bets.Any(static bet => bet.Amount > 0) ? Bet.FlySeconds : 0);
            pot.CollectBets(bets, total);
        });
        Queue.Add(() => pot.IsFull |= IsBettingOver);
    }
}
