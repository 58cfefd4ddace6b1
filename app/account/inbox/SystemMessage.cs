using System.Globalization;

namespace Korval.AccountUi.Inbox;

/// <summary>News of the portal to this player.</summary>
internal sealed record SystemMessage(string Text, long Time, bool IsRead)
{
    public static SystemMessage Read(IncomingMessage row)
    {
        row.ReadLong();
        row.ReadLong();
        row.ReadAsciiString();
        SystemMessage letter = new(row.ReadString(), row.ReadLong(), row.ReadBool());
        row.ReadByte();
        return letter;
    }
}

internal static class MessageTime
{
    // Far enough from both ends of the calendar for every time zone.
    private static readonly long first = DateTimeOffset.UnixEpoch.AddYears(-1900).ToUnixTimeMilliseconds(), last = DateTimeOffset.UnixEpoch.AddYears(8000).ToUnixTimeMilliseconds();

    /// <summary>Day and time where the player is, from milliseconds since 1970.</summary>
    public static (string Day, string Time) Show(TimeProvider clock, long milliseconds)
    {
        DateTimeOffset here = TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeMilliseconds(Math.Clamp(milliseconds, first, last)), clock.LocalTimeZone);
        return (here.ToString("dd-MM-yyyy", CultureInfo.InvariantCulture), here.ToString("HH:mm:ss", CultureInfo.InvariantCulture));
    }
}
