using Korval.CardTable;

namespace Korval.Games.XiDach;

/// <summary>Bets, payments and results.</summary>
internal sealed partial class XiDachController
{
    private static readonly System.Numerics.Vector2 aboveTheCards = new(0, 14); // those that win stand higher
    private readonly List<Routine> paying = [];
    private int lastBet = 1; // in units: the table's bet

    private Bet BetOf(int slot) => bets[Seating.SeatOfSlot(slot)];

    private long Unit => Place.Bet;

    // ---- the own bet

    /// <summary>Opens the panel with what the player can bet, if he may, or closes it.</summary>
    public void showToPanel(bool show)
    {
        const int Usual = 50;
        long limit = Place.Maximum > 0 ? Place.Maximum : Usual;
        long units = Unit == 0 ? 0 : Math.Min(Math.Min(limit, short.MaxValue), Session.chipBalance / Unit);
        if (show && !IsDealer && units > 0 && bets[0].Amount == 0)
        {
            panel.Open(Unit, units * Unit, Unit, lastBet * Unit);
        }
        else
        {
            panel.Close();
        }
    }

    private void SendBet()
    {
        lastBet = (int)(panel.Amount / Math.Max(1, Unit));
        this.Send(new OutgoingRequest("BET").WriteShort(lastBet), lost: () =>
        {
            if (!panel.IsOpen) // else the player chooses his next bet already
            {
                showToPanel(CurrentState?.name == "bet");
            }
        }, waitMode: 0);
    }

    /// <summary>The player waits for others, and is told why.</summary>
    internal bool ExplainsWait()
    {
        hint.Text = IsDealer ? "Bạn là nhà cái, chờ mọi người đặt cược" : "Bạn chưa đặt cược, chờ ván sau để chơi";
        return !HoldsCards && HasBegun(MySlot) && !HasActs(CurrentState!) && (betsAreNew || !HasResults)
            && (IsDealer ? clockRuns : isPlaying && bets[0].Amount == 0);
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
                LetIn(slot);
                PlaySound("bet", SoundChannel.Interface);
                BetOf(slot).Show(amount, from: seat.Middle);
                if (slot == MySlot)
                {
                    ShowActs(); // the server can have bet for him
                }
            }
        }
        else
        {
            Queue.Add(key == "done" ? () => ShowDone(slot) : () => ShowPoints(slot, key, content));
        }
    }

    private void onDivideChip(IncomingMessage message)
    {
        int dealer = message.ReadByte();
        List<(int Slot, int Amount)> payments = message.ReadList(static row => (row.ReadByte(), row.ReadInt()));
        payments.RemoveAll(payment => SeatOf(payment.Slot) == null);
        Queue.Add(() =>
        {
            if (SeatOf(dealer) != null && !betsAreNew)
            {
                paying.Add(UntilDestroyed.Run(Pay(BetOf(dealer), payments))); // each player's can have a message of its own
            }
        });
    }

    private IEnumerator<Wait> Pay(Bet dealer, List<(int Slot, int Amount)> payments)
    {
        const double WinnersWait = 0.75;
        HearPayment(payments.Exists(static payment => payment.Amount < 0));
        foreach ((int slot, int amount) in payments.Where(static payment => payment.Amount < 0))
        {
            Bet loser = BetOf(slot);
            loser.Show(0);
            loser.Fly(-(long)amount, loser.Middle, dealer.Middle, landed: () => dealer.Show(dealer.Amount - amount));
        }

        yield return WinnersWait;

        HearPayment(payments.Exists(static payment => payment.Amount > 0));
        foreach ((int slot, int amount) in payments.Where(static payment => payment.Amount > 0))
        {
            Bet winner = BetOf(slot);
            dealer.Show(0);
            dealer.Fly(amount, dealer.Middle, winner.Middle, landed: () => winner.Show(2L * amount));
        }
    }

    private void HearPayment(bool flies)
    {
        if (flies)
        {
            PlaySound("bet", SoundChannel.Interface);
        }
    }

    // ---- the end

    private void onGameOver(IncomingMessage message)
    {
        List<MatchResult> results = MatchResult.ReadAll(message);
        clockRuns = false;
        done.Add(MySlot);
        if (results.Exists(result => result.Slot == MySlot && result.Money == 0))
        {
            ExpectStake(MySlot, bets[0].Amount);
        }

        AddResults(results, () =>
        {
            dealerLight.Hide();
            if (results.Count > 0)
            {
                roomLight.Show(853, 500, 420, 1100, 0.5f);
            }

            foreach (MatchResult result in results.Where(result => HasBegun(result.Slot)))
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
            points[0].Node.LiftTo(aboveTheCards, Motion.ChooseCard);
            bets[0].Node.LiftTo(aboveTheCards, Motion.ChooseCard);
        }
        else
        {
            row.Unlight(shaded: result.Money <= 0);
        }
    }

    private const int Drawn = 10, Won = 11;

    protected override string SoundOf(MatchResult result) => result.Grade == Won ? "phom_win" : "lost";

    protected override (string, TagColour) WordFor(MatchResult result) => result.Grade switch
    {
        Won => ("Thắng", TagColour.Gold),
        Drawn => ("Hòa", TagColour.Soft),
        _ => ("Thua", TagColour.Red),
    };
}
