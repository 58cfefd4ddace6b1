/*
 * Checks which areas DrawChanges redraws, and that the surface then looks as a full redraw would.
 * The surface keeps its pixels between calls, so an empty list of areas claims that the old pixels
 * are still right. Most tests draw once to settle the scene, change a node, and then check the
 * returned rectangles, the pixels or both. The later tests cover the memory used by stored
 * pictures and the clock rules of RunFrame, with small components, drawings and a settable clock
 * defined here.
 */
using System.Numerics;
using Korval.Games.XocDia;
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class RendererTests : IDisposable
{
    private readonly TestHost host = new();
    private readonly SKSurface surface = SKSurface.Create(new SKImageInfo((int)Host.CanvasWidth, (int)Host.CanvasHeight, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));

    public void Dispose()
    {
        surface.Dispose();
        host.Dispose();
    }

    /// <summary>
    /// Runs a frame before drawing, so that changes made by the test are taken up. Scale 1 makes
    /// canvas coordinates equal to pixel coordinates, which the checks rely on.
    /// </summary>
    private IReadOnlyList<SKRectI> Draw()
    {
        host.RunFrame();
        return host.Engine.DrawChanges(surface, 1);
    }

    private SKColor GetPixel(int x, int y)
    {
        using SKPixmap pixels = surface.PeekPixels();
        return pixels.GetPixelColor(x, y);
    }

    [Fact]
    public void Only_changed_areas_are_redrawn()
    {
        ColourFill first = new(SKColors.Red), second = new(SKColors.Blue);
        Node box = host.Show(new("box", Box.InParent(100, 100, 50, 50), first));
        host.Show(new("other", Box.InParent(130, 130, 50, 50), second));
        // The boxes cover 100 to 150 and 130 to 180, so (140, 140) lies in both and (120, 120) in
        // the first alone.
        Draw();
        Assert.Empty(Draw());

        second.Colour = SKColors.Lime;
        // The second box alone may be redrawn, with a margin of 2 pixels on each side: 130 - 2 =
        // 128 and 180 + 2 = 182.
        Assert.True(Assert.Single(Draw()) is { Left: >= 128, Top: >= 128, Right: <= 182, Bottom: <= 182 });
        Assert.Equal((SKColors.Red, SKColors.Lime), (GetPixel(120, 120), GetPixel(140, 140)));

        box.BringToFront();
        Draw();
        Assert.Equal(SKColors.Red, GetPixel(140, 140));

        box.Destroy();
        Draw();
        // The removed box must uncover the background where it stood alone, and the other box
        // where they overlapped.
        Assert.Equal((Palette.Ink, SKColors.Lime), (GetPixel(120, 120), GetPixel(140, 140)));
        Assert.Empty(Draw());
    }

    [Fact]
    public void A_change_hidden_by_a_clip_appears_when_the_node_moves_into_view()
    {
        ColourFill row = new(SKColors.Red);
        Node content = new("content", Box.InParent(0, 200, 100, 50), row);
        host.Show(new("list", Box.InParent(100, 100, 100, 100), new ClipMask(), content));
        Draw();
        row.Colour = SKColors.Lime;
        // The row lies 200 below the top of a list that is 100 high, so its new colour changes no
        // visible pixel.
        Assert.Empty(Draw());

        // Y grows upwards: the row moves from 200 to 50 below the top of the list and covers 150
        // to 200 on the canvas. The skipped colour change must show now.
        content.Y += 150;
        Draw();
        Assert.Equal(SKColors.Lime, GetPixel(150, 170));
    }

    /// <summary>
    /// Draws one square inside and one outside a window 200 units wide, both from a single
    /// component. The clip therefore has to cut the drawing itself, and leaving out whole nodes
    /// would not be enough.
    /// </summary>
    private sealed class TwoSquares : Component
    {
        protected internal override void Draw(Painter painter, SKRect box, float alpha)
        {
            Paint paint = painter.NewPaint;
            paint.Color = SKColors.Red;
            painter.Canvas.DrawRect(40, 40, 10, 10, paint);
            painter.Canvas.DrawRect(340, 40, 10, 10, paint);
        }
    }

    [Fact]
    public void Shapes_outside_a_clip_are_hidden()
    {
        host.Show(new("window", Box.InParent(100, 100, 200, 200), new ClipMask(), new Node("joy", Box.FillParent, new TwoSquares())));
        Draw();
        // The samples are the centres of the squares: 100 + 40 + 5 = 145 and 100 + 340 + 5 = 445.
        Assert.Equal((SKColors.Red, Palette.Ink), (GetPixel(145, 145), GetPixel(445, 145)));
    }

    [Fact]
    public void Changes_behind_an_opaque_node_are_not_drawn()
    {
        ColourFill coveredFill = new(SKColors.Red), coverFill = new(SKColors.Navy);
        host.Show(new("behind", Box.InParent(500, 400, 100, 100), coveredFill));
        Node window = host.Show(new("window", Box.InParent(300, 200, 600, 500), coverFill));
        Draw();
        coveredFill.Colour = SKColors.Lime;
        Assert.Empty(Draw());

        // An alpha of 254 is almost invisible, yet the window no longer hides what is behind it,
        // so changes there count again.
        coverFill.Colour = SKColors.Navy.WithAlpha(254);
        Draw();
        coveredFill.Colour = SKColors.Red;
        Assert.NotEmpty(Draw());

        coverFill.Colour = SKColors.Navy;
        Draw();
        coveredFill.Colour = SKColors.Lime;
        // The window now starts at 550 and uncovers the strip from 500 to 550. That strip must
        // show the colour set while it was still covered, so a skipped change may not be lost.
        window.X += 250;
        Draw();
        Assert.Equal((SKColors.Lime, SKColors.Navy), (GetPixel(520, 450), GetPixel(560, 450)));
    }

    [Fact]
    public void A_small_change_in_a_window_with_rounded_corners_redraws_a_small_area()
    {
        Node coin = new("coin", Box.InParent(400, 400, 40, 40), new PastResults.RedCoinQuarters(3));
        host.Show(new("window", Box.InParent(100, 100, 1000, 700), new ClipMask(30), new Node("ground", Box.FillParent, new ColourFill(SKColors.Navy)), coin));
        Draw();
        coin.Alpha = 0.5f;
        // The coin is 40 wide and the window 1000; rounded corners must not force the whole window
        // to be redrawn.
        Assert.InRange(Assert.Single(Draw()).Width, 40, 60);
    }

    [Fact]
    public void Rotating_a_disc_does_not_enlarge_the_redrawn_area()
    {
        Node disc = host.Show(new("disc", Box.InParent(300, 200, 600, 600), new Picture("wheel/wheel")));
        Draw();
        disc.Rotation = 45;
        // The corners of a square box turned by 45° would span 600 × √2, about 849. The limit of
        // 660 holds only if the area follows the visible disc.
        Assert.InRange(Assert.Single(Draw()).Width, 600, 660);
    }

    [Fact]
    public void Partial_redraws_near_a_curve_match_a_full_redraw()
    {
        ColourFill movingFill = new(SKColors.Red);
        host.Show(new("ground", Box.FillParent, new ColourFill(SKColors.Navy)));
        // The fractional position puts the coin's edge between pixels, where a partial redraw
        // could blend differently from a full one.
        host.Show(new("coin", Box.InParent(100.3f, 100.6f, 44, 44), new PastResults.RedCoinQuarters(3)));
        Node movingNode = host.Show(new("beside", Box.InParent(60, 100, 12, 12), movingFill));
        using SKSurface fullSurface = SKSurface.Create(new SKImageInfo((int)Host.CanvasWidth, (int)Host.CanvasHeight, SKImageInfo.PlatformColorType, SKAlphaType.Opaque));
        for (int i = 0; i < 60; i++)
        {
            // After 60 steps of 1.7 the square has moved 102 to the right, across the whole coin.
            // The vertical steps run from -3 to 3 and cancel out every seven frames.
            movingNode.Position += new Vector2(1.7f, i % 7 - 3);
            Draw();
            host.Engine.Draw(fullSurface.Canvas, 1);
            using SKPixmap partialPixels = surface.PeekPixels(), fullPixels = fullSurface.PeekPixels();
            // Compares whole pixels as numbers, so a difference of one step in one colour channel
            // already fails.
            Assert.True(partialPixels.GetPixelSpan<uint>().SequenceEqual(fullPixels.GetPixelSpan<uint>()));
        }
    }

    [Fact]
    public void A_rotated_picture_keeps_all_its_visible_pixels()
    {
        Node cape = host.Show(new("cape", Box.InParent(100, 100, 342, 475), new Picture("heroes/lotus-cape")));
        Draw();
        SKColor[] upright = GetCapePixels();
        // Drawn at 181° first, so that the turn to 180° is a small change whose area can be
        // measured. Its width must stay below the 342 of the box, because the cape's transparent
        // margins need no redraw.
        cape.Rotation = 181;
        Draw();
        cape.Rotation = 180;
        Assert.InRange(Assert.Single(Draw()).Width, 200, 300);
        // Half a turn reverses the order of the pixels, so the reversed list must match the
        // upright one. Red and green together may differ by 8, which allows for rounding.
        Assert.DoesNotContain(upright.Zip(GetCapePixels().Reverse()), static pair =>
            Math.Abs(pair.First.Red - pair.Second.Red) + Math.Abs(pair.First.Green - pair.Second.Green) > 8);

        SKColor[] GetCapePixels()
        {
            using SKImage image = surface.Snapshot(SKRectI.Create(100, 100, 342, 475));
            using SKBitmap pixels = SKBitmap.FromImage(image);
            return pixels.Pixels;
        }
    }

    /// <summary>
    /// Paint ignores Number, but it makes the records unequal, so each number gets its own stored
    /// picture.
    /// </summary>
    private sealed record Backdrop(int Number) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures) => canvas.Clear(SKColors.Navy);
    }

    [Fact]
    public void Stored_pictures_stay_within_their_memory_limit()
    {
        // The size of one backdrop at a quarter of the canvas size, with 4 bytes per pixel.
        const long BackdropBytes = 4 * (long)(Host.CanvasWidth / 4) * (long)(Host.CanvasHeight / 4);
        Node page = host.Show(new("page", Box.FillParent));
        for (int i = 0; i < 30; i++)
        {
            Node node = new("one", Box.FillParent, new DrawingView(new Backdrop(i)));
            page.Add(node);
            DrawAtScale(0.25f);
            // The lower bound shows that the current picture is stored. The upper one forces old
            // pictures to be dropped, since 30 are made and 25 may remain.
            Assert.InRange(host.Engine.Pictures.MemoryBytes, BackdropBytes, 25 * BackdropBytes);
            node.Destroy();
        }

        page.Add(new Node("last", Box.FillParent, new DrawingView(new Backdrop(30))));
        // Repeated frames at a new scale give the cache time to drop what is no longer drawn,
        // until less than 3 MiB remains.
        for (int i = 0; i < 40; i++)
        {
            DrawAtScale(0.5f);
        }

        Assert.True(host.Engine.Pictures.MemoryBytes < 3 << 20);

        void DrawAtScale(float scale)
        {
            host.RunFrame();
            host.Engine.DrawChanges(surface, scale);
        }
    }

    [Fact]
    public void A_long_frame_updates_components_by_at_most_a_tenth_of_a_second()
    {
        UpdateRecorder recorder = new();
        host.Show(new("steps", Box.FillParent, recorder));
        double startTime = host.Now;
        host.Engine.RunFrame(5);
        // The clock takes the full 5 seconds, while the component is told 0.1, so an animation
        // cannot leap after a slow frame.
        Assert.Equal((startTime + 5, 0.1), (host.Now, recorder.LastUpdateSeconds));
        host.Engine.RunFrame(3_600); // counts as a suspension, which the game's clock does not include
        // The hour adds just 0.1 to the clock: 5 + 0.1 = 5.1.
        Assert.Equal(startTime + 5.1, host.Now, 6);
    }

    [Fact]
    public void A_jump_of_the_system_time_shows_that_the_computer_was_suspended()
    {
        TestClock clock = new();
        using TestHost clockHost = new(new() { Clock = clock });
        List<double> resumedSeconds = [];
        clockHost.Engine.Resumed.Listen(resumedSeconds.Add);
        // Each pair is how far the steady clock and the system time advance before a frame. They
        // cover a normal frame, a system time that jumps ahead, one that jumps back, a slow frame,
        // and an hour that passes on both clocks.
        foreach ((int monotonicMilliseconds, int wallClockMilliseconds) in ((int, int)[])[(0, 0), (20, 20), (20, 3_600_000), (20, -3_600_000), (3_000, 3_000), (3_600_000, 3_600_000)])
        {
            (clock.MonotonicMilliseconds, clock.WallClockMilliseconds) = (clock.MonotonicMilliseconds + monotonicMilliseconds, clock.WallClockMilliseconds + wallClockMilliseconds);
            clockHost.Engine.RunFrame();
        }

        // The jump ahead and the long hour count as suspensions; the jump back and the 3 seconds
        // do not.
        Assert.Equal([3_600, 3_600], resumedSeconds);
        // One term per step after the first, which adds nothing. Both suspensions count as 0.1 and
        // the jump back as an ordinary 0.02.
        Assert.Equal(0.02 + 0.1 + 0.02 + 3 + 0.1, clockHost.Now, 6);
    }

    /// <summary>
    /// Lets a test move the steady clock and the system time independently. With a frequency of
    /// 1000, timestamps are milliseconds.
    /// </summary>
    private sealed class TestClock : TimeProvider
    {
        public long MonotonicMilliseconds { get; set; }
        public long WallClockMilliseconds { get; set; }
        public override long TimestampFrequency => 1_000;
        public override long GetTimestamp() => MonotonicMilliseconds;
        public override DateTimeOffset GetUtcNow() => DateTimeOffset.UnixEpoch.AddMilliseconds(WallClockMilliseconds);
    }

    private sealed class UpdateRecorder : Component
    {
        public double LastUpdateSeconds { get; private set; }

        protected override void OnUpdate(double seconds) => LastUpdateSeconds = seconds;
    }
}
