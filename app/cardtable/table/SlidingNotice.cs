/*
 * Shows a text that fades in while moving 20 units to the right, then fades out by itself. The
 * outer node carries this component and is faded and moved as a whole, so Show and HideLater never
 * touch the tip inside it.
 */
using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.CardTable;

/// <summary>A short notice that slides out from behind the back button and disappears after two seconds.</summary>
public sealed class SlidingNotice : Component
{
    private readonly Label label = new("", TextStyles.Body.WithSize(18));
    private Routine? noticeTimer;

    public static Node MakeNode()
    {
        Surface background = new(SKColor.Parse("#0A0E2E"), 12) { Line = Palette.GoldLeaf, LineWidth = 1.8f, Shadow = (4, 4, 0.45f) };
        SlidingNotice notice = new();
        Node tip = new("tip", OnCanvas(92, 22, 200, 48),
            new DrawingView(background),
            new TitleAutoWidth { ExtraWidth = 36, MinWidth = 0 },
            new Node("title", FillParent, notice.label) { Pivot = new(0, 0.5f) })
        {
            Pivot = new(0, 0.5f),
        };
        return new Node("notice", FillParent, notice, tip).Hidden();
    }

    public void Show(string text)
    {
        label.Text = text;
        // Only a hidden notice starts from the left. One that is still visible, even while fading
        // out, continues from its current place and alpha.
        if (!Node.Active)
        {
            Node.Active = true;
            Node.Alpha = 0;
            Node.X = -20;
        }

        Node.FadeTo(1, AnimationSeconds.ToastFadeIn);
        Node.MoveXTo(0, AnimationSeconds.ToastFadeIn);
        // Without this, the timer of an earlier text would hide the new one too soon.
        noticeTimer?.Stop();
        noticeTimer = UntilDestroyed.Run(HideLater());
    }

    private IEnumerator<Wait> HideLater()
    {
        const double VisibleSeconds = 2;
        yield return VisibleSeconds;
        Node.FadeTo(0, AnimationSeconds.ToastFadeOut);
        // Waits for the fade to finish, because deactivating the node at once would cut it off.
        yield return AnimationSeconds.ToastFadeOut;
        Node.Active = false;
    }
}
