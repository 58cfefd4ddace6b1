namespace Korval.Practice;

/// <summary>A table at which cards are played.</summary>
public abstract class CardTable(TableOrder order)
{
    public TableOrder Order { get; } = order;
    public PracticeServer Server => Order.Server;

    /// <summary>Those at the table, seated or watching.</summary>
    public abstract IReadOnlyCollection<Account> Players { get; }
    public abstract int SeatCount { get; }
    public abstract int SeatsTaken { get; }

    /// <summary>Brings a player to the table.</summary>
    public abstract void Enter(Session session);

    /// <summary>He goes, by his own will or because his link is cut.</summary>
    public abstract void Leave(Session session);
}
