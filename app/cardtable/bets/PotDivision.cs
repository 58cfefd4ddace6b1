namespace Korval.CardTable;

/// <summary>A winner's share of the pot.</summary>
internal sealed record PotShare(int Slot, long Amount);

/// <summary>Adds up the winners' shares for a moment, because the server can divide the pot in several messages.</summary>
internal sealed class PotDivision : Component
{
    private readonly List<PotShare> shares = [];
    private long potAmount;
    private Routine? waitRoutine;

    /// <summary>Called with all winners and with the amount of the whole pot, which can be more than the sum of the shares.</summary>
    public required Action<PotShare[], long> Completed { get; init; }

    public void Add(IReadOnlyCollection<PotShare> newShares, long amount)
    {
        const double OtherPotsSeconds = 0.05;
        shares.AddRange(newShares);
        potAmount += amount;
        if (waitRoutine is null or { Done: true })
        {
            waitRoutine = UntilDestroyed.After(OtherPotsSeconds, Complete);
        }
    }

    private void Complete()
    {
        PotShare[] winners =
        [
            .. shares.GroupBy(static share => share.Slot, static share => share.Amount)
                .Select(static amounts => new PotShare(amounts.Key, amounts.Sum())),
        ];
        long amount = potAmount;
        Clear();
        Completed(winners, amount);
    }

    public void Clear()
    {
        waitRoutine?.Stop();
        shares.Clear();
        potAmount = 0;
    }
}
