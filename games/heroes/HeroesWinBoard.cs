/*
 * Shows the board for a big win or a jackpot, with different heroes and treasure for each. The
 * nodes are created once with the object, MakeNode arranges them around the board, and Show leaves
 * the course of the celebration to WinBoard. OnShown is handed to that board as its callback; it
 * picks the parts that fit the win and starts their movements. MakeNode has to run before that,
 * because it sets jackpotParts.
 */
using Korval.MiniGames;
using Korval.Reels;
using SkiaSharp;
using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Games.Heroes;

/// <summary>Celebrates a jackpot or big win. After a big win one hero lifts the board, after a jackpot the two other heroes jump.</summary>
internal sealed class HeroesWinBoard
{
    private const double DropSeconds = 0.5, BurstDelaySeconds = 0.33, CountUpSeconds = 1.5, JumpSeconds = 0.3;

    private static readonly string[] coinPictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3"];

    private readonly Node liftingHero = MakeHero("lightning", 655, 483, 396, "heroes/lightning-cape", "heroes/lightning-lift");
    private readonly Node lotus = MakeHero("lotus", 385, 523, 310, "heroes/lotus-cape", "heroes/lotus-cheer");
    private readonly Node buffalo = MakeHero("buffalo", 1011, 523, 310, "heroes/buffalo");
    private readonly Node bigWinTreasure = Ui.Group("treasure", FillParent,
        Ui.Picture("coins", AroundPointOnCanvas(578, 714, 118), "shop/coins-3"),
        Ui.Picture("purse", AroundPointOnCanvas(1128, 716, 114), "shop/coins-4"));
    private readonly ParticleEffect coinBurst = new()
    {
        PictureNames = [.. coinPictures, .. WinBanner.ConfettiPictures],
        Size = 48,
        StartSpeed = 1150,
        Gravity = 1000,
        LifeSeconds = 2,
    };
    private readonly WinBoard board;
    private Node jackpotParts = null!;

    /// <summary>
    /// The board is made in the constructor because a field initialiser cannot refer to the
    /// instance method OnShown.
    /// </summary>
    public HeroesWinBoard() => board = new()
    {
        Pictures = ("heroes/banner-big-win", "heroes/banner-jackpot"),
        HasRunningLights = true,
        Shown = OnShown,
    };

    /// <summary>
    /// Stacks the pictures in the order given, so a cape is named before the body that covers it.
    /// The height follows from the width at 500 to 360: a width of 396 gives 550.
    /// </summary>
    private static Node MakeHero(string name, float x, float y, float width, params string[] pictures) =>
        Ui.Group(name, InParent(x, y, width, width * 500 / 360),
            [.. pictures.Select(static picture => Ui.Picture("picture", FillParent, picture))]);

    public Node MakeNode() => board.MakeNode(OnCanvas(348, 80, 1010, 471),
        (Centre(505, 243, 620), new TextStyle(58, FontWeight.ExtraBold, Palette.GoldText).WithOutline(10, "#1E1058")),
        (Centre(505, 363, 600), new TextStyle(74, FontWeight.ExtraBold, Palette.GoldText)),
        nodesBehind:
        [
            new("shade", FillParent, new ColourFill(Palette.Ink.Fade(0.68f))),
            new("rays", AroundPointOnCanvas(853, 440, 1060), new LightRays(SKColor.Parse("#B59AFF").Fade(0.34f))),
            Ui.Surface("light", AroundPointOnCanvas(853, 440, 600), new WinGlowDrawing()),
            bigWinTreasure,
            new("thrown", AroundPointOnCanvas(853, 380, 20), coinBurst),
        ],
        nodesInFront:
        [
            liftingHero,
            Ui.Group("jackpot", FillParent,
                Fireworks.MakeNode((250, 330, 330), (1456, 330, 330), (150, 600, 230), (1560, 600, 230)),
                Ui.Picture("chest", AroundPointOnCanvas(853, 694, 150), "shop/coins-6"),
                lotus,
                buffalo).AssignTo(out jackpotParts),
            new("confetti", FillParent,
                new FallingPictures(WinBanner.ConfettiPictures) { Count = 20, PictureWidth = (32, 46), HorizontalGap = (340, 1366) }),
            new("coins", FillParent,
                new FallingPictures(coinPictures) { Count = 12, PictureWidth = (44, 64), HorizontalGap = (340, 1366) }),
        ]);

    public IEnumerator<Wait> Show(BigWinOrJackpot win) => board.Show(win);

    // The board rises while the amount counts up.
    private void OnShown(bool isJackpot)
    {
        // All three are set each time, because the nodes are reused and still have the state of
        // the previous win.
        liftingHero.Active = !isJackpot;
        bigWinTreasure.Active = !isJackpot;
        jackpotParts.Active = isJackpot;
        // The board and the hero who lifts it get the same offset and the same timing, so his
        // hands stay at the board. Both wait 0.5 seconds, then move evenly for 1.5 seconds and
        // arrive after 2.
        foreach (Node part in (ReadOnlySpan<Node>)[board.BoardNode, liftingHero])
        {
            part.DrawOffset = new(0, -40);
            part.AnimateDrawOffset(default, CountUpSeconds).With(Ease.Linear, delay: DropSeconds);
        }

        // The coins fly out from behind the board.
        board.Node.Animate("thrown", 0, 1, BurstDelaySeconds, static _ => { }).Then(() => coinBurst.EmitParticles(44));

        lotus.AnimateDrawOffset(new(0, 12), JumpSeconds).With(loops: -1, backAndForth: true);
        // Waits for the length of one jump, so the two heroes take turns: after 0.3 seconds lotus
        // is at 12 and buffalo starts, and after 0.6 seconds they have changed places.
        buffalo.AnimateDrawOffset(new(0, 12), JumpSeconds).With(delay: JumpSeconds, loops: -1, backAndForth: true);
    }
}
