using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Boot;

public sealed class ScreenChangeTests
{
    private sealed record SlowDrawing(ManualResetEventSlim MayFinish) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools) => MayFinish.Wait();
    }

    // Also adds the blue screen, which the tests load next.
    private static void ShowRedScreen(TestHost host)
    {
        host.Engine.Scenes.Add("red", static () => new("red", Box.FillParent, new ColourFill(SKColors.Red)));
        host.Engine.Scenes.Add("blue", static () => new("blue", Box.FillParent, new ColourFill(SKColors.Blue)));
        host.Engine.Scenes.Load("red");
        host.Frame();
    }

    [Fact]
    public async Task The_previous_screen_does_not_show_through_after_slow_loading()
    {
        using ManualResetEventSlim mayFinish = new();
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        ShowRedScreen(host);
        host.Draw(0.1f).Dispose();
        host.Engine.Options.RenderPicturesSynchronously = false;
        host.Engine.Scenes.Load("blue");
        host.Engine.Pictures.Preload(new SlowDrawing(mayFinish), 10, 10);
        host.Advance(1);
        mayFinish.Set();
        while (host.Engine.Pictures.PendingCount > 0)
        {
            await Task.Delay(1, TestContext.Current.CancellationToken);
            host.Engine.Step(0);
        }

        for (int i = 0; i < 30; i++)
        {
            host.Frame();
            using SKBitmap picture = host.Draw(0.1f);
            Assert.InRange(picture.GetPixel(20, 20).Red, 0, 30);
        }

        Assert.False(host.Find("curtain").Active);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // like a window, whose surface keeps what has been drawn
    public void The_previous_screen_fades_out_over_the_next_one(bool keepsPixels)
    {
        using SKSurface window = SKSurface.Create(new SKImageInfo(171, 96));
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        ShowRedScreen(host);
        int heldCount = host.StillHeld;
        Assert.Equal(SKColors.Red, ReadPixel()); // nothing had been drawn before, so nothing fades

        host.Engine.Scenes.Load("blue");
        host.Frame();
        Assert.Equal(("blue", SKColors.Red), (host.Engine.Scenes.CurrentName, ReadPixel()));
        SKColor mixedColour = default;
        for (int i = 0; i < 60; i++)
        {
            host.Frame();
            SKColor colour = ReadPixel();
            mixedColour = colour.Red is > 60 and < 200 ? colour : mixedColour;
        }

        Assert.InRange(mixedColour.Blue, 55, 195);
        Assert.Equal((SKColors.Blue, heldCount), (ReadPixel(), host.StillHeld));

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
