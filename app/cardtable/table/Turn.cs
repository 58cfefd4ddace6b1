namespace Korval.CardTable;

/// <summary>A turn of one or several players, as sent by the server.</summary>
/// <param name="Slot">The seat number of the player who is to act. -2 means the countdown to a match, -1 nobody or all players.</param>
/// <param name="Seconds">The duration of the turn.</param>
/// <param name="ElapsedSeconds">How much of this time has already passed.</param>
public readonly record struct Turn(int Slot, int Seconds, int ElapsedSeconds)
{
    public static Turn Read(IncomingMessage message)
    {
        (int slot, int seconds) = (message.ReadByte(), message.ReadShort());
        return new(slot, seconds, slot == -2 && message.RemainingBytes == 0 ? 0 : message.ReadShort()); // the elapsed time can be missing if the message announces the countdown to a match
    }
}
