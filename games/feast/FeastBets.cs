namespace Korval.Games.Feast;

/// <summary>
/// The player's chips: what lies on the faces, and what of it the server has taken. Taken ones cannot be removed.
/// </summary>
internal sealed class FeastBets
{
    private readonly int[] placedGold = new int[DieFace.Count], confirmedGold = new int[DieFace.Count];
    private int[]? last, pendingGold;

    /// <summary>On a face, taken or not.</summary>
    public IReadOnlyList<int> PlacedGold => placedGold;

    /// <summary>What the server has taken in this round.</summary>
    public IReadOnlyList<int> ConfirmedGold => confirmedGold;

    /// <summary>The last bet can be laid again, and does not lie there already.</summary>
    public bool CanRepeat => last != null && !last.SequenceEqual(placedGold);

    /// <summary>The last one is of an earlier round.</summary>
    public bool CanDouble => last != null && !HasConfirmedBets;

    /// <summary>An answer is awaited.</summary>
    public bool IsPending => pendingGold != null;

    public bool HasConfirmedBets => confirmedGold.Any(static gold => gold > 0);

    /// <summary>One that is under way can have been taken, too.</summary>
    public bool CanWin => HasConfirmedBets || IsPending;

    /// <summary>On a face, with what is under way.</summary>
    public int GetCommittedGold(int face) => confirmedGold[face] + (pendingGold?[face] ?? 0);

    /// <summary>A new round: nothing lies there.</summary>
    public void Clear()
    {
        Array.Clear(placedGold);
        Array.Clear(confirmedGold);
        pendingGold = null;
    }

    /// <summary>The server has told what it has taken in this round. Where that is nothing new, a bet can still be under way.</summary>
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

    /// <summary>The last bet once more, or so many times.</summary>
    public void RepeatLastBet(int multiplier = 1)
    {
        for (int face = 0; face < DieFace.Count && last != null; face++)
        {
            placedGold[face] = (int)Math.Clamp((long)last[face] * multiplier, GetCommittedGold(face), int.MaxValue);
        }
    }

    /// <summary>Takes back the chips that the server has not taken.</summary>
    public void Delete()
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            placedGold[face] = GetCommittedGold(face);
        }
    }

    /// <summary>What is new on each face.</summary>
    public int[] GetUnsentGold() => [.. Enumerable.Range(0, DieFace.Count).Select(face => placedGold[face] - GetCommittedGold(face))];

    public void Send(int[] goldByFace) => pendingGold = goldByFace;

    /// <summary>The server has taken what was sent; chips laid since then are still to be confirmed.</summary>
    public void ConfirmPending()
    {
        for (int face = 0; face < DieFace.Count; face++)
        {
            confirmedGold[face] += pendingGold?[face] ?? 0;
        }

        pendingGold = null;
        last = [.. confirmedGold];
    }

    public void CancelPending() => pendingGold = null;
}
