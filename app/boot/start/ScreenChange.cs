using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Boot.Start;

/// <summary>
/// Leads the eye from one screen to the next: the old one's last picture stays until the pictures of the new one are
/// there, then it fades. Where they take longer, the loading picture comes in between.
/// </summary>
internal sealed class ScreenChange : Component
{
    private const double Patience = 0.25, Longest = 8;
    private readonly LastPicture last = new();
    private Node curtain = null!, cover = null!;
    private LoadingBar loading = null!;
    private Routine? leading;

    public Node MakeCurtain() => curtain = Ui.Group("curtain", All, last, new Cover(), LoadingPicture().Hidden().As(out loading).As(out cover)).Hidden();

    /// <summary>What stands between two screens.</summary>
    public static Node LoadingPicture() => Ui.Group("cover", All,
        new Shade(Palette.Night),
        Ui.Picture("picture", All, "places/loading"),
        LoadingBar.Make(out _));

    protected override void OnCreated()
    {
        Host.Scenes.Leaving.Listen(UntilDestroyed, _ => Keep());
        Host.Scenes.Loaded.Listen(UntilDestroyed, Lead);
    }

    private void Keep()
    {
        leading?.Stop();
        last.Show(Host.TakePicture());
    }

    private void Lead(string scene)
    {
        if (last.Shows)
        {
            leading = UntilDestroyed.Run(Steps(scene));
        }
    }

    private IEnumerator<Wait> Steps(string scene)
    {
        curtain.StopTweens();
        (curtain.Active, curtain.Alpha, curtain.TakesHits, cover.Active) = (true, 1, true, false);
        yield return Wait.NextFrame;
        yield return Wait.NextFrame; // by now the new screen has asked for its pictures

        double begun = Host.Now;
        yield return Wait.Until(() => Host.Pictures.Pending == 0 || Host.Now > begun + Patience);
        if (Host.Pictures.Pending > 0)
        {
            (cover.Active, cover.Alpha) = (true, 0);
            loading.Show("Đang tải", -1);
            yield return cover.FadeTo(1, 0.12);
            last.Show(null); // it would shine through when the curtain fades
            yield return Wait.Until(() => Host.Pictures.Pending == 0 || Host.Now > begun + Longest);
        }

        Host.Log.Debug($"'{scene}' is there.");
        curtain.TakesHits = false;
        yield return curtain.FadeTo(0, Motion.ScreenChange);
        curtain.Active = false;
        last.Show(null);
    }

    private sealed class LastPicture : Component
    {
        private SKImage? image;

        public bool Shows => image != null;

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
