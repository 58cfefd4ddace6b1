using static Korval.Engine.Box;
using static Korval.Look.TextPosition;

namespace Korval.Boot.Start;

/// <summary>Shows the current loading step and its progress, at start-up and between two screens.</summary>
internal sealed class LoadingBar : Component
{
    private Label step = null!, percent = null!;
    private ProgressBar bar = null!;
    private float shownProgress;

    public static Node MakeNode(out LoadingBar loadingBar)
    {
        loadingBar = new();
        return Ui.Group("loading", FillParent,
            loadingBar,
            Ui.Text("step", Centre(853, 830, 900), "", TextStyles.Body.WithOutline(5, "#0A0F38")).AssignTo(out loadingBar.step),
            Ui.Group("bar", OnCanvas(553, 850, 600, 28), new ProgressBar().AssignTo(out loadingBar.bar)),
            Ui.Text("per cent", Centre(853, 870), "", TextStyles.Badge.WithOutline(4, Palette.Jade4)).AssignTo(out loadingBar.percent));
    }

    /// <param name="step">The text above the bar, which has room for one line.</param>
    /// <param name="progress">From 0 to 1; the bar never moves back. A negative value means that the progress is unknown.</param>
    public void Show(string step, float progress)
    {
        this.step.Text = step;
        percent.Node.Active = progress >= 0;
        if (progress < 0)
        {
            bar.Value = -1;
            return;
        }

        Node.Animate("progress", () => shownProgress, Math.Max(shownProgress, progress), 0.25, value =>
        {
            bar.Value = shownProgress = value;
            percent.Text = $"{shownProgress * 100:0} %";
        });
    }
}
