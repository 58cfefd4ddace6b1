using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>What tables with rounds of bets look alike in.</summary>
public static class BettingLook
{
    /// <summary>The acts of a turn, three places side by side.</summary>
    /// <param name="top">Of the buttons.</param>
    /// <param name="raising">The states that let the player raise.</param>
    public static Node[] Acts(float top, params string[] raising)
    {
        return
        [
            Act("fold", 1092, "Úp", ButtonColour.Blue, "callTurn", "limitedTurn", "lastTurn"),
            Act("call", 1292, "Theo", ButtonColour.Gold, "callTurn", "limitedTurn"),
            Act("check", 1292, "Xem", ButtonColour.Gold, "checkTurn"),
            Act("open", 1292, "Mở", ButtonColour.Gold, "lastTurn"),
            Act("raise", 1492, "Tố", ButtonColour.Blue, raising),
        ];

        Node Act(string name, float left, string text, ButtonColour colour, params string[] states) =>
            Ui.Button(name, On(left, top, 184, 66), text, colour, size: 27).With(new ShownIn(states)).Hidden();
    }
}
