/*
 * Puts together the screen of the slot with rooms and a window blind. MakeNode creates the game
 * first, because the room picker and the screen must share one instance, and then adapts the
 * common design with the blind, its rod and the picker. Last, it tells the picker which nodes of
 * the finished screen to hide while a room is chosen.
 */
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Pearls.Blind;

internal static class WindowBlindLook
{
    public static Node MakeNode()
    {
        BirdGamePlay game = new();
        SelectBet roomPicker = new(game);
        Node screen = PearlsLook.MakeNode(game, newsTicker: null, static remaining => $"Bạn Còn : {remaining}", design => design with
        {
            Cabinet = [Ui.Surface("paper", OnCanvas(359, 179, 988, 548), new CellGridBackground())],
            NodesBehindWinningSymbols =
                [game.WindowBlind.MakeWindowBlind(), .. design.NodesBehindWinningSymbols, game.WindowBlind.MakeRod()],
            Reels = design.Reels with { Reels = SlotLook.MakeReels(152) },
            MustPlayerSaveLines = true,
            WinSound = "win_2",
            AllLinesShownSeconds = 0.3,
            SingleLineShownSeconds = 0.9,
            SelectionButtonIcons = ("swap", "trend"),
            Overlays = [roomPicker.MakeNode(), .. design.Overlays],
            BetChoice = roomPicker.BetChoice,
        });
        // The parts are looked up by name in the finished tree, so this has to follow MakeNode,
        // and the names must match those of the nodes.
        Node topBar = screen.Find("top")!;
        string[] jackpotAndButtons = ["plate", "pot", "history button", "guide button", "best wins button"];
        roomPicker.SetHiddenParts(
            risingParts: [screen.Find("machine")!, screen.Find("strip")!],
            fadingParts: [.. jackpotAndButtons.Select(name => topBar.Find(name)!)]);
        return screen;
    }

    private sealed record CellGridBackground : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            canvas.FillRoundRect(new(0, 0, width, height), 16, SKColor.Parse("#04142C"));
            for (int cell = 0; cell < 15; cell++)
            {
                // Fills column by column: cell 7 is in column 7 / 3 = 2 and row 7 % 3 = 1, so its
                // corner is at x = 401, y = 189.
                SKRect box = SKRect.Create(9 + cell / 3 * 196, 11 + cell % 3 * 178, 186, 172);
                canvas.FillRoundRect(box, 18, SKColor.Parse("#2A7A98"));
                // The light box is shorter, so 6 units of the darker one stay visible as a lower
                // edge.
                box.Bottom -= 6;
                canvas.FillRoundRect(box, 18, "#FFFFFA #F2FAF6@60 #CFE8E6");
            }
        }
    }
}
