using System.Globalization;

namespace Korval.Reels;

/// <summary>
/// A large slot that the player can try for nothing, at a stake of its own. Free spins that he has left behind wait for him
/// at the stake that has won them.
/// </summary>
/// <param name="askAfter">Seconds from the press to the request.</param>
public abstract class TrialSlot(double askAfter = 0.5) : SlotGame(askAfter)
{
    private const int TrialPlace = 3;

    private (int Bet, bool Trial) playedFor;
    private int lastReal;
    private Routine? asking;

    /// <summary>Plays for nothing; 0 when the server offers none.</summary>
    protected int TrialBet { get; set; }

    protected override string WinSound => "win_1";
    protected override double EachLine => 2;
    protected override double NextSpin(SlotSpin spin) => spin.BigWin || spin.Jackpot ? 5.2 : spin.Lines.Count > 0 ? 2.2 : 0.5;

    /// <summary>Free spins go on at once, whatever is celebrated.</summary>
    protected override double ControlsBack(SlotSpin spin) => spin.Free > 0 ? 0 : spin.Jackpot ? 7 : spin.BigWin ? 5 : base.ControlsBack(spin);

    // Only a line leads to it.
    protected override bool BringsBonus(SlotSpin spin) => spin.Bonus > 0 && spin.Lines.Count > 0;

    protected override void OnCreated()
    {
        base.OnCreated();
        Stake.Changed.Listen(UntilDestroyed, _ => FollowStake());
    }

    protected override void Join()
    {
        this.SendAside(new OutgoingRequest("MINIGAME.GET_POT_ALL"), Host.Get<Jackpots>().Read);
        base.Join();
    }

    protected override void Released() => IsOutdated = true;

    protected override void Offer(IReadOnlyList<int> bets)
    {
        TrialBet = bets.ElementAtOrDefault(TrialPlace);
        Stake.Bets = [.. bets.Where(static (_, place) => place != TrialPlace)];
    }

    // ---- trial play

    public override void Try() => Try(TrialBet > 0 ? TrialBet : Stake.Bet);

    /// <summary>Switches trial play on at the present bet and with all lines, or off.</summary>
    public void Try(bool on)
    {
        if (on)
        {
            Try(Stake.Bet);
            ChooseAllLines();
        }
        else
        {
            Stake.Bet = Stake.Bets.Contains(Stake.Bet) ? Stake.Bet : lastReal;
            Stake.Trial = false;
        }
    }

    // ---- free spins

    /// <summary>Only then his free spins are asked for.</summary>
    protected virtual bool HasChosenStake => Stake.Bet > 0;

    protected void FollowStake()
    {
        if (!HasChosenStake)
        {
            playedFor = default;
            Stake.ForgetFree();
            return;
        }

        if (playedFor == (Stake.Bet, Stake.Trial))
        {
            return;
        }

        playedFor = (Stake.Bet, Stake.Trial);
        Stake.ForgetFree(); // they stay with their stake
        if (!Stake.Trial && IsOn)
        {
            lastReal = Stake.Bet;
            AskFreeSpins(Stake.Bet);
        }
    }

    /// <summary>Free spins that have waited at a stake are played for this.</summary>
    /// <param name="chosen">The stake at which they have waited.</param>
    /// <param name="told">What the server says with them.</param>
    protected virtual int FreeBet(int chosen, int told) => chosen;

    private void AskFreeSpins(int bet)
    {
        asking?.Stop();
        asking = this.AskUntilTold(new OutgoingRequest(Command + ".GET_INFO_DETAIL").WriteInt(bet).WriteString(Key), answer =>
        {
            int left = answer.ReadInt();
            answer.ReadInt(); // the jackpot, which comes with the news
            (string lines, int freeBet) = (answer.ReadString(), answer.ReadInt());
            if (playedFor == (bet, false))
            {
                left = Stake.KnowsFree ? Stake.Free?.Left ?? 0 : left; // a spin has told of them since
                Stake.TellFree(left > 0 ? new(left, FreeBet(bet, freeBet), ReadLines(lines)) : null);
            }
        });
    }

    // As "0-4-9"; without any those that are chosen are played.
    private IReadOnlyList<int> ReadLines(string text)
    {
        int[] lines = [.. text.Split('-').Select(static piece => int.TryParse(piece, NumberStyles.None, CultureInfo.InvariantCulture, out int line) ? line : -1)
            .Where(static line => line is >= 0 and < PayLines.Count).Distinct()];
        return lines.Length > 0 ? lines : Stake.Lines;
    }
}
