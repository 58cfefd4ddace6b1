using System.Globalization;

namespace Korval.AccountUi.Inbox;

/// <summary>A message from the portal to the player.</summary>
/// <param name="SentUnixMilliseconds">When the message was sent, in milliseconds since 1970 (UTC).</param>
internal sealed record SystemMessage(string Text, long SentUnixMilliseconds, bool IsRead)
{
    public static SystemMessage Read(IncomingMessage row)
    {
        row.ReadLong();
        row.ReadLong();
        row.ReadAsciiString();
        SystemMessage message = new(row.ReadString(), row.ReadLong(), row.ReadBool());
        row.ReadByte();
        return message;
    }
}

internal static class MessageTime
{
    // Times outside this range could not be converted to every time zone.
    private static readonly long minUnixMilliseconds = DateTimeOffset.UnixEpoch.AddYears(-1900).ToUnixTimeMilliseconds();
    private static readonly long maxUnixMilliseconds = DateTimeOffset.UnixEpoch.AddYears(8000).ToUnixTimeMilliseconds();

    /// <summary>Returns the date and the time in the player's time zone.</summary>
    /// <param name="clock">Provides the time zone.</param>
    /// <param name="unixMilliseconds">The time in milliseconds since 1970 (UTC).</param>
    public static (string Day, string Time) Format(TimeProvider clock, long unixMilliseconds)
    {
        DateTimeOffset utcTime = DateTimeOffset.FromUnixTimeMilliseconds(Math.Clamp(unixMilliseconds, minUnixMilliseconds, maxUnixMilliseconds));
        DateTimeOffset localTime = TimeZoneInfo.ConvertTime(utcTime, clock.LocalTimeZone);
        return (localTime.ToString("dd-MM-yyyy", CultureInfo.InvariantCulture), localTime.ToString("HH:mm:ss", CultureInfo.InvariantCulture));
    }
}
