using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>What tables with rounds of bets look alike in.</summary>
public static class BettingLook
{
    /// <summary>The acts of a turn, three places side by side.</summary>
    /// <param name="table">Gets the buttons.</param>
    /// <param name="top">Of the buttons.</param>
    /// <param name="raising">The states that let the player raise.</param>
    public static Node[] Acts(BettingTable table, float top, params string[] raising)
    {
        return
        [
            Act("fold", 1092, "Úp", ButtonColour.Blue, "callTurn", "limitedTurn", "lastTurn").As(out table.fold),
            Act("call", 1292, "Theo", ButtonColour.Gold, "callTurn", "limitedTurn").As(out table.call).As(out table.callText),
            Act("check", 1292, "Xem", ButtonColour.Gold, "checkTurn").As(out table.check),
            Act("open", 1292, "Mở", ButtonColour.Gold, "lastTurn").As(out table.open).As(out table.openText),
            Button("raise", 1492, "Tố", ButtonColour.Blue, () => table.showToPanel(!table.panel.IsOpen), raising).As(out table.raise),
        ];

        Node Act(string name, float left, string text, ButtonColour colour, params string[] states) => Button(name, left, text, colour, () => table.stateBtnAct(name), states);

        Node Button(string name, float left, string text, ButtonColour colour, Action clicked, string[] states) =>
            Ui.Button(name, On(left, top, 184, 66), text, colour, clicked, size: 27).With(new ShownIn(states)).Hidden();
    }
}
