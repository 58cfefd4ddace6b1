namespace Korval.Games.Feast;

/// <summary>
/// The player's bets in the current round. The player places chips on faces and then sends them; once the server has
/// confirmed a bet, it cannot be removed. All arrays are indexed by face.
/// </summary>
internal sealed class FeastBets
{
    private readonly int[] placedGold = new int[DieFace.Count], confirmedGold = new int[DieFace.Count];
    private int[]? lastBet, pendingGold;

    /// <summary>The Gold on each face, confirmed or not.</summary>
    public IReadOnlyList<int> PlacedGold => placedGold;

    /// <summary>The Gold on each face that the server has confirmed in this round.</summary>
    public IReadOnlyList<int> ConfirmedGold => confirmedGold;

    /// <summary>Whether repeating the last bet would change the placed chips.</summary>
    public bool CanRepeatLastBet => lastBet != null && !lastBet.SequenceEqual(placedGold);

    /// <summary>Whether the last bet can be doubled. This is possible only until the server has confirmed a bet in this round.</summary>
    public bool CanDoubleLastBet => lastBet != null && !HasConfirmedBets;

    /// <summary>Whether the server still has to reply to a bet.</summary>
    public bool IsPending => pendingGold != null;

    public bool HasConfirmedBets => confirmedGold.Any(static gold => gold > 0);

    /// <summary>Whether the player can win in this round. A pending bet counts, because the server may have accepted it.</summary>
    public bool CanWin => HasConfirmedBets || IsPending;

    /// <summary>Returns the confirmed and pending Gold on a face, which the player can no longer remove.</summary>
    public int GetCommittedGold(int face) => confirmedGold[face] + (pendingGold?[face] ?? 0);

    /// <summary>Removes all bets, because a new round begins.</summary>
    public void Clear()
    {
        Array.Clear(placedGold);
        Array.Clear(confirmedGold);
        pendingGold = null;
    }

    /// <summary>
    /// Updates the confirmed bets from the state of the round that the server has sent. If this state contains no new bets, the server may
    /// still be working on a pending bet, so that bet stays pending.
    /// </summary>
    public void SetConfirmedGold(IReadOnlyList<long> goldByFace)
    {
        int[] receivedGold = [.. goldByFace.Select(static gold => (int)Math.Clamp(gold, 0, int.MaxValue))];
        if (!receivedGold.SequenceEqual(confirmedGold))
        {
            pendingGold = null;
            receivedGold.CopyTo(placedGold, 0);
            receivedGold.CopyTo(confirmedGold, 0);
        }
    }

    public void PlaceChip(int face, int chip) => placedGold[face] = (int)Math.Min((long)placedGold[face] + chip, int.MaxValue);

    /// <summary>Replaces the placed chips with the last confirmed bet, multiplied by the given number.</summary>
    public void RepeatLastBet(int multiplier = 1)
    {
        for (int face = 0; face < DieFace.Count && lastBet != null; face++)
        {
            placedGold[face] = (int)Math.Clamp((long)lastBet[face] * multiplier, GetCommittedGold(face), int.MaxValue);
        }
    }

    /// <summary>Removes the chips that have not been sent to the server.</summary>
    public void RemoveUnsentChips()
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            placedGold[face] = GetCommittedGold(face);
        }
    }

    /// <summary>Returns the Gold on each face that has not been sent to the server.</summary>
    public int[] GetUnsentGold() => [.. Enumerable.Range(0, DieFace.Count).Select(face => placedGold[face] - GetCommittedGold(face))];

    public void SetPendingBet(int[] goldByFace) => pendingGold = goldByFace;

    /// <summary>Called when the server accepts the pending bet. Chips that were placed after this bet was sent stay unconfirmed.</summary>
    public void ConfirmPending()
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            confirmedGold[face] += pendingGold?[face] ?? 0;
        }

        pendingGold = null;
        lastBet = [.. confirmedGold];
    }

    public void CancelPending() => pendingGold = null;
}
