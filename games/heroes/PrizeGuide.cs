/*
 * Shows the prizes of a slot game in a window, grouped by symbol. Panel builds the window without
 * prizes and stores the node for the tiles in the component. OnEnable then clears and refills the
 * jackpot surface and the tiles from game.Prizes, and Parts lays out the picture and rows of text
 * for both places.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Games.Heroes;

/// <summary>What the symbols bring, as the server says it: the jackpot above, the others below in its order.</summary>
internal sealed class PrizeGuide(SlotGame game) : Component
{
    private static readonly TextStyle best = new(27, Weight.ExtraBold, Palette.GoldText), good = new(21, Weight.ExtraBold, SKColors.White);
    private static readonly TextStyle first = new(18, Weight.Bold, SKColors.White), others = first.In(Palette.Soft);
    private Node tiles = null!;

    /// <summary>
    /// Arguments are evaluated from left to right, so guide is set before guide.tiles is assigned
    /// further on.
    /// </summary>
    public static SlotPanel Panel(SlotGame game) => new("guide", "help", Ui.Window("window", On(630, 140, 446, 690), "Hướng dẫn", null,
        Ui.Group("prizes", All, new PrizeGuide(game).Out(out PrizeGuide guide),
            Ui.Surface("jackpot", In(30, 50, 386, 132), new Surface("#8A5AF0 #3A2296", 14) { Line = Palette.Gold2, LineWidth = 2.5f }),
            Ui.Scroll("others", In(30, 198, 386, 426), 0,
                new Node("tiles", In(0, 0, 386, 0), new Grid { Columns = 2, Cell = new(189, 102), Step = new(197, 108), Fit = true }).As(out guide.tiles)),
            Ui.Text("hint", Mid(223, 654, 394).Inside, "Ba hình giống nhau từ trái sang · Lượt: quay miễn phí", new(15, Weight.SemiBold, Palette.Soft)))));

    protected override void OnEnable()
    {
        Node top = Node.Find("jackpot")!;
        top.DestroyChildren();
        tiles.DestroyChildren();
        // Symbols outside the picture array are dropped, since Parts uses the number as an index.
        // GroupBy keeps the order in which the symbols first occur.
        foreach (IGrouping<int, SlotPrize> symbol in game.Prizes.Where(static prize => prize.Symbol >= 0 && prize.Symbol < Symbol.Pictures.Length).GroupBy(static prize => prize.Symbol))
        {
            SlotPrize[] prizes = [.. symbol];
            if (Array.Exists(prizes, static prize => prize.IsJackpot))
            {
                top.Add(Parts(symbol.Key, InDisc(84, 66, 61), prizes, 172, 46, 33, best, good));
            }
            else
            {
                tiles.Add(Ui.Surface("tile", In(0, 0, 189, 102), new Surface("#16FFFFFF", 14)).With(Parts(symbol.Key, InDisc(50, 51, 42), prizes, 104, 32, 26, first, others)));
            }
        }
    }

    /// <summary>
    /// The text width depends on the caller: tiles pass x = 104 and get 184 - 104 = 80, while the
    /// jackpot surface passes 172 and gets 200 for a jackpot in the first row, otherwise 184 - 172
    /// + 190 = 202.
    /// </summary>
    private static Node[] Parts(int symbol, Box place, SlotPrize[] prizes, float x, float baseline, float step, TextStyle first, TextStyle others) =>
    [
        Ui.Picture("picture", place, Symbol.Pictures[symbol]),
        .. prizes.Select((prize, i) => Ui.Text("prize", Left(x, baseline + i * step, i == 0 && prize.IsJackpot ? 200 : 184 - x + (x > 150 ? 190 : 0)).Inside, $"{prize.Count} = {prize.Text}", i == 0 ? first : others)),
    ];
}
