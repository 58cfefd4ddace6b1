namespace Korval.CardTable;

/// <summary>A player's cards and bets in the running match.</summary>
/// <param name="Slot">The player's seat number on the server; negative for the cards that belong to the table.</param>
/// <param name="MaxLoss">The maximum that the player can lose in the match.</param>
/// <param name="Bet">The player's whole bet in this match.</param>
/// <param name="AmountInPot">The part of the bet that is already in the pot.</param>
public sealed record PlayerMatchData(int Slot, IReadOnlyList<CardGroup> CardGroups, long MaxLoss, long Bet, long AmountInPot)
{
    /// <param name="message">The message. Its next value is the player's seat number.</param>
    /// <param name="hasBoard">Whether the list can contain the cards in the centre of the table, which have no bets.</param>
    public static PlayerMatchData Read(IncomingMessage message, bool hasBoard)
    {
        int slot = message.ReadByte();
        List<CardGroup> groups = CardGroup.ReadGroups(message, slot);
        return hasBoard && slot < 0
            ? new(slot, groups, MaxLoss: 0, Bet: 0, AmountInPot: 0)
            : new(slot, groups, MaxLoss: message.ReadInt(), Bet: message.ReadInt(), AmountInPot: message.ReadInt());
    }
}

/// <summary>
/// The base of card tables at which players bet in rounds. An action of the local player is shown only after the server has
/// confirmed it. Each game adds its own cards.
/// </summary>
public abstract partial class BettingTable(TableKind kind) : TableController(kind with { HasOneActionPerTurn = true })
{
    // The parts of the table. The class that builds the game's look assigns them. Bets and rows are indexed by the seat on the
    // screen.
    public readonly Bet[] bets = new Bet[kind.Game.Seats];
    public readonly CardRow[] rows = new CardRow[kind.Game.Seats];
    public CardRow foldedCards = null!;
    public Pot pot = null!;
    public BetPanel panel = null!;
    public Spotlight spotlight = null!;
    public Node rays = null!;
    public HandNameRibbon ribbon = null!;

    // Each player's whole bet in this match, indexed by the seat number on the server.
    private readonly long[] totalBets = new long[kind.Game.Seats];

    private readonly HashSet<int> activeSlots = [];
    private bool inMatch, canLoseAllGold;
    private long baseBet;

    /// <summary>The amount by which one step of the bet panel changes the bet. It equals the table's bet.</summary>
    protected long RaiseUnit => Table.Bet;

    /// <summary>The highest bet of all players. Everybody has to bet the same amount to stay in the match.</summary>
    protected long HighestBet { get; private set; }

    /// <summary>The maximum that the local player can lose in the match.</summary>
    protected long MaxLoss { get; private set; }

    /// <summary>The amount that the local player has to add to reach the highest bet.</summary>
    protected long AmountToCall => HighestBet - totalBets.ElementAtOrDefault(MySlot);

    protected override bool HasOwnCards => inMatch;

    // A player with a bet has received cards in this match, even if they have folded since.
    protected override bool IsDealtIn => inMatch || totalBets.ElementAtOrDefault(MySlot) > 0;

    protected override bool HasGoldAtStake => activeSlots.Contains(MySlot);

    /// <summary>
    /// Whether all players pay a forced bet (ante) before the first card. A status tag shows only what a player has decided, so it
    /// does not show the ante.
    /// </summary>
    protected virtual bool HasAnte => false;

    /// <summary>Whether some cards lie in the centre and belong to all players.</summary>
    protected virtual bool HasBoard => false;

    /// <summary>The seat numbers of the players who have neither folded nor left.</summary>
    protected IEnumerable<int> ActiveSlots => activeSlots;

    /// <summary>Whether several players remain in the match, but at most one of them still has Gold to bet.</summary>
    protected bool IsBettingOver => activeSlots.Count > 1 && activeSlots.Count(slot => Seating.FindBySlot(slot)?.chips > 0) < 2;

    /// <summary>Returns the bet of the player with this seat number. Throws an exception if the table has no such seat.</summary>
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

    // ---- cards and bets

    protected sealed override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        if (!isMatchRunning)
        {
            return static () => { };
        }

        long minBet = message.ReadInt();
        List<PlayerMatchData> players = message.ReadList(row => PlayerMatchData.Read(row, HasBoard));
        Action showGameData = ReadGameData(message, players);
        return () =>
        {
            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            baseBet = HasAnte ? minBet : 0;
            HighestBet = baseBet;
            foreach (PlayerMatchData player in players)
            {
                ApplyPlayerData(player, immediately);
            }

            pot.IsBettingOver = IsBettingOver;
            pot.Show(players.Sum(static player => player.AmountInPot));
            ShowAllIn();
            ShowCallAmount();
            LayOutHands(players, immediately);
            showGameData();
        };
    }

    /// <summary>Reads the game's own data, which follow the players' cards and bets. Returns the action that shows them.</summary>
    protected virtual Action ReadGameData(IncomingMessage message, IReadOnlyList<PlayerMatchData> players) => static () => { };

    private void ApplyPlayerData(PlayerMatchData player, bool isMatchRunning)
    {
        HighestBet = Math.Max(HighestBet, player.Bet);
        if (SeatOf(player.Slot) == null)
        {
            return;
        }

        totalBets[player.Slot] = player.Bet;
        BetOf(player.Slot).Show(player.Bet - player.AmountInPot);
        if (player.CardGroups.Any(static group => group.Count > 0))
        {
            activeSlots.Add(player.Slot);
        }
        else if (isMatchRunning && player.Bet > 0)
        {
            SeatOf(player.Slot)!.StatusTag.Show(FoldedText, TagColour.Red);
        }

        if (player.Slot == MySlot)
        {
            MaxLoss = player.MaxLoss;
            canLoseAllGold = !(Seating.FindBySlot(MySlot)?.chips > MaxLoss); // the server limits the loss of players with much Gold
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
        rays.FadeTo(0, AnimationSeconds.ClearTable);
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

    // The cards of a player who leaves are folded. Their bets stay on the table.
    protected override void OnPlayerLeft(int slot)
    {
        inMatch &= slot != MySlot;
        if (activeSlots.Remove(slot))
        {
            Queue.Add(() => Fold(slot));
        }
    }

    // ---- Gold

    public override void balanceChanged(int slot, long chip, long man)
    {
        base.balanceChanged(slot, chip, man);
        Queue.Add(ShowAllIn); // a player who has bet everything has Gold again after a win
        ShowCallAmount();
    }

    private void ShowAllIn()
    {
        foreach (SeatPlayer player in Seating.Players)
        {
            SeatOf(player.slotId)!.IsAllIn = player.chips == 0 && activeSlots.Contains(player.slotId);
        }
    }

    /// <summary>Moves all bets of a round into the pot at the same time. The queue waits meanwhile.</summary>
    /// <param name="total">The amount in the pot afterwards, if the server has sent it.</param>
    protected void updatePot(long? total = null)
    {
        Queue.Add(() =>
        {
            Queue.Delay(bets.Any(static bet => bet.Amount > 0) ? Bet.FlySeconds : 0);
            pot.CollectBets(bets, total);
        });
        Queue.Add(() => pot.IsBettingOver |= IsBettingOver);
    }
}
