using Korval.CardTable;
using Korval.MiniGames;

namespace Korval.Games.CaoThap;

/// <summary>What the server has dealt and paid, as the player sees it.</summary>
internal sealed partial class CaoThapControl
{
    private void OnStart(Turn next, int choice) => turn = UntilDisabled.Run(PlayTurnResult(next, choice == NewRound ? null : choice));

    private IEnumerator<Wait> PlayTurnResult(Turn next, int? guess)
    {
        const double LossIsSeen = 0.5, LostStays = 1.5;
        yield return UntilDisabled.Run(Shuffle(next.Shuffled));
        card.Code = next.Card;
        card.Node.TurnOver();
        yield return Motion.TurnCard; // nothing tells it before

        Lay(next.Card, guess);
        Collect(next.Collected);
        Show(next.Prizes);
        prize.Show(0, atOnce: true);
        prize.Show(next.Prizes.Now);
        mayCollect |= dealt.Count > 1;
        mayGuess = !next.IsLost && next.Seconds > 0;
        if (next.IsLost)
        {
            countdown?.Stop();
            card.ShadeTo(1);
            PlaySound("lost");
            Say("Bạn đã thua. Chúc bạn may mắn lần sau.", Toast.Bad);
            yield return LossIsSeen; // a press that was meant for the prize pays for no further round
            (roundActive, busy) = (false, false);
            ShowControls();
            yield return this.SecondsOf(LostStays);
            ResetRound();
            yield break;
        }

        PlaySound(guess == null ? "card_start" : $"win_line_{Math.Clamp(dealt.Count - 1, 1, 5)}"); // it climbs with each right guess
        if (mayGuess)
        {
            StartCountdown(next.Seconds);
        }
        else
        {
            countdown?.Stop();
            countdown = UntilDisabled.Run(AwaitEnd());
        }

        Free();
        Array.ForEach(arrows, arrow => Host.Input.HoldOff(arrow.Node)); // who has pressed on while he waited for this card has not seen it
    }

    // No guess follows, so the server ends the round. Where it does not, it is asked.
    private IEnumerator<Wait> AwaitEnd()
    {
        const double Patience = 5;
        yield return Patience;
        if (!busy)
        {
            GetInfo();
        }
    }

    /// <summary>A hundred cards pass by in a second.</summary>
    private IEnumerator<Wait> Shuffle(IReadOnlyList<int> cards)
    {
        const int Shown = 100;
        Voice running = PlaySound("mnp_spin_auto");
        if (card.Code == Cards.Hidden)
        {
            card.Node.TurnOver();
        }

        for (int i = 0; i < Shown && cards.Count > 0; i++)
        {
            card.Code = cards[^(i % cards.Count + 1)];
            yield return 0.01;
        }

        running.Stop(0.03);
    }

    /// <summary>The card lies in the middle, and small in the row.</summary>
    private void Lay(int code, int? guess)
    {
        if (code == Cards.Hidden)
        {
            return;
        }

        dealt.Add(new(code, guess));
        card.Code = code;
        if (row.Count == CaoThapLook.Slots)
        {
            row.Take(row.Codes[0]);
        }

        row.Add(code, CaoThapLook.InPlay);
        row.Unlight();
        row.Node.Children[^1].Get<CardView>().GlowTo(1);
    }

    private void Collect(IReadOnlyList<int> codes)
    {
        foreach (int code in codes.Skip(aces.Count).Take(CaoThapLook.Aces - aces.Count).Where(static code => code != Cards.Hidden))
        {
            aces.Add(code, CaoThapLook.InPlay);
        }
    }

    // ---- the round is over

    /// <summary>The server can end a round by itself, when the last card has been seen.</summary>
    private void OnEndGamePush(IncomingMessage note)
    {
        note.ReadByte(); // it means nothing here
        if (note.Left == Outcome.Length && Outcome.Read(note) is var outcome && outcome.Round != ended) // else a late refusal, or told before
        {
            UntilDisabled.Run(EndAfter(turn, outcome));
        }
    }

    private IEnumerator<Wait> EndAfter(Routine? last, Outcome outcome)
    {
        if (last is { Done: false })
        {
            yield return last;
        }

        bool nextBegins = last != turn || roundActive && busy && dealt.Count == 0; // the player has not waited for it
        if (nextBegins)
        {
            ShowNumber(outcome);
        }
        else
        {
            OnEndGame(outcome);
        }
    }

    private void ShowNumber(Outcome outcome)
    {
        ended = outcome.Round;
        number.Text = $"#{ended}";
    }

    private void OnEndGame(Outcome outcome)
    {
        Dealt[] way = [.. dealt];
        ShowNumber(outcome);
        ResetRound();
        Host.Input.HoldOff(start.Node, seconds: 0.5); // who presses once more for his prize stakes no further round
        if (outcome.Won > 0 || outcome.IsBig || outcome.IsJackpot)
        {
            celebration?.Stop();
            celebration = UntilDisabled.Run(won.Show(way, outcome));
        }
    }
}
