/*
 * Checks how drawings become stored pictures: which requests share one Raster, when it is rendered
 * again, and what is visible while rendering is pending. The cache tests draw one frame, then call
 * Pictures.Get directly and compare object references, so a passing test shows reuse and not
 * merely equal pixels. The remaining tests draw into a bitmap and read single pixels. Those that
 * use Host itself alternate RunFrame with short delays until PendingCount reaches zero. Test files
 * are written below a temporary folder, which Dispose deletes after the test.
 */
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Engine;

public sealed class PictureTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("korval-art").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_stretched_picture_keeps_the_width_of_its_edges()
    {
        Directory.CreateDirectory(Path.Combine(folder, "pictures"));
        File.WriteAllText(Path.Combine(folder, "pictures", "frame.svg"),
            """<svg xmlns="http://www.w3.org/2000/svg" width="30" height="30" viewBox="0 0 30 30"><path d="M0 0H30V30H0Z" fill="#f00"/><path d="M10 10H20V20H10Z" fill="#00f"/></svg>""");
        using TestHost host = new(new HostOptions { AssetFolder = folder });
        host.Show(new("frame", Box.InParent(100, 100, 300, 60), new DrawingView(new StretchedArtDrawing("frame", 10))));
        using SKBitmap picture = host.Draw();
        // The edge is 10 units wide, and the samples lie 8 and 12 units inside the left and right
        // ends of the box (100 to 400). Plain scaling by 300 / 30 = 10 would widen the edge to 100
        // units and turn both blue samples red.
        Assert.Equal((SKColors.Red, SKColors.Blue, SKColors.Blue, SKColors.Red), (picture.GetPixel(108, 130), picture.GetPixel(112, 130), picture.GetPixel(388, 130), picture.GetPixel(392, 130)));
        // The same check for the height: scaling by 60 / 30 = 2 would make the upper edge 20 units
        // high, so the sample 12 units down would be red.
        Assert.Equal((SKColors.Red, SKColors.Blue), (picture.GetPixel(250, 108), picture.GetPixel(250, 112)));
    }

    [Fact]
    public void The_picture_cache_returns_a_new_picture_for_a_changed_drawing()
    {
        using TestHost host = new();
        host.Draw().Dispose();
        Surface dark = new(SKColors.Black, 4), gold = new(SKColors.Gold, 4);
        Raster first = host.Engine.Pictures.Get(null, dark, 50, 50, 1);
        // This Surface is a separate instance with equal values, so reuse has to depend on the
        // values and not on the identity of the drawing.
        Assert.Same(first, host.Engine.Pictures.Get(first, new Surface(SKColors.Black, 4), 50, 50, 1));
        Assert.NotSame(first, host.Engine.Pictures.Get(first, gold, 50, 50, 1));
    }

    [Theory]
    [InlineData(70, 120, 1, true)]
    [InlineData(120, 130, 1, false)]
    [InlineData(700, 701, 1, false)] // large pictures are rendered at their exact size, because they then draw much faster
    [InlineData(700, 701, 2, true)] // except while they are enlarged
    public void Boxes_of_similar_size_share_one_picture(float width, float otherWidth, float scale, bool isShared)
    {
        using TestHost host = new();
        host.Draw().Dispose();
        ArtDrawing coin = new("effects/coin-1");
        // Passing null instead of an earlier picture means that sharing has to come from the
        // cache's own lookup by drawing and size.
        Raster first = host.Engine.Pictures.Get(null, coin, width, width, scale);
        Assert.Equal(isShared, ReferenceEquals(first, host.Engine.Pictures.Get(null, coin, otherWidth, otherWidth, scale)));
    }

    [Fact]
    public void A_large_picture_is_rendered_again_only_when_the_window_keeps_its_new_size()
    {
        using TestHost host = new();
        host.Draw().Dispose();
        ArtDrawing coin = new("effects/coin-1");
        // Rendered for scale 1. Passing it to the later calls allows Get to hand it back although
        // the scale has become 0.9.
        Raster first = host.Engine.Pictures.Get(null, coin, 700, 700, 1);
        DrawFrames(1);
        Assert.Same(first, host.Engine.Pictures.Get(first, coin, 700, 700, 0.9f));
        // One frame at the new scale was too few to replace the picture; after 21 frames in total
        // the size counts as settled.
        DrawFrames(20);
        Assert.NotSame(first, host.Engine.Pictures.Get(first, coin, 700, 700, 0.9f));

        void DrawFrames(int count)
        {
            for (int i = 0; i < count; i++)
            {
                host.Draw(0.9f).Dispose();
            }
        }
    }

    [Theory]
    [InlineData(300, 60, true)]
    [InlineData(300, 50, false)]
    [InlineData(20, 60, false)] // too narrow to have a centre that could be stretched
    public void Buttons_of_equal_height_share_one_picture(float otherWidth, float otherHeight, bool isShared)
    {
        using TestHost host = new();
        host.Draw().Dispose();
        Surface surface = new(SKColors.Black, 10);
        Raster first = host.Engine.Pictures.Get(null, surface, 200, 60, 1);
        // A shared picture must be stretchable in width, so 200 and 300 can share one, while a
        // height of 50 instead of 60 needs its own. At width 20 the two ends of 10 leave 20 - 2 ×
        // 10 = 0 for the centre.
        Assert.Equal(isShared, ReferenceEquals(first, host.Engine.Pictures.Get(null, surface, otherWidth, otherHeight, 1)));
    }

    [Fact]
    public async Task Preloaded_pictures_are_visible_in_the_first_frame_of_a_screen()
    {
        Directory.CreateDirectory(Path.Combine(folder, "pictures"));
        File.WriteAllText(Path.Combine(folder, "pictures", "red.svg"),
            """<svg xmlns="http://www.w3.org/2000/svg" width="30" height="30" viewBox="0 0 30 30"><path d="M0 0H30V30H0Z" fill="#f00"/></svg>""");
        using Host host = new(new() { AssetFolder = folder });
        using SKBitmap bitmap = new((int)Host.CanvasWidth, (int)Host.CanvasHeight);
        using SKCanvas canvas = new(bitmap);
        host.Draw(canvas, 1);
        host.Scenes.Add("next", static () => new("next", Box.FillParent, new Node("red", Box.OnCanvas(100, 100, 300, 300), new Picture("red"))));
        host.Scenes.PreloadPictures("next");
        // The scene has not been loaded yet, so the pending picture comes from the preload alone.
        Assert.Equal(1, host.Pictures.PendingCount);
        await WaitForPictures(host);
        host.Scenes.Load("next");
        host.RunFrame(0.01);
        host.Draw(canvas, 1);
        // The count must still be zero after drawing: if the scene requested the picture at
        // another size than the preload did, a new rendering would be pending here.
        Assert.Equal((0, SKColors.Red), (host.Pictures.PendingCount, bitmap.GetPixel(250, 250)));
    }

    /// <summary>
    /// Gives up after 2000 delays of 5 ms, so after at least 10 seconds, and does not fail by
    /// itself; the caller's assertions have to notice an unfinished picture. Frames keep running
    /// between the delays, so that work which is completed within a frame can finish.
    /// </summary>
    private static async Task WaitForPictures(Host host)
    {
        for (int i = 0; i < 2000 && host.Pictures.PendingCount > 0; i++)
        {
            await Task.Delay(5, TestContext.Current.CancellationToken);
            host.RunFrame(0.01);
        }
    }

    /// <summary>
    /// As a record without members, two instances are equal, so a picture preloaded for one
    /// instance can serve a node that holds another.
    /// </summary>
    private sealed record RedDrawing : Drawing
    {
        public override bool IsSlow => true;
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures) => canvas.Clear(SKColors.Red);
    }

    [Fact]
    public async Task A_background_stays_visible_while_the_window_is_resized()
    {
        using Host host = new();
        host.Root.Add(new Node("background", Box.FillParent, new DrawingView(new RedDrawing())));
        using SKBitmap bitmap = new(800, 600);
        using SKCanvas canvas = new(bitmap);
        host.RunFrame(0.01);
        host.Draw(canvas, 0.2f);
        await WaitForPictures(host);
        for (int i = 0; i < 60; i++)
        {
            // Wipes the previous frame, so the red pixel below must have been drawn in this frame
            // and cannot be a leftover.
            canvas.Clear();
            // The scale grows by 0.005 per frame from 0.2 to 0.4, which it reaches at i = 40, and
            // then stays there for the last 19 frames.
            host.Draw(canvas, 0.2f + Math.Min(i, 40) * 0.005f); // the window finally keeps its size, so the background is rendered again
            Assert.Equal(SKColors.Red, bitmap.GetPixel(100, 100));
            await WaitForPictures(host);
        }
    }

    [Fact]
    public async Task A_preloaded_picture_is_visible_immediately_if_it_appears_enlarged()
    {
        using Host host = new();
        using SKBitmap bitmap = new(800, 600);
        using SKCanvas canvas = new(bitmap);
        host.Draw(canvas, 1);
        host.Pictures.Preload(new RedDrawing(), 100, 100);
        await WaitForPictures(host);
        // At scale 4 the node covers 400 units, while the preloaded picture was made for 100.
        host.Root.Add(new Node("board", Box.OnCanvas(300, 300, 100, 100), new DrawingView(new RedDrawing())) { Scale = new(4) });
        host.RunFrame(0.01);
        host.Draw(canvas, 1);
        // There is no waiting between drawing and this check, so the smaller picture has to be
        // shown enlarged until a sharper one exists.
        Assert.Equal(SKColors.Red, bitmap.GetPixel(350, 350));
    }
}
