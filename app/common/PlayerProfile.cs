namespace Korval.Common;

/// <summary>What the server tells of a player, as far as this client uses it.</summary>
public sealed record PlayerProfile(string Name, string DisplayName, long Gold, long ManBalance, string Phone)
{
    public static OutgoingRequest CreateRequest(long userId) => new OutgoingRequest("PLAYER_PROFILE").WriteLong(userId).WriteByte(15).WriteAsciiString("");

    /// <summary>Reads no further than it has to.</summary>
    public static PlayerProfile Read(IncomingMessage message)
    {
        string name = message.ReadAsciiString(), shown = message.ReadString();
        message.Skip("a1au"); // the picture goes by the player's number
        return new(name, shown, message.ReadLong(), message.ReadLong(), message.ReadAsciiString());
    }

    /// <summary>Whether he is a friend stands at the very end of all that is known of him.</summary>
    public static bool ReadIsFriend(IncomingMessage message)
    {
        Read(message);
        message.Skip("aaa1auau8");
        SkipList("aa");
        SkipList("auuaua");
        SkipList("auu4442888");
        return message.ReadBool();

        void SkipList(string fields)
        {
            for (int rows = message.ReadByte(); rows > 0; rows--)
            {
                message.Skip(fields);
            }
        }
    }
}
