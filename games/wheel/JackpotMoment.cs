/*
 * Runs the jackpot scene for a WheelTurn. Make builds the hidden nodes and stores those that move
 * in fields; Show is the coroutine that drives them, first through ComeClose, which carries a copy
 * of the wheel from its place in the window to the large one, then through Tell, which presents
 * the sum. LightFireworks loops beside the final wait and ends with it. A Veil of 0 leaves a node
 * visible and 1 hides it; a Lift shifts a node from its place, with positive y upwards.
 */
using Korval.MiniGames;
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.Wheel;

/// <summary>The jackpot of the wheel: it comes close and rises as a sun behind the sum, out of a heap of coins.</summary>
internal sealed class JackpotMoment : Component
{
    /// <summary>
    /// PressCounts is the least time the sum stays, and Stays the time without a press. Counts is
    /// longer than PressCounts, so a press can end the stay while the sum still runs up.
    /// </summary>
    private const double Nothing = 0.3, ComesClose = 0.5, Drops = 0.5, Counts = 1.5, HeapRises = 0.9, FireworkEvery = 0.7, Stays = 2.5, GoesBack = 0.24, PressCounts = 1.2;
    /// <summary>
    /// Close enlarges the wheel to a diameter of 1020, so its top comes to 622 - 1020 / 2 = 112,
    /// where Make centres the pointer.
    /// </summary>
    private const float Edge = 5, Close = 1020 / (2 * Disc.Radius);

    private readonly Node[] fireworks = new Node[2];
    private Node ground = null!, sun = null!, disc = null!, others = null!, pointer = null!, told = null!, heap = null!;
    private RimLights lights = null!;
    private Sparks sparks = null!;
    private Label title = null!;
    private CountUp sum = null!;
    /// <summary>
    /// Written by the Cover's click handler and polled by Show, which clears it first so that a
    /// press from an earlier run doesn't count.
    /// </summary>
    private bool pressed;

    /// <summary>Places count from the window's corner, as for everything in it.</summary>
    public static Node Make()
    {
        // Must exist before the nodes, since the handler and the out arguments below refer to it.
        JackpotMoment moment = new();
        // The outer node leaves out the window's edge of 5 on each side and clips to what remains.
        // "places" undoes that shift, which is why the positions in it count from the window's
        // corner.
        return new Node("jackpot", In(Edge, Edge, 1190, 770), moment, new Clip(29), new Cover { Clicked = () => moment.pressed = true }, new Node("places", In(-Edge, -Edge, 1200, 780),
            Ui.Surface("ground", All, new Surface(SKColor.Parse("#12062A").Fade(0.95f), 0),
                new Node("rays", InDisc(600, 170, 900), new Rays(SKColor.Parse("#FFC98A").Fade(0.5f), 20)),
                Ui.Picture("firework0", InDisc(150, 170, 135), "effects/firework-gold").As(out moment.fireworks[0]),
                Ui.Picture("firework1", InDisc(1056, 182, 125), "effects/firework-jade").As(out moment.fireworks[1])).As(out moment.ground),
            new Node("sun", InDisc(600, 622, Disc.Radius),
                Disc.Make("disc", All,
                    new Node("others", All, new OtherSectors()).As(out moment.others),
                    Disc.Light(),
                    Ui.Text("name", TextPlace.Mid(Disc.Radius, 109).Inside, "HŨ", new TextStyle(42, Weight.ExtraBold, Palette.Red3) { Outline = 6, OutlineColour = SKColor.Parse("#FFF6C8") })).As(out moment.disc),
                RimLights.Make(All).As(out moment.lights)).As(out moment.sun),
            WheelTurn.Pointer(InDisc(600, 112, 90), out _).As(out moment.pointer),
            new Node("sparks", InDisc(600, 560, 20), new Sparks { Pictures = ["effects/coin-1", "effects/coin-2", "effects/coin-3", "effects/confetti-curl-red", "effects/confetti-star-pink", "effects/confetti-strip-violet", "effects/confetti-square-blue"], Size = 52, Speed = 900, Gravity = 700, Life = 2.4 }.Out(out moment.sparks)),
            new Node("heap", In(Edge, 600, 1190, 175), new Skin(new CoinHeap())).As(out moment.heap),
            Ui.Group("told", All,
                Ui.Picture("ribbon", In(210, 385, 780, 182), "effects/ribbon", null, false,
                    Ui.Text("title", TextPlace.Mid(390, 108).Inside, "", new TextStyle(68, Weight.ExtraBold, Palette.GoldText) { Outline = 12, OutlineColour = Palette.Red4 }).As(out moment.title)),
                Ui.Surface("sum", In(320, 558, 560, 116), new Surface(Palette.JackpotWell, 99) { Line = Palette.LeafFrame, LineWidth = 3.5f, Shadow = (6, 8, 0.5f) },
                    Ui.Text("amount", TextPlace.Mid(280, 86, 510).Inside, "", new(78, Weight.ExtraBold, Palette.GoldText)).With(new CountUp { Seconds = Counts }.Out(out moment.sum)))).As(out moment.told))).Hidden();
    }

    /// <summary>Begins where the wheel stands, and ends with the window as it was.</summary>
    /// <param name="amount">Runs up from 0.</param>
    /// <param name="caption">On the ribbon.</param>
    /// <param name="wheel">Is the one that comes close.</param>
    public IEnumerator<Wait> Show(long amount, string caption, WheelTurn wheel)
    {
        // Nothing has been changed yet during this wait, so it can stay outside the try block.
        yield return Nothing;
        Node.Active = true;
        pressed = false;
        try
        {
            ComeClose(wheel.Angle);
            // Hides the real wheel in the same step in which ComeClose has laid the copy over it,
            // so only one wheel is seen.
            wheel.Node.Veil = 1;
            yield return ComesClose;
            Tell(amount, caption);
            using Routine sky = UntilDisabled.Run(LightFireworks());
            // Checked again and again with the time seen so far: a press at 0.5 seconds takes
            // effect at 1.2, a press at 2 seconds right away.
            yield return this.UntilSeen(seen => seen >= (pressed ? PressCounts : Stays));
            // Shows the real wheel beneath before the scene fades, so that the fade reveals the
            // window as it was.
            wheel.Node.Veil = 0;
            yield return Node.VeilTo(1, GoesBack);
        }
        finally
        {
            // Needed again here for a coroutine that is disposed before it reaches the same line
            // above.
            wheel.Node.Veil = 0;
            // Fireworks and coins may still have tweens under way; stopping them keeps them from
            // acting on the start values of the next run.
            Node.StopTweensBelow();
            Node.Active = false;
        }
    }

    /// <summary>
    /// The sun starts where the window's wheel stands, at (372, 414) instead of (600, 622): 228 to
    /// the left and 208 up. The angle is that of the real wheel, so the copy covers it exactly
    /// before it moves.
    /// </summary>
    private void ComeClose(float angle)
    {
        // Undoes the fade to 1 with which the previous run ended.
        Node.Veil = 0;
        (ground.Veil, told.Veil) = (1, 1);
        // Lowers the heap by its own height; Tell lets it rise.
        heap.Lift = new(0, -heap.Height);
        ground.VeilTo(0, ComesClose);
        lights.Quick = true;
        others.Veil = 1;
        others.VeilTo(0, ComesClose);
        disc.Rotation = angle;
        disc.RotateTo(Disc.FirstOnTop, ComesClose).With(Ease.QuadInOut);
        (sun.Lift, sun.Zoom) = (new(372 - 600, 622 - 414), 1);
        // Lift and zoom of sun and pointer share duration and easing, so the pointer keeps pace
        // with the wheel.
        sun.LiftTo(default, ComesClose).With(Ease.QuadInOut);
        sun.ZoomTo(Close, ComesClose).With(Ease.QuadInOut);
        (pointer.Lift, pointer.Zoom) = (new(372 - 600, 0), 70f / 90);
        // The pointer started at a zoom of 70 / 90, which makes its radius of 90 appear as 70, and
        // 228 to the left at its final height.
        pointer.LiftTo(default, ComesClose).With(Ease.QuadInOut);
        pointer.ZoomTo(1, ComesClose).With(Ease.QuadInOut);
        fireworks[0].Veil = fireworks[1].Veil = 1;
    }

    private void Tell(long amount, string caption)
    {
        PlaySound("big_win_3");
        title.Text = caption;
        // Sets the counter back to 0 at once; the next call then runs up to the amount.
        sum.Show(0, atOnce: true);
        sum.Show(amount);
        told.Veil = 0.6f;
        told.LandFrom(5, Drops);
        told.VeilTo(0, 0.1);
        heap.LiftTo(default, HeapRises);
        sparks.Burst(40);
    }

    /// <summary>
    /// Endless by design of the loop condition; the using declaration in Show ends it, also when
    /// Show itself is stopped.
    /// </summary>
    private IEnumerator<Wait> LightFireworks()
    {
        for (int i = 0; ; i++)
        {
            Burst(fireworks[i % 2]);
            yield return FireworkEvery;
        }
    }

    /// <summary>
    /// Growth ends at 0.5 seconds and the fade runs from 0.75 to 1.25. The same node is lit again
    /// after 1.4 seconds, so a longer fade or a shorter FireworkEvery could make two bursts
    /// collide.
    /// </summary>
    private static void Burst(Node firework)
    {
        (firework.Zoom, firework.Veil) = (0.2f, 0);
        firework.ZoomTo(1, 0.5);
        firework.VeilTo(1, 0.5).With(Ease.QuadIn, delay: 0.75);
    }

    /// <summary>Darkens all sectors but the one at the top.</summary>
    private sealed class OtherSectors : Component
    {
        /// <summary>
        /// Owned by this component, which disposes it in OnDestroyed.
        /// </summary>
        private readonly SKPath others = Make();

        // The rest of the same disc.
        private static SKPath Make()
        {
            // First is half a sector clockwise from the top at -90 degrees. The sweep of 360 -
            // Sector then stops half a sector before the top, which leaves one sector bright.
            const float Middle = Disc.Radius, Reach = 0.86f * Middle, First = -90 + Disc.Sector / 2;
            using SKPathBuilder path = new();
            path.MoveTo(Middle, Middle);
            // The last argument keeps the contour open, so the arc is joined to the centre and the
            // shape becomes a pie with one slice missing.
            path.ArcTo(new SKRect(Middle - Reach, Middle - Reach, Middle + Reach, Middle + Reach), First, 360 - Disc.Sector, false);
            path.Close();
            return path.Detach();
        }

        protected override void Draw(Painter painter, SKRect box, float alpha) =>
            painter.Canvas.DrawPath(others, painter.Paint with { Color = SKColor.Parse("#12062A").Fade(0.6f * alpha) });

        protected override void OnDestroyed() => others.Dispose();
    }

    /// <summary>Coins along the lower edge, high at both sides.</summary>
    private sealed record CoinHeap : Drawing
    {
        private const float Middle = 45, Sides = 165, Step = 22;

        public override bool IsSlow => true;

        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools)
        {
            // A fixed seed, so that repainting at another size keeps the same arrangement of
            // coins.
            Random random = new(3);
            float unit = width / 1190;
            canvas.ClipRect(new(0, 0, width, height));
            for (float depth = 0; depth < height / unit; depth += Step)
            {
                // Coins start 0 to 39 from the left and follow at steps of 34 to 53, which is less
                // than their smallest size of 56, so neighbours in a row overlap.
                for (float x = random.Next(40); x < 1230; x += random.Next(34, 54))
                {
                    // With a height of 175 units, top is 175 - 45 = 130 in the middle and 175 -
                    // 165 = 10 at both sides.
                    float side = Math.Abs(x / 595 - 1), top = height / unit - Middle - (Sides - Middle) * side * side;
                    // The row just above the top is kept and pushed down to it by Math.Max; higher
                    // rows are skipped, which leaves the space above the heap empty.
                    if (depth >= top - Step)
                    {
                        Coin(x, Math.Max(depth, top) + random.Next(12), random.Next(56, 75));
                    }
                }
            }

            // Works in units and relies on the saved canvas state, which it restores so that scale
            // and rotation don't add up from coin to coin.
            void Coin(float x, float y, float size)
            {
                int saved = canvas.Save();
                canvas.Scale(unit);
                canvas.Translate(x, y + size * 0.4f);
                canvas.RotateDegrees(random.Next(-25, 26));
                canvas.Translate(-size / 2, -size / 2);
                new ArtDrawing(random.Next(3) == 0 ? "effects/coin-2" : "effects/coin-1").Paint(canvas, size, size, tools);
                canvas.RestoreToCount(saved);
            }
        }
    }
}
