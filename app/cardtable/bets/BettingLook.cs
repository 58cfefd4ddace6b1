using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>The look shared by all tables with betting rounds.</summary>
public static class BettingLook
{
    /// <summary>Makes the action buttons of a turn. Buttons that are never shown together share a position.</summary>
    /// <param name="table">The table. This method assigns the buttons to its fields.</param>
    /// <param name="top">The top edge of the buttons.</param>
    /// <param name="raiseStates">The states in which the player can raise.</param>
    public static Node[] MakeActionButtons(BettingTable table, float top, params string[] raiseStates)
    {
        return
        [
            MakeActionButton("fold", 1092, "Úp", ButtonColour.Blue, "callTurn", "limitedTurn", "lastTurn").AssignTo(out table.fold),
            MakeActionButton("call", 1292, "Theo", ButtonColour.Gold, "callTurn", "limitedTurn")
                .AssignTo(out table.call).AssignTo(out table.callButtonText),
            MakeActionButton("check", 1292, "Xem", ButtonColour.Gold, "checkTurn").AssignTo(out table.check),
            MakeActionButton("open", 1292, "Mở", ButtonColour.Gold, "lastTurn").AssignTo(out table.open).AssignTo(out table.openButtonText),
            MakeButton("raise", 1492, "Tố", ButtonColour.Blue, () => table.showToPanel(!table.panel.IsOpen), raiseStates)
                .AssignTo(out table.raise),
        ];

        Node MakeActionButton(string name, float left, string text, ButtonColour colour, params string[] states) =>
            MakeButton(name, left, text, colour, () => table.stateBtnAct(name), states);

        Node MakeButton(string name, float left, string text, ButtonColour colour, Action clicked, string[] states) =>
            Ui.Button(name, OnCanvas(left, top, 184, 66), text, colour, clicked, fontSize: 27).With(new VisibleInStates(states)).Hidden();
    }
}
