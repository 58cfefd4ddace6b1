using System.Globalization;

namespace Korval.AccountUi.Inbox;

/// <summary>The latest message of a conversation, as the lists show it.</summary>
/// <param name="Peer">The other player's number.</param>
internal sealed record Letter(long Time, long Peer, string Nick, int Avatar, string Text, bool IsRead)
{
    public static Letter Read(IncomingMessage row)
    {
        (long time, long peer, string nick, int avatar) = (row.ReadLong(), row.ReadLong(), row.ReadAsciiString(), row.ReadShort());
        row.ReadAsciiString();
        row.ReadLong(); // when he left
        (string text, bool isRead) = (row.ReadString(), row.ReadBool());
        row.ReadByte();
        return new(time, peer, nick, avatar, text, isRead);
    }

    /// <summary>Those who run the portal write under such names, and nobody else can take one.</summary>
    public bool IsFromPortal => Nick.StartsWith("admin", StringComparison.OrdinalIgnoreCase);
}

/// <summary>News of the portal to this player.</summary>
internal sealed record SystemLetter(string Text, long Time, bool IsRead)
{
    public static SystemLetter Read(IncomingMessage row)
    {
        row.ReadLong();
        row.ReadLong();
        row.ReadAsciiString();
        SystemLetter letter = new(row.ReadString(), row.ReadLong(), row.ReadBool());
        row.ReadByte();
        return letter;
    }
}

internal static class LetterTime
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
