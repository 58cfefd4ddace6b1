namespace Korval.Practice;

/// <summary>A state of a player at the table. The client uses its name to decide which buttons are shown.</summary>
/// <param name="Id">Each game numbers its own states from 2 on; 0 and 1 are the states below, which all clients know.</param>
/// <param name="SingleCardFlag">1 if the player's action in this state takes one card instead of a list.</param>
public sealed record TableState(int Id, string Name, int SingleCardFlag = 0)
{
    public static TableState Waiting { get; } = new(0, "waitStart", 1);
    public static TableState Watching { get; } = new(1, "viewTable", 1);
}
