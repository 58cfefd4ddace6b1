using SkiaSharp;

namespace Korval.Look;

public enum ToastKind { Success, Error, Info, Hint }

/// <summary>Short messages at the top of the screen that disappear after a few seconds.</summary>
public static class Toasts
{
    private const float PulseScale = 1.06f;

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
        Node? toast = null;
        foreach (Node oldToast in container.Children.Where(node => node.Name == "toast").ToArray())
        {
            if (oldToast.Get<Label>("text").Text == text && oldToast.Box.Y == top)
            {
                toast = oldToast;
                oldToast.ZoomTo(PulseScale, AnimationSeconds.ButtonDown)
                    .Then(() => oldToast.ZoomTo(1, AnimationSeconds.ButtonUp).With(Ease.CubicOut));
            }
            else
            {
                oldToast.Destroy();
            }
        }

        if (toast == null)
        {
            toast = MakeNode(kind, text, Box.InParent(0, top, 0, 58), new ToastAutoWidth(container.Width / 2, maxRight));
            toast.AcceptsPointer = false;
            container.Add(toast);
            toast.Alpha = 0;
        }

        toast.FadeTo(1, AnimationSeconds.ToastFadeIn);
        toast.Animate("stay", 0, 1, AnimationSeconds.ToastFadeIn + AnimationSeconds.ToastVisible, static _ => { })
            .Then(() => toast.FadeTo(0, AnimationSeconds.ToastFadeOut).Then(() => toast.DestroyLater()));
    }

    /// <summary>Creates a toast that is as wide as its text. The width of the box is ignored.</summary>
    public static Node MakeNode(ToastKind kind, string text, Box box) => MakeNode(kind, text, box, new());

    private static Node MakeNode(ToastKind kind, string text, Box box, ToastAutoWidth autoWidth)
    {
        (SKColor colour, string icon, TextFill disc) = kind switch
        {
            ToastKind.Success => (SKColor.Parse("#2CC48F"), "check", (TextFill)"#2CC48F #0B6B5A"),
            ToastKind.Error => (Palette.Red1, "x", "#FF7A5C #A3131F"),
            ToastKind.Hint => (Palette.MutedBlue, "help", "#6F86E8 #2F3F9C"),
            _ => (Palette.MutedBlue, "speaker", "#6F86E8 #2F3F9C"),
        };
        Surface background = new(SKColor.Parse("#F00A0E2E"), 29) { Line = colour, Shadow = (5, 5, 0.42f) };
        Node node = new("toast", box, new DrawingView(background), autoWidth);
        node.Add(
            Ui.Surface("disc", Box.AroundPointInParent(29, 29, 21), new Surface(disc, 21),
                Ui.Icon(icon, Box.InParent(9, 9, 24, 24), SKColors.White)),
            Ui.Text("text", TextPosition.Left(68, 37, 900).InParent, text, new(21, FontWeight.Bold, Palette.Cream)));
        return node;
    }

    private sealed class ToastAutoWidth(float? centreX = null, float maxRight = 0) : Component
    {
        protected override void OnStart()
        {
            float width = Node.Get<Label>("text").PreferredWidth + 94;
            Box box = Node.Box;
            float left = centreX is { } x ? Math.Min(x, maxRight - width / 2) - width / 2 : box.X;
            Node.Box = Box.InParent(left, box.Y, width, box.Height);
        }
    }
}
