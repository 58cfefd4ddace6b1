namespace Korval.CardTable;

/// <summary>A turn of one or several players, as sent by the server.</summary>
/// <param name="Slot">The seat number of the player who is to act. -2 means the countdown to a match, -1 nobody or all players.</param>
/// <param name="Seconds">The duration of the turn.</param>
/// <param name="ElapsedSeconds">How much of this time has already passed.</param>
public readonly record struct Turn(int Slot, int Seconds, int ElapsedSeconds)
{
    /// <summary>The value of <see cref="Slot"/> that announces the countdown to a match.</summary>
    public const int CountdownSlot = -2;

    public bool IsCountdown => Slot == CountdownSlot;

    public static Turn Read(IncomingMessage message)
    {
        int slot = message.ReadByte();
        int seconds = message.ReadShort();

        // The elapsed time can be missing if the message announces the countdown to a match.
        bool isElapsedTimeMissing = slot == CountdownSlot && message.RemainingBytes == 0;
        return new(slot, seconds, isElapsedTimeMissing ? 0 : message.ReadShort());
    }
}
