using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Boot.Start;

/// <summary>
/// Leads the eye from one screen to the next: the old one's last picture stays until the pictures of the new one are
/// there, then it fades. Where they take longer, the loading picture comes in between.
/// </summary>
internal sealed class ScreenTransition : Component
{
    private const double LoadingPictureDelaySeconds = 0.25, MaxLoadingSeconds = 8;
    private readonly PreviousScreenPicture last = new();
    private Node overlay = null!, loadingPicture = null!;
    private LoadingBar loadingBar = null!;
    private Routine? transitionRoutine;

    public Node MakeOverlay() => overlay = Ui.Group("curtain", FillParent, last, new InputBlocker(), LoadingPicture().Hidden().AssignTo(out loadingBar).AssignTo(out loadingPicture)).Hidden();

    /// <summary>What stands between two screens.</summary>
    public static Node LoadingPicture() => Ui.Group("cover", FillParent,
        new ColourFill(Palette.Night),
        Ui.Picture("picture", FillParent, "places/loading"),
        LoadingBar.Make(out _));

    protected override void OnCreated()
    {
        Host.Scenes.Leaving.Listen(UntilDestroyed, _ => CaptureScreen());
        Host.Scenes.Loaded.Listen(UntilDestroyed, StartTransition);
    }

    private void CaptureScreen()
    {
        transitionRoutine?.Stop();
        last.Show(Host.TakeScreenshot());
    }

    private void StartTransition(string scene)
    {
        if (last.HasPicture)
        {
            transitionRoutine = UntilDestroyed.Run(RunTransition(scene));
        }
    }

    private IEnumerator<Wait> RunTransition(string scene)
    {
        overlay.StopTweens();
        (overlay.Active, overlay.Alpha, overlay.AcceptsPointer, loadingPicture.Active) = (true, 1, true, false);
        yield return Wait.NextFrame;
        yield return Wait.NextFrame; // by now the new screen has asked for its pictures

        double begun = Host.Now;
        yield return Wait.Until(() => Host.Pictures.PendingCount == 0 || Host.Now > begun + LoadingPictureDelaySeconds);
        if (Host.Pictures.PendingCount > 0)
        {
            (loadingPicture.Active, loadingPicture.Alpha) = (true, 0);
            loadingBar.Show("Đang tải", -1);
            yield return loadingPicture.FadeTo(1, 0.12);
            last.Show(null); // it would shine through when the curtain fades
            yield return Wait.Until(() => Host.Pictures.PendingCount == 0 || Host.Now > begun + MaxLoadingSeconds);
        }

        Host.Log.Debug($"'{scene}' is there.");
        overlay.AcceptsPointer = false;
        yield return overlay.FadeTo(0, AnimationSeconds.ScreenChange);
        overlay.Active = false;
        last.Show(null);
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
                Paint paint = painter.Paint;
                paint.Color = SKColors.White.Fade(alpha);
                painter.Canvas.DrawImage(image, box, new SKSamplingOptions(SKFilterMode.Linear), paint);
            }
        }

        protected override void OnDestroyed() => Show(null);
    }
}
