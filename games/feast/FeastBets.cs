namespace Korval.Games.Feast;

/// <summary>
/// The player's chips: what lies on the faces, and what of it the server has taken. Taken ones cannot be removed.
/// </summary>
internal sealed class FeastBets
{
    private readonly int[] placed = new int[Face.Count], confirmed = new int[Face.Count];
    private int[]? last, underWay;

    /// <summary>On a face, taken or not.</summary>
    public IReadOnlyList<int> Placed => placed;

    /// <summary>What the server has taken in this round.</summary>
    public IReadOnlyList<int> Confirmed => confirmed;

    /// <summary>The last bet can be laid again, and does not lie there already.</summary>
    public bool CanRepeat => last != null && !last.SequenceEqual(placed);

    /// <summary>The last one is of an earlier round.</summary>
    public bool CanDouble => last != null && !HasConfirmed;

    /// <summary>An answer is awaited.</summary>
    public bool IsUnderWay => underWay != null;

    public bool HasConfirmed => confirmed.Any(static gold => gold > 0);

    /// <summary>One that is under way can have been taken, too.</summary>
    public bool CanWin => HasConfirmed || IsUnderWay;

    /// <summary>On a face, with what is under way.</summary>
    public int Taken(int face) => confirmed[face] + (underWay?[face] ?? 0);

    /// <summary>A new round: nothing lies there.</summary>
    public void Clear()
    {
        Array.Clear(placed);
        Array.Clear(confirmed);
        underWay = null;
    }

    /// <summary>The server has told what it has taken in this round. Where that is nothing new, a bet can still be under way.</summary>
    public void Resume(IReadOnlyList<long> own)
    {
        int[] told = [.. own.Select(static gold => (int)Math.Clamp(gold, 0, int.MaxValue))];
        if (!told.SequenceEqual(confirmed))
        {
            underWay = null;
            told.CopyTo(placed, 0);
            told.CopyTo(confirmed, 0);
        }
    }

    public void Lay(int face, int chip) => placed[face] = (int)Math.Min((long)placed[face] + chip, int.MaxValue);

    /// <summary>The last bet once more, or so many times.</summary>
    public void Repeat(int times = 1)
    {
        for (int face = 0; face < Face.Count && last != null; face++)
        {
            placed[face] = (int)Math.Clamp((long)last[face] * times, Taken(face), int.MaxValue);
        }
    }

    /// <summary>Takes back the chips that the server has not taken.</summary>
    public void Delete()
    {
        for (int face = 0; face < Face.Count; face++)
        {
            placed[face] = Taken(face);
        }
    }

    /// <summary>What is new on each face.</summary>
    public int[] New() => [.. Enumerable.Range(0, Face.Count).Select(face => placed[face] - Taken(face))];

    public void Send(int[] stakes) => underWay = stakes;

    /// <summary>The server has taken what was sent; chips laid since then are still to be confirmed.</summary>
    public void Accept()
    {
        for (int face = 0; face < Face.Count; face++)
        {
            confirmed[face] += underWay?[face] ?? 0;
        }

        underWay = null;
        last = [.. confirmed];
    }

    public void Refuse() => underWay = null;
}
