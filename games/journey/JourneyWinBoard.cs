/*
 * Surrounds a WinBoard with scenery for a jackpot or big win. The constructor sets up the board,
 * MakeNode places it among the nodes behind and in front, and Show runs the board's steps. Through
 * the Shown callback, OnShown picks the king and starts the coins; it changes the same nodes that
 * MakeNode has placed, which is why they are held in fields.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Journey;

/// <summary>Celebrates a jackpot or big win: the monkey king appears, and a pile of coins rises below the board.</summary>
internal sealed class JourneyWinBoard
{
    private const double BoardDropSeconds = 0.5, CountUpSeconds = 1.5;

    private readonly Node shade = new("shade", FillParent, new ColourFill(SKColor.Parse("#2A0620")));
    private readonly Node peekingKing = Ui.Picture("king", OnCanvas(718, 160, 270, 135), "journey/king-peeks");
    private readonly Node cheeringKing = Ui.Picture("king", JourneyLook.MonkeyKingBox, "journey/king-cheers");
    private readonly Node coinPile = new("hoard", OnCanvas(0, 692, 1706, 120), new DrawingView(new CoinPile()));
    private readonly WinBoard board;

    /// <summary>
    /// A field initialiser can't refer to other instance members, so the board, which needs shade
    /// and OnShown, is made here.
    /// </summary>
    public JourneyWinBoard() => board = new()
    {
        Pictures = ("journey/banner-big-win", "journey/banner-jackpot"),
        HasRunningLights = true,
        Scrim = shade,
        Shown = OnShown,
    };

    public Node MakeNode()
    {
        string[] coinPictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/coin-4"];
        // The texts are centred at 558, half the board's width of 1116. On the canvas that is 295
        // + 558 = 853, the centre of the rays and lights.
        return board.MakeNode(OnCanvas(295, 144, 1116, 521),
            (Centre(558, 289, 700), new TextStyle(77, FontWeight.ExtraBold, Palette.GoldText).WithOutline(13, Palette.Red4)),
            (Centre(558, 403, 694), new TextStyle(88, FontWeight.ExtraBold, Palette.GoldText)),
            nodesBehind:
            [
                shade,
                new("red light", AroundPointOnCanvas(853, 404, 1000), new DrawingView(new LightDisc(SKColor.Parse("#B3A3131F")))),
                new("rays", AroundPointOnCanvas(853, 414, 950), new LightRays(Palette.Gold2) { RotationSeconds = 40 }),
                Ui.Picture("light", AroundPointOnCanvas(853, 400, 650), "effects/glow-disc").WithAlpha(0.9f),
                peekingKing,
                cheeringKing,
                Fireworks.MakeNode((190, 230, 330), (1522, 214, 300), (1590, 590, 230), (118, 590, 210)),
            ],
            nodesInFront:
            [
                new("confetti", FillParent,
                    new FallingPictures(WinBanner.ConfettiPictures) { Count = 26, PictureWidth = (32, 54), HorizontalGap = (340, 1366) }),
                new("coins", FillParent,
                    new FallingPictures(coinPictures) { Count = 12, PictureWidth = (70, 112), HorizontalGap = (340, 1366) }),
                coinPile,
            ]);
    }

    public IEnumerator<Wait> Show(BigWinOrJackpot win) => board.Show(win);

    // The pile of coins rises while the amount counts up.
    private void OnShown(bool isJackpot)
    {
        // Both kings are set, as the same nodes serve the next win, which may be of the other
        // kind.
        peekingKing.Active = isJackpot;
        cheeringKing.Active = !isJackpot;
        // The pile is shifted by its own height at once, so it waits out of place during the delay
        // of 0.5 seconds and reaches its box after 2 seconds.
        coinPile.DrawOffset = new(0, -coinPile.Height);
        coinPile.AnimateDrawOffset(default, CountUpSeconds).With(delay: BoardDropSeconds);
    }
}
