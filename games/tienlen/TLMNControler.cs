using Korval.CardTable;

namespace Korval.Games.TienLen;

/// <summary>The Tiến Lên table. It sends the player's actions and shows what the server reports; only the server knows the rules.</summary>
internal class TLMNControler(TableKind kind) : TableController(kind)
{
    // Assigned by TienLenLook. The piles are indexed by the seat on the screen.
    internal readonly HandPile[] piles = new HandPile[TienLenGame.Info.Seats];
    internal OwnHand hand = null!;
    internal PlayArea playArea = null!;
    internal RevealedHands revealedHands = null!, ownRevealedHand = null!;
    internal WinEffect whiteWinEffect = null!;
    internal Button playButton = null!, passButton = null!, unselectButton = null!;

    private HandPiles otherHands = null!;
    private PassDetector passDetector = null!;

    // Slots of players whose hand won as soon as it was dealt, and of players who have not played a single card ("cóng").
    private readonly HashSet<int> slotsWithWhiteWin = [], slotsWithoutPlayedCards = [];
    private Routine? announcementRoutine;

    public TLMNControler() : this(new(TienLenGame.Info) { IgnoresUntimedTurns = true, CoinsFlyToFirstWinner = true }) { }

    protected override bool HasOwnCards => hand.Cards.Count > 0;

    /// <summary>Whether the server also sends the cards on the table to players who do not take part in the match.</summary>
    protected virtual bool DoSpectatorsReceiveCards => false;

    protected override void OnCreated()
    {
        base.OnCreated();
        playArea.FlyingCardLayer = flyingCardLayer;
        otherHands = new(piles, Seating);
        passDetector = new() { Passed = ShowPass };
        Node.Add(passDetector);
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
            else
            {
                otherHands.SetCount(group.Slot, group.Count);
                if (!immediately)
                {
                    otherHands.PileOf(group.Slot)?.Deal(group.Count);
                }
            }
        }
    }

    protected override void ClearMatch()
    {
        announcementRoutine?.Stop();
        passDetector.CancelPendingPass();
        slotsWithWhiteWin.Clear();
        slotsWithoutPlayedCards.Clear();
        whiteWinEffect.Hide();
        hand.Clear();
        playArea.Clear();
        revealedHands.Clear();
        ownRevealedHand.Clear();
        otherHands.Clear();
    }

    protected override void OnPlayerLeft(int slot) => otherHands.SetCount(slot, 0);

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

        otherHands.OnSeatsMoved();
    }

    // ---- the player's actions

    /// <summary>Handles the buttons: "fire" plays the selected cards, "pass" passes, "unselect" clears the selection.</summary>
    public void stateBtnsAction(string action)
    {
        switch (action)
        {
            case "unselect":
                hand.ClearSelection();
                break;
            case "pass" or "fire" when passButton.Waiting || playButton.Waiting:
                break; // the server has not replied to the previous action yet
            case "pass":
                Actions.SendAction(new("PASS_TURN"), null, passButton);
                break;
            case "fire" when hand.SelectedCodes is not { Count: > 0 }:
                Host.Get<AppUtil>().ShowMessage("Bạn chưa chọn bài");
                break;
            case "fire":
                PlaySelectedCards();
                break;
        }
    }

    private void PlaySelectedCards()
    {
        OutgoingRequest request = new("FIRE_CARD");
        bool expectsSingleCard = CurrentState?.flag == 1;
        request = expectsSingleCard ? request.WriteByte(hand.SelectedCodes[0]) : request.WriteByteList(hand.SelectedCodes);
        Actions.SendAction(request, hand.ShakeSelected, playButton);
    }

    private void OnSelectionChanged()
    {
        bool hasSelection = hand.SelectedCodes.Count > 0;
        playButton.LooksDisabled = !hasSelection;
        unselectButton.Usable = hasSelection;
    }

    // If no cards are on the table, the player starts a new round and cannot pass.
    private void UpdatePassButton() => passButton.LooksDisabled = playArea.CardCount == 0;

    // ---- turns and moves of all players

    protected override void OnStateEntered(TableState state)
    {
        UpdatePassButton();
        if (state.name == "turn")
        {
            passDetector.CancelPendingPass(MySlot);
            Turns.AnnounceOwnTurn();
        }
        else
        {
            Turns.HideOwnTurn();
        }
    }

    protected override void ShowTurn(Turn newTurn)
    {
        base.ShowTurn(newTurn);
        passDetector.OnTurnChanged(Turns.Slot);
    }

    private void ShowPass(int slot)
    {
        if (SeatOf(slot) is { Player: not null } seat)
        {
            seat.StatusTag.Show("Bỏ lượt", TagColour.Soft, showSeconds: 1.4);
            otherHands.PileOf(slot)?.HasPassed = playArea.CardCount > 0;
        }
    }

    private void onMove(IncomingMessage message)
    {
        const double PauseSeconds = 0.1;
        const int MaxWaitingSteps = 6; // each move takes two
        List<int> cards = message.ReadByteList();
        int slot = message.ReadByte();
        passDetector.OnCardsPlayed(slot);
        otherHands.PileOf(slot)?.HasPassed = false; // not in the queue, because the player can pass before these cards are shown
        if (slot == Turns.Slot)
        {
            Turns.Stop(); // the server may announce the next turn much later
        }

        Queue.Add(() =>
        {
            // Moves that arrive together are shown one after another, but only the last three: the player's turn may have begun.
            if (Queue.WaitingStepCount < MaxWaitingSteps)
            {
                Queue.Delay(playArea.SecondsUntilCardsLand + PauseSeconds);
            }
        });
        Queue.Add(() =>
        {
            PlaySound("card_drop", SoundChannel.Interface, gain: 0.4f); // the cards leave the hand; the same sound is louder when they land
            if (slot == MySlot && !Seating.IsWatching)
            {
                Actions.EnableButtons();
                playArea.Play(cards, hand.RemoveCards(cards), turnsFaceUp: false);
            }
            else if (otherHands.PileOf(slot) is { } pile)
            {
                playArea.Play(cards, [.. cards.Select(_ => (CardPosition?)pile.FrontCardPosition)], turnsFaceUp: true);
                otherHands.RemoveCards(slot, cards.Count);
            }

            UpdatePassButton();
        });
    }

    private void onClearCards(IncomingMessage message) => Queue.Add(() =>
    {
        playArea.Clear();
        UpdatePassButton();
        otherHands.ClearPasses();
    });

    // ---- special hands

    protected bool HasWhiteWin(int slot) => slotsWithWhiteWin.Contains(slot);

    /// <summary>
    /// Whether to announce a special hand, such as four cards of one rank. The server also reports hands that are not announced.
    /// </summary>
    protected virtual bool ShouldShowSpecialHand(string handKey, int eventKind) => eventKind is 0 or 2;

    protected static string specialHandLabel(string handKey) => handKey switch
    {
        "freeze" => "CÓNG",
        "3_sequence_pair" => "3 đôi thông",
        "4_sequence_pair" => "4 đôi thông",
        "finish_by_3_of_spade_fail" or "finish_by_3_of_spade_block" => "Chặn kết 3 bích",
        "finish_by_3_of_spade_success" => "Kết 3 bích",
        "quad_pair" => "Tứ quý",
        "white_win" => "THẮNG TRẮNG",
        _ => "",
    };

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string key = message.ReadAsciiString();
        message.ReadAsciiString();
        int kind = message.ReadByte();
        string label = specialHandLabel(key);
        if (key == "pass_turn")
        {
            passDetector.OnPassReported(slot);
        }
        else if (label.Length > 0 && ShouldShowSpecialHand(key, kind))
        {
            ShowSpecialHand(slot, key, label);
        }
    }

    private void ShowSpecialHand(int slot, string key, string label)
    {
        if (key == "freeze")
        {
            slotsWithoutPlayedCards.Add(slot);
            SeatOf(slot)?.StatusTag.Show(label, TagColour.Red);
            return;
        }

        bool isWhiteWin = key == "white_win";
        Queue.Add(() =>
        {
            announcementRoutine?.Stop();
            announcementRoutine = UntilDestroyed.Run(Announce(label, wasPlayed: key.EndsWith("_pair", StringComparison.Ordinal), isWhiteWin));
        });
        if (isWhiteWin)
        {
            slotsWithWhiteWin.Add(slot); // the cards arrive next and determine the name of the hand
            whiteWinEffect.Show(0, 0.45, 1.3, 1.8, 2.7, 3.2);
            SeatOf(slot)?.ShowWinEffects();
        }
    }

    // A special hand that was played is announced only after its cards have landed.
    private IEnumerator<Wait> Announce(string label, bool wasPlayed, bool endsMatch)
    {
        if (wasPlayed)
        {
            yield return AnimationSeconds.PlayCard;
            playArea.Node.Shake(12, 0.4);
        }

        PlaySound("start_match", SoundChannel.Interface);
        banner.Announce(label, endsMatch);
    }

    // ---- results

    private void onShowPlayerCard(IncomingMessage message)
    {
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        Queue.Add(() =>
        {
            bool? hasWhiteWin = slotsWithWhiteWin.Count == 0 ? null : HasWhiteWin(slot);
            if (slot == MySlot && !Seating.IsWatching)
            {
                CardPosition?[] positions = hand.RemoveCards(cards);
                ownRevealedHand.Show(0, cards, i => positions[i], turnsFaceUp: false, hasWhiteWin);
            }
            else if (TakesPartInMatch(slot) && otherHands.PileOf(slot) is { } pile)
            {
                int seat = Seating.SeatOfSlot(slot);
                RevealedHands hands = seat == 0 ? ownRevealedHand : revealedHands;
                hands.Show(seat, cards, _ => pile.FrontCardPosition, turnsFaceUp: true, hasWhiteWin);
                otherHands.SetCount(slot, 0);
            }

            if (hasWhiteWin == true)
            {
                banner.ShowDetail(WhiteWin.NameOf(cards));
            }
        });
    }

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        passDetector.Stop();
        AddResults(results, () =>
        {
            Queue.Delay(playArea.SecondsUntilCardsLand); // the winner's last card must have landed
            Queue.Add(() => ShowResults(results));
        });
    }

    private void ShowResults(IReadOnlyList<MatchResult> results)
    {
        foreach (MatchResult result in results)
        {
            otherHands.PileOf(result.Slot)?.HideCount();
        }

        if (TakesPartInMatch(MySlot) && results.Any(result => result.Slot == MySlot && result.Money > 0))
        {
            ShowOwnWin();
        }

        EndMatch(results);
    }

    /// <summary>Called when the player has won, to show an additional effect.</summary>
    protected virtual void ShowOwnWin() { }

    protected override ResultLook GetResultLook(MatchResult result)
    {
        TagColour colour = result.Money > 0 ? TagColour.Gold : TagColour.Soft;
        // "CÓNG" (the player has not played a single card) says more than the grade.
        string text = slotsWithoutPlayedCards.Contains(result.Slot) ? specialHandLabel("freeze") : GetResultText(result);
        return base.GetResultLook(result) with { Status = text, Colour = colour };
    }

    protected virtual string GetResultText(MatchResult result) => result.Grade switch { 1 => "NHẤT", 4 => "BÉT", _ => "HÒA" };
}
