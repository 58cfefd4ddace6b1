namespace Korval.Practice;

/// <summary>People who have been asked to the table: for them the next match waits a little.</summary>
public abstract partial class CardTable
{
    private readonly HashSet<Account> invited = [];

    /// <summary>Runs from the first invitation after a match has begun; further ones prolong it by nothing.</summary>
    private Clock.Alarm? patience;

    private bool AwaitsGuests => patience is { Done: false } && invited.Count > 0 && HasRoom;

    /// <summary>Somebody here has invited him. Whether he declines nobody will hear.</summary>
    internal void Expect(Account guest)
    {
        const double Patience = 20;
        invited.Add(guest);
        patience ??= untilClosed.After(Patience, Arrange);
        Arrange();
    }

    private void ForgetGuests()
    {
        invited.Clear();
        patience = null;
    }
}
