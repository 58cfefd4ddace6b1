using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>What tables with rounds of bets look alike in.</summary>
public static class BettingLook
{
    /// <summary>The acts of a turn, three places side by side.</summary>
    /// <param name="table">Gets the buttons.</param>
    /// <param name="top">Of the buttons.</param>
    /// <param name="raiseStates">The states that let the player raise.</param>
    public static Node[] ActionButtons(BettingTable table, float top, params string[] raiseStates)
    {
        return
        [
            ActionButton("fold", 1092, "Úp", ButtonColour.Blue, "callTurn", "limitedTurn", "lastTurn").AssignTo(out table.fold),
            ActionButton("call", 1292, "Theo", ButtonColour.Gold, "callTurn", "limitedTurn").AssignTo(out table.call).AssignTo(out table.callText),
            ActionButton("check", 1292, "Xem", ButtonColour.Gold, "checkTurn").AssignTo(out table.check),
            ActionButton("open", 1292, "Mở", ButtonColour.Gold, "lastTurn").AssignTo(out table.open).AssignTo(out table.openText),
            Button("raise", 1492, "Tố", ButtonColour.Blue, () => table.showToPanel(!table.panel.IsOpen), raiseStates).AssignTo(out table.raise),
        ];

        Node ActionButton(string name, float left, string text, ButtonColour colour, params string[] states) => Button(name, left, text, colour, () => table.stateBtnAct(name), states);

        Node Button(string name, float left, string text, ButtonColour colour, Action clicked, string[] states) =>
            Ui.Button(name, On(left, top, 184, 66), text, colour, clicked, fontSize: 27).With(new VisibleInStates(states)).Hidden();
    }
}
