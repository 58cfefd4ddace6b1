using SkiaSharp;

namespace Korval.Engine.Look;

public enum Toast { Good, Bad, News, Hint }

/// <summary>Short news at the top of the screen that go by themselves.</summary>
public static class Toasts
{
    /// <summary>Shows a toast over everything; a newer one takes its place.</summary>
    /// <param name="host">Whose screen it is.</param>
    /// <param name="kind">Its colour and icon.</param>
    /// <param name="text">One line.</param>
    /// <param name="top">From the upper edge of the canvas.</param>
    /// <param name="right">It stays in the middle as long as it ends before this.</param>
    public static void Show(Host host, Toast kind, string text, float top = 150, float right = Host.CanvasWidth)
    {
        foreach (Node old in host.Root.Children.Where(node => node.Name == "toast").ToArray())
        {
            old.Destroy();
        }

        Node toast = Make(kind, text, Box.In(0, top, 0, 58), right);
        toast.TakesHits = false;
        host.Root.Add(toast);
        toast.X = Host.CanvasWidth / 2;
        toast.Alpha = 0;
        toast.FadeTo(1, Motion.ToastIn);
        toast.Animate("stay", 0, 1, Motion.ToastIn + Motion.ToastStays, static _ => { })
            .Then(() => toast.FadeTo(0, Motion.ToastOut).Then(() => toast.DestroyLater()));
    }

    /// <summary>As wide as its text; its box gives the left end.</summary>
    public static Node Make(Toast kind, string text, Box box, float right = Host.CanvasWidth)
    {
        (SKColor colour, string icon, Fill disc) = kind switch
        {
            Toast.Good => (SKColor.Parse("#2CC48F"), "check", (Fill)"#2CC48F #0B6B5A"),
            Toast.Bad => (Palette.Red1, "x", "#FF7A5C #A3131F"),
            Toast.Hint => (Palette.Quiet, "help", "#6F86E8 #2F3F9C"),
            _ => (Palette.Quiet, "speaker", "#6F86E8 #2F3F9C"),
        };
        Node node = new("toast", box, new Skin(new Surface(SKColor.Parse("#F00A0E2E"), 29) { Line = colour, Shadow = (5, 5, 0.42f) }), new ToastWidth(right));
        node.Add(
            Ui.Surface("disc", Box.InDisc(29, 29, 21), new Surface(disc, 21), Ui.Icon(icon, Box.In(9, 9, 24, 24), SKColors.White)),
            Ui.Text("text", TextPlace.Left(68, 37, 900).Inside, text, new(21, Weight.Bold, Palette.Cream)));
        return node;
    }

    private sealed class ToastWidth(float right) : Component
    {
        protected override void OnStart()
        {
            float width = Node.Get<Label>("text").PreferredWidth + 94;
            if (Node.Parent == Host.Root)
            {
                Node.Width = width; // round its middle
                Node.X = Math.Min(Node.X, right - width / 2);
            }
            else
            {
                Node.KeepPlace(() => Node.Pivot = new(0, 0.5f));
                Node.Width = width;
            }
        }
    }
}
