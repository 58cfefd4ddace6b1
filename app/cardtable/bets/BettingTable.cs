namespace Korval.CardTable;

/// <summary>What a player holds in the match that runs.</summary>
/// <param name="Slot">Below 0 these are the table's own cards.</param>
/// <param name="Available">All that he can lose in the match.</param>
/// <param name="Bet">All that he has put in.</param>
/// <param name="Gathered">The part of it that lies in the pot.</param>
public sealed record Holding(int Slot, IReadOnlyList<CardGroup> Groups, long Available, long Bet, long Gathered)
{
    /// <param name="message">From the slot on.</param>
    /// <param name="hasBoard">At this table some cards belong to all, and no money with them.</param>
    public static Holding Read(IncomingMessage message, bool hasBoard)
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
public abstract partial class BettingTable(TableKind kind) : TableController(kind with { HasOneActATurn = true })
{
    // Its parts, filled in by the look of the game: bets and rows of cards by seats.
    public readonly Bet[] bets = new Bet[kind.Game.Seats];
    public readonly CardRow[] rows = new CardRow[kind.Game.Seats];
    public CardRow folded = null!;
    public Pot pot = null!;
    public BetPanel panel = null!;
    public MomentLight light = null!;
    public Node rays = null!;
    public HandRibbon ribbon = null!;

    private readonly long[] paid = new long[kind.Game.Seats]; // by slots
    private readonly HashSet<int> stillIn = [];
    private bool inMatch, risksAll;
    private long baseBet;

    /// <summary>The table's bet, which is one step of the panel.</summary>
    protected long RaiseUnit => Place.Bet;

    /// <summary>What whoever stays in has to match.</summary>
    protected long HighestBet { get; private set; }

    /// <summary>All that the player can lose in the match.</summary>
    protected long Available { get; private set; }

    /// <summary>What he lacks of the highest bet.</summary>
    protected long ToCall => HighestBet - paid.ElementAtOrDefault(MySlot);

    protected override bool HoldsCards => inMatch;

    // Who has paid has been dealt in, though he may have folded.
    protected override bool IsDealtIn => inMatch || paid.ElementAtOrDefault(MySlot) > 0;

    protected override bool IsAtStake => stillIn.Contains(MySlot);

    /// <summary>All pay something before the first card: a bet of that size is no word about the hand.</summary>
    protected virtual bool HasAnte => false;

    /// <summary>Some cards lie in the middle and belong to all.</summary>
    protected virtual bool HasBoard => false;

    /// <summary>Those who have neither folded nor left, by slots.</summary>
    protected IEnumerable<int> StillIn => stillIn;

    /// <summary>All but one of those still in have no money left.</summary>
    protected bool IsBettingOver => stillIn.Count > 1 && stillIn.Count(slot => Seating.InSlot(slot)?.chips > 0) < 2;

    /// <summary>What lies before the seat of a slot that this table has.</summary>
    protected Bet BetOf(int slot) => bets[Seating.SeatOfSlot(slot)];

    protected override void ListenToGame()
    {
        this.Listen("RAISE", onRaise);
        this.Listen("CHECK", onCheck);
        this.Listen("FOLD", onFold);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
        SetUpActs();
    }

    // ---- the whole match, at its start or in its middle

    protected sealed override Action ReadBoard(IncomingMessage message, bool playing, bool atOnce)
    {
        if (!playing)
        {
            return static () => { };
        }

        long least = message.ReadInt();
        List<Holding> holdings = message.ReadList(row => Holding.Read(row, HasBoard));
        Action showRest = ReadMore(message, holdings);
        return () =>
        {
            if (!atOnce)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            HighestBet = baseBet = HasAnte ? least : 0;
            foreach (Holding holding in holdings)
            {
                Enter(holding, atOnce);
            }

            pot.IsFull = IsBettingOver;
            pot.Show(holdings.Sum(static holding => holding.Gathered));
            ShowAllIn();
            ShowPrice();
            LayOut(holdings, atOnce);
            showRest();
        };
    }

    /// <summary>What follows the players' cards and bets; the result shows it.</summary>
    protected virtual Action ReadMore(IncomingMessage message, IReadOnlyList<Holding> holdings) => static () => { };

    private void Enter(Holding holding, bool isUnderWay)
    {
        HighestBet = Math.Max(HighestBet, holding.Bet);
        if (SeatOf(holding.Slot) == null)
        {
            return;
        }

        paid[holding.Slot] = holding.Bet;
        BetOf(holding.Slot).Show(holding.Bet - holding.Gathered);
        if (holding.Groups.Any(static group => group.Count > 0))
        {
            stillIn.Add(holding.Slot);
        }
        else if (isUnderWay && holding.Bet > 0)
        {
            SeatOf(holding.Slot)!.Word.Show(Folded, TagColour.Red);
        }

        if (holding.Slot == MySlot)
        {
            Available = holding.Available;
            risksAll = !(Seating.InSlot(MySlot)?.chips > Available); // who is rich may lose only a part of it here
            inMatch = stillIn.Contains(MySlot);
        }
    }

    protected override void ClearMatch()
    {
        celebrating?.Stop();
        ForgetShares();
        LightSeats();
        inMatch = false;
        stillIn.Clear();
        spoken.Clear();
        Array.Clear(paid);
        panel.Close();
        light.Hide();
        rays.FadeTo(0, Motion.TableCleared);
        ribbon.Hide();
        pot.Clear();
        folded.Clear();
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
    protected override void SeatLeft(int slot)
    {
        inMatch &= slot != MySlot;
        if (stillIn.Remove(slot))
        {
            Queue.Add(() => Fold(slot));
        }
    }

    // ---- money

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        Queue.Add(ShowAllIn); // who has Gold again has won
        ShowPrice();
    }

    private void ShowAllIn()
    {
        foreach (SeatPlayer player in Seating.Players)
        {
            SeatOf(player.slotId)!.AllIn = player.chips == 0 && stillIn.Contains(player.slotId);
        }
    }

    /// <summary>The bets of a round slide into the pot, all together, and what comes next waits for them.</summary>
    /// <param name="total">What the pot holds then, if the server has told it.</param>
    protected void updatePot(long? total = null)
    {
        Queue.Add(() =>
        {
            Queue.Hold(bets.Any(static bet => bet.Amount > 0) ? Bet.Flies : 0);
            pot.Gather(bets, total);
        });
        Queue.Add(() => pot.IsFull |= IsBettingOver);
    }
}
