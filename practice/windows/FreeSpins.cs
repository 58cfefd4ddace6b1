namespace Korval.Practice;

/// <summary>A player's free spins. They use the bet and the lines of the spin that won them. This class is stored.</summary>
internal sealed class FreeSpins
{
    public int Left { get; set; }
    public int Bet { get; set; }
    public int[] Lines { get; set => field = [.. value.Where(SlotRules.IsValidLine)]; } = [];

    /// <summary>Returns what is played instead of an order: a free spin, if any are left.</summary>
    public SpinOrder ApplyTo(SpinOrder order) => Left > 0
        ? order with { Bet = Bet > 0 ? Bet : order.Bet, Lines = Lines, IsFree = true } // free spins from older files contain no bet
        : order;

    /// <summary>Called after each spin, which can have used a free spin and won others.</summary>
    public void OnSpun(SpinOrder order, int awardedSpins)
    {
        Left += awardedSpins - (order.IsFree ? 1 : 0);
        Bet = order.Bet;
        Lines = order.Lines;
    }
}
