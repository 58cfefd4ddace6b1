using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Bets, payments and results.</summary>
internal sealed partial class XiDachController
{
    private static readonly System.Numerics.Vector2 winnerOffset = new(0, 14); // those that win stand higher
    private readonly List<Routine> payRoutines = [];
    private int lastBet = 1; // in units: the table's bet

    private Bet BetOf(int slot) => bets[Seating.SeatOfSlot(slot)];

    private long BetUnit => Table.Bet;

    // ---- the own bet

    /// <summary>Opens the panel with what the player can bet, if he may, or closes it.</summary>
    public void showToPanel(bool show)
    {
        const int Usual = 50;
        long limit = Table.BetLimitInBets > 0 ? Table.BetLimitInBets : Usual;
        long units = BetUnit == 0 ? 0 : Math.Min(Math.Min(limit, short.MaxValue), Session.chipBalance / BetUnit);
        if (show && !IsDealer && units > 0 && bets[0].Amount == 0)
        {
            panel.Open(BetUnit, units * BetUnit, BetUnit, lastBet * BetUnit);
        }
        else
        {
            panel.Close();
        }
    }

    private void SendBet()
    {
        lastBet = (int)(panel.Amount / Math.Max(1, BetUnit));
        this.Send(new OutgoingRequest("BET").WriteShort(lastBet), onFailed: () =>
        {
            if (!panel.IsOpen) // else the player chooses his next bet already
            {
                showToPanel(CurrentState?.name == "bet");
            }
        }, waitMode: 0);
    }

    /// <summary>The player waits for others, and is told why.</summary>
    internal bool ShouldShowHint()
    {
        hint.Text = IsDealer ? "Bạn là nhà cái, chờ mọi người đặt cược" : "Bạn chưa đặt cược, chờ ván sau để chơi";
        return !HoldsCards && TakesPartInMatch(MySlot) && !HasActions(CurrentState!) && (isBettingForNextMatch || !HasResults)
            && (IsDealer ? isClockRunning : isPlaying && bets[0].Amount == 0);
    }

    // ---- what all see

    private void onSetPlayerAttr(IncomingMessage message)
    {
        int slot = message.ReadByte();
        string key = message.ReadAsciiString(), content = message.ReadAsciiString();
        if (SeatOf(slot) is not { } seat)
        {
            return;
        }

        if (slot == MySlot)
        {
            panel.Close();
        }

        if (key == "bet")
        {
            if (int.TryParse(content, out int amount) && amount > 0)
            {
                AddToMatch(slot);
                PlaySound("bet", SoundChannel.Interface);
                BetOf(slot).Show(amount, from: seat.Centre);
                if (slot == MySlot)
                {
                    ShowActions(); // the server can have bet for him
                }
            }
        }
        else
        {
            Queue.Add(key == "done" ? () => ShowFinished(slot) : () => ShowPoints(slot, key, content));
        }
    }

    private void onDivideChip(IncomingMessage message)
    {
        int dealer = message.ReadByte();
        List<(int Slot, int Amount)> payments = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        payments.RemoveAll(payment => SeatOf(payment.Slot) == null);
        Queue.Add(() =>
        {
            if (SeatOf(dealer) != null && !isBettingForNextMatch)
            {
                payRoutines.Add(UntilDestroyed.Run(Pay(BetOf(dealer), payments))); // each player's can have a message of its own
            }
        });
    }

    private IEnumerator<Wait> Pay(Bet dealer, List<(int Slot, int Amount)> payments)
    {
        const double WinnersWait = 0.75;
        PlayPaymentSound(payments.Exists(static payment => payment.Amount < 0));
        foreach ((int slot, int amount) in payments.Where(static payment => payment.Amount < 0))
        {
            Bet loser = BetOf(slot);
            loser.Show(0);
            loser.Fly(-(long)amount, loser.Centre, dealer.Centre, onLanded: () => dealer.Show(dealer.Amount - amount));
        }

        yield return WinnersWait;

        PlayPaymentSound(payments.Exists(static payment => payment.Amount > 0));
        foreach ((int slot, int amount) in payments.Where(static payment => payment.Amount > 0))
        {
            Bet winner = BetOf(slot);
            dealer.Show(0);
            dealer.Fly(amount, dealer.Centre, winner.Centre, onLanded: () => winner.Show(2L * amount));
        }
    }

    private void PlayPaymentSound(bool hasPayments)
    {
        if (hasPayments)
        {
            PlaySound("bet", SoundChannel.Interface);
        }
    }

    // ---- the end

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        isClockRunning = false;
        finishedSlots.Add(MySlot);
        if (results.Exists(result => result.Slot == MySlot && result.Money == 0))
        {
            ExpectStakeReturn(MySlot, bets[0].Amount);
        }

        AddResults(results, () =>
        {
            dealerLight.Hide();
            if (results.Count > 0)
            {
                roomLight.Show(853, 500, 420, 1100, 0.5f);
            }

            foreach (MatchResult result in results.Where(result => TakesPartInMatch(result.Slot)))
            {
                ShowOutcome(rows[Seating.SeatOfSlot(result.Slot)], result);
            }

            EndMatch(results);
        });
    }

    private void ShowOutcome(CardRow row, MatchResult result)
    {
        if (result.Slot == MySlot && result.Money > 0)
        {
            row.Light(row.Codes);
            points[0].Node.OffsetTo(winnerOffset, AnimationSeconds.SelectCard);
            bets[0].Node.OffsetTo(winnerOffset, AnimationSeconds.SelectCard);
        }
        else
        {
            row.RemoveHighlight(isShaded: result.Money <= 0);
        }
    }

    private const int TieGrade = 10, WinGrade = 11;

    protected override string GetResultSound(MatchResult result) => result.Grade == WinGrade ? "phom_win" : "lost";

    protected override (string, TagColour) GetResultStatus(MatchResult result) => result.Grade switch
    {
        WinGrade => ("Thắng", TagColour.Gold),
        TieGrade => ("Hòa", TagColour.Soft),
        _ => ("Thua", TagColour.Red),
    };
}
