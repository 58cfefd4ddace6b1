using Korval.Look;
using SkiaSharp;

namespace Korval.Tests.Boot;

public sealed class ScreenChangeTests
{
    private sealed record Slow(ManualResetEventSlim MayCome) : Drawing
    {
        public override void Paint(SKCanvas canvas, float width, float height, DrawingTools tools) => MayCome.Wait();
    }

    // Blue comes next.
    private static void ShowRed(TestHost host)
    {
        host.Engine.Scenes.Add("red", static () => new("red", Box.FillParent, new ColourFill(SKColors.Red)));
        host.Engine.Scenes.Add("blue", static () => new("blue", Box.FillParent, new ColourFill(SKColors.Blue)));
        host.Engine.Scenes.Load("red");
        host.Frame();
    }

    [Fact]
    public async Task A_screen_whose_pictures_took_long_is_not_mixed_with_the_one_before()
    {
        using ManualResetEventSlim mayCome = new();
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        ShowRed(host);
        host.Draw(0.1f).Dispose();
        host.Engine.Options.RenderPicturesSynchronously = false;
        host.Engine.Scenes.Load("blue");
        host.Engine.Pictures.Preload(new Slow(mayCome), 10, 10);
        host.Advance(1);
        mayCome.Set();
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
    [InlineData(true)] // as a window does, which keeps what it shows
    public void The_last_picture_of_a_screen_fades_over_the_next_one(bool keeps)
    {
        using SKSurface window = SKSurface.Create(new SKImageInfo(171, 96));
        using TestClient client = TestClient.Whole();
        TestHost host = client.Host;
        ShowRed(host);
        int held = host.StillHeld;
        Assert.Equal(SKColors.Red, Seen()); // nobody had looked: nothing fades

        host.Engine.Scenes.Load("blue");
        host.Frame();
        Assert.Equal(("blue", SKColors.Red), (host.Engine.Scenes.CurrentName, Seen()));
        SKColor between = default;
        for (int i = 0; i < 60; i++)
        {
            host.Frame();
            SKColor now = Seen();
            between = now.Red is > 60 and < 200 ? now : between;
        }

        Assert.InRange(between.Blue, 55, 195);
        Assert.Equal((SKColors.Blue, held), (Seen(), host.StillHeld));

        SKColor Seen()
        {
            if (keeps)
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
