using Korval.CardTable;

namespace Korval.Games.Phom;

/// <summary>The Phỏm table. It sends the player's actions and shows what the server reports; only the server knows the rules.</summary>
internal sealed class PhomController : TableController, ICardTable
{
    private const double HandsVisibleSeconds = FullHandEffect.TotalSeconds; // before the Gold moves
    private readonly OwnHand hand;
    private Routine? autoDrawRoutine, resultsRoutine, countUpSoundRoutine;

    // True while the player can draw or eat a card and has not pressed a button for that. If the field is still true when the match
    // enters the next state, the card was drawn automatically.
    private bool isAutomaticDraw;

    /// <param name="players">The cards on the table, indexed by seat.</param>
    /// <param name="hand">The local player's hand.</param>
    public PhomController(IReadOnlyList<PlayerCards> players, OwnHand hand)
        : base(new(PhomGame.Info) { CardWidths = [146, 122, 80], IgnoresUntimedTurns = true })
    {
        this.hand = hand;
        HandMelds = new(hand);
        Cards = new(players, hand, HandMelds, Seating) { DiscardEaten = ShowEating };
        EatHint = new(hand);
        ActionButtons = new(hand);
        HandReveal = new(Cards, hand, TakesPartInMatch) { FormatPoints = handPointsText };
    }

    internal TableCards Cards { get; }
    internal HandMelds HandMelds { get; }
    internal EatHint EatHint { get; }
    internal ActionButtons ActionButtons { get; }
    internal HandReveal HandReveal { get; }

    protected override bool HasOwnCards => hand.Cards.Count > 0;

    float ICardTable.ToastTop => 509; // between the discards and the player's own melds

    protected override void ListenToGameEvents()
    {
        this.Listen("MOVE", onMove);
        this.Listen("SHOW_PLAYER_CARD", onShowPlayerCard);
        this.Listen("SET_CARDS", onSetCards);
        this.Listen("SET_PLAYER_ATTR", onSetPlayerAttr);
        this.Listen("GAMEOVER", onGameOver);
        hand.Changed = () =>
        {
            ActionButtons.OnSelectionChanged();
            Queue.Add(HandMelds.Mark);
        };
    }

    protected override void ClearMatch()
    {
        autoDrawRoutine?.Stop();
        countUpSoundRoutine?.Stop();
        resultsRoutine?.Stop();
        EatHint.Hide();
        HandReveal.Clear();
        Cards.Clear();
        hand.CanSelect = hand.CanRearrange = true;
        Cards.FadeTo(1);
    }

    protected override void OnPlayerLeft(int slot) => Cards.Of(slot)!.Pile.Count = 0;

    // ---- cards

    protected override Action ReadBoard(IncomingMessage message, bool isMatchRunning, bool immediately)
    {
        const int HandSize = 9;
        IReadOnlyList<CardGroup> board = isMatchRunning ? CardGroup.ReadBoard(message) : [];
        return () =>
        {
            if (!immediately)
            {
                PlaySound("card_start", SoundChannel.Interface);
            }

            if (isMatchRunning)
            {
                Cards.Deal(CardGroup.AddHiddenHands(board, Seating, HandSize), immediately);
            }

            Queue.Add(HandMelds.Group);
        };
    }

    private void onMove(IncomingMessage message)
    {
        const double StateEventWaitSeconds = 0.1;
        CardMove move = CardMove.Read(message);
        PlaySound("card_drop", SoundChannel.Interface);
        Queue.Add(() =>
        {
            EatHint.Hide();
            ShowMove(move);
            if (Cards.IsOwn(move.FromSlot) || Cards.IsOwn(move.ToSlot))
            {
                Actions.EnableButtons();
                Queue.Add(HandMelds.Group);
                if (CurrentState is { name: "drop" } state)
                {
                    // Updates the buttons, unless the server has sent another state by then.
                    UntilDestroyed.After(StateEventWaitSeconds, () => Queue.Add(() => ShowActionsAndHints(state)));
                }
            }
        });
    }

    private void ShowMove(CardMove move)
    {
        if (Enum.IsDefined(move.To))
        {
            Cards.Move(move);
        }
        else if (Cards.Of(move.ToSlot) != null)
        {
            HandReveal.Reveal(move.ToSlot, move.Cards);
        }

        if (move.To == CardArea.Hand && Cards.IsOwn(move.ToSlot) && move.Cards.Count > 0)
        {
            Queue.Delay(AnimationSeconds.PlayCard); // the drawn card must land before the next step
        }
    }

    private void ShowEating(int slot)
    {
        TextTag statusTag = SeatOf(slot)!.StatusTag;
        statusTag.Show("ĂN", TagColour.Gold, showSeconds: 2);
        statusTag.Node.Scale = new(1);
        statusTag.Node.ScaleTo(1.2f, 2).With(Ease.BounceOut);
    }

    private void onSetCards(IncomingMessage message)
    {
        message.ReadShort();
        if (message.ReadByte() < 0)
        {
            List<int> cards = message.ReadByteList();
            Queue.Add(() =>
            {
                EatHint.Hide();
                hand.Deal(cards, immediately: true);
                HandMelds.Group();
            });
        }
    }

    // ---- the player's actions

    /// <summary>Called when the player presses the button for an action; see <see cref="Phom.ActionButtons"/>.</summary>
    public void stateBtnActions(string action)
    {
        if (action is "take" or "eat")
        {
            isAutomaticDraw = false;
        }

        SendAction(action);
    }

    private void SendAction(string action) => ActionButtons.Send(action, Actions, takesSingleCard: CurrentState?.flag == 1);

    // If the player does not act in time, a card is drawn for them one second before the turn ends.
    protected override void ShowTurn(Turn newTurn)
    {
        const double AutoDrawMarginSeconds = 1;
        bool isOwnTurnStarting = Cards.IsOwn(newTurn.Slot) && Turns.Slot != MySlot;
        base.ShowTurn(newTurn);
        autoDrawRoutine?.Stop();
        if (Cards.IsOwn(newTurn.Slot))
        {
            autoDrawRoutine = UntilDestroyed.After(newTurn.Seconds - newTurn.ElapsedSeconds - AutoDrawMarginSeconds, () =>
            {
                if (CurrentState?.name == "take")
                {
                    SendAction("take");
                    isAutomaticDraw = true;
                }
            });
        }

        if (isOwnTurnStarting)
        {
            Turns.AnnounceOwnTurn();
        }
    }

    protected override void OnStateEntered(TableState state)
    {
        const double LatePressSeconds = 0.4;
        if (state.name is not ("take" or "eat" or "remove" or "drop"))
        {
            Turns.HideOwnTurn();
        }

        if (state.name is "remove" or "drop" && isAutomaticDraw)
        {
            // Shortly after an automatic draw, a click was probably meant for the draw button.
            Host.Input.BlockPresses(buttons, LatePressSeconds);
        }

        isAutomaticDraw = state.name is "take" or "eat";
        Queue.Add(() => ShowActionsAndHints(state));
    }

    // Runs in the queue, so that all cards that were moved earlier have landed.
    private void ShowActionsAndHints(TableState state)
    {
        EatHint.Hide();
        if (state != CurrentState)
        {
            return;
        }

        ShowActions();
        if (state.name == "eat" && Cards.FindPreviousPlayerDiscards(0) is { } discards)
        {
            int[] matchingCards = HandMelds.FindCardsMatching(discards.Codes[^1]);
            if (matchingCards.Length > 0)
            {
                EatHint.Show(discards, matchingCards);
            }
        }
        else if (state.name == "drop" && Cards.HasLaidAllMelds)
        {
            hand.Select(Cards.FindCardsFittingMelds());
        }
    }

    // ---- end of the match

    private void onSetPlayerAttr(IncomingMessage message)
    {
        message.ReadByte();
        if (message.ReadAsciiString() == "full_band")
        {
            HandReveal.OnFullHandAnnounced();
        }
    }

    // Called when the match is over. The seats show their new balances later, because the balances would reveal the winner.
    private void onShowPlayerCard(IncomingMessage message)
    {
        const double MaxDelaySeconds = 5;
        int slot = message.ReadByte();
        List<int> cards = message.ReadByteList();
        foreach (Seat seat in HandReveal.HasBegun ? [] : Seats)
        {
            seat.DelayBalance(MaxDelaySeconds);
        }

        HandReveal.OnCardsReceived(slot);
        Queue.Add(() => HandReveal.Reveal(slot, cards));
    }

    // A player with nine cards has no meld, and the points of such a hand do not count.
    private static string handPointsText(IReadOnlyCollection<int> cards) => cards.Count == 9 ? "" : $"{cards.Sum(Melds.PointsOf)} điểm";

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        resultsRoutine = UntilDestroyed.Run(QueueResults(results));
    }

    // A winning full hand is shown first. Its cards can arrive after the results, so this routine waits up to a second for them.
    private IEnumerator<Wait> QueueResults(List<MatchResult> results)
    {
        const double MaxWaitSeconds = 1;
        double endTime = Host.Now + MaxWaitSeconds;
        while (Host.Now < endTime && results.Exists(IsFullHandMissing))
        {
            yield return Wait.NextFrame;
        }

        AddResults(results, () => ShowResults(results));

        // Whether the cards of another player's full hand have not arrived yet.
        bool IsFullHandMissing(MatchResult result)
        {
            bool isOtherPlayer = !Cards.IsOwn(result.Slot) && TakesPartInMatch(result.Slot) && Seating.FindBySlot(result.Slot) != null;
            return isOtherPlayer && result.Grade == (int)Grade.FullHand && !HandReveal.HasCardsOf(result.Slot);
        }
    }

    private void ShowResults(List<MatchResult> results)
    {
        EatHint.Hide();
        hand.CanSelect = hand.CanRearrange = false;
        int winner = results.FindIndex(result => result.Grade == (int)Grade.FullHand && TakesPartInMatch(result.Slot));
        if (winner >= 0)
        {
            if (Seating.IsWatching)
            {
                // Players hear the sound of their own result instead.
                PlaySound("phom_win", gain: OtherPlayersVolume);
            }

            int slot = results[winner].Slot;
            HandReveal.ShowFullHand(slot, SeatOf(slot)!, onEnded: () => HandReveal.ShowResults(results));
        }
        else
        {
            HandReveal.ShowResults(results);
        }

        EndMatch(results, HandsVisibleSeconds);
        if (results.Exists(static result => result.Money > 0))
        {
            countUpSoundRoutine = UntilDestroyed.Run(PlayCountUpSound());
        }
    }

    // Plays a sound while the winner's balance counts up.
    private IEnumerator<Wait> PlayCountUpSound()
    {
        const double CoinFlySeconds = 0.5;
        yield return HandsVisibleSeconds + CoinFlySeconds;
        using Voice sound = PlaySound("CountDown");
        yield return AnimationSeconds.CountUp;
    }

    protected override ResultLook GetResultLook(MatchResult result)
    {
        (string status, TagColour colour) = (Grade)result.Grade switch
        {
            Grade.NoMeld => ("MÓM", TagColour.Red),
            Grade.First => ("NHẤT", TagColour.Gold),
            Grade.Second => ("NHÌ", TagColour.Soft),
            Grade.Third => ("BA", TagColour.Soft),
            Grade.Fourth => ("BÉT", TagColour.Soft),
            Grade.FullHand => ("Ù", TagColour.Gold),
            _ => ("", TagColour.Soft),
        };
        ResultLook look = base.GetResultLook(result) with { Status = status, Colour = colour };

        // After a win with a full hand, the amounts that the losers pay move more slowly.
        return HandReveal.HasFullHandWinner && result.Money < 0 ? look with { RiseSeconds = 1 } : look;
    }
}
