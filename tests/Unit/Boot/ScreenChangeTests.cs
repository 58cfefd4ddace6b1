/*
 * Checks what is on the display while one screen replaces another, by reading single pixels and
 * the state of the node named curtain. Each test builds its own client and calls ShowRedScreen,
 * then loads another screen and examines the frames that follow. A red frame has to be drawn
 * before that second load, because the picture that covers or fades over the new screen is the
 * last one drawn.
 */
using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Boot;

public sealed class ScreenChangeTests
{
    /// <summary>
    /// Blocks the thread that paints until the test sets the event, so the picture stays pending
    /// for as long as the test needs.
    /// </summary>
    private sealed record SlowDrawing(ManualResetEventSlim CanFinish) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, ArtLibrary pictures) => CanFinish.Wait();
    }

    // Also adds the blue screen, which the tests load next.
    private static void ShowRedScreen(TestHost host)
    {
        host.Engine.Scenes.Add("red", static () => new("red", Box.FillParent, new ColourFill(SKColors.Red)));
        host.Engine.Scenes.Add("blue", static () => new("blue", Box.FillParent, new ColourFill(SKColors.Blue)));
        host.Engine.Scenes.Load("red");
        host.RunFrame();
    }

    [Fact]
    public async Task The_previous_screen_stays_hidden_while_the_loading_picture_fades_out()
    {
        using ManualResetEventSlim canFinish = new();
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        ShowRedScreen(host);
        host.Draw(0.1f).Dispose();
        // Must be off before Preload: painted on this thread, the slow drawing would wait for an
        // event that is set further down, and the test would hang.
        host.Engine.Options.RenderPicturesSynchronously = false;
        host.Engine.Scenes.Load("blue");
        host.Engine.Pictures.Preload(new SlowDrawing(canFinish), 10, 10);
        host.Advance(1);
        canFinish.Set();
        while (host.Engine.Pictures.PendingCount > 0)
        {
            await Task.Delay(1, TestContext.Current.CancellationToken);
            // A frame of zero seconds lets the engine take in the finished picture without using
            // up any of the fade that is examined below.
            host.Engine.RunFrame(0);
        }

        for (int i = 0; i < 30; i++)
        {
            host.RunFrame();
            using SKBitmap picture = host.Draw(0.1f);
            Assert.InRange(picture.GetPixel(20, 20).Red, 0, 30);
        }

        Assert.False(host.Find("curtain").Active);
    }

    [Fact]
    public void Changing_the_screen_again_while_minimised_does_not_block_clicks()
    {
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        ShowRedScreen(host);
        host.Draw(0.1f).Dispose(); // the last drawn frame: a minimised window draws nothing
        host.Engine.Scenes.Load("blue");
        host.RunFrame();
        host.Engine.Scenes.Load("red");
        host.Advance(1);
        Assert.False(host.Find("curtain").Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // like a window, which keeps the pixels of the previous frame
    public void The_previous_screen_fades_out_over_the_new_screen(bool keepsPixels)
    {
        using SKSurface window = SKSurface.Create(new SKImageInfo(171, 96));
        using TestClient client = TestClient.CreateFullClient();
        TestHost host = client.Host;
        ShowRedScreen(host);
        // Taken while red is the sole screen, so an equal count at the end shows that the change
        // left no objects or tweens behind.
        int activeItemCount = host.OwnedObjectAndTweenCount;
        Assert.Equal(SKColors.Red, ReadPixel()); // nothing fades out, because this is the first screen

        host.Engine.Scenes.Load("blue");
        host.RunFrame();
        Assert.Equal(("blue", SKColors.Red), (host.Engine.Scenes.CurrentName, ReadPixel()));
        SKColor mixedColour = default;
        for (int i = 0; i < 60; i++)
        {
            host.RunFrame();
            SKColor colour = ReadPixel();
            // Red and blue add up to about 255 during the fade: red 61 to 199 goes with blue 194
            // to 56, hence the range 55 to 195 below. If no frame is mixed, the default colour has
            // blue 0 and the assertion fails.
            mixedColour = colour.Red is > 60 and < 200 ? colour : mixedColour;
        }

        Assert.InRange(mixedColour.Blue, 55, 195);
        Assert.Equal((SKColors.Blue, activeItemCount), (ReadPixel(), host.OwnedObjectAndTweenCount));

        SKColor ReadPixel()
        {
            if (keepsPixels)
            {
                host.Engine.DrawChanges(window, 0.1f);
                using SKPixmap pixels = window.PeekPixels();
                return pixels.GetPixelColor(20, 20);
            }

            using SKBitmap picture = host.Draw(0.1f);
            return picture.GetPixel(20, 20);
        }
    }
}
