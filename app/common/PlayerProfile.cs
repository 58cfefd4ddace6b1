namespace Korval.Common;

/// <summary>A player's profile, with only the fields that this client uses.</summary>
public sealed record PlayerProfile(string Name, string DisplayName, long Gold, long ManBalance, string Phone)
{
    public static OutgoingRequest CreateRequest(long userId) =>
        new OutgoingRequest("PLAYER_PROFILE").WriteLong(userId).WriteByte(15).WriteAsciiString("");

    /// <summary>Reads the fields up to the last one that is needed.</summary>
    public static PlayerProfile Read(IncomingMessage message)
    {
        string name = message.ReadAsciiString();
        string displayName = message.ReadString();
        message.Skip("a1au"); // the avatar, which the client derives from the player's id, and other unused fields
        return new(name, displayName, message.ReadLong(), message.ReadLong(), message.ReadAsciiString());
    }

    /// <summary>Returns whether the player is a friend. The value is the last field of the profile, so all others are skipped.</summary>
    public static bool ReadIsFriend(IncomingMessage message)
    {
        Read(message);
        message.Skip("aaa1auau8");
        SkipList("aa");
        SkipList("auuaua");
        SkipList("auu4442888");
        return message.ReadBool();

        void SkipList(string fieldFormat)
        {
            for (int rows = message.ReadByte(); rows > 0; rows--)
            {
                message.Skip(fieldFormat);
            }
        }
    }
}
