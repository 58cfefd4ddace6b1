namespace Korval.Practice;

/// <summary>What a player has ordered on a large slot.</summary>
/// <param name="Bet">The bet for each line.</param>
/// <param name="Lines">The lines with a bet, numbered from 0.</param>
internal sealed record SpinOrder(int Bet, int[] Lines, bool IsTrial, bool IsFree = false)
{
    public int Price => IsTrial || IsFree ? 0 : Bet * Lines.Length;
}
