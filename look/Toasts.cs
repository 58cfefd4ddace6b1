using SkiaSharp;

namespace Korval.Look;

public enum Toast { Good, Bad, News, Hint }

/// <summary>Short news at the top of the screen that go by themselves.</summary>
public static class Toasts
{
    private const float Grows = 1.06f;

    /// <summary>Shows a toast over everything. A newer one takes its place; the same once more beats and stays longer.</summary>
    /// <param name="kind">Its colour and icon.</param>
    /// <param name="text">One line.</param>
    /// <param name="top">From the upper edge of the canvas.</param>
    /// <param name="right">It stays in the middle as long as it ends before this.</param>
    public static void Show(Host host, Toast kind, string text, float top = 150, float right = Host.CanvasWidth) =>
        Show(host.Root, kind, text, top, right);

    /// <summary>Shows one over a window alone.</summary>
    public static void Show(Node over, Toast kind, string text, float top, float right = float.MaxValue)
    {
        Node? toast = null;
        foreach (Node old in over.Children.Where(node => node.Name == "toast").ToArray())
        {
            if (old.Get<Label>("text").Text == text && old.Box.Y == top)
            {
                toast = old;
                old.ZoomTo(Grows, Motion.ButtonDown).Then(() => old.ZoomTo(1, Motion.ButtonUp).With(Ease.CubicOut));
            }
            else
            {
                old.Destroy();
            }
        }

        if (toast == null)
        {
            toast = Make(kind, text, Box.In(0, top, 0, 58), new ToastWidth(over.Width / 2, right));
            toast.TakesHits = false;
            over.Add(toast);
            toast.Alpha = 0;
        }

        toast.FadeTo(1, Motion.ToastIn);
        toast.Animate("stay", 0, 1, Motion.ToastIn + Motion.ToastStays, static _ => { })
            .Then(() => toast.FadeTo(0, Motion.ToastOut).Then(() => toast.DestroyLater()));
    }

    /// <summary>As wide as its text; its box gives the left end.</summary>
    public static Node Make(Toast kind, string text, Box box) => Make(kind, text, box, new());

    private static Node Make(Toast kind, string text, Box box, ToastWidth width)
    {
        (SKColor colour, string icon, Fill disc) = kind switch
        {
            Toast.Good => (SKColor.Parse("#2CC48F"), "check", (Fill)"#2CC48F #0B6B5A"),
            Toast.Bad => (Palette.Red1, "x", "#FF7A5C #A3131F"),
            Toast.Hint => (Palette.Quiet, "help", "#6F86E8 #2F3F9C"),
            _ => (Palette.Quiet, "speaker", "#6F86E8 #2F3F9C"),
        };
        Node node = new("toast", box, new Skin(new Surface(SKColor.Parse("#F00A0E2E"), 29) { Line = colour, Shadow = (5, 5, 0.42f) }), width);
        node.Add(
            Ui.Surface("disc", Box.InDisc(29, 29, 21), new Surface(disc, 21), Ui.Icon(icon, Box.In(9, 9, 24, 24), SKColors.White)),
            Ui.Text("text", TextPlace.Left(68, 37, 900).Inside, text, new(21, Weight.Bold, Palette.Cream)));
        return node;
    }

    private sealed class ToastWidth(float? middle = null, float right = 0) : Component
    {
        protected override void OnStart()
        {
            float width = Node.Get<Label>("text").PreferredWidth + 94;
            Box box = Node.Box;
            float left = middle is { } x ? Math.Min(x, right - width / 2) - width / 2 : box.X;
            Node.Box = Box.In(left, box.Y, width, box.Height);
        }
    }
}
