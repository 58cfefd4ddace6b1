namespace Korval.CardTable;

/// <summary>Something that a player may do in a state of the table.</summary>
public sealed record StateAction(int id, string name, string label);

/// <summary>What the table waits for. The server names the states; which buttons belong to one is the look's business.</summary>
/// <param name="id">By this the server speaks of it.</param>
/// <param name="name">"turn", "wait" and so on.</param>
/// <param name="flag">1: the state takes one card, not a list.</param>
/// <param name="actions">In the server's order.</param>
public sealed record TableState(int id, string name, int flag, IReadOnlyList<StateAction> actions)
{
    private static TableState Read(IncomingMessage message)
    {
        int id = message.ReadByte();
        string name = message.ReadAsciiString();
        int flag = message.ReadByte(), count = message.ReadByte();
        return new(id, name, flag, message.ReadList(count, static row =>
        {
            StateAction action = new(row.ReadByte(), row.ReadAsciiString(), row.ReadString());
            row.ReadByte();
            row.ReadByte();
            return action;
        }));
    }

    /// <summary>All states of a table by their ids, with the two that every table has. The last of a repeated id counts.</summary>
    public static Dictionary<int, TableState> ReadAll(IncomingMessage message)
    {
        Dictionary<int, TableState> states = new()
        {
            [0] = new(0, "waitStart", 1, [new(0, "START", "Bắt đầu")]),
            [1] = new(1, "viewTable", 1, []),
        };
        int count = message.ReadByte();
        foreach (TableState state in message.ReadList(count, Read))
        {
            states[state.id] = state;
        }

        return states;
    }
}
