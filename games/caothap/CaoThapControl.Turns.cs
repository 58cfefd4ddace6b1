using Korval.CardTable;
using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>The results of guesses: the cards that the server deals, and the end of a round.</summary>
internal sealed partial class CaoThapControl
{
    private void OnStart(TurnResult turn, int choice)
    {
        int? guess = choice == NewRoundChoice ? null : choice;
        turnRoutine = UntilDisabled.Run(PlayTurnResult(turn, guess));
    }

    private IEnumerator<Wait> PlayTurnResult(TurnResult turn, int? guess)
    {
        const double LockedAfterLossSeconds = 0.5, LossShownSeconds = 1.5;
        yield return UntilDisabled.Run(PlayShuffleAnimation(turn.ShuffleAnimationCards));
        card.Code = turn.Card;
        card.Node.TurnFaceUp();
        yield return AnimationSeconds.FlipCard; // the changes below would reveal the card before the player can see it

        AddDealtCard(turn.Card, guess);
        ShowCollectedAces(turn.CollectedAces);
        ShowGuessPrizes(turn.Prizes);
        prize.Show(0, immediately: true);
        prize.Show(turn.Prizes.Current);
        canCollectPrize |= roundCards.Count > 1;
        canGuess = !turn.IsRoundLost && turn.SecondsForNextGuess > 0;
        if (turn.IsRoundLost)
        {
            countdownRoutine?.Stop();
            card.ShadeTo(1);
            PlaySound("lost");
            ShowToast("Bạn đã thua. Chúc bạn may mắn lần sau.", ToastKind.Error);
            yield return LockedAfterLossSeconds; // a click that was meant to collect the prize must not pay for a new round
            roundActive = false;
            isBusy = false;
            UpdateControls();
            yield return this.WaitForVisibleSeconds(LossShownSeconds);
            ResetRound();
            yield break;
        }

        // The melody rises with each right guess.
        PlaySound(guess == null ? "card_start" : $"win_line_{Math.Clamp(roundCards.Count - 1, 1, 5)}");
        if (canGuess)
        {
            StartCountdown(turn.SecondsForNextGuess);
        }
        else
        {
            countdownRoutine?.Stop();
            countdownRoutine = UntilDisabled.Run(WaitForRoundEnd());
        }

        UnlockControls();
        // Clicks made before this card was visible must not count as the next guess.
        Array.ForEach(guessButtons, button => Host.Input.BlockPresses(button.Node));
    }

    // Called when no further guess is possible. The server should now end the round. If it does not, the client requests the state of
    // the round.
    private IEnumerator<Wait> WaitForRoundEnd()
    {
        const double RoundEndTimeoutSeconds = 5;
        yield return RoundEndTimeoutSeconds;
        if (!isBusy)
        {
            GetInfo();
        }
    }

    /// <summary>Flashes a hundred cards within a second, before the dealt card appears.</summary>
    private IEnumerator<Wait> PlayShuffleAnimation(IReadOnlyList<int> cards)
    {
        const int FlashedCardCount = 100;
        Voice sound = PlaySound("mnp_spin_auto");
        if (card.Code == Cards.FaceDownCard)
        {
            card.Node.TurnFaceUp();
        }

        for (int i = 0; i < FlashedCardCount && cards.Count > 0; i++)
        {
            card.Code = cards[^(i % cards.Count + 1)];
            yield return 0.01;
        }

        sound.Stop(0.03);
    }

    /// <summary>Shows a dealt card in the centre of the window, and small in the row of the round's cards.</summary>
    private void AddDealtCard(int code, int? guess)
    {
        if (code == Cards.FaceDownCard)
        {
            return;
        }

        roundCards.Add(new(code, guess));
        card.Code = code;
        if (row.Count == CaoThapLook.MaxCardsInRow)
        {
            row.RemoveCard(row.Codes[0]);
        }

        row.Add(code, CaoThapLook.CurrentCardPosition);
        row.RemoveHighlight();
        row.Node.Children[^1].Get<CardView>().GlowTo(1);
    }

    private void ShowCollectedAces(IReadOnlyList<int> codes)
    {
        foreach (int code in codes.Skip(aces.Count).Take(CaoThapLook.MaxAces - aces.Count).Where(static code => code != Cards.FaceDownCard))
        {
            aces.Add(code, CaoThapLook.CurrentCardPosition);
        }
    }

    // ---- end of a round

    /// <summary>Called when the server ends a round by itself, after the last card.</summary>
    private void OnEndGamePush(IncomingMessage message)
    {
        message.ReadByte(); // unused
        if (message.RemainingBytes != RoundOutcome.ByteCount)
        {
            return; // this is a late refusal, which has another size
        }

        RoundOutcome outcome = RoundOutcome.Read(message);
        if (outcome.RoundNumber != lastEndedRoundNumber) // the server can report the same end twice
        {
            UntilDisabled.Run(EndRoundAfter(turnRoutine, outcome));
        }
    }

    private IEnumerator<Wait> EndRoundAfter(Routine? lastTurnRoutine, RoundOutcome outcome)
    {
        if (lastTurnRoutine is { Done: false })
        {
            yield return lastTurnRoutine;
        }

        // The player can start the next round before the server reports the end of the last one.
        bool hasNextRoundStarted = lastTurnRoutine != turnRoutine || roundActive && isBusy && roundCards.Count == 0;
        if (hasNextRoundStarted)
        {
            ShowRoundNumber(outcome);
        }
        else
        {
            OnEndGame(outcome);
        }
    }

    private void ShowRoundNumber(RoundOutcome outcome)
    {
        lastEndedRoundNumber = outcome.RoundNumber;
        roundNumberLabel.Text = $"#{lastEndedRoundNumber}";
    }

    private void OnEndGame(RoundOutcome outcome)
    {
        DealtCard[] dealtCards = [.. roundCards];
        ShowRoundNumber(outcome);
        ResetRound();
        Host.Input.BlockPresses(startButton.Node, seconds: 0.5); // another click on "collect" must not pay for a new round
        if (outcome.WinAmount > 0 || outcome.IsBigWin || outcome.IsJackpot)
        {
            celebrationRoutine?.Stop();
            celebrationRoutine = UntilDisabled.Run(winCelebration.Show(dealtCards, outcome));
        }
    }
}
