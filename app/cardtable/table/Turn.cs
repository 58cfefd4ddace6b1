namespace Korval.CardTable;

/// <summary>Whose turn it is.</summary>
/// <param name="Slot">The player; -2 speaks of the start of a match, -1 of nobody or all.</param>
/// <param name="Seconds">The length of the turn.</param>
/// <param name="ElapsedSeconds">How much of it is over.</param>
public readonly record struct Turn(int Slot, int Seconds, int ElapsedSeconds)
{
    public static Turn Read(IncomingMessage message)
    {
        (int slot, int seconds) = (message.ReadByte(), message.ReadShort());
        return new(slot, seconds, slot == -2 && message.RemainingBytes == 0 ? 0 : message.ReadShort()); // a start has nothing behind it
    }
}
