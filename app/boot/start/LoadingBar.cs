using static Korval.Engine.Box;
using static Korval.Look.TextPlace;

namespace Korval.Boot.Start;

/// <summary>What is being done and how far it has come: at the start, and between two screens.</summary>
internal sealed class LoadingBar : Component
{
    private Label step = null!, percent = null!;
    private ProgressBar bar = null!;
    private float share;

    public static Node Make(out LoadingBar loading) => Ui.Group("loading", All,
        loading = new(),
        Ui.Text("step", Mid(853, 830, 900), "", Texts.Body.Outlined(5, "#0A0F38")).As(out loading.step),
        Ui.Group("bar", On(553, 850, 600, 28), new ProgressBar().Out(out loading.bar)),
        Ui.Text("per cent", Mid(853, 870), "", Texts.Badge.Outlined(4, Palette.Jade4)).As(out loading.percent));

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

        Node.Animate("progress", () => share, Math.Max(share, to), 0.25, now =>
        {
            bar.Value = share = now;
            percent.Text = $"{share * 100:0} %";
        });
    }
}
