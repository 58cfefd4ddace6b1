/*
 * Shows one purchasable package of spins as a panel with a count, a price and a buy button.
 * MakeNode creates it hidden and empty, and Show fills it and makes it visible.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>A number of spins that the player can buy together, with its price.</summary>
internal sealed class SpinPackageView : Component
{
    private Label countLabel = null!, priceLabel = null!;
    /// <summary>
    /// The count that the buy button passes on. It is 0 until Show is called.
    /// </summary>
    private int spinCount;

    public static Node MakeNode(int index, Action<int> buy)
    {
        // The button's callback reads view.spinCount when it is pressed, so it buys what Show set
        // last. Panels are 134 wide and 150 apart, which leaves gaps of 16.
        SpinPackageView view = new();
        return Ui.Surface("package" + index, InParent(732 + 150 * index, 574, 134, 168),
            new Surface(SKColor.Parse("#0A0418").Fade(0.55f), 20) { Line = Palette.GoldLeaf },
            view,
            Ui.Text("count", TextPosition.Centre(67, 35, 120).InParent, "", new(23, FontWeight.ExtraBold, SKColors.White))
                .AssignTo(out view.countLabel),
            new Node("price", InParent(4, 50, 126, 30), new StackLayout { Gap = 6, Align = 0.5f },
                Ui.Coin(InParent(0, 0, 22, 22)),
                new Node("gold", InParent(0, 0, 0, 0),
                    new Label("", new(21, FontWeight.ExtraBold, Palette.Gold2)) { AutoSize = true, MaxWidth = 94 }
                        .AssignTo(out view.priceLabel))),
            Ui.Button("buy", InParent(14, 100, 106, 48), "Mua", ButtonColour.Blue, () => buy(view.spinCount))).Hidden();
    }

    public void Show(int count, int price)
    {
        spinCount = count;
        countLabel.Text = $"{count} LẦN";
        priceLabel.Text = $"{price:N0}";
        Node.Active = true;
    }
}
