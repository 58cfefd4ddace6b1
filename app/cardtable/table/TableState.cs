namespace Korval.CardTable;

/// <summary>A state of the table. The server defines the states; the client decides which buttons are shown in each.</summary>
/// <param name="id">The number that the server sends when the state is entered.</param>
/// <param name="name">The name, such as "turn" or "wait".</param>
/// <param name="flag">1 if the request for the player's action in this state contains a single card instead of a list of cards.</param>
public sealed record TableState(int id, string name, int flag)
{
    private static TableState Read(IncomingMessage message)
    {
        TableState state = new(message.ReadByte(), message.ReadAsciiString(), message.ReadByte());
        for (int actions = message.ReadByte(); actions > 0; actions--)
        {
            message.ReadByte();
            message.ReadAsciiString();
            message.ReadString();
            message.ReadByte();
            message.ReadByte();
        }

        return state;
    }

    /// <summary>Reads all states of a table by id, and adds the two that every table has. The last one with an id applies.</summary>
    public static Dictionary<int, TableState> ReadAll(IncomingMessage message)
    {
        Dictionary<int, TableState> states = new()
        {
            [0] = new(0, "waitStart", 1),
            [1] = new(1, "viewTable", 1),
        };
        int count = message.ReadByte();
        foreach (TableState state in message.ReadList(count, Read))
        {
            states[state.id] = state;
        }

        return states;
    }
}
