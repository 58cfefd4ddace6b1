namespace Korval.Games.Feast;

/// <summary>
/// The player's bets in the current round. The player places chips on faces and then sends them; once the server has
/// confirmed a bet, it cannot be removed. All arrays are indexed by face.
/// </summary>
internal sealed class FeastBets
{
    private readonly int[] currentBets = new int[DieFace.Count], confirmedBets = new int[DieFace.Count];
    private int[]? lastBet, pendingBets;

    /// <summary>The bet on each face, confirmed or not.</summary>
    public IReadOnlyList<int> CurrentBets => currentBets;

    /// <summary>The bet on each face that the server has confirmed in this round.</summary>
    public IReadOnlyList<int> ConfirmedBets => confirmedBets;

    /// <summary>Whether repeating the last bet would change the placed chips.</summary>
    public bool CanRepeatLastBet => lastBet != null && !lastBet.SequenceEqual(currentBets);

    /// <summary>Whether the last bet can be doubled. This is possible only until the server has confirmed a bet in this round.</summary>
    public bool CanDoubleLastBet => lastBet != null && !HasConfirmedBets;

    /// <summary>Whether the server still has to reply to a bet.</summary>
    public bool HasPendingBets => pendingBets != null;

    public bool HasConfirmedBets => confirmedBets.Any(static gold => gold > 0);

    /// <summary>Whether the player can win in this round. Pending bets count, because the server may have accepted them.</summary>
    public bool HasConfirmedOrPendingBets => HasConfirmedBets || HasPendingBets;

    /// <summary>Whether the player has placed chips that have not been sent to the server.</summary>
    public bool HasUnsentBets => GetUnsentBets().Any(static gold => gold > 0);

    /// <summary>Returns the confirmed and pending bet on a face, which the player can no longer remove.</summary>
    public int GetSentBet(int face) => confirmedBets[face] + (pendingBets?[face] ?? 0);

    /// <summary>Removes all bets, because a new round begins.</summary>
    public void Clear()
    {
        Array.Clear(currentBets);
        Array.Clear(confirmedBets);
        pendingBets = null;
    }

    /// <summary>
    /// Updates the confirmed bets from the state of the round that the server has sent. If this state contains no new bets, the server may
    /// still be working on a pending bet, so that bet stays pending.
    /// </summary>
    public void SetConfirmedBets(IReadOnlyList<long> goldByFace)
    {
        int[] receivedBets = [.. goldByFace.Select(static gold => (int)Math.Clamp(gold, 0, int.MaxValue))];
        if (!receivedBets.SequenceEqual(confirmedBets))
        {
            pendingBets = null;
            receivedBets.CopyTo(currentBets, 0);
            receivedBets.CopyTo(confirmedBets, 0);
        }
    }

    public void PlaceChip(int face, int chip) => currentBets[face] = (int)Math.Min((long)currentBets[face] + chip, int.MaxValue);

    /// <summary>Replaces the placed chips with the last confirmed bet, multiplied by the given number.</summary>
    public void RepeatLastBet(int multiplier)
    {
        for (int face = 0; face < DieFace.Count && lastBet != null; face++)
        {
            currentBets[face] = (int)Math.Clamp((long)lastBet[face] * multiplier, GetSentBet(face), int.MaxValue);
        }
    }

    /// <summary>Removes the chips that have not been sent to the server.</summary>
    public void RemoveUnsentChips()
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            currentBets[face] = GetSentBet(face);
        }
    }

    /// <summary>Returns the part of the bet on each face that has not been sent to the server.</summary>
    public int[] GetUnsentBets() => [.. Enumerable.Range(0, DieFace.Count).Select(face => currentBets[face] - GetSentBet(face))];

    public void SetPendingBets(int[] goldByFace) => pendingBets = goldByFace;

    /// <summary>Called when the server accepts the pending bet. Chips that were placed after this bet was sent stay unconfirmed.</summary>
    public void ConfirmPendingBets()
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            confirmedBets[face] += pendingBets?[face] ?? 0;
        }

        pendingBets = null;
        lastBet = [.. confirmedBets];
    }

    public void CancelPendingBets() => pendingBets = null;
}
