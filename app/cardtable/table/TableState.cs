namespace Korval.CardTable;

/// <summary>What the table waits for. The server names the states; which buttons belong to one is the look's business.</summary>
/// <param name="id">By this the server speaks of it.</param>
/// <param name="name">"turn", "wait" and so on.</param>
/// <param name="flag">1: the state takes one card, not a list.</param>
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

    /// <summary>All states of a table by their ids, with the two that every table has. The last of a repeated id counts.</summary>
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
