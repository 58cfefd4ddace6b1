using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Start;

/// <summary>What is being done and how far it has come: at the start, and between two screens.</summary>
internal sealed class LoadingBar : Component
{
    private Label step = null!, percent = null!;
    private ProgressBar bar = null!;
    private float fraction;

    public static Node Make(out LoadingBar loadingBar) => Ui.Group("loading", FillParent,
        loadingBar = new(),
        Ui.Text("step", Centre(853, 830, 900), "", TextStyles.Body.WithOutline(5, "#0A0F38")).AssignTo(out loadingBar.step),
        Ui.Group("bar", On(553, 850, 600, 28), new ProgressBar().AssignTo(out loadingBar.bar)),
        Ui.Text("per cent", Centre(853, 870), "", TextStyles.Badge.WithOutline(4, Palette.Jade4)).AssignTo(out loadingBar.percent));

    /// <param name="step">One line.</param>
    /// <param name="to">From 0 to 1; it never runs back. Below 0 nobody knows how long it takes.</param>
    public void Show(string step, float to)
    {
        this.step.Text = step;
        percent.Node.Active = to >= 0;
        if (to < 0)
        {
            bar.Value = -1;
            return;
        }

        Node.Animate("progress", () => fraction, Math.Max(fraction, to), 0.25, now =>
        {
            bar.Value = fraction = now;
            percent.Text = $"{fraction * 100:0} %";
        });
    }
}
