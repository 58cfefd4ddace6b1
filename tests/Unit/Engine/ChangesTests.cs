/*
 * Checks that drawing only the changed parts of a frame gives the right picture and costs little.
 * Draw runs a frame and lets the engine paint its changes onto kept, which is not cleared in
 * between. A missed change therefore shows as an old pixel, and a wasteful one as a rectangle that
 * is too large or not expected. The last tests leave drawing aside for the memory of pictures and
 * for the clock after long pauses.
 */
using System.Numerics;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class ChangesTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly SKSurface kept = SKSurface.Create(new SKImageInfo((int)Host.CanvasWidth, (int)Host.CanvasHeight, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));

    public void Dispose()
    {
        kept.Dispose();
        host.Dispose();
    }

    /// <summary>
    /// The first call after a scene is built paints it and sets the state that later calls are
    /// compared with, so tests often ignore its result.
    /// </summary>
    private IReadOnlyList<SKRectI> Draw()
    {
        host.Frame();
        return host.Engine.DrawChanges(kept, 1);
    }

    private SKColor At(int x, int y)
    {
        using SKPixmap pixels = kept.PeekPixels();
        return pixels.GetPixelColor(x, y);
    }

    [Fact]
    public void Only_what_differs_from_the_last_frame_is_drawn()
    {
        ColourFill first = new(SKColors.Red), second = new(SKColors.Blue);
        Node box = host.Show(new("box", Box.InParent(100, 100, 50, 50), first));
        host.Show(new("other", Box.InParent(130, 130, 50, 50), second));
        Draw();
        Assert.Empty(Draw());

        second.Colour = SKColors.Lime;
        // The rectangle may exceed the node, which covers 130 to 180, by 2 pixels at most. The
        // pixel at 120 lies outside it and must have kept its red.
        Assert.True(Assert.Single(Draw()) is { Left: >= 128, Top: >= 128, Right: <= 182, Bottom: <= 182 });
        Assert.Equal((SKColors.Red, SKColors.Lime), (At(120, 120), At(140, 140)));

        // Only the order changes here, not a colour or place. The point (140, 140) lies where the
        // two boxes overlap.
        box.BringToFront();
        Draw();
        Assert.Equal(SKColors.Red, At(140, 140));

        box.Destroy();
        Draw();
        // Where the box stood alone the background returns, and in the overlap the node beneath
        // it.
        Assert.Equal((Palette.Ink, SKColors.Lime), (At(120, 120), At(140, 140)));
        Assert.Empty(Draw());
    }

    [Fact]
    public void Rows_outside_a_clip_cost_nothing_and_come_back_with_it()
    {
        ColourFill row = new(SKColors.Red);
        Node content = new("content", Box.InParent(0, 200, 100, 50), row);
        host.Show(new("list", Box.InParent(100, 100, 100, 100), new ClipMask(), content));
        Draw();
        row.Colour = SKColors.Lime;
        Assert.Empty(Draw());

        // The row lay 200 below the top of a list that is 100 high. Y grows upwards, so adding 150
        // moves it to 50, inside the clip, where it must appear in the colour it took on while
        // hidden.
        content.Y += 150;
        Draw();
        Assert.Equal(SKColors.Lime, At(150, 170));
    }

    /// <summary>
    /// Draws two squares far apart in one component, the second of them outside the box of its
    /// node.
    /// </summary>
    private sealed class Scraps : Component
    {
        protected internal override void Draw(Painter painter, SKRect box, float alpha)
        {
            Paint paint = painter.Paint;
            paint.Color = SKColors.Red;
            painter.Canvas.DrawRect(40, 40, 10, 10, paint);
            painter.Canvas.DrawRect(340, 40, 10, 10, paint);
        }
    }

    [Fact]
    public void A_scrap_that_lies_wholly_beyond_a_clip_is_not_seen_beside_one_within()
    {
        host.Show(new("window", Box.InParent(100, 100, 200, 200), new ClipMask(), new Node("joy", Box.FillParent, new Scraps())));
        Draw();
        // The window covers 100 to 300, so the first square, at 140, is seen, and the second, at
        // 440, must be cut off although both come from the same component.
        Assert.Equal((SKColors.Red, Palette.Ink), (At(145, 145), At(445, 145)));
    }

    [Fact]
    public void What_lies_behind_a_solid_picture_costs_nothing_until_it_is_seen()
    {
        ColourFill behind = new(SKColors.Red), cover = new(SKColors.Navy);
        host.Show(new("behind", Box.InParent(500, 400, 100, 100), behind));
        Node window = host.Show(new("window", Box.InParent(300, 200, 600, 500), cover));
        Draw();
        behind.Colour = SKColors.Lime;
        Assert.Empty(Draw());

        // An alpha of 254 looks almost solid but lets the node behind shine through, so its
        // changes have to be drawn again.
        cover.Colour = SKColors.Navy.WithAlpha(254);
        Draw();
        behind.Colour = SKColors.Red;
        Assert.NotEmpty(Draw());

        cover.Colour = SKColors.Navy;
        Draw();
        // This change is hidden and not drawn. When the window then moves to 550, the point at 520
        // is uncovered and must show the new lime, not the red from before.
        behind.Colour = SKColors.Lime;
        window.X += 250;
        Draw();
        Assert.Equal((SKColors.Lime, SKColors.Navy), (At(520, 450), At(560, 450)));
    }

    [Fact]
    public void In_a_window_with_round_corners_a_small_change_is_a_small_one()
    {
        Node dial = new("dial", Box.InParent(400, 400, 40, 40), new Picture("xocdia/coin-red") { FillKind = FillKind.Radial, FillFraction = 0.7f });
        host.Show(new("window", Box.InParent(100, 100, 1000, 700), new ClipMask(30), new Node("ground", Box.FillParent, new ColourFill(SKColors.Navy)), dial));
        Draw();
        dial.Get<Picture>().FillFraction = 0.5f;
        // The dial is 40 wide. The round corners of the window's clip must not widen the change to
        // the whole 1,000 of the window.
        Assert.InRange(Assert.Single(Draw()).Width, 40, 60);
    }

    [Fact]
    public void A_turned_disc_takes_no_more_room_than_an_upright_one()
    {
        Node disc = host.Show(new("disc", Box.InParent(300, 200, 600, 600), new Picture("wheel/wheel")));
        Draw();
        disc.Rotation = 45;
        // The corners of a square of 600 turned by 45 degrees would reach about 849 across. The
        // limit of 660 holds only if the transparent corners are left out.
        Assert.InRange(Assert.Single(Draw()).Width, 600, 660);
    }

    [Fact]
    public void What_is_drawn_beside_a_curve_leaves_no_trace_on_it()
    {
        ColourFill beside = new(SKColors.Red);
        host.Show(new("ground", Box.FillParent, new ColourFill(SKColors.Navy)));
        // The uneven position puts the edge of the coin between pixels, where a partial redraw
        // would most easily differ from a full one.
        host.Show(new("coin", Box.InParent(100.3f, 100.6f, 44, 44), new Picture("xocdia/coin-red") { FillKind = FillKind.Radial, FillFraction = 0.7f }));
        Node mover = host.Show(new("beside", Box.InParent(60, 100, 12, 12), beside));
        using SKSurface whole = SKSurface.Create(new SKImageInfo((int)Host.CanvasWidth, (int)Host.CanvasHeight, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        for (int i = 0; i < 60; i++)
        {
            // Moves right by 1.7 and up or down by up to 3 in a frame, so over 60 frames the
            // square passes about 100 pixels in uneven steps along the coin.
            mover.Position += new Vector2(1.7f, i % 7 - 3);
            Draw();
            host.Engine.Draw(whole.Canvas, 1);
            using SKPixmap one = kept.PeekPixels(), other = whole.PeekPixels();
            // The picture built up from changes must equal one drawn in full, pixel for pixel.
            Assert.True(one.GetPixelSpan<uint>().SequenceEqual(other.GetPixelSpan<uint>()));
        }
    }

    [Fact]
    public void A_turned_picture_is_drawn_without_its_empty_parts_and_misses_nothing()
    {
        Node cape = host.Show(new("cape", Box.InParent(100, 100, 342, 475), new Picture("heroes/lotus-cape")));
        Draw();
        SKColor[] upright = Seen();
        cape.Rotation = 181;
        Draw();
        // Coming from 181 degrees, the change covers only the cape itself, which is narrower than
        // its box of 342.
        cape.Rotation = 180;
        Assert.InRange(Assert.Single(Draw()).Width, 200, 300);
        // Half a turn reverses the order of the pixels, so the upright picture is compared with
        // the turned one read backwards. Small differences from smoothing are allowed.
        Assert.DoesNotContain(upright.Zip(Seen().Reverse()), static pair =>
            Math.Abs(pair.First.Red - pair.Second.Red) + Math.Abs(pair.First.Green - pair.Second.Green) > 8);

        SKColor[] Seen()
        {
            using SKImage image = kept.Snapshot(SKRectI.Create(100, 100, 342, 475));
            using SKBitmap pixels = SKBitmap.FromImage(image);
            return pixels.Pixels;
        }
    }

    [Fact]
    public void Pictures_follow_the_size_of_the_window_and_stay_below_their_limit()
    {
        Node page = host.Show(new("page", Box.FillParent));
        // Each surface has its own colour and fills the window, so none can reuse the picture of
        // another. Pictures of destroyed nodes must be given up for the total to stay below 300
        // MiB.
        for (int i = 0; i < 80; i++)
        {
            Node one = new("one", Box.FillParent, new DrawingView(new Surface(new SKColor((uint)(0xFF000000 + i)), 10)));
            page.Add(one);
            Draw();
            Assert.True(host.Engine.Pictures.MemoryBytes < 300 << 20);
            one.Destroy();
        }

        page.Add(new Node("last", Box.FillParent, new DrawingView(new Surface("#FF0000", 10))));
        for (int i = 0; i < 40; i++)
        {
            host.Frame();
            // At half the scale a picture needs a quarter of the pixels. After some frames the
            // larger ones must be gone too, or the total would not fall below 3 MiB.
            host.Engine.DrawChanges(kept, 0.5f);
        }

        Assert.True(host.Engine.Pictures.MemoryBytes < 3 << 20);
    }

    [Fact]
    public void After_a_stall_clocks_are_right_and_steps_are_short()
    {
        Steps steps = new();
        host.Show(new("steps", Box.FillParent, steps));
        double before = host.Now;
        host.Engine.Step(5);
        // The clock takes in the whole 5 seconds, but a component is told of 0.1 at most, so that
        // nothing leaps ahead. After an hour even the clock moves on by just 0.1.
        Assert.Equal((before + 5, 0.1), (host.Now, steps.Last));
        host.Engine.Step(3_600); // the computer has slept: no time has passed for what runs here
        Assert.Equal(before + 5.1, host.Now, 6);
    }

    [Fact]
    public void A_sleep_in_which_nothing_was_counted_is_told_by_the_time_of_day()
    {
        Day day = new();
        using TestHost slept = new(new() { Clock = day });
        List<double> told = [];
        slept.Engine.Resumed.Listen(told.Add);
        // Pairs of counted and passed milliseconds. A sleep is told when the time of day runs an
        // hour ahead of the counter, or when both jump by an hour. A time of day set back by an
        // hour is no sleep, nor is a stall of 3 seconds.
        foreach ((int counted, int passed) in ((int, int)[])[(0, 0), (20, 20), (20, 3_600_000), (20, -3_600_000), (3_000, 3_000), (3_600_000, 3_600_000)])
        {
            (day.Counted, day.Passed) = (day.Counted + counted, day.Passed + passed);
            slept.Engine.Step();
        }

        Assert.Equal([3_600, 3_600], told);
        // A step with a sleep adds 0.1 and the others add what was counted, so the first pair adds
        // nothing.
        Assert.Equal(0.02 + 0.1 + 0.02 + 3 + 0.1, slept.Now, 6);
    }

    /// <summary>Both in milliseconds.</summary>
    private sealed class Day : TimeProvider
    {
        public long Counted { get; set; }
        public long Passed { get; set; }
        /// <summary>
        /// Makes one count a millisecond, the same unit as Passed, so the two clocks can be set
        /// apart at will.
        /// </summary>
        public override long TimestampFrequency => 1_000;
        public override long GetTimestamp() => Counted;
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddMilliseconds(Passed);
    }

    private sealed class Steps : Component
    {
        public double Last { get; private set; }

        protected override void OnUpdate(double seconds) => Last = seconds;
    }
}
