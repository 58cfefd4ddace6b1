/*
 * Builds the panel with the final sum and plays its entrance. MakeNode returns it hidden and
 * stores the light, the plate and the counter in the component, which Show then uses to display
 * the total. Nothing in the class hides the panel again or stops the pulse of its light.
 */
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.RedBlack;

/// <summary>Shows the total Gold at the end of the game.</summary>
internal sealed class TotalPanel : Component
{
    /// <summary>
    /// Null until MakeNode has built the tree, so create the panel only through that method.
    /// </summary>
    private Node glow = null!, plate = null!;
    private CountUp gold = null!;

    public static Node MakeNode(bool isTrial)
    {
        // Created before the nodes, because AssignTo writes them into its fields.
        TotalPanel panel = new();
        string title = isTrial ? "Chơi thử, không nhận Gold" : "Tổng số tiền bạn nhận";
        TextStyle totalStyle = new(52, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 5, OutlineColour = Palette.Red4 };
        return Ui.Group("total", InParent(452, 418, 700, 208), panel,
            new Node("light", AroundPointInParent(350, 104, 300), new Picture("effects/glow-disc")) { Scale = new(1, 0.36f), Alpha = 0.75f }
                .AssignTo(out panel.glow),
            Ui.Picture("plate", InParent(70, 31, 560, 150), "drop/result-plate", null,
                Ui.Text("title", Centre(280, 51).InParent, title, new(22, FontWeight.Bold, Palette.Cream)),
                Ui.Text("gold", Centre(280, 106, 380).InParent, "0", totalStyle)
                    .With(new CountUp { Seconds = AnimationSeconds.LongCountUp }.AssignTo(out panel.gold)),
                Ui.Picture("purse", AroundPointInParent(38, 99, 58), "shop/coins-4"),
                Ui.Picture("coins", AroundPointInParent(524, 107, 50), "shop/coins-3"))
                .AssignTo(out panel.plate)).Hidden();
    }

    public void Show(long total)
    {
        Node.Active = true;
        glow.AnimateTransparency(0.33f, 1).With(Ease.QuadInOut, loops: -1, backAndForth: true);
        plate.ZoomFrom(0.3f, 0.22);
        // The text starts at "0" and the counter takes it to the total.
        gold.Show(total);
    }
}
