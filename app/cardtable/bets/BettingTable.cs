using System.Numerics;

namespace Korval.CardTable;

/// <summary>The base of card tables at which players bet in rounds. Actions are shown after the server has confirmed them.</summary>
public abstract class BettingTable(TableKind kind) : TableController(kind with { HasOneActionPerTurn = true })
{
    /// <summary>The <see cref="MatchResult.Grade"/> of players who share the pot.</summary>
    private const int TieGrade = 10;

    private const string FoldedText = "ÚP";

    // The parts of the table. The game's look class, such as PokerLook, assigns them. Bets and rows are indexed by the position of the seat
    // on the screen.
    public readonly Bet[] bets = new Bet[kind.Game.Seats];
    public readonly CardRow[] rows = new CardRow[kind.Game.Seats];
    public CardRow foldedCards = null!;
    public Pot pot = null!;
    public BetPanel panel = null!;
    public readonly Showdown showdown = new();

    private MatchBets matchBets = new(kind.Game.Seats);
    private BettingButtons actionButtons = null!;
    private PotDivision potDivision = null!;
    private bool inMatch; // whether the local player was in the match when the cards were laid out, even if they have folded since
    private bool canLoseAllGold; // if so, the maximum raise is the whole balance instead of a multiple of the bet

    // ---- what a game defines

    /// <summary>Whether all players pay a forced bet (ante) before the first card. Status tags do not show it.</summary>
    protected virtual bool HasAnte => false;

    /// <summary>Whether some cards lie in the centre and belong to all players.</summary>
    protected virtual bool HasBoard => false;

    /// <summary>The position of the pile from which cards are dealt.</summary>
    protected abstract CardPosition DeckPosition { get; }

    /// <summary>Returns the layout of the cards at seat 0: the local player's hand or, for a spectator, another player's.</summary>
    protected abstract CardLayout GetOwnHandLayout(bool isWatching);

    /// <summary>The maximum amount by which a bet at this table can exceed the highest bet. The player's balance can be a lower limit.</summary>
    protected abstract long MaxRaise { get; }

    /// <summary>The raise that is selected when the bet panel opens; 0 for the minimum.</summary>
    protected virtual long DefaultRaise => 0;

    /// <summary>The position to which the local player's prize flies, counted from the lower left corner of the canvas.</summary>
    protected virtual Vector2 OwnPrizePosition => new(390, 160);

    /// <summary>Returns the position to which another player's prize flies, and the scale of its chips there.</summary>
    protected virtual (Vector2 Position, float Scale) GetPrizePosition(int slot) => (BetOf(slot).Centre, 1);

    /// <summary>Reads the game's own data, which follow the players' cards and bets. Returns the action that shows them.</summary>
    protected virtual Action ReadGameData(IncomingMessage message, IReadOnlyList<PlayerMatchData> players) => static () => { };

    /// <summary>Called when a player receives cards.</summary>
    /// <param name="flySeconds">The time until the last card has reached the hand.</param>
    protected virtual void OnCardsAdded(int slot, double flySeconds) { }

    /// <summary>Moves a player's cards to the folded cards.</summary>
    protected virtual void Fold(int slot) => RowOf(slot).MoveCardsTo(foldedCards);

    /// <summary>Called before the pot goes to the winners. By default the pot stays where it is for a moment.</summary>
    /// <param name="slots">The seat numbers of the winners. The first one has the best hand.</param>
    protected virtual void OnWinnersKnown(IReadOnlyList<int> slots) => Queue.Delay(0.5);

    // ---- state of a match

    /// <summary>The amount by which one step of the bet panel changes the bet. It equals the table's bet.</summary>
    protected long RaiseUnit => Table.Bet;

    /// <summary>The amount of the player's last raise at this table.</summary>
    protected long LastRaise => actionButtons.LastRaise;

    protected long HighestBet => matchBets.Highest;

    /// <summary>The maximum that the local player can lose in the match.</summary>
    protected long MaxLoss { get; private set; }

    /// <summary>The amount that the local player has to add to reach the highest bet.</summary>
    private long AmountToCall => matchBets.GetAmountToCall(MySlot);

    /// <summary>The seat numbers of the players who have neither folded nor left.</summary>
    protected IReadOnlyCollection<int> ActiveSlots => matchBets.ActiveSlots;

    /// <summary>Whether several players remain in the match, but at most one of them still has Gold to bet.</summary>
    protected bool IsBettingOver => ActiveSlots.Count > 1 && ActiveSlots.Count(slot => Seating.FindBySlot(slot)?.chips > 0) < 2;

    protected internal override bool HasOwnCards => inMatch;

    // A player with a bet has received cards in this match, even if they have folded since.
    protected override bool IsDealtIn => inMatch || matchBets.TotalOf(MySlot) > 0;

    public override bool IsInMatch => Match.IsUndecided && ActiveSlots.Contains(MySlot);

    /// <summary>Returns the bet of the player with this seat number. Throws an exception if the table has no such seat.</summary>
    private Bet BetOf(int slot) => bets[Seating.SeatOfSlot(slot)];

    /// <summary>Returns the cards of the player with this seat number. Throws an exception if the table has no such seat.</summary>
    protected CardRow RowOf(int slot) => rows[Seating.SeatOfSlot(slot)];

    protected override void OnCreated()
    {
        base.OnCreated();
        potDivision = new() { Completed = DividePot };
        Node.Add(potDivision);
        actionButtons = new(panel) { RaiseClicked = () => showToPanel(!panel.IsOpen), Accepted = OnActionAccepted };
        buttons.Add(actionButtons);
        panel.GetSendButtonText = amount => AmountToCall > 0 ? "Tố" + FormatBetCost(AmountToCall + amount) : null;
    }

    protected override void ListenToGameEvents()
    {
        this.Listen("RAISE", onRaise);
        this.Listen("CHECK", onCheck);
        this.Listen("FOLD", onFold);
        this.Listen("DIVIDE_CHIP", onDivideChip);
        this.Listen("GAMEOVER", onGameOver);
    }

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

            matchBets.Begin(ante: HasAnte ? minBet : 0);
            foreach (PlayerMatchData player in players.Where(player => SeatOf(player.Slot) != null))
            {
                ShowPlayer(player, showsFolded: immediately);
            }

            pot.IsBettingOver = IsBettingOver;
            pot.Show(players.Sum(static player => player.AmountInPot));
            ShowAllIn();
            ShowCallAmount();
            LayOutHands(players, immediately);
            showGameData();
        };
    }

    private void ShowPlayer(PlayerMatchData player, bool showsFolded)
    {
        matchBets.Place(player.Slot, player.Bet);
        BetOf(player.Slot).Show(player.Bet - player.AmountInPot);
        if (player.CardGroups.Any(static group => group.Count > 0))
        {
            matchBets.AddActive(player.Slot);
        }
        else if (showsFolded && player.MaxLoss > 0) // a newcomer has no cards either, but can lose nothing
        {
            SeatOf(player.Slot)!.StatusTag.Show(FoldedText, TagColour.Red);
        }

        if (player.Slot == MySlot)
        {
            MaxLoss = player.MaxLoss;
            canLoseAllGold = !(Seating.FindBySlot(MySlot)?.chips > MaxLoss); // the server limits the loss of players with much Gold
            inMatch = ActiveSlots.Contains(MySlot);
        }
    }

    protected override void ClearMatch()
    {
        potDivision.Clear();
        HighlightSeats();
        inMatch = false;
        matchBets = new(kind.Game.Seats);
        panel.Close();
        showdown.Hide();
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
        if (matchBets.RemoveActive(slot))
        {
            Queue.Add(() => Fold(slot));
        }
    }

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
            SeatOf(player.slotId)!.IsAllIn = player.chips == 0 && ActiveSlots.Contains(player.slotId);
        }
    }

    // ---- cards

    private void LayOutHands(IReadOnlyList<PlayerMatchData> players, bool immediately)
    {
        const int HandKind = 1;
        rows[0].Layout = GetOwnHandLayout(Seating.IsWatching);
        (int Slot, int[] Cards)[] hands =
        [
            .. players.Where(player => SeatOf(player.Slot) != null)
                .Select(player => (player.Slot, player.CardGroups
                    .Where(group => group.Kind == HandKind || player.Slot != MySlot)
                    .SelectMany(static group => group.Cards ?? [])
                    .ToArray())),
        ];
        if (immediately)
        {
            foreach ((int slot, int[] cards) in hands.Where(static hand => hand.Cards.Length > 0))
            {
                RowOf(slot).PlaceCards(cards);
                OnCardsAdded(slot, 0);
            }

            return;
        }

        // Each player gets one card, then each gets a second one, and so on.
        for (int i = 0; hands.Any(hand => hand.Cards.Length > i); i++)
        {
            foreach ((int slot, int[] cards) in hands.Where(hand => hand.Cards.Length > i))
            {
                int card = cards[i];
                Queue.Add(() => DealCard(slot, card, "card_start"));
            }
        }
    }

    /// <summary>Deals one card to a player and delays the next step of the queue.</summary>
    protected void DealCard(int slot, int card, string sound)
    {
        const double IntervalSeconds = 0.09, FlySeconds = 0.32;
        RowOf(slot).Add([card], _ => DeckPosition, turnsFaceUp: true, FlySeconds);
        PlaySound(sound, SoundChannel.Interface);
        Queue.Delay(IntervalSeconds);
        OnCardsAdded(slot, FlySeconds);
    }

    // ---- the player's actions

    /// <summary>Sends "fold", "call", "check" or "open".</summary>
    public void stateBtnAct(string action) => actionButtons.Send(Enum.Parse<BetAction>(action, ignoreCase: true));

    // The server may send only the reply or only the event for all players, so the first of the two already shows the action.
    private void OnActionAccepted(BetAction action)
    {
        if (action == BetAction.Fold)
        {
            ShowFold(MySlot);
        }
        else if (action == BetAction.Check)
        {
            ShowCheck(MySlot);
        }
    }

    /// <summary>Opens or closes the panel in which the player selects the amount of a raise.</summary>
    public void showToPanel(bool show)
    {
        if (show)
        {
            long unit = Math.Max(1, RaiseUnit);
            long goldAfterCall = Session.chipBalance - AmountToCall;
            long limit = RaiseUnit > 0 ? Math.Max(0, Math.Min(MaxRaise, goldAfterCall)) : 0;
            bool isWholeLimitOffered = canLoseAllGold || limit < unit; // if less than one bet remains, the server accepts only all of it
            limit = isWholeLimitOffered ? limit : RoundDownToUnit(limit);
            panel.Open(Math.Min(unit, limit), limit, unit, RoundDownToUnit(Math.Min(DefaultRaise, limit)));

            long RoundDownToUnit(long amount) => amount - amount % unit;
        }
        else
        {
            panel.Close();
        }
    }

    private void ShowCallAmount() => actionButtons.ShowCost(FormatBetCost(AmountToCall));

    // A player with less Gold than the bet can stay in the match by betting all of it.
    private string FormatBetCost(long bet)
    {
        long cost = Math.Min(bet, Seating.FindBySlot(MySlot)?.chips ?? 0);
        return cost <= 0 ? "" : " " + AppUtil.FormatExactMoney(cost);
    }

    protected override void OnStateEntered(TableState state)
    {
        actionButtons.Unlock();
        ShowCallAmount();
        if (HasActions(state))
        {
            PlaySound("set_turn", SoundChannel.Interface);
            actionButtons.PreventAccidentalCall();
        }
        else
        {
            actionButtons.EndTurn();
        }
    }

    // ---- actions of all players

    private void onRaise(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string type = message.ReadAsciiString();
        long total = message.ReadInt();
        long amountInPot = message.ReadInt();
        panel.Close();
        if (SeatOf(slot) == null)
        {
            return;
        }

        long returnedAmount = matchBets.TotalOf(slot) - total;
        if (returnedAmount > 0)
        {
            matchBets.Place(slot, total);
            ReturnUnmatchedBet(slot, returnedAmount, total - amountInPot);
        }
        else
        {
            // A forced bet, such as a blind, shows no status tag, unless the tag still shows an earlier action of the player.
            bool isDecision = HasAnte ? total > matchBets.Ante : type is "call" or "raise" || matchBets.HasActed(slot);
            ShowRaise(slot, total, total - amountInPot, isDecision);
        }
    }

    private void ReturnUnmatchedBet(int slot, long returnedAmount, long amountOnTable)
    {
        Seat seat = SeatOf(slot)!;
        Bet bet = BetOf(slot);
        Players.ExpectStakeReturn(slot, returnedAmount);
        Queue.Add(() =>
        {
            bet.ShowFlyingAmount(returnedAmount, bet.Centre, seat.Centre);
            bet.Show(amountOnTable);
        });
    }

    private void ShowRaise(int slot, long total, long amountOnTable, bool showsStatus)
    {
        Seat seat = SeatOf(slot)!;
        Bet bet = BetOf(slot);
        if (showsStatus)
        {
            matchBets.MarkAsActed(slot);
            bool isRaise = total > HighestBet;
            seat.StatusTag.Show(isRaise ? "TỐ" : "THEO", isRaise ? TagColour.Gold : TagColour.Jade);
        }

        matchBets.Place(slot, total);
        ShowCallAmount();
        PlaySound("raise", SoundChannel.Interface);

        // The step is queued because the bets of the last round may still have to move to the pot.
        Queue.Add(() => bet.Show(amountOnTable, from: seat.Centre));
    }

    private void onCheck(IncomingMessage message) => ShowCheck(message.ReadByte());

    private void ShowCheck(int slot)
    {
        panel.Close();
        matchBets.MarkAsActed(slot);
        ShowStatus(slot, "Xem", TagColour.Soft);
    }

    private void onFold(IncomingMessage message) => ShowFold(message.ReadByte());

    private void ShowFold(int slot)
    {
        panel.Close();
        ShowStatus(slot, FoldedText, TagColour.Red);
        if (matchBets.RemoveActive(slot))
        {
            Queue.Add(() => Fold(slot));
        }
    }

    // Does nothing if the seat already shows this text, because the reply and the event report the same action.
    private void ShowStatus(int slot, string text, TagColour colour)
    {
        if (SeatOf(slot)?.StatusTag is { } statusTag && statusTag.Text != text)
        {
            statusTag.Show(text, colour);
        }
    }

    /// <summary>Hides the status tags at the start of a betting round, except those of players who have folded.</summary>
    protected void HideStatusTagsExceptFolded()
    {
        const double MinShownSeconds = 0.8; // the next cards can arrive together with the last bet
        foreach (int slot in ActiveSlots)
        {
            SeatOf(slot)!.StatusTag.Hide(MinShownSeconds);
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

    // ---- showdown

    /// <summary>Darkens all cards on the table. Afterwards the game highlights the cards that decide the match.</summary>
    protected void ShadeAllCards()
    {
        foreach (CardRow row in (CardRow[])[.. rows, foldedCards])
        {
            row.RemoveHighlight(shadesCards: true);
        }
    }

    /// <summary>Highlights the winning cards one after the other, then shows the name of the hand. The queue waits meanwhile.</summary>
    protected void ShowBestHand(int slot, string name, IReadOnlyCollection<int> bestCards, params ReadOnlySpan<CardRow> rows)
    {
        showdown.ShowHand(name, bestCards, rows, volume: slot == MySlot ? 1 : OtherPlayersVolume);
        Queue.Delay(Showdown.ReadableAfterSeconds);
    }

    private void onDivideChip(IncomingMessage message)
    {
        List<PotShare> shares = message.ReadList(static row =>
        {
            int slot = row.ReadByte();
            row.ReadInt(); // the player's whole bet
            return new PotShare(slot, row.ReadInt());
        });
        long total = message.ReadInt();
        shares.RemoveAll(share => share.Amount <= 0 || SeatOf(share.Slot) == null);
        if (shares.Count > 0)
        {
            potDivision.Add(shares, total);
        }
    }

    private void DividePot(PotShare[] winners, long totalAmount)
    {
        // A winner with a weaker hand gets only what the better hands have not bet, so the best hand has the lowest bet.
        int[] winnerSlots = [.. winners.Select(static winner => winner.Slot).OrderBy(matchBets.TotalOf)];
        updatePot();
        Queue.Add(() => OnWinnersKnown(winnerSlots));
        Queue.Add(() => flyPotToWinner(winners, totalAmount));
    }

    // A single winner gets the whole pot. Several winners get the shares from the server, which can add up to less than the pot.
    private void flyPotToWinner(PotShare[] winners, long totalAmount)
    {
        const double LandSeconds = 0.55;
        pot.Show(totalAmount);
        foreach ((int slot, long amount) in winners)
        {
            bool isOwn = slot == MySlot;
            (Vector2 position, float scale) = isOwn ? (OwnPrizePosition, 1) : GetPrizePosition(slot);
            pot.PayWinner(winners.Length == 1 ? totalAmount : amount, position, avoidOwnCards: isOwn, scale);
            SeatOf(slot)!.DelayBalance(LandSeconds);
        }

        pot.Show(0);
        Queue.Delay(LandSeconds);
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        AddResults(results, () =>
        {
            HighlightSeats();
            EndMatch(results);
        });
    }

    /// <summary>Darkens the seats of all players except those with these seat numbers; no seat without seat numbers.</summary>
    protected void HighlightSeats(IEnumerable<int>? slots = null)
    {
        foreach (Seat seat in Seats)
        {
            seat.IsShaded = slots != null && seat.Player is { } player && !slots.Contains(player.slotId);
        }
    }

    protected override ResultLook GetResultLook(MatchResult result) => result.Grade switch
    {
        1 => base.GetResultLook(result) with { Status = "Thắng", Colour = TagColour.Gold },
        TieGrade => new("Hòa", TagColour.Soft, Sound: ""), // sharing a pot is neither a win nor a loss
        _ => base.GetResultLook(result) with { Status = "Thua", Colour = TagColour.Red },
    };
}
