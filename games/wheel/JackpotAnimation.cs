/*
 * Plays a jackpot scene over the wheel's window. MakeNode builds the hidden nodes and fills the
 * fields, and Show runs the scene as a coroutine: ZoomIn lays a copy of the wheel over the real
 * one and enlarges it, then ShowAmount starts the sound, texts, coins and sparks, while
 * LightFireworks runs alongside until the wait ends. The real wheel is invisible in between and is
 * restored before the scene fades out. Transparency runs from 0, fully visible, to 1, invisible,
 * and the methods set start values before they start the tweens that lead away from them.
 */
using System.Numerics;
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>
/// Celebrates the jackpot of the lucky wheel: a large copy of the wheel rises behind the amount, above a pile of coins.
/// </summary>
internal sealed class JackpotAnimation : Component
{
    /// <summary>
    /// A click shortens the stay from ShownSeconds to MinShownSeconds but can't go below it. The
    /// count takes 1.5 seconds, so an early click can end the stay before the count does.
    /// </summary>
    private const double StartDelaySeconds = 0.3, ZoomInSeconds = 0.5, ShownSeconds = 2.5, MinShownSeconds = 1.2, FadeOutSeconds = 0.24;
    private const double AmountDropSeconds = 0.5, CountUpSeconds = 1.5, CoinHeapRiseSeconds = 0.9, FireworkIntervalSeconds = 0.7;
    /// <summary>
    /// LargeWheelZoom makes the diameter of the wheel 1020. With its centre at y 622 the enlarged
    /// wheel has its top at 622 - 510 = 112, the height at which MakeNode centres the pointer.
    /// Change these numbers together.
    /// </summary>
    private const float WindowBorderWidth = 5, LargeWheelZoom = 1020 / (2 * WheelDisc.Radius), PointerRadius = 90;

    /// <summary>The centre of the large wheel, relative to the window's top left corner.</summary>
    private static readonly Vector2 largeWheelCentre = new(600, 622);

    private readonly Node[] fireworks = new Node[2];
    /// <summary>
    /// These fields are filled by MakeNode while it builds the nodes, so an instance made in
    /// another way can't run Show.
    /// </summary>
    private Node background = null!, largeWheel = null!, disc = null!, otherSectorsShade = null!;
    private Node pointer = null!, resultPanel = null!, coinHeap = null!;
    private RimLights lights = null!;
    private ParticleEffect sparks = null!;
    private Label title = null!;
    private CountUp amountCounter = null!;
    /// <summary>
    /// Set by the InputBlocker, cleared at the start of each Show and read by the condition that
    /// ends the stay.
    /// </summary>
    private bool wasClicked;

    /// <summary>Creates the animation, which is hidden at first. Positions are relative to the window's top left corner.</summary>
    public static Node MakeNode()
    {
        // Created before the nodes, because the click handler captures it and the AssignTo calls
        // write into its fields.
        JackpotAnimation animation = new();
        TextStyle sectorTextStyle = new(42, FontWeight.ExtraBold, Palette.Red3) { OutlineWidth = 6, OutlineColour = SKColor.Parse("#FFF6C8") };
        TextStyle titleStyle = new(68, FontWeight.ExtraBold, Palette.GoldText) { OutlineWidth = 12, OutlineColour = Palette.Red4 };
        Surface amountBackground = new(Palette.JackpotBackground, 99)
        {
            Line = Palette.GoldLeafFrame,
            LineWidth = 3.5f,
            Shadow = (6, 8, 0.5f),
        };
        animation.sparks = new ParticleEffect
        {
            PictureNames =
            [
                "effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/confetti-curl-red", "effects/confetti-star-pink",
                "effects/confetti-strip-violet", "effects/confetti-square-blue",
            ],
            Size = 52,
            StartSpeed = 900,
            Gravity = 700,
            LifeSeconds = 2.4,
        };
        // The outer node lies inside the window's border, so the clip mask keeps the scene off the
        // border. The child "places" is moved back by the same 5, so positions inside it count
        // from the window's corner: 5 - 5 = 0, and 1190 + 2 * 5 = 1200 wide.
        return new Node("jackpot", InParent(WindowBorderWidth, WindowBorderWidth, 1190, 770),
            animation,
            new ClipMask(29),
            new InputBlocker { Clicked = () => animation.wasClicked = true },
            new Node("places", InParent(-WindowBorderWidth, -WindowBorderWidth, 1200, 780),
                Ui.Surface("ground", FillParent, new Surface(SKColor.Parse("#12062A").Fade(0.95f), 0),
                    new Node("rays", AroundPointInParent(600, 170, 900), new LightRays(SKColor.Parse("#FFC98A").Fade(0.5f), 20)),
                    Ui.Picture("firework0", AroundPointInParent(150, 170, 135), "effects/firework-gold")
                        .AssignTo(out animation.fireworks[0]),
                    Ui.Picture("firework1", AroundPointInParent(1056, 182, 125), "effects/firework-jade")
                        .AssignTo(out animation.fireworks[1]))
                    .AssignTo(out animation.background),
                new Node("sun", AroundPointInParent(largeWheelCentre.X, largeWheelCentre.Y, WheelDisc.Radius),
                    WheelDisc.MakeNode("disc", FillParent,
                        new Node("others", FillParent, new OtherSectorsShade()).AssignTo(out animation.otherSectorsShade),
                        WheelDisc.MakeSectorLight(),
                        Ui.Text("name", TextPosition.Centre(WheelDisc.Radius, 109).InParent, "HŨ", sectorTextStyle))
                        .AssignTo(out animation.disc),
                    RimLights.MakeNode(FillParent).AssignTo(out animation.lights))
                    .AssignTo(out animation.largeWheel),
                WheelView.MakePointer(AroundPointInParent(largeWheelCentre.X, 112, PointerRadius), out _).AssignTo(out animation.pointer),
                new Node("sparks", AroundPointInParent(600, 560, 20), animation.sparks),
                new Node("heap", InParent(WindowBorderWidth, 600, 1190, 175), new DrawingView(new CoinHeapDrawing()))
                    .AssignTo(out animation.coinHeap),
                Ui.Group("told", FillParent,
                    Ui.Picture("ribbon", InParent(210, 385, 780, 182), "effects/ribbon", null,
                        Ui.Text("title", TextPosition.Centre(390, 108).InParent, "", titleStyle).AssignTo(out animation.title)),
                    Ui.Surface("sum", InParent(320, 558, 560, 116), amountBackground,
                        Ui.Text("amount", TextPosition.Centre(280, 86, 510).InParent, "", new(78, FontWeight.ExtraBold, Palette.GoldText))
                            .With(new CountUp { Seconds = CountUpSeconds }.AssignTo(out animation.amountCounter))))
                    .AssignTo(out animation.resultPanel)))
            .Hidden();
    }

    /// <summary>Plays the animation. The large wheel starts at the position and angle of the wheel in the window.</summary>
    /// <param name="amount">The Gold won, which counts up from 0.</param>
    /// <param name="caption">The text on the ribbon.</param>
    /// <param name="wheel">The wheel in the window. It is hidden while the animation shows a copy of it.</param>
    public IEnumerator<Wait> Show(long amount, string caption, WheelView wheel)
    {
        // This wait comes before the try block, so a coroutine stopped here has changed nothing
        // and needs no clean-up.
        yield return StartDelaySeconds;
        Node.Active = true;
        wasClicked = false;
        // The finally block also runs when the coroutine is disposed at one of the waits inside,
        // so the wheel in the window can't stay invisible after a scene that was cut short.
        try
        {
            // ZoomIn puts the copy in place before the real wheel disappears. There is no wait
            // between the two steps, so the player doesn't see a gap.
            ZoomIn(wheel.Angle);
            wheel.Node.Transparency = 1;
            yield return ZoomInSeconds;
            ShowAmount(amount, caption);
            using Routine fireworksRoutine = UntilDisabled.Run(LightFireworks());
            // The condition reads wasClicked anew at each check. A click after 0.4 seconds ends
            // the stay at 1.2, a click after 2 seconds ends it at the next check, and without a
            // click it ends at 2.5.
            yield return this.WaitForVisibleTime(visibleSeconds => visibleSeconds >= (wasClicked ? MinShownSeconds : ShownSeconds));
            // The real wheel must be visible again before the fade, which uncovers it.
            wheel.Node.Transparency = 0;
            yield return Node.AnimateTransparency(1, FadeOutSeconds);
        }
        finally
        {
            wheel.Node.Transparency = 0;
            // Leaving the try block has already disposed the fireworks routine, so it starts no
            // new tweens after this call. Tweens still under way, such as a firework's delayed
            // fade, would otherwise be left over for the next Show.
            Node.StopTweensInSubtree();
            Node.Active = false;
        }
    }

    /// <summary>
    /// Resets what an earlier run has changed and starts the move from the window's wheel to the
    /// large one. The movements share one duration, and wheel and pointer share one easing, so that
    /// they arrive together.
    /// </summary>
    private void ZoomIn(float wheelAngle)
    {
        // The previous run ended by fading this node to 1, so without this line a second run would
        // be invisible.
        Node.Transparency = 0;
        background.Transparency = 1;
        resultPanel.Transparency = 1;
        // Starts the coins one full height below their place; they stay there until ShowAmount
        // raises them.
        coinHeap.DrawOffset = new(0, -coinHeap.Height);
        background.AnimateTransparency(0, ZoomInSeconds);
        lights.IsBlinkingFast = true;
        otherSectorsShade.Transparency = 1;
        otherSectorsShade.AnimateTransparency(0, ZoomInSeconds);
        disc.Rotation = wheelAngle;
        disc.RotateTo(WheelDisc.AngleWithFirstPrizeOnTop, ZoomInSeconds).With(Ease.QuadInOut);
        Vector2 distance = WheelView.Centre - largeWheelCentre;
        // In a DrawOffset a positive y points up, while in positions y grows downwards, hence the
        // minus sign. If the small wheel's centre is 200 higher than the large one's, distance.Y
        // is -200 and the offset is +200.
        largeWheel.DrawOffset = new(distance.X, -distance.Y);
        largeWheel.Zoom = 1;
        largeWheel.AnimateDrawOffset(default, ZoomInSeconds).With(Ease.QuadInOut);
        largeWheel.ZoomTo(LargeWheelZoom, ZoomInSeconds).With(Ease.QuadInOut);
        // The pointer only moves sideways, as its y offset is 0. The start zoom gives it the
        // radius it has in the window: 90 * (WheelView.PointerRadius / 90).
        pointer.DrawOffset = new(distance.X, 0);
        pointer.Zoom = WheelView.PointerRadius / PointerRadius;
        pointer.AnimateDrawOffset(default, ZoomInSeconds).With(Ease.QuadInOut);
        pointer.ZoomTo(1, ZoomInSeconds).With(Ease.QuadInOut);
        // Both stay invisible until ExplodeFirework shows them.
        fireworks[0].Transparency = fireworks[1].Transparency = 1;
    }

    private void ShowAmount(long amount, string caption)
    {
        PlaySound("big_win_3");
        title.Text = caption;
        // Puts the counter at 0 without animation first, so the next call counts up from 0 and not
        // from the amount of an earlier run.
        amountCounter.Show(0, immediately: true);
        amountCounter.Show(amount);
        // The panel starts partly visible and becomes solid within 0.1 seconds, well before its
        // drop of 0.5 seconds ends.
        resultPanel.Transparency = 0.6f;
        resultPanel.DropOntoScreen(5, AmountDropSeconds);
        resultPanel.AnimateTransparency(0, 0.1);
        coinHeap.AnimateDrawOffset(default, CoinHeapRiseSeconds);
        sparks.EmitParticles(40);
    }

    /// <summary>
    /// Has no end of its own; Show stops it by disposing the routine. The two pictures take turns,
    /// so each is used again after 2 * 0.7 = 1.4 seconds.
    /// </summary>
    private IEnumerator<Wait> LightFireworks()
    {
        for (int i = 0; ; i++)
        {
            ExplodeFirework(fireworks[i % 2]);
            yield return FireworkIntervalSeconds;
        }
    }

    /// <summary>
    /// The firework grows for 0.5 seconds, stays until 0.75 and has faded at 1.25. That must remain
    /// below the 1.4 seconds after which LightFireworks uses the same node again, or the tweens of
    /// two explosions would overlap.
    /// </summary>
    private static void ExplodeFirework(Node firework)
    {
        firework.Zoom = 0.2f;
        firework.Transparency = 0;
        firework.ZoomTo(1, 0.5);
        firework.AnimateTransparency(1, 0.5).With(Ease.QuadIn, delay: 0.75);
    }

    /// <summary>Darkens all sectors except the one at the top.</summary>
    private sealed class OtherSectorsShade : Component
    {
        /// <summary>
        /// Built once for each component and reused by each Draw; OnDestroyed frees its native
        /// memory.
        /// </summary>
        private readonly SKPath sectorsPath = CreatePath();

        // The shape is the whole disc without the sector at the top.
        private static SKPath CreatePath()
        {
            const float Centre = WheelDisc.Radius;
            const float SectorRadius = 0.86f * Centre;
            // Angles count clockwise from the right, so -90 is the top. With sectors of 30
            // degrees, the arc would start at -75 and sweep 330 to 255, which equals -105, leaving
            // out the 30 degrees around the top.
            const float StartDegrees = -90 + WheelDisc.SectorAngle / 2;
            SKRect disc = new(Centre - SectorRadius, Centre - SectorRadius, Centre + SectorRadius, Centre + SectorRadius);
            using SKPathBuilder path = new();
            path.MoveTo(Centre, Centre);
            // With false as the last argument the arc continues the current contour, so a straight
            // line joins the centre to its start. Close adds the line back to the centre.
            path.ArcTo(disc, StartDegrees, 360 - WheelDisc.SectorAngle, false);
            path.Close();
            return path.Detach();
        }

        protected override void Draw(Painter painter, SKRect box, float alpha) =>
            painter.Canvas.DrawPath(sectorsPath, painter.NewPaint with { Color = SKColor.Parse("#12062A").Fade(0.6f * alpha) });

        protected override void OnDestroyed() => sectorsPath.Dispose();
    }

    /// <summary>A pile of coins along the lower edge of the window. The pile is higher at both sides than in the centre.</summary>
    private sealed record CoinHeapDrawing : Drawing
    {
        private const float CentreHeight = 45, SideHeight = 165, RowSpacing = 22;

        public override bool IsSlow => true;

        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures)
        {
            // The fixed seed gives the same pile at each painting. Adding, removing or reordering
            // calls to random changes all coins that follow.
            Random random = new(3);
            // The pile is laid out in units of a width of 1190; DrawCoin scales them to the actual
            // width.
            float scale = width / 1190;
            canvas.ClipRect(new(0, 0, width, height));
            for (float depth = 0; depth < height / scale; depth += RowSpacing)
            {
                // Runs 40 beyond the right edge so that the pile doesn't end before it. The clip
                // cuts off what sticks out.
                for (float x = random.Next(40); x < 1230; x += random.Next(34, 54))
                {
                    // Is 1 at the left edge, 0 in the centre and 1 at the right edge. Squared
                    // below, it gives a curve: at a height of 175 the top of the pile is at y 10
                    // at the edges, at 100 halfway and at 130 in the centre.
                    float side = Math.Abs(x / 595 - 1);
                    float pileTop = height / scale - CentreHeight - (SideHeight - CentreHeight) * side * side;
                    // Lets in the last row above the top as well, which Math.Max then lowers onto
                    // the curve. In the centre, with the top at 130, the row at 110 passes and is
                    // drawn from 130, so the outline follows the curve and not the rows.
                    if (depth >= pileTop - RowSpacing)
                    {
                        DrawCoin(x, Math.Max(depth, pileTop) + random.Next(12), random.Next(56, 75));
                    }
                }
            }

            // The transformations act on the coin from the last to the first: it is centred on the
            // origin, turned by up to 25 degrees, moved to its place and scaled. Its centre ends
            // up 0.4 of its size below y.
            void DrawCoin(float x, float y, float size)
            {
                int saved = canvas.Save();
                canvas.Scale(scale);
                canvas.Translate(x, y + size * 0.4f);
                canvas.RotateDegrees(random.Next(-25, 26));
                canvas.Translate(-size / 2, -size / 2);
                // One coin in three, on average, uses the second picture.
                new ArtDrawing(random.Next(3) == 0 ? "effects/coin-2" : "effects/coin-1").Paint(canvas, size, size, pictures);
                canvas.RestoreToCount(saved);
            }
        }
    }
}
