using SkiaSharp;

namespace Korval.Look;

public enum ToastKind { Success, Error, Info, Hint }

/// <summary>Short messages at the top of the screen that disappear after a few seconds.</summary>
public static class Toasts
{
    private const float Height = 58, PulseScale = 1.06f;

    /// <summary>
    /// Shows a message in front of everything else. An earlier message disappears. If the same message is already visible, it pulses and
    /// stays longer instead.
    /// </summary>
    /// <param name="kind">Determines the colour and the icon.</param>
    /// <param name="text">One line of text.</param>
    /// <param name="top">Distance from the upper edge of the canvas.</param>
    /// <param name="maxRight">The toast is centred, but moves to the left if its right end would be beyond this x coordinate.</param>
    public static void Show(Host host, ToastKind kind, string text, float top = 150, float maxRight = Host.CanvasWidth) =>
        Show(host.Root, kind, text, top, maxRight);

    /// <summary>Shows a message inside one window.</summary>
    public static void Show(Node container, ToastKind kind, string text, float top, float maxRight = float.MaxValue)
    {
        Toast? toast = null;
        foreach (Toast visibleToast in FindToasts(container))
        {
            if (visibleToast.Text == text && visibleToast.Top == top)
            {
                toast = visibleToast;
                toast.Pulse();
            }
            else
            {
                visibleToast.Node.Destroy();
            }
        }

        if (toast == null)
        {
            float centreX = container.Width / 2;
            toast = new(text, top, width => Math.Min(centreX, maxRight - width / 2) - width / 2);
            Node node = MakeNode(kind, toast);
            node.AcceptsPointer = false;
            container.Add(node);
            node.Alpha = 0;
        }

        toast.StayForAWhile();
    }

    /// <summary>Removes a message that is still visible.</summary>
    public static void Remove(Host host, string text)
    {
        foreach (Toast toast in FindToasts(host.Root).Where(toast => toast.Text == text))
        {
            toast.Node.Destroy();
        }
    }

    private static Toast[] FindToasts(Node container) =>
        [.. container.Children.Select(static node => node.TryGet<Toast>()).OfType<Toast>()];

    /// <summary>Creates a toast that stays. It is as wide as its text.</summary>
    public static Node MakeNode(ToastKind kind, string text, float left, float top) => MakeNode(kind, new(text, top, _ => left));

    private static Node MakeNode(ToastKind kind, Toast toast)
    {
        (SKColor colour, string icon, TextFill disc) = kind switch
        {
            ToastKind.Success => (SKColor.Parse("#2CC48F"), "check", (TextFill)"#2CC48F #0B6B5A"),
            ToastKind.Error => (Palette.Red1, "x", "#FF7A5C #A3131F"),
            ToastKind.Hint => (Palette.MutedBlue, "help", "#6F86E8 #2F3F9C"),
            _ => (Palette.MutedBlue, "speaker", "#6F86E8 #2F3F9C"),
        };
        Surface background = new(SKColor.Parse("#F00A0E2E"), 29) { Line = colour, Shadow = (5, 5, 0.42f) };
        Node node = new("toast", Box.InParent(0, toast.Top, 0, Height), new DrawingView(background), toast);
        node.Add(
            Ui.Surface("disc", Box.AroundPointInParent(29, 29, 21), new Surface(disc, 21),
                Ui.Icon(icon, Box.InParent(9, 9, 24, 24), SKColors.White)),
            Ui.Text("text", TextPosition.Left(68, 37, 900).InParent, toast.Text, new(21, FontWeight.Bold, Palette.Cream)));
        return node;
    }

    /// <param name="getLeft">Returns the position of the left edge for the width of the toast.</param>
    private sealed class Toast(string text, float top, Func<float, float> getLeft) : Component
    {
        public string Text => text;
        public float Top => top;

        protected override void OnStart()
        {
            float width = Node.Get<Label>("text").PreferredWidth + 94;
            Node.Box = Box.InParent(getLeft(width), top, width, Height);
        }

        // Otherwise the message would still be visible when the window opens again.
        protected override void OnDisable() => Node.DestroyLater();

        public void Pulse() => Node.ZoomTo(PulseScale, AnimationSeconds.ButtonDown)
            .Then(() => Node.ZoomTo(1, AnimationSeconds.ButtonUp).With(Ease.CubicOut));

        /// <summary>Fades in, or stays visible for the full time again, and then disappears.</summary>
        public void StayForAWhile()
        {
            Node.FadeTo(1, AnimationSeconds.ToastFadeIn);

            // This tween only waits. If the message is shown again, another one replaces it.
            Node.Animate("stay", 0, 1, AnimationSeconds.ToastFadeIn + AnimationSeconds.ToastVisible, static _ => { })
                .Then(() => Node.FadeTo(0, AnimationSeconds.ToastFadeOut).Then(() => Node.DestroyLater()));
        }
    }
}
