namespace Korval.Games.TaiXiu;

/// <summary>The bets on one of the two sides. Side 0 is Tài (a sum of 11 or more), side 1 is Xỉu.</summary>
internal sealed class BettingSide(int playerCount = 0, long pot = 0, long ownBet = 0)
{
    public int PlayerCount { get; private set; } = playerCount;
    public long Pot { get; private set; } = pot;

    /// <summary>The local player's bet on this side.</summary>
    public long OwnBet { get; private set; } = ownBet;

    /// <summary>Whether the server still has to reply to a bet of the local player.</summary>
    public bool IsBetPending { get; private set; }

    public void SetPot(int newPlayerCount, long newPot)
    {
        PlayerCount = newPlayerCount;
        Pot = newPot;
    }

    public void BeginBet() => IsBetPending = true;

    /// <param name="acceptedGold">The bet; 0 if the server has refused it.</param>
    public void FinishBet(long acceptedGold)
    {
        OwnBet += acceptedGold;
        IsBetPending = false;
    }
}
