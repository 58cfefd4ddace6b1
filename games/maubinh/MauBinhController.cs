using Korval.CardTable;

namespace Korval.Games.MauBinh;

/// <summary>The Mậu Binh table: all players arrange their cards at the same time, then the hands are compared row by row.</summary>
internal sealed class MauBinhController : TableController, ICardTable
{
    private const int ArrangeSeconds = 120;
    private readonly TableHands hands;
    private Routine? showRoutine; // shows the comparison, and removes its labels at the end of the match
    private IReadOnlyList<CardGroup> receivedBoard = []; // the cards in the latest data, even if they are not shown
    private bool isWaitingForClockStart; // true if the table data must be requested again when the clock starts
    private bool isOwnHandHidden; // the player has cards in this match, but came back too late to arrange them

    /// <param name="seatHands">The hands on the table, indexed by seat.</param>
    /// <param name="ownHand">The cards that the player arranges.</param>
    public MauBinhController(IReadOnlyList<SeatHand> seatHands, OwnHand ownHand)
        : base(new(MauBinhGame.Info) { CardWidths = [76, 114, 137], PlaysGongOnMatchStart = true, WinSound = "win", CanOwnerRemovePlayers = true })
    {
        hands = new(seatHands, Seating, TakesPartInMatch);
        Comparison = new(hands, Queue, Match);
        SpecialHandEffect = new(hands);
        Arranging = new(ownHand, hands.Own.Tags) { StepChanged = ShowActions };
        ownHand.Changed = refreshBandLabels;
    }

    internal HandArranging Arranging { get; }
    internal ComparisonShow Comparison { get; }
    internal SpecialHandEffect SpecialHandEffect { get; }

    // Revealed cards still count as held by the player, even while an effect shows them elsewhere.
    protected override bool HasOwnCards =>
        TakesPartInMatch(MySlot) && (Arranging.HasCards || isOwnHandHidden || hands.FindShownCards(MySlot) != null);

    protected override bool IsDealtIn => Arranging.HasCards;

    // Some servers report a running match only to players who take part. For all others, cards on the table mean that a match is
    // running.
    protected override bool IsMatchRunning => isPlaying || hands.All.Any(static hand => !hand.IsEmpty);

    float ICardTable.ToastTop => 482; // between the other players' hands and the player's own hand

    protected override void ListenToGameEvents()
    {
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("DROP", onDrop);
        this.Listen("GAMEOVER", onGameOver);
    }

    protected override void ClearMatch()
    {
        isWaitingForClockStart = false;
        isOwnHandHidden = false;
        Arranging.Clear();
        showRoutine?.Stop();
        Comparison.Clear();
        SpecialHandEffect.Clear();
        hands.Clear();
    }

    protected override void OnPlayerLeft(int slot)
    {
        SeatHand hand = hands.All[Seating.SeatOfSlot(slot)];
        hand.Clear();
        hand.Tags.Hide();
    }

    // ---- dealt cards

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        IReadOnlyList<CardGroup> board = CardGroup.ReadBoard(message, isMatchRunning);
        receivedBoard = board;
        int[] ownCardOrder = Arranging.Cards;
        ArrangeStep step = Arranging.Step;
        return () =>
        {
            LayOutBoard(isMatchRunning ? CardGroup.AddHiddenHands(board, Seating, HandRows.CardCount) : board, immediately, ownCardOrder);
            bool isSameHand = immediately && ownCardOrder.Length > 0 && Arranging.Cards.SequenceEqual(ownCardOrder);
            if (isSameHand && step is ArrangeStep.Arranged or ArrangeStep.Sent)
            {
                Queue.Add(() => Arranging.EnterStep(step)); // the table was only requested again: the player continues where they were
            }
        };
    }

    // If hardly any time is left, either the hands are already being sent, or the clock has not started yet. The cards are not shown
    // then, and the table data are requested again when a clock starts.
    protected override bool ShouldShowBoard(TableSnapshot table)
    {
        isWaitingForClockStart = table.IsPlaying && table.Turn.Seconds < HandArranging.AutoSendSecondsBeforeEnd;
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

        foreach (IGrouping<int, CardGroup> player in board.Where(static group => group.Count > 0).GroupBy(static group => group.Slot))
        {
            int[] cards = [.. GetRow(3), .. GetRow(2), .. GetRow(1)];
            if (player.Key == MySlot && !Seating.IsWatching)
            {
                Arranging.Deal(immediately && ownCardOrder.Order().SequenceEqual(cards.Order()) ? ownCardOrder : cards, immediately);
            }
            else if (!immediately)
            {
                hands.Of(player.Key)?.Deal();
            }
            else
            {
                hands.Of(player.Key)?.PlaceCards(cards.Length == HandRows.CardCount ? cards : SeatHand.FaceDownCards);
            }

            IReadOnlyList<int> GetRow(int kind) => player.LastOrDefault(group => group.Kind == kind)?.Cards ?? [];
        }

        Queue.Add(() => BeginArranging(immediately));
    }

    // ---- arranging

    // No status is shown in a match that is in progress, because the server does not send which hands are finished.
    private void BeginArranging(bool isMatchInProgress)
    {
        foreach (SeatPlayer player in isMatchInProgress ? [] : Seating.Players)
        {
            if (hands.Of(player.slotId) is { IsFaceDown: true } hand)
            {
                hand.Tags.ShowArrangingStatus(isDone: false);
            }
        }

        if (Arranging.HasCards)
        {
            sortDone(isArranging: true);
        }

        bool areHandsRevealed = Match.HasResults || hands.AreCardsShown;
        if (!isMatchInProgress && !areHandsRevealed && !Seats.Any(static seat => seat.HasClock))
        {
            ShowTurn(new(-1, ArrangeSeconds, 0)); // some servers send no clock event: the time runs from the deal
        }
    }

    /// <summary>Lets the player arrange the cards, or shows them as a finished hand that has not been sent.</summary>
    public void sortDone(bool isArranging) => Arranging.EnterStep(isArranging ? ArrangeStep.Arranging : ArrangeStep.Arranged);

    /// <summary>Sends the player's hand, unless it is invalid.</summary>
    public void subMidCard() => Arranging.Submit();

    private void refreshBandLabels() => Arranging.OnHandChanged();

    protected override bool HasClock(int slot) =>
        Turns.Slot == -1 && (slot == MySlot ? Arranging.HasCards : hands.Of(slot) is { IsEmpty: false });

    protected override void ShowTurn(Turn newTurn)
    {
        if (newTurn.IsCountdown || newTurn.Seconds < 1)
        {
            base.ShowTurn(newTurn);
            if (!newTurn.IsCountdown)
            {
                Arranging.CancelAutoSend();
            }

            return;
        }

        // All players arrange at the same time, whichever slot the server names. The server sends only the remaining seconds. The elapsed
        // seconds are calculated, so that the clock shows the right part of the two minutes.
        base.ShowTurn(new(-1, ArrangeSeconds, ArrangeSeconds - newTurn.Seconds));
        Arranging.ScheduleAutoSend(newTurn.Seconds);
        if (isWaitingForClockStart && newTurn.Seconds >= HandArranging.AutoSendSecondsBeforeEnd)
        {
            isWaitingForClockStart = false;
            requestTableData();
        }
    }

    private void onSetPlayerAttr(IncomingMessage message)
    {
        PlaySound("ready", SoundChannel.Interface);
        int slot = message.ReadByte();
        string name = message.ReadAsciiString();
        message.ReadAsciiString();
        bool isDone = message.ReadByte() == -2 && name == "done";
        Queue.Add(() => playerAttUpdate(slot, isDone));
    }

    private void playerAttUpdate(int slot, bool isDone)
    {
        if (slot != MySlot || Seating.IsWatching)
        {
            hands.Of(slot)?.Tags.ShowArrangingStatus(isDone);
        }
        else if (isDone)
        {
            Arranging.OnSent(); // the player may have sent the hand before returning to the table
        }
    }

    // ---- revealed hands

    // The cards are stored immediately, because the comparison that shows them may have begun already.
    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int[] cards = HandRows.ConvertFromServerOrder(message.ReadByteList());
        string handCode = message.ReadAsciiString();
        message.ReadShort();
        hands.SetShownCards(slot, cards);
        if (slot == MySlot)
        {
            hands.Own.UpdateCodes(cards);
        }

        Queue.Add(() => ShowHand(slot, cards, handCode));
    }

    private void ShowHand(int slot, int[] cards, string handCode)
    {
        foreach (SeatHand other in hands.All)
        {
            other.Tags.HideArrangingStatus();
        }

        if (slot == MySlot)
        {
            LayDownOwnHand();
        }

        if (hands.Of(slot) is not { } hand)
        {
            return;
        }

        if (hand.IsEmpty && slot != SpecialHandEffect.WinnerSlot)
        {
            hand.PlaceCards(cards); // the hands were dealt before this client opened the table
        }

        if (handCode.Length > 0)
        {
            ShowSpecialHand(slot, new(handCode, specialHandName(handCode)));
        }
        else if (Match.HasResults)
        {
            hand.RevealAll(cards); // the comparison, which normally reveals the hands, is already over
        }
    }

    private static string specialHandName(string handCode) => handCode switch
    {
        "FullStraight" => "SẢNH RỒNG",
        "FullStraightFlush" => "SẢNH RỒNG ĐỒNG HOA",
        "SixPair" => "LỤC PHÉ BÔN",
        "FivePairAndATriple" => "5 ĐÔI & 1 SÁM CÔ",
        "AllFlush" => "3 CÁI THÙNG",
        "AllStraight" => "3 CÁI SẢNH",
        _ => "THẮNG TRẮNG",
    };

    // Shows a hand that wins without a comparison. Later events wait meanwhile.
    private void ShowSpecialHand(int slot, SpecialHand specialHand)
    {
        const double ShowSeconds = 3;
        LayDownOwnHand();
        PlaySound(slot == MySlot ? "win" : "lost");
        SeatOf(slot)!.StatusTag.Show(specialHand.Name, TagColour.Gold);
        SeatOf(slot)!.ShowWinEffects();
        SpecialHandEffect.Show(slot, specialHand);
        Queue.Delay(ShowSeconds);
    }

    // Moves the player's cards from their hand to the table, where the other players' cards lie.
    private void LayDownOwnHand()
    {
        if (Arranging.HasCards)
        {
            int[] cards = hands.FindShownCards(MySlot) ?? Arranging.Cards;
            CardPosition?[] startPositions = Arranging.TakeCards(cards);
            hands.SetShownCards(MySlot, cards);
            hands.Own.ReceiveCards(cards, startPositions);
            ShowActions();
        }
    }

    private void onDrop(IncomingMessage message)
    {
        DropEntry[] sides = DropEntry.ReadAll(message);
        Queue.Add(() =>
        {
            showRoutine?.Stop();
            LayDownOwnHand();
            if (sides.Length > 0)
            {
                SpecialHandEffect.ReturnCards();
                SpecialHandEffect.Clear();
                showRoutine = UntilDestroyed.Run(BandShow(sides));
            }
        });
    }

    // Compares the local player's hand with all others or, for spectators, that of the first player in the server's list.
    private IEnumerator<Wait> BandShow(DropEntry[] sides)
    {
        bool isOwnHandCompared = HasOwnCards && sides.Any(side => side.slotId == MySlot);
        return Comparison.Play(new(sides), focusSlot: isOwnHandCompared ? MySlot : sides[0].slotId);
    }

    // ---- results

    private void onGameOver(IncomingMessage message)
    {
        const double PointsReadingSeconds = 1;
        List<MatchResult> results = MatchResult.ReadAll(message);
        Arranging.CancelAutoSend();
        AddResults(results, () =>
        {
            LayDownOwnHand();
            EndMatch([.. results.Where(result => Seating.FindBySlot(result.Slot) != null)]);
            showRoutine?.Stop();
            if (SpecialHandEffect.WinnerSlot == null)
            {
                showRoutine = UntilDestroyed.After(PointsReadingSeconds, hands.HideTags);
            }

            SpecialHandEffect.MakeRoomForResults();
            hands.RevealShownHands();
        });
    }

    protected override ResultLook GetResultLook(MatchResult result)
    {
        string rank = result.Grade switch { 1 => "NHẤT", 2 => "NHÌ", 3 => "BA", 4 => "BÉT", _ => "" };
        return base.GetResultLook(result) with { Status = result.Money == 0 ? "HÒA" : rank };
    }
}
