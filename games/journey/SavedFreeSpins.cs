using Korval.Reels;

namespace Korval.Games.Journey;

/// <summary>
/// The free spins that each player has left. The server reports them only with the reply to a spin, so the client remembers them
/// when the player leaves the slot. They are kept until the program ends, even after a lost connection.
/// </summary>
internal sealed class SavedFreeSpins
{
    /// <summary>By account id. Null if the player has none left. Without an entry, their number is unknown.</summary>
    private readonly Dictionary<long, FreeSpins?> freeSpinsByPlayer = [];

    /// <summary>Gives a stake the player's free spins. Trial mode has its own, which are not saved.</summary>
    public void RestoreTo(Stake stake, long playerId)
    {
        if (!stake.IsTrial && freeSpinsByPlayer.TryGetValue(playerId, out FreeSpins? freeSpins))
        {
            stake.SetFreeSpins(freeSpins);
        }
        else
        {
            stake.ForgetFreeSpins();
        }
    }

    /// <summary>Called when a spin starts. A free spin is counted now, because the player may leave before the reply.</summary>
    public void OnSpinStarted(Stake stake, long playerId)
    {
        if (stake is { IsTrial: false, FreeSpins: { } freeSpins })
        {
            freeSpinsByPlayer[playerId] = freeSpins.AfterNextSpin;
        }
    }

    /// <summary>Called when the server has replied to a spin or refused it.</summary>
    public void Save(Stake stake, long playerId)
    {
        if (stake is { IsTrial: false, AreFreeSpinsKnown: true })
        {
            freeSpinsByPlayer[playerId] = stake.FreeSpins;
        }
    }
}
