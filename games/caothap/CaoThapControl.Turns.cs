using Korval.CardTable;
using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>What the server has dealt and paid, as the player sees it.</summary>
internal sealed partial class CaoThapControl
{
    private void OnStart(TurnResult turn, int choice) => turnRoutine = UntilDisabled.Run(PlayTurnResult(turn, choice == NewRound ? null : choice));

    private IEnumerator<Wait> PlayTurnResult(TurnResult turn, int? guess)
    {
        const double LossIsSeen = 0.5, LostStays = 1.5;
        yield return UntilDisabled.Run(Shuffle(turn.ShuffledCards));
        card.Code = turn.Card;
        card.Node.TurnFaceUp();
        yield return AnimationSeconds.FlipCard; // nothing tells it before

        AddDealtCard(turn.Card, guess);
        CollectAces(turn.CollectedAces);
        Show(turn.Prizes);
        prize.Show(0, immediately: true);
        prize.Show(turn.Prizes.Current);
        canCollect |= dealt.Count > 1;
        canGuess = !turn.IsLost && turn.GuessSeconds > 0;
        if (turn.IsLost)
        {
            countdown?.Stop();
            card.ShadeTo(1);
            PlaySound("lost");
            ShowToast("Bạn đã thua. Chúc bạn may mắn lần sau.", ToastKind.Error);
            yield return LossIsSeen; // a press that was meant for the prize pays for no further round
            (roundActive, isBusy) = (false, false);
            UpdateControls();
            yield return this.WaitVisibleSeconds(LostStays);
            ResetRound();
            yield break;
        }

        PlaySound(guess == null ? "card_start" : $"win_line_{Math.Clamp(dealt.Count - 1, 1, 5)}"); // it climbs with each right guess
        if (canGuess)
        {
            StartCountdown(turn.GuessSeconds);
        }
        else
        {
            countdown?.Stop();
            countdown = UntilDisabled.Run(WaitForRoundEnd());
        }

        UnlockControls();
        Array.ForEach(guessButtons, arrow => Host.Input.BlockPresses(arrow.Node)); // who has pressed on while he waited for this card has not seen it
    }

    // No guess follows, so the server ends the round. Where it does not, it is asked.
    private IEnumerator<Wait> WaitForRoundEnd()
    {
        const double Patience = 5;
        yield return Patience;
        if (!isBusy)
        {
            GetInfo();
        }
    }

    /// <summary>A hundred cards pass by in a second.</summary>
    private IEnumerator<Wait> Shuffle(IReadOnlyList<int> cards)
    {
        const int Shown = 100;
        Voice running = PlaySound("mnp_spin_auto");
        if (card.Code == Cards.FaceDownCard)
        {
            card.Node.TurnFaceUp();
        }

        for (int i = 0; i < Shown && cards.Count > 0; i++)
        {
            card.Code = cards[^(i % cards.Count + 1)];
            yield return 0.01;
        }

        running.Stop(0.03);
    }

    /// <summary>The card lies in the middle, and small in the row.</summary>
    private void AddDealtCard(int code, int? guess)
    {
        if (code == Cards.FaceDownCard)
        {
            return;
        }

        dealt.Add(new(code, guess));
        card.Code = code;
        if (row.Count == CaoThapLook.MaxRowCards)
        {
            row.Take(row.Codes[0]);
        }

        row.Add(code, CaoThapLook.CurrentCardPosition);
        row.RemoveHighlight();
        row.Node.Children[^1].Get<CardView>().GlowTo(1);
    }

    private void CollectAces(IReadOnlyList<int> codes)
    {
        foreach (int code in codes.Skip(aces.Count).Take(CaoThapLook.MaxAces - aces.Count).Where(static code => code != Cards.FaceDownCard))
        {
            aces.Add(code, CaoThapLook.CurrentCardPosition);
        }
    }

    // ---- the round is over

    /// <summary>The server can end a round by itself, when the last card has been seen.</summary>
    private void OnEndGamePush(IncomingMessage message)
    {
        message.ReadByte(); // it means nothing here
        if (message.RemainingBytes == RoundOutcome.ByteCount && RoundOutcome.Read(message) is var outcome && outcome.RoundNumber != lastEndedRound) // else a late refusal, or told before
        {
            UntilDisabled.Run(EndRoundAfter(turnRoutine, outcome));
        }
    }

    private IEnumerator<Wait> EndRoundAfter(Routine? last, RoundOutcome outcome)
    {
        if (last is { Done: false })
        {
            yield return last;
        }

        bool nextBegins = last != turnRoutine || roundActive && isBusy && dealt.Count == 0; // the player has not waited for it
        if (nextBegins)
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
        lastEndedRound = outcome.RoundNumber;
        number.Text = $"#{lastEndedRound}";
    }

    private void OnEndGame(RoundOutcome outcome)
    {
        DealtCard[] way = [.. dealt];
        ShowRoundNumber(outcome);
        ResetRound();
        Host.Input.BlockPresses(start.Node, seconds: 0.5); // who presses once more for his prize stakes no further round
        if (outcome.WinAmount > 0 || outcome.IsBigWin || outcome.IsJackpot)
        {
            celebrationRoutine?.Stop();
            celebrationRoutine = UntilDisabled.Run(winCelebration.Show(way, outcome));
        }
    }
}
