/*
 * Holds two win boards and picks one of them for each win. PearlWinBoards prepares the jackpot
 * board, its light and its splash once, and MakeNodes places them in the node tree together with
 * the board for big wins. Show then returns the chosen board's own sequence, which the caller has
 * to run. The light and the splash are shared between the set-up of the jackpot board and its
 * nodes, so both must use the same objects.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Pearls;

/// <summary>Celebrates big wins with a board over the machine, and jackpots with a board in the arms of the dragon.</summary>
internal sealed class PearlWinBoards
{
    private static readonly string[] coinPictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/coin-4"];

    private readonly WinBoard bigWinBoard = new() { Pictures = ("pearls/banner-big-win", "pearls/banner-jackpot") };
    private readonly WinBoard jackpotBoard;
    /// <summary>
    /// Created once and kept, because its first node is the scrim of the jackpot board and must be
    /// the same node that MakeJackpotBoard puts behind it.
    /// </summary>
    private readonly Node[] jackpotLight = MakeBackgroundLight(0.98f);
    /// <summary>
    /// Sits in the node "splash" and emits only when the jackpot board calls Shown.
    /// </summary>
    private readonly ParticleEffect splash = new()
    {
        PictureNames = [.. coinPictures, "pearls/pearl"],
        Size = 70,
        StartSpeed = 900,
        Gravity = 900,
        LifeSeconds = 1.8,
    };

    /// <summary>
    /// The board is created here and not in a field initializer, because an initializer cannot
    /// refer to other instance fields such as jackpotLight and splash.
    /// </summary>
    public PearlWinBoards() => jackpotBoard = new()
    {
        Scrim = jackpotLight[0],
        Pictures = ("pearls/banner-dragon", "pearls/banner-dragon"),
        MoveIn = RiseFromWater,
        Shown = _ => splash.EmitParticles(36),
    };

    public IEnumerator<Wait> Show(BigWinOrJackpot win) => (win.IsJackpot ? jackpotBoard : bigWinBoard).Show(win);

    /// <summary>
    /// The jackpot's light nodes and splash exist once per instance, so a second call would use the
    /// same ones again.
    /// </summary>
    public Node[] MakeNodes() => [MakeBigWinBoard(), MakeJackpotBoard()];

    /// <summary>
    /// The light is made on the spot, because nothing else needs to refer to its nodes.
    /// </summary>
    private Node MakeBigWinBoard() => bigWinBoard.MakeNode(OnCanvas(295, 144, 1116, 521),
        (Centre(558, 289, 700), new TextStyle(77, FontWeight.ExtraBold, Palette.GoldText).WithOutline(13, "#0A2658")),
        (Centre(558, 403, 694), new TextStyle(88, FontWeight.ExtraBold, Palette.GoldText)),
        nodesBehind: MakeBackgroundLight(0.72f),
        nodesInFront:
        [
            new("confetti", FillParent,
                new FallingPictures(WinBanner.ConfettiPictures) { PictureWidth = (32, 46), HorizontalGap = (340, 1366) }),
            new("coins", FillParent,
                new FallingPictures(coinPictures) { Count = 10, PictureWidth = (54, 84), HorizontalGap = (340, 1366) }),
        ]);

    private Node MakeJackpotBoard() => jackpotBoard.MakeNode(OnCanvas(203, 64, 1300, 800),
        (Centre(650, 410, 600), new TextStyle(64, FontWeight.ExtraBold, Palette.GoldText).WithOutline(12, "#0A2658")),
        (Centre(650, 533, 620), new TextStyle(86, FontWeight.ExtraBold, Palette.GoldText).WithOutline(4, Palette.Red4)),
        nodesBehind: [.. jackpotLight, new("splash", OnCanvas(753, 700, 200, 100), splash)],
        nodesInFront:
        [
            new("confetti", FillParent,
                new FallingPictures(WinBanner.ConfettiPictures) { Count = 20, PictureWidth = (34, 44), HorizontalGap = (300, 1406) }),
            new("pearls", FillParent,
                new FallingPictures("pearls/pearl") { Count = 8, PictureWidth = (66, 100), HorizontalGap = (260, 1446) }),
            new("coins", FillParent,
                new FallingPictures(coinPictures) { Count = 12, PictureWidth = (54, 84), HorizontalGap = (260, 1446) }),
        ]);

    /// <summary>
    /// Puts the board 748 units away from its place and moves it back to zero offset in half a
    /// second. BackOut runs slightly past the target before it settles.
    /// </summary>
    private static Tween RiseFromWater(Node board)
    {
        board.DrawOffset = new(0, -748);
        return board.AnimateDrawOffset(default, 0.5).With(Ease.BackOut);
    }

    /// <summary>
    /// The shade must stay first, since the constructor takes element 0 as the scrim. The opacity
    /// applies to the shade alone; the rays and the glow have fixed values.
    /// </summary>
    private static Node[] MakeBackgroundLight(float opacity) =>
    [
        new("shade", FillParent, new ColourFill(SKColor.Parse("#071050").Fade(opacity))),
        new("rays", AroundPointOnCanvas(853, 420, 850), new LightRays(Palette.Gold2.Fade(0.8f)) { RotationSeconds = 40 }),
        Ui.Picture("light", AroundPointOnCanvas(853, 400, 600), "effects/glow-disc").WithAlpha(0.75f),
    ];
}
