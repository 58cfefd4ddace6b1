using SkiaSharp;
using static Korval.Engine.Box;

namespace Korval.Games.XocDia;

/// <summary>Over the board: what happens now, and how long it still takes.</summary>
internal sealed class StatusLine : Component
{
    private const float BesideClock = 66, Alone = 30, Right = 30;
    private const int LastSeconds = 5;
    private Label text = null!, number = null!;
    private Node clock = null!;
    private Routine? counting;

    public static Node Make()
    {
        StatusLine line = new();
        return new Node("status", On(753, 416, 200, 46), line,
            new Skin(new Surface(SKColor.Parse("#F00A0E2E"), 99) { Line = Palette.Leaf, Shadow = (4, 4, 0.45f) }),
            Ui.Text("text", TextPlace.Left(Alone, 31).Inside, "", new(21, Weight.Bold, Palette.Cream)).As(out line.text),
            Ui.Surface("clock", InDisc(18, 23, 33), new Surface(Palette.Clock, 99) { Line = Palette.LeafFrame, LineWidth = 4, Shadow = (4, 4, 0.45f) },
                Ui.Text("seconds", TextPlace.Mid(33, 45).Inside, "", new TextStyle(33, Weight.ExtraBold, SKColors.White).Outlined(5, Palette.Jade4)).As(out line.number)).Hidden().As(out line.clock)).Hidden();
    }

    public void Show(string news)
    {
        text.Text = news;
        Node.Active = true;
        Arrange();
    }

    private void Arrange()
    {
        float left = clock.Active ? BesideClock : Alone;
        Node.Width = left + text.PreferredWidth + Right;
        text.Node.X = left;
    }

    /// <summary>The seconds that are left; at the end it stands at one until something else happens.</summary>
    public void StartClock(int seconds)
    {
        StopClock();
        if (seconds > 0)
        {
            Node.Active = clock.Active = true;
            Arrange();
            counting = UntilDestroyed.Run(Count(seconds));
        }
    }

    public void StopClock()
    {
        counting?.Stop();
        clock.Active = false;
        Arrange();
    }

    private IEnumerator<Wait> Count(int left)
    {
        for (; left > 0; left--)
        {
            number.Text = left.ToString(System.Globalization.CultureInfo.InvariantCulture);
            if (left <= LastSeconds)
            {
                clock.Zoom = 1.16f;
                clock.ZoomTo(1, 0.4);
            }

            yield return 1;
        }
    }
}
