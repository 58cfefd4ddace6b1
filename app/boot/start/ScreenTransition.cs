using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Boot.Start;

/// <summary>
/// Fades from one screen to the next. A screenshot of the previous screen stays visible until the images of the new screen
/// have been loaded. If that takes longer, a loading picture appears.
/// </summary>
internal sealed class ScreenTransition : Component
{
    private const double LoadingPictureDelaySeconds = 0.25, MaxLoadingSeconds = 8;
    private readonly PreviousScreenPicture previousScreen = new();
    private Node overlay = null!, loadingPicture = null!;
    private LoadingBar loadingBar = null!;
    private Routine? transitionRoutine;

    public Node MakeOverlay()
    {
        loadingPicture = MakeLoadingPicture().Hidden().AssignTo(out loadingBar);
        overlay = Ui.Group("curtain", FillParent, previousScreen, new InputBlocker(), loadingPicture).Hidden();
        return overlay;
    }

    /// <summary>Builds the picture that is shown if a screen takes longer to load.</summary>
    public static Node MakeLoadingPicture() => Ui.Group("cover", FillParent,
        new ColourFill(Palette.Night),
        Ui.Picture("picture", FillParent, "places/loading"),
        LoadingBar.MakeNode(out _));

    protected override void OnCreated()
    {
        Host.Scenes.Leaving.Listen(UntilDestroyed, _ => CaptureScreen());
        Host.Scenes.Loaded.Listen(UntilDestroyed, StartTransition);
    }

    private void CaptureScreen()
    {
        transitionRoutine?.Stop();
        previousScreen.Show(Host.TakeScreenshot());
    }

    private void StartTransition(string scene)
    {
        Host.Log.Info($"Showing screen '{scene}'.");
        overlay.Active = previousScreen.HasPicture; // a minimised window has no picture
        if (overlay.Active)
        {
            transitionRoutine = UntilDestroyed.Run(RunTransition());
        }
    }

    private IEnumerator<Wait> RunTransition()
    {
        overlay.StopTweens();
        overlay.Alpha = 1;
        overlay.AcceptsPointer = true;
        loadingPicture.Active = false;
        yield return Wait.NextFrame;
        yield return Wait.NextFrame; // by now the new screen has requested its images

        double startTime = Host.Now;
        yield return Wait.Until(() => Host.Pictures.PendingCount == 0 || Host.Now > startTime + LoadingPictureDelaySeconds);
        if (Host.Pictures.PendingCount > 0)
        {
            loadingPicture.Active = true;
            loadingPicture.Alpha = 0;
            loadingBar.Show("Đang tải", -1);
            yield return loadingPicture.FadeTo(1, 0.12);
            previousScreen.Show(null); // otherwise the screenshot would show through while the loading picture fades out
            yield return Wait.Until(() => Host.Pictures.PendingCount == 0 || Host.Now > startTime + MaxLoadingSeconds);
        }

        overlay.AcceptsPointer = false;
        yield return overlay.FadeTo(0, AnimationSeconds.ChangeScreen);
        overlay.Active = false;
        previousScreen.Show(null);
    }

    private sealed class PreviousScreenPicture : Component
    {
        private SKImage? image;

        public bool HasPicture => image != null;

        public void Show(SKImage? picture)
        {
            image?.Dispose();
            image = picture;
        }

        protected override void Draw(Painter painter, SKRect box, float alpha)
        {
            if (image != null)
            {
                Paint paint = painter.NewPaint;
                paint.Color = SKColors.White.Fade(alpha);
                painter.Canvas.DrawImage(image, box, new SKSamplingOptions(SKFilterMode.Linear), paint);
            }
        }

        protected override void OnDestroyed() => Show(null);
    }
}
